#include "disc/sound/lines.h"
#include "disc/units/roster.h"
#include <algorithm>
#include <string_view>

// As voices.inc names them.
namespace speakers {
constexpr Speaker control = CONTROL, bek = BEK, zud_says = ZUD, wox_says = WOX, tiq = TIQ, tiq_flying = TIQ,
                  qib = QIB, yov = YOV, yig = YIG, dui = DUI, zif = ZIF, crew = CREW, enemy = ENEMY,
                  ace = ACE, on_board = MACHINE;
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
     "[1]An old hand has asked for you, in the X O one. Beat her, and it is yours."},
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
    {445, YOV, 10, 30, "We will not write home about this one."},
    {446, YOV, 10, 30, "You came back. That is something."},
    {447, YOV, 10, 30, "Not good. But I have seen worse."},
    {448, YOV, 10, 30, "It will do."},
    {449, YOV, 10, 30, "A decent day's work."},
    {450, YOV, 10, 30, "Well done. The masts send their thanks."},
    {451, YOV, 10, 30, "Splendid! They will talk about this."},
    {452, YOV, 10, 30, "I have never seen anything like it. Never!"},
    {453, YIG, 10, 30, "Cold soup is warmer than that."},
    {454, YIG, 10, 30, "You are alive. Do not be proud of it."},
    {455, YIG, 10, 30, "Hm."},
    {456, YIG, 10, 30, "You may sit down."},
    {457, YIG, 10, 30, "Solid. I like solid."},
    {458, YIG, 10, 30, "Good weight, good timing."},
    {459, YIG, 10, 30, "Now that was warm!"},
    {460, YIG, 10, 30, "They will name a storm after you."},
    {461, CONTROL, 10, 30, "The town stands, no thanks to you."},
    {462, CONTROL, 10, 30, "Again tomorrow, and earlier."},
    {463, CONTROL, 10, 30, "You shoot before you look."},
    {464, CONTROL, 10, 30, "That is the minimum."},
    {465, CONTROL, 10, 30, "Good enough for the next one."},
    {466, CONTROL, 10, 30, "Clean work."},
    {467, CONTROL, 10, 30, "Clean work, and quick."},
    {468, CONTROL, 10, 30, "I have nothing to correct."},
    {469, CONTROL, 10, 30, "Remarkable. Who taught you that?"},
    {470, CONTROL, 10, 30, "The best I have seen on this field."},
    {471, TIQ, 10, 30, "I was worried the whole time."},
    {472, TIQ, 10, 30, "You are all back. I will hold on to that."},
    {473, TIQ, 10, 30, "It was a long day, wasn't it?"},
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
    {489, CONTROL, 10, 30, "The order was to get out, too."},
    {490, CONTROL, 10, 30, "Job done."},
    {491, CONTROL, 10, 30, "Job done, and well."},
    {492, CONTROL, 10, 30, "In and out, like a draught."},
    {493, CONTROL, 10, 30, "They will need a year to build that again."},
    {494, CONTROL, 10, 30, "That was a lesson for the books."},

    // Cut-scenes
    {495, CONTROL, 2, 60,
     "Control to the new one. The town is quiet. You may open your hatch, and breathe. And tell me your "
     "name. I will have to write it down."},
    {496, CONTROL, 2, 60,
     "Careful. The other one has been watching you all the time. It knows now how you turn."},
    {497, CONTROL, 2, 60,
     "The front went over the town in the night. In the morning, two machines stood in the fog, and nobody "
     "had heard them come. There is one machine of ours within reach. It has no pilot. That is where you "
     "come in."},
    {498, TIQ, 2, 60,
     "The carrier is out of the sand. Behind us, the storm closes like a door. I counted everybody twice. "
     "All there."},
    {499, TIQ, 2, 60, "Six more fighters, out of the sun. They are diving!"},
    {500, TIQ, 2, 60, "Three machines stand in front of the carrier. They wait for you."},
    {501, ACE, 2, 60, "So you are the cold one they talk about. Let us see who the desert likes better."},
    {502, TIQ, 2, 60,
     "Five kilometres of sand, one carrier, and no shade. The fighters will come out of the sun. Stay "
     "between them and her. I will tell you where they are. You tell me that you are all right."},
    {503, TIQ, 2, 60,
     "The fires go out, one after the other. You can switch your lamps on again. From up here, you look like "
     "a small town."},
    {504, ACE, 2, 60, "You fight well in the dark. So do I. But our bombers do not need to see at all."},
    {505, TIQ, 2, 60,
     "They cut the cable at midnight. Since then, the base is blind. We will burn flares for you, as long as "
     "we have any. When it gets dark, stand still, and listen."},
    {506, TIQ, 2, 60,
     "The tide goes out, and takes the smoke with it. The boats stay where they are. We all stay. This shore "
     "is a good place."},
    {507, BEK, 2, 60, "The hill has gone quiet, and the water is still. Something is coming, isn't it?"},
    {508, TIQ, 2, 60,
     "The first boats land in ten minutes. By then, the guns on the hill must be silent. The sea is calm. "
     "Let us hope that it stays the only thing that is."},
    {509, CONTROL, 2, 60,
     "The works are burning, and the snow around them melts. Leave before it freezes again."},
    {510, CONTROL, 2, 60,
     "The floor opens. That is no cellar. That is a dock, and there is something in it."},
    {511, CONTROL, 2, 60,
     "Behind this wall, they build a new machine every day. You will be alone, and you will be quick. In, "
     "left, straight on, and out again with the lights off."},
    {512, TIQ, 2, 60,
     "Their ship lies on its side, and the dust settles on it. In a week, it will be a hill."},
    {513, ACE, 2, 60, "Keep the desert. I have seen enough of it, and enough of you."},
    {514, ACE, 2, 60, "My ship. You will answer for my ship."},
    {515, TIQ, 2, 60, "He has turned away. But the landship has not. It is still coming!"},
    {516, TIQ, 2, 60,
     "A landship rolls toward the carrier, and between them walks everything we have. Find the ship, stop "
     "it, and do not lose sight of ours."},
    {517, QIB, 2, 60, "It will be morning soon. The carrier can fly again."},
    {518, ENEMY, 2, 60, "One of you against three of us, brothers. I almost feel sorry. Almost."},
    {519, QIB, 2, 60,
     "The carrier lies under these trees. They know it now. Three heavy machines are on "
     "their way, and they never come singly. You have until sunrise."},
    {520, QIB, 2, 60,
     "The plan has changed. The carrier stays dark, and you stand in front of it. Three heavy machines are "
     "on "
     "their way. You have until sunrise."},
    {521, QIB, 2, 60, "The gate holds. The river flows where we want it to flow."},
    {522, QIB, 2, 60, "The gate holds, and the boats are home. I did not expect both."},
    {523, ENEMY, 2, 60, "You closed the river. So we come on foot, along the bottom."},
    {524, QIB, 2, 60,
     "Whoever has the lock has the river, and whoever has the river has the land. They will come by water. "
     "Keep your feet dry, if you can."},
    {525, QIB, 2, 60,
     "The lock first, the boats second. That is the order. I would like you to bring me both."},
    {526, BEK, 2, 60,
     "It is over. Do you hear that? No wind. No wind at all. Open the gate, Zud. I want to see what the sky "
     "does now."},
    {527, ACE, 2, 60, "Welcome. You are the first to come this far down. Sit, or fight. The hall is yours."},
    {528, ACE, 2, 60, "Not here. Below, where it is quiet. Come."},
    {529, MACHINE, 2, 60,
     "Good evening. This station has made the weather for two hundred years. Please state the purpose of "
     "your visit."},
    {530, QIB, 2, 60,
     "Under this mountain, cold air and warm air come from the same machine. That is what we have fought "
     "about. Go down there, Bek, and switch it off."},
};
const int kLineCount = int(sizeof kLines / sizeof kLines[0]);
