#include "disc/sound/lines.h"
#include "disc/units/roster.h"
#include <algorithm>
#include <string_view>

// As voices.inc names them.
namespace speakers {
constexpr Speaker control = CONTROL, bek = BEK, zud_says = ZUD, wox_says = WOX, tiq = TIQ, tiq_flying = TIQ,
                  qib = QIB, yov = YOV, yig = YIG, dui = DUI, zif = ZIF, crew = CREW, enemy = ENEMY,
                  diver = DIVER, ace = ACE, on_board = MACHINE;
}

constexpr const char *said_of(std::string_view unit) {
    return std::ranges::find(kRoster, unit, &RosterUnit::name)->said;
}

// Priority and wait are explained in voices.inc.
const Line kLines[] = {
    // The outlines of the extra missions. [2] waits for that entry of the outline (prg/xb/xik_missions.h),
    // and what follows has to end before the next mark, or the outline's end.
    {108, TELLER, 10, 30,
     "[0]QUIR command. VORX comes up the valley, from the south."
     "[2]It wants our three masts and two guns. With the last of them, you have lost."
     "[4]They come in two waves, by land, and through the river. Destroy the second wave, or hold out for "
     "thirty minutes."},
    {109, TELLER, 10, 30,
     "[0]QUIR command. You stand here, in the pass."
     "[2]VORX comes from the east, three machines at first. Two of our long guns are with you, but they stay "
     "near their places. Whatever moves in the pass is your work."
     "[4]A second wave follows, from north or south, with heavy machines. Destroy it, or hold out for thirty "
     "minutes."},
    {110, TELLER, 10, 30,
     "[0]This is QUIR command."
     "[1]VORX has a heavy carrier in its yard, up here."
     "[2]It starts in five minutes. Its guard comes first. Break that."
     "[5]Then stop the carrier. If it crosses this line, you have lost."},
    {111, TELLER, 10, 30,
     "[0]An exercise."
     "[1]One machine waits for you, the Q U one. Beat it, and you may fly it."},
    {112, TELLER, 10, 30,
     "[0]An exercise."
     "[1]An old hand has asked for you, in the X O one. Beat him, and it is yours."},
    {113, TELLER, 10, 30,
     "[0]VORX command. You start here."
     "[2]Go north, up the valley."
     "[4]Destroy three masts, two guns."
     "[6]QUIR guards them with long guns, and more machines will come from both sides. Two of ours go with "
     "you. You have thirty minutes."},
    {114, TELLER, 10, 30,
     "[0]VORX command. We hold the pass, and you stand in the middle of it. Two of ours are with you. They "
     "stay near their places."
     "[2]QUIR wants it back. Three machines come from the west."
     "[4]When they are down, a second wave follows, from north or south, with artillery. Destroy it, or hold "
     "out for thirty minutes."},
    {115, TELLER, 10, 30,
     "[0]VORX command. This is our carrier. It must not be lost."
     "[2]Bring it down this road, and over the line in the south."
     "[4]QUIR is in its way, and more will come. The carrier starts in five minutes. Clear the road before "
     "it does."},

// The battles.
#define LINE(stream, speaker, name, face, priority, wait, words)                                             \
    {stream, speakers::speaker, priority, wait, words},
#include "prg/gm/voices.inc"
#undef LINE

    // The machines of the gallery
    {424, TELLER, 20, 30, said_of("TAV")},
    {425, TELLER, 20, 30, said_of("JOW")},
    {426, TELLER, 20, 30, said_of("BUQ")},
    {427, TELLER, 20, 30, said_of("ZN")},
    {428, TELLER, 20, 30, said_of("QU1")},
    {429, TELLER, 20, 30, said_of("HUW")},
    {430, TELLER, 20, 30, said_of("XO1")},
    {431, TELLER, 20, 30, said_of("JE2")},
    {432, TELLER, 20, 30, said_of("YW2")},
    {433, TELLER, 20, 30, said_of("YUB")},
    {434, TELLER, 20, 30, said_of("PUX")},
    {435, TELLER, 20, 30, said_of("VEQ")},
    {436, TELLER, 20, 30, said_of("KUX")},
    {437, TELLER, 20, 30, said_of("FIK")},
    {438, TELLER, 20, 30, said_of("WUF")},
    {439, TELLER, 20, 30, said_of("JIP")},
    {440, TELLER, 20, 30, said_of("QOV")},
    {441, TELLER, 20, 30, said_of("HEB")},
    {442, TELLER, 20, 30, said_of("YW1")},
    {443, TELLER, 20, 30, said_of("YAZ")},
    {444, TELLER, 20, 30, said_of("DWI")},

    // Results, from the worst to the best
    {445, YOV, 10, 30, "We won't write home about this one."},
    {446, YOV, 10, 30, "You came back. That's something."},
    {447, YOV, 10, 30, "Not good. But I've seen worse."},
    {448, YOV, 10, 30, "It'll do."},
    {449, YOV, 10, 30, "A decent day's work."},
    {450, YOV, 10, 30, "Well done. The masts send their thanks."},
    {451, YOV, 10, 30, "Splendid! They will talk about this."},
    {452, YOV, 10, 30, "I've never seen anything like it. Never!"},
    {453, YIG, 10, 30, "Cold soup is warmer than that."},
    {454, YIG, 10, 30, "You are alive. Do not be proud of it."},
    {455, YIG, 10, 30, "Hm."},
    {456, YIG, 10, 30, "You may sit down."},
    {457, YIG, 10, 30, "Solid. I like solid."},
    {458, YIG, 10, 30, "Good weight, good timing."},
    {459, YIG, 10, 30, "Now that was warm!"},
    {460, YIG, 10, 30, "They will name a storm after you."},
    {461, QIB, 10, 30, "It is done. No thanks to you."},
    {462, QIB, 10, 30, "I have seen it done better."},
    {463, QIB, 10, 30, "You shoot before you look."},
    {464, QIB, 10, 30, "That is the minimum."},
    {465, QIB, 10, 30, "Good enough."},
    {466, QIB, 10, 30, "Clean work."},
    {467, QIB, 10, 30, "Clean work, and quick."},
    {468, QIB, 10, 30, "I have nothing to correct."},
    {469, QIB, 10, 30, "Remarkable. Who taught you that?"},
    {470, QIB, 10, 30, "The best I have seen on this field."},
    {471, TIQ, 10, 30, "I was worried the whole time."},
    {472, TIQ, 10, 30, "You're all back. I'll hold on to that."},
    {473, TIQ, 10, 30, "That took a while, didn't it?"},
    {474, TIQ, 10, 30, "We got through."},
    {475, TIQ, 10, 30, "That went well, Bek."},
    {476, TIQ, 10, 30, "I could almost sit back and watch."},
    {477, TIQ, 10, 30, "The whole carrier is cheering. Can you hear it?"},
    {478, TIQ, 10, 30, "Bek, that was beautiful."},
    {479, QIB, 10, 30, "We live. Let us leave it at that."},
    {480, QIB, 10, 30, "Too many holes. Too many shots."},
    {481, QIB, 10, 30, "You can do better, and you know it."},
    {482, QIB, 10, 30, "Acceptable."},
    {483, QIB, 10, 30, "Good. Eat something, and sleep."},
    {484, QIB, 10, 30, "Very good."},
    {485, QIB, 10, 30, "I have little to say. That is praise."},
    {486, QIB, 10, 30, "In thirty years, I have not seen that."},
    {487, CONTROL, 10, 30, "Half of it still works. Theirs, I mean."},
    {488, CONTROL, 10, 30, "Noisy, slow, and lucky."},
    {489, CONTROL, 10, 30, "The order was to be quick, too."},
    {490, CONTROL, 10, 30, "Job done."},
    {491, CONTROL, 10, 30, "Job done, and well."},
    {492, CONTROL, 10, 30, "In and out, like a draught."},
    {493, CONTROL, 10, 30, "They'll need a year to build that again."},
    {494, CONTROL, 10, 30, "That was a lesson for the books."},

    // Cut-scenes. Rows of the same stream are a dialogue.
    {495, CONTROL, 2, 60, "It's quiet. Open your hatch, and breathe. I need a name for my report."},
    {495, BEK, 2, 60, "Bek. I read the wind gauges. It turned again, by the way. Same minute."},
    {496, CONTROL, 2, 60,
     "Careful. The other one has been watching you all the time. Now it knows how you turn."},
    {497, CONTROL, 2, 60,
     "Hands on both sticks. It walks the way you do, only later. And mind your feet, there are people down "
     "there."},
    {498, TIQ, 2, 60, "We're out of the desert. I've counted everybody twice. All there."},
    {499, TIQ, 2, 60, "Six more fighters, out of the sun. They're diving!"},
    {500, TIQ, 2, 60, "Three machines stand in front of the carrier. They're waiting for you."},
    {501, ACE, 2, 60, "So you are the cold one they talk about. Let us see who the desert likes better."},
    {502, TIQ, 2, 60,
     "Five kilometres of sand, one carrier, and no shade. The fighters will come out of the sun. Stay "
     "between them and her. I'll tell you where they are. You tell me that you're all right."},
    {503, TIQ, 2, 60,
     "The fires go out, one after the other. You can switch your lamps on again. From the tower, you look "
     "like a small town."},
    {504, ACE, 2, 60, "You fight well in the dark. So do I. But our bombers do not need to see at all."},
    {504, ZUD, 2, 60, "How many is that?"},
    {504, BEK, 2, 60, "All of them, I think."},
    {505, TIQ, 2, 60,
     "They cut the cable at midnight. Since then, the base is blind. We'll burn flares for you, as long as "
     "we have any. When it gets dark, keep moving, and listen."},
    {506, TIQ, 2, 60, "The boats are in. Bek, what have you found up there?"},
    {506, BEK, 2, 60, "A map. It has our mountain on it."},
    {507, BEK, 2, 60, "The hill has gone quiet, and the water is still. Something is coming, isn't it?"},
    {508, TIQ, 2, 60,
     "The boats are right behind you, with everybody we have on board. The guns on the shore will look for "
     "them. Find the guns first."},
    {509, CONTROL, 2, 60, "Well, nobody will fly that. Get out before it freezes again."},
    {509, BEK, 2, 60, "Control? It was built to fly to one place only. I know where."},
    {510, CONTROL, 2, 60, "It has no paint yet. But it flies!"},
    {511, CONTROL, 2, 60,
     "Behind this wall, they build a new machine every day. You'll be alone, so be quick. Nobody expects you "
     "out of the snow."},
    {512, TIQ, 2, 60, "Look at it. In a week, the dust will have made a hill of it."},
    {513, ACE, 2, 60, "Keep your plain. I am going where all of this comes from."},
    {514, ACE, 2, 60, "My ship. You will answer for my ship."},
    {515, TIQ, 2, 60, "He has turned away. But the landship hasn't. It's still coming!"},
    {516, TIQ, 2, 60,
     "A landship is rolling toward the carrier, and an ace walks ahead of it. You're behind them both, Bek. "
     "Stop the ship, and don't lose sight of ours."},
    {517, QIB, 2, 60, "It is getting light. She can fly again."},
    {518, ENEMY, 2, 60, "There he is, brothers. One white needle. I almost feel sorry. Almost."},
    {519, QIB, 2, 60,
     "The carrier cannot leave tonight, so neither do we. They are three, and they like to stay together. Do "
     "not let them."},
    {520, QIB, 2, 60,
     "Tiq flies the new wing over you tonight. You have earned that. They are three, and they like to stay "
     "together. Do not let them."},
    {521, QIB, 2, 60, "The gate holds."},
    {521, BEK, 2, 60, "And the wind has turned, a minute early. We're close."},
    {522, QIB, 2, 60, "The gate holds. I had not expected that, even with the new wing."},
    {522, BEK, 2, 60, "And the wind has turned, a minute early. We're close."},
    {523, DIVER, 2, 60,
     "Three brothers of mine went into the forest, and met you. I have come along the bottom of the river to "
     "ask how they are."},
    {524, QIB, 2, 60,
     "The water in the lock is rising, and the carrier with it. Until she is up, that gate has to hold. Keep "
     "your feet dry, if you can."},
    {525, QIB, 2, 60,
     "The lock first, the boats second. That is the order. I would like you to bring me both."},
    {526, BEK, 2, 60,
     "We only came to read the gauge. It stands still. No wind at all. Open the gate, Zud. I want to see "
     "what the sky does now."},
    {527, ACE, 2, 60, "Welcome, cold one. You are the second to come this far down."},
    {528, ACE, 2, 60, "Three times I have stood before it, and gone home again."},
    {529, MACHINE, 2, 60,
     "Good evening. This is the weather station. For two hundred years, it has made cold air for some, and "
     "warm air for others, so that nobody would quarrel. Please state the purpose of your visit."},
    {530, QIB, 2, 60,
     "Cold air out of one half of the gate, warm out of the other. Somebody makes our weather, Bek. Go and "
     "see who."},
    {530, ZUD, 2, 60, "We hold the door."},
    {530, WOX, 2, 60, "I always hold the door."},
};
const int kLineCount = int(sizeof kLines / sizeof kLines[0]);

std::span<const Line> lines_of(int stream) {
    return std::ranges::equal_range(kLines, stream, {}, &Line::stream);
}
