/*
 * Reads timed pad input from a text file and tells what is held, or which card goes in, at a
 * moment. read_pad_file makes pad lines and card lines, and sorts the pad lines by vertical blank,
 * which hands_at needs for its search. change_card goes through the cards in the file's order.
 * pad_line writes a hand as such a line, with the names that the reader knows.
 */
#include "room/padfile.h"
#include <algorithm>
#include <cerrno>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <unistd.h>

static const char *const kButtonNames[kButtons] = {"l2",    "r2",     "l1",     "r1",  "triangle", "circle",
                                                   "cross", "square", "select", "l3",  "r3",       "start",
                                                   "up",    "right",  "down",   "left"};
static const char *const kStickNames[kSticks] = {"rx", "ry", "lx", "ly"};
static const char *const kCardNames[] = {"absent", "swapped", "unformatted", "full", "usual"};
constexpr size_t kUsualCard = 4; // The others are as in CardKind.

// The whole text has to be the number: 0.5 passes, 0.5x and +1 don't. The value may have been
// written to even when this returns false.
template <class T> static bool number(const std::string &text, T *value) {
    std::istringstream stream(text);
    return stream >> *value && stream.peek() == EOF && text[0] != '+';
}

// Gives N when the name is not in the table, so callers compare with the table's size.
template <size_t N> static size_t find(const char *const (&names)[N], const std::string &name) {
    return size_t(std::find(names, names + N, name) - names);
}

static bool read_word(std::string word, PadLine *line, bool *second_pad) {
    Hand *hand = line->hands;
    if (word.compare(0, 2, "2:") == 0) {
        *second_pad = true;
        word.erase(0, 2);
        ++hand;
    }
    // Without "=", the whole word is the name and the value stays 1. That does for a button, but a
    // stick needs its value: "cross" is good, "lx" is not.
    const size_t sign = word.find('=');
    const std::string name = word.substr(0, sign);
    float value = 1;
    if (sign != word.npos && !number(word.substr(sign + 1), &value))
        return false;
    if (const size_t button = find(kButtonNames, name); button != kButtons) {
        hand->button[button] = value;
        return value >= 0 && value <= 1;
    }
    const size_t stick = find(kStickNames, name);
    if (stick == kSticks || sign == word.npos)
        return false;
    hand->stick[stick] = value;
    return value >= -1 && value <= 1;
}

std::string read_pad_file(const std::string &file, const std::string &programs, PadFile *to) {
    std::ifstream stream(file);
    if (!stream)
        return file + ": " + std::strerror(errno);
    // A directory can be opened as a stream on Linux and then gives no lines, so it would pass for
    // an empty file.
    if (std::filesystem::is_directory(file))
        return file + ": " + std::strerror(EISDIR);
    std::string text;
    for (int line_number = 1; std::getline(stream, text); ++line_number) {
        const std::string place = file + ":" + std::to_string(line_number) + ": ";
        std::istringstream words(text.substr(0, text.find('#')));
        PadLine line;
        std::string word;
        if (!(words >> line.program))
            continue;
        if (const size_t slash = line.program.find('/'); slash != std::string::npos) {
            const std::string start = line.program.substr(slash + 1);
            if (start.starts_with('-') || !number(start, &line.start) || line.start == 0)
                return place + "starts are counted from 1, not " + line.program;
            line.program.erase(slash);
        }
        if (access((programs + "/" + line.program).c_str(), X_OK) != 0)
            return place + "there is no program " + line.program;
        // The minus is tested apart, since a stream reads -1 into an unsigned number without
        // complaint and wraps it round.
        if (!(words >> word) || word[0] == '-' || !number(word, &line.blank))
            return place + "after the program comes a vertical blank, not " +
                   (word.empty() ? "nothing" : word);
        bool card = false, held = false;
        while (words >> word)
            if (word == "card" && words >> word && find(kCardNames, word) != std::size(kCardNames)) {
                const size_t which = find(kCardNames, word);
                to->cards.push_back(
                    {Moment(line), which == kUsualCard ? kGoodCard : CardKind(which), which != kUsualCard});
                card = true;
            } else if (read_word(word, &line, &to->second_pad)) {
                held = true;
            } else {
                return place + "unknown word " + word;
            }
        // A line with only cards must not become a pad line, as that would let go of all that is
        // held. A line with nothing after its time does become one, for just that purpose.
        if (held || !card)
            to->lines.push_back(line);
    }
    // Stable, so that of two lines for the same blank the later one in the file stays behind the
    // other, and hands_at finds it first.
    std::stable_sort(to->lines.begin(), to->lines.end(),
                     [](const PadLine &a, const PadLine &b) { return a.blank < b.blank; });
    return {};
}

// Nine digits bring any float back exactly. A button at 1 is written as its bare name, and
// whatever is at 0 is left out.
std::string pad_line(const Moment &from, const Hand &hand) {
    std::ostringstream line;
    line.precision(9);
    line << from.program;
    if (from.start)
        line << '/' << from.start;
    line << ' ' << from.blank;
    for (int i = 0; i < kButtons; ++i)
        if (hand.button[i] == 1)
            line << ' ' << kButtonNames[i];
        else if (hand.button[i] > 0)
            line << ' ' << kButtonNames[i] << '=' << hand.button[i];
    for (int i = 0; i < kSticks; ++i)
        if (hand.stick[i] != 0)
            line << ' ' << kStickNames[i] << '=' << hand.stick[i];
    return line.str();
}

// A line with start 0 holds for each start of its program.
static bool is_for(const Moment &line, const Moment &now) {
    return (line.start == 0 || line.start == now.start) && line.program == now.program;
}

// Goes back from the last line that is not after `now` to the nearest one that fits. With lines at
// 10 and 50, blank 30 gets the one at 10. A line replaces both hands whole; without one, nothing
// is held.
void hands_at(const PadFile &file, const Moment &now, Hand (&hands)[2]) {
    hands[0] = hands[1] = {};
    for (auto line = std::ranges::upper_bound(file.lines, now.blank, {}, &PadLine::blank);
         line != file.lines.begin();)
        if (is_for(*--line, now)) {
            std::copy(line->hands, line->hands + 2, hands);
            return;
        }
}

void change_card(const PadFile &file, const Moment &now, Panel &panel) {
    // A card acts only at its very blank, so this has to be called for each one. A line for blank
    // 0 acts at 1.
    for (const CardLine &line : file.cards)
        if (std::max(line.blank, 1u) == now.blank && is_for(line, now))
            put_in_card(panel, line.kind, line.other);
}
