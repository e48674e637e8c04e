#include "disc/sound/lines.h"
#include "disc/streams.h"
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

// Each line has to have its row in files.txt, and a stream of its own.
#define LINE(stream, ...) kStream##stream = FILE_S0##stream##_OPUS,
enum {
#include "prg/gm/voices.inc"
};
#undef LINE

const Line kLines[] = {
    // The outlines of the extra missions. [2] waits for that entry of the outline (prg/xb/xik_missions.h),
    // and what follows has to end before the next mark, or the outline's end.
    {108, TELLER,
     "[0]QUIR command. VORX comes up the valley, from the south."
     "[2]It wants our three masts and two guns. Lose them all, and you have lost."
     "[4]They come in two waves, by land, and through the river. The second keeps growing. Destroy it, or "
     "hold "
     "out for thirty minutes."},
    {109, TELLER,
     "[0]QUIR command. You stand here, in the pass."
     "[2]VORX comes with three machines at first, two from the east and one from the south. Two of our long "
     "guns are with you, but they stay near their places. Whatever moves in the pass is your work."
     "[4]A second wave follows, from north or south, with heavy machines. Destroy it, or hold out for thirty "
     "minutes."},
    {110, TELLER,
     "[0]This is QUIR command."
     "[1]VORX has a heavy carrier in its yard, up here."
     "[2]It starts in five minutes. Its guard comes first. Break that."
     "[5]Then stop the carrier. If it crosses this line, you have lost."},
    {111, TELLER,
     "[0]An exercise."
     "[1]One machine waits for you, the Q U one. Beat it, and you may fly it."},
    {112, TELLER,
     "[0]An exercise."
     "[1]An old hand has asked for you, in the X O one. Beat him, and it is yours."},
    {113, TELLER,
     "[0]VORX command. You start here."
     "[2]Go north, up the valley."
     "[4]Destroy three masts, two guns."
     "[6]QUIR guards them with long guns, and more machines will come from both sides. Two of ours go with "
     "you. You have thirty minutes."},
    {114, TELLER,
     "[0]VORX command. We hold the pass, and you stand in the middle of it. Two of ours are with you. They "
     "stay near their places."
     "[2]QUIR wants it back. Three machines come from the west."
     "[4]When they are down, a second wave follows, from north or south, with artillery. Destroy it, or hold "
     "out for thirty minutes."},
    {115, TELLER,
     "[0]VORX command. This is our carrier. It must not be lost."
     "[2]Bring it down this road, and over the line in the south."
     "[4]QUIR is in its way, and more will come. The carrier starts in five minutes. Clear the road before "
     "it does."},

// The battles.
#define LINE(stream, speaker, name, face, priority, wait, words)                                             \
    {stream, speakers::speaker, words, priority, wait},
#include "prg/gm/voices.inc"
#undef LINE

    // The machines of the gallery
    {424, TELLER, said_of("TAV"), 20},
    {425, TELLER, said_of("JOW"), 20},
    {426, TELLER, said_of("BUQ"), 20},
    {427, TELLER, said_of("ZN"), 20},
    {428, TELLER, said_of("QU1"), 20},
    {429, TELLER, said_of("HUW"), 20},
    {430, TELLER, said_of("XO1"), 20},
    {431, TELLER, said_of("JE2"), 20},
    {432, TELLER, said_of("YW2"), 20},
    {433, TELLER, said_of("YUB"), 20},
    {434, TELLER, said_of("PUX"), 20},
    {435, TELLER, said_of("VEQ"), 20},
    {436, TELLER, said_of("KUX"), 20},
    {437, TELLER, said_of("FIK"), 20},
    {438, TELLER, said_of("WUF"), 20},
    {439, TELLER, said_of("JIP"), 20},
    {440, TELLER, said_of("QOV"), 20},
    {441, TELLER, said_of("HEB"), 20},
    {442, TELLER, said_of("YW1"), 20},
    {443, TELLER, said_of("YAZ"), 20},
    {444, TELLER, said_of("DWI"), 20},

    // Results, from the worst to the best
    {445, YOV, "We won't write home about this one."},
    {446, YOV, "You came back. That's something."},
    {447, YOV, "Not good. But I've seen worse."},
    {448, YOV, "It'll do."},
    {449, YOV, "A decent day's work."},
    {450, YOV, "Well done. Command sends its thanks."},
    {451, YOV, "Splendid! They will talk about this."},
    {452, YOV, "I've never seen anything like it. Never!"},
    {453, YIG, "Cold soup is warmer than that."},
    {454, YIG, "You are alive. Do not be proud of it."},
    {455, YIG, "Hm."},
    {456, YIG, "You may sit down."},
    {457, YIG, "Solid. I like solid."},
    {458, YIG, "Good weight, good timing."},
    {459, YIG, "Now that was warm!"},
    {460, YIG, "They will name a storm after you."},
    {461, QIB, "It is done. No thanks to you."},
    {462, QIB, "I have seen it done better."},
    {463, QIB, "You shoot before you look."},
    {464, QIB, "That is the minimum."},
    {465, QIB, "Good enough."},
    {466, QIB, "Clean work."},
    {467, QIB, "Clean work, and quick."},
    {468, QIB, "I have nothing to correct."},
    {469, QIB, "Remarkable. Who taught you that?"},
    {470, QIB, "The best I have seen on this field."},
    {471, TIQ, "I was worried the whole time."},
    {472, TIQ, "You're all back. I'll hold on to that."},
    {473, TIQ, "That took a while, didn't it?"},
    {474, TIQ, "We got through."},
    {475, TIQ, "That went well, Bek."},
    {476, TIQ, "I could almost sit back and watch."},
    {477, TIQ, "The whole carrier is cheering. Can you hear it?"},
    {478, TIQ, "Bek, that was beautiful."},
    {479, QIB, "We live. Let us leave it at that."},
    {480, QIB, "Too many holes. Too many shots."},
    {481, QIB, "You can do better, and you know it."},
    {482, QIB, "Acceptable."},
    {483, QIB, "Good. Eat something, and sleep."},
    {484, QIB, "Very good."},
    {485, QIB, "I have little to say. That is praise."},
    {486, QIB, "In thirty years, I have not seen that."},
    {487, CONTROL, "Half of it still works. Theirs, I mean."},
    {488, CONTROL, "Noisy, slow, and lucky."},
    {489, CONTROL, "The order was to be quick, too."},
    {490, CONTROL, "Job done."},
    {491, CONTROL, "Job done, and well."},
    {492, CONTROL, "In and out, like a draught."},
    {493, CONTROL, "They'll need a year to build that again."},
    {494, CONTROL, "That was a lesson for the books."},
};
const int kLineCount = int(sizeof kLines / sizeof kLines[0]);
