/*
 * Turns the command line into Options, or ends the run with a message. read_options goes through
 * the options with getopt_long. Where one takes a time, take_program first strips a leading
 * PROGRAM+, and `blank` then reads the number that has to follow. Times without a program go
 * straight into `until` and `pictures`; the others go into `later`, under the program's name.
 * `fail` does not return, so the code after a check can count on what was checked.
 */
#include "room/options.h"
#include <cstdarg>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <getopt.h>

static const char kHelp[] = R"(play: switches the console on.

  --headless           no window, no sound device, no waiting
  --blind              without a window: draw only the frames just before a picture; the game plays the same
  --program NAME       the boot program starts NAME in place of OPENER
  --until N            end after N vertical blanks; there are 60 a second
  --pad FILE           pad input from a text file; a line gives a program, the vertical blank since its start, and
                       what is held from then on: OPENER 120 start lx=-1 2:cross
                       OPENER/2 is only the second start of that program
  --picture N:FILE.png save the picture shown at vertical blank N; may be repeated
                       for these two, PROGRAM+N counts from that program's first start, PROGRAM/2+N from its second
                       without a window, --until and --pad, the run ends with its last picture
  --capture N:FILE     keep the first frame drawn from vertical blank N on; build/play/bin/replay draws it again
  --sound FILE.wav     save the sound
  --card DIR           the folder that is the memory card
  --log                one line for each program started, with the vertical blank, and their traces
  --help               this
)";

const char kKeyTable[] = R"(The keyboard is the pad, and so is every controller:

  key          pad               in menus     in battle, with the first set of keys
  arrows       directions        choose       left, right: call a wingman
  W A S D      left stick                     move
  Q, E         L1, R1                         turn
  L or Space   circle            go on        attack; held and let go, the special attack
  K or Esc     cross             go back      jump and fly; with a direction aside or back, step
  J            square                         guard
  I            triangle                       gun or blade
  U            L2                             lock on; again, the next target; held, none
  O            R2                             the fixed gun
  T F G H      right stick                    look round
  C, M         sticks' buttons                walk or run; turn about
  Enter        START             skip         pause and map
  Backspace    SELECT                         the radar's range

  F10          the pad's analogue switch
  F11          whole screen
  Shift+F6-F9  no memory card, or one that is unformatted, full or another; again, the usual one

Whatever is written on them, of a controller's four buttons the right one is circle, the lowest cross, the left
one square, and the highest triangle.
)";

static const char kByPlace[] = R"(
Keys go by place too, and are named as on an American keyboard: on a French one, Z Q S D moves.
)";

void fail(const char *format, ...) {
    // quick_exit runs no destructors and need not write out buffers, so what stdout still holds
    // goes out here, ahead of the message.
    std::fflush(stdout);
    std::fputs("play: ", stderr);
    va_list arguments;
    va_start(arguments, format);
    std::vfprintf(stderr, format, arguments);
    va_end(arguments);
    std::fputc('\n', stderr);
    std::quick_exit(1); // other threads may be at work
}

// The vertical blank that a text starts with; `end` is what follows it.
static uint32_t blank(const char *text, const char **end) {
    // strtoul would also take spaces and signs, and turn -1 into a huge number, so the first
    // character has to be a digit. Otherwise `rest` stays null and the text fails like a 0 does. 0
    // is refused because Options uses it for "not given". A number too large for strtoul comes
    // back as its greatest value and fails the upper limit.
    char *rest = nullptr;
    const unsigned long value = text[0] >= '0' && text[0] <= '9' ? std::strtoul(text, &rest, 10) : 0;
    if (!rest || value == 0 || value > 0x7fffffff)
        fail("%s doesn't start with the number of a vertical blank, from 1 on", text);
    *end = rest;
    return uint32_t(value);
}

// Take "PROGRAM+" off the front of a text, if it is there.
static std::string take_program(const char **text) {
    // The search stops at a colon too, so a plus in a file's name is not taken for the one after a
    // program. OPENER+120:a.png gives OPENER and leaves 120:a.png; 120:a+b.png gives nothing and
    // stays whole. A start remains part of the name, as in OPENER/2.
    const char *const start = *text;
    const size_t length = std::strcspn(start, "+:");
    if (start[length] != '+')
        return {};
    *text += length + 1;
    return {start, length};
}

Options read_options(int count, char **arguments) {
    // getopt_long returns these values, as the table has no flag pointers. They run from 0 to 10,
    // clear of its -1 for the end and '?' for a mistake.
    enum { kHeadless, kBlind, kProgram, kUntil, kPad, kPicture, kCapture, kSound, kCard, kLog, kShowHelp };
    static const option known[] = {
        {"headless", no_argument, nullptr, kHeadless},     {"blind", no_argument, nullptr, kBlind},
        {"program", required_argument, nullptr, kProgram}, {"until", required_argument, nullptr, kUntil},
        {"pad", required_argument, nullptr, kPad},         {"picture", required_argument, nullptr, kPicture},
        {"capture", required_argument, nullptr, kCapture}, {"sound", required_argument, nullptr, kSound},
        {"card", required_argument, nullptr, kCard},       {"log", no_argument, nullptr, kLog},
        {"help", no_argument, nullptr, kShowHelp},         {},
    };
    Options options;
    const char *end;
    for (int found; (found = getopt_long(count, arguments, "", known, nullptr)) != -1;)
        switch (found) {
        case kHeadless:
            options.headless = true;
            break;
        case kBlind:
            options.headless = options.blind = true;
            break;
        case kProgram:
            options.program = optarg;
            break;
        case kUntil: {
            end = optarg;
            const std::string program = take_program(&end);
            // `blank` has its own copy of the pointer to the text and sets `end` last, so one
            // variable can serve as both.
            const uint32_t at = blank(end, &end);
            // Nothing may follow the number: 120x is refused.
            if (*end)
                fail("--until takes a number, not %s", optarg);
            // A second plain --until replaces the first, while those with a program are all kept.
            // The empty picture marks an end of the run.
            if (program.empty())
                options.until = at;
            else
                options.later.insert({program, {at, ""}});
            break;
        }
        case kPad:
            options.pad = optarg;
            break;
        case kPicture: {
            end = optarg;
            const std::string program = take_program(&end);
            const uint32_t at = blank(end, &end);
            // The file's name must not be empty: in `later` an empty one would mean the end of the
            // run, not a picture.
            if (*end != ':' || !end[1])
                fail("--picture takes N:FILE.png, not %s", optarg);
            // A multimap, so that one vertical blank can have several pictures.
            if (program.empty())
                options.pictures.emplace(at, end + 1);
            else
                options.later.insert({program, {at, end + 1}});
            break;
        }
        case kCapture:
            // No take_program here: a capture's time has to begin with its number. The first colon
            // after that ends it, and later ones belong to the file's name.
            options.capture_at = blank(optarg, &end);
            if (*end != ':' || !end[1])
                fail("--capture takes N:FILE, not %s", optarg);
            options.capture = end + 1;
            break;
        case kSound:
            options.sound = optarg;
            break;
        case kCard:
            options.card = optarg;
            break;
        case kLog:
            options.log = true;
            break;
        case kShowHelp:
            std::puts(kHelp);
            std::printf("%s%s", kKeyTable, kByPlace);
            std::exit(0);
        default: // getopt has said what is wrong
            std::exit(1);
        }
    // Words that belong to no option are left from optind on.
    if (optind < count)
        fail("%s is no option; --help lists them", arguments[optind]);
    // The map is sorted, so its last entry is the latest picture. One at the very end is allowed:
    // 600 with --until 600. Times in `later` can't be compared yet, as they hang on when their
    // program starts.
    if (options.until && !options.pictures.empty() && options.pictures.rbegin()->first > options.until)
        fail("the picture at %u comes after the end at %u", options.pictures.rbegin()->first, options.until);
    return options;
}
