// What is said in the scenes. Rows of the same stream are a dialogue.
#include "disc/scene/screenplay.h"
#include <algorithm>

static const Line kDialogues[] = {
    {495, CONTROL, "It's quiet. Open your hatch, and breathe. I need a name for my report."},
    {495, BEK, "Bek. I read the wind gauges. It turned again, by the way. Same minute."},
    {496, CONTROL, "Careful. The other one has been watching you all the time. Now it knows how you turn."},
    {497, CONTROL,
     "Hands on both sticks. It walks the way you do, only later. And mind your feet, there are people down "
     "there."},
    {498, TIQ, "We're out of the desert. I've counted everybody twice. All there."},
    {499, TIQ, "Six more fighters, out of the sun. They're diving!"},
    {500, TIQ, "The big one is looking at you, Bek. The other two are looking at us."},
    {501, ACE, "So you are the cold one they talk about. Let us see who the desert likes better."},
    {502, TIQ,
     "Five kilometres of sand, one carrier, and no shade. The fighters will come out of the sun. Stay "
     "between them and her. I'll tell you where they are. You tell me that you're all right."},
    {503, TIQ,
     "The fires are going out, one by one. You can switch your lamps on again. From the tower, you look "
     "like a small town."},
    {504, ACE, "You fight well in the dark. So do I. But our bombers do not need to see at all."},
    {504, ZUD, "How many is that?"},
    {504, BEK, "All of them, I think."},
    {505, TIQ,
     "They cut the cable at midnight. Since then, the base is blind. We'll burn flares for you, as long as "
     "we have any. When it gets dark, keep moving, and listen."},
    {506, TIQ, "The boats are in. Bek, what have you found up there?"},
    {506, BEK, "A map. It has our mountain on it."},
    {507, BEK, "The hill has gone quiet, and the water is still. Something is coming, isn't it?"},
    {508, TIQ,
     "The boats are right behind you, with everybody we have on board. The guns on the shore will look for "
     "them. Find the guns first."},
    {509, CONTROL, "Well, nobody will fly that. Get out before the snow closes in."},
    {509, BEK, "Control? It was built to fly to one place only. I know where."},
    {510, CONTROL, "It has no paint yet. But it flies!"},
    {511, CONTROL,
     "Behind this wall, they build a new machine every day. You'll be alone, so be quick. Nobody expects you "
     "out of the snow."},
    {512, TIQ, "Look at it. In a week, the dust will have made a hill of it."},
    {513, ACE, "Keep your plain. I am going where all of this comes from."},
    {514, ACE, "My ship. You will answer for my ship."},
    {515, TIQ, "He has turned away. But the landship hasn't. It's still coming!"},
    {516, TIQ,
     "A landship is rolling toward the carrier, and an ace is coming from the east. You're behind the ship, "
     "Bek. Stop it, and don't lose sight of ours."},
    {517, QIB, "It is getting light. She can fly again."},
    {518, ENEMY, "There he is, brothers. One white needle. I almost feel sorry. Almost."},
    {519, QIB,
     "The carrier cannot leave tonight, so neither do we. They are three, and they like to stay together. Do "
     "not let them."},
    {520, QIB,
     "Tiq flies the new wing over you tonight. You have earned that. They are three, and they like to stay "
     "together. Do not let them."},
    {521, QIB, "The gate holds."},
    {521, BEK, "And the wind has turned, a minute early. We're close."},
    {522, QIB, "The gate holds. I had not expected that, even with the new wing."},
    {522, BEK, "And the wind has turned, a minute early. We're close."},
    {523, DIVER,
     "Three brothers of mine went into the forest, and met you. I have come along the bottom of the river to "
     "ask how they are."},
    {524, QIB,
     "The water in the lock is rising, and the carrier with it. Until she is up, that gate has to hold. Keep "
     "your feet dry, if you can."},
    {525, QIB, "The lock first, the boats second. That is the order. I would like you to bring me both."},
    {526, BEK,
     "We only came to read the gauge. It stands still. No wind at all. Open the gate, Zud. I want to see "
     "what the sky does now."},
    {527, ACE, "Welcome, cold one. You are the second to come this far down. I never told my people."},
    {528, ACE, "Three times I have stood before it, and gone home again."},
    {529, MACHINE,
     "Good evening. This is the weather station. For two hundred years, it has made cold air for some, and "
     "warm air for others, so that nobody would quarrel. Please state the purpose of your visit."},
    {530, QIB,
     "Cold air out of one half of the gate, warm out of the other. Somebody makes our weather, Bek. Go and "
     "see who."},
    {530, ZUD, "We hold the door."},
    {530, WOX, "I always hold the door."},
};

std::span<const Line> lines_of(int stream) {
    return std::ranges::equal_range(kDialogues, stream, {}, &Line::stream);
}
