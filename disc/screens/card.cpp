// The memory-card dialogs: a sheet with one or two lines, and their words.
#include "disc/paint/screen.h"
#include "prg/cmn/cik_mctex.h"
#include <cstring>

namespace {
struct Message {
    const char *key; // of its first piece
    const char *words;
};
} // namespace
static const Message kMessages[] = {
    {"sa_mc_02", "Formatting the memory card ..."},
    {"sa_mc_03", "Load your saved game?"},
    {"sa_mc_04", "The saved game on this card\nis damaged."},
    {"sa_mc_05", "There is no saved game\non this card."},
    {"sa_mc_06", "Nothing was loaded.\nThe game goes on as it was."},
    {"sa_mc_07", "Loading ..."},
    {"sa_mc_08", "Your game is loaded."},
    {"sa_mc_09", "Save your game?"},
    {"sa_mc_10", "This memory card is not formatted.\nFormat it now?"},
    {"sa_mc_11", "The game could not be saved."},
    {"sa_mc_12", "Replace the saved game\non this card?"},
    {"sa_mc_13", "Saving ..."},
    {"sa_mc_14", "Your game is saved."},
    {"sa_mc_17", "There is no memory card in slot 1."},
    {"sa_mc_20", "There is not enough room\non the memory card."},
    {"sa_mc_21", "Checking the memory card in slot 1 ..."},
    {"sa_mc_22", "Your game is loaded."},
    {"sa_mc_24", "Leave the card in and the power on."},
    {"sa_mc_27", "The card could not\nbe formatted."},
    {"sa_mc_31", "Go on without a memory card?\nTo use one, put it into slot 1 now."},
    {"sa_mc_35", "Your game is saved."},
    {"sa_mc_36", "There is not enough room\non the memory card to save a game."},
};
// Second lines that say what a button does.
static const Message kButtons[] = {
    {"sa_mc_32", "Go on without saving"},
    {"sa_mc_33", "Back to the menu"},
    {"sa_mc_34", "Go on without loading"},
};

Bytes make(const std::string &) {
    std::vector<Texture> set;
    const auto add = [&](const Painting &screen, const char *key) {
        int first = 0;
        while (std::strcmp(ikstMCTexInfo[first].bmpName, key) != 0)
            if (++first == kMCTextures)
                refuse("the dialogs know no picture %s", key);
        for (int i = first;
             i < kMCTextures && std::strncmp(ikstMCTexInfo[i].bmpName, key, std::strlen(key)) == 0; i++) {
            const IK_MCTextureINFO_tag &t = ikstMCTexInfo[i];
            set.push_back({t.bmpName, 4, cut(screen, int(t.x), int(t.y), int(t.w), int(t.h)), "card"});
        }
    };
    // The width that all pieces of a message have together, and its top.
    const auto room = [](const char *key) {
        double wide = 0, top = 0;
        for (const IK_MCTextureINFO_tag &t : ikstMCTexInfo)
            if (std::strncmp(t.bmpName, key, std::strlen(key)) == 0)
                wide += t.w, top = t.y;
        return Point{wide, top};
    };

    // The sheet holds the hint as well: a second line covers it, and where there is none, the dialog waits
    // for that button.
    const Painting hint = screen([](cairo_t *c) {
        sheet(c);
        hints(c, kSheetX + kPadding, kSheetY + down(64) + 35, {{kCircle, "Next"}}, kNight);
    });
    add(hint, "sa_mc_01");
    add(hint, "sa_mc_30");
    for (const Message &m : kMessages)
        add(screen([&](cairo_t *c) {
                sheet(c);
                const Point r = room(m.key);
                const double first = down(r.y) + 25, apart = 17;
                if (paragraph(c, kSheetX + kPadding, first, m.words, kSentence, kNight, r.x - kPadding - 4,
                              apart) > first + apart)
                    refuse("%s: more than two lines", m.key);
            }),
            m.key);
    for (const Message &m : kButtons)
        add(screen([&](cairo_t *c) {
                sheet(c);
                const double x = kSheetX + kPadding, base = down(room(m.key).y) + 35;
                text(c, x + text(c, x, base, "START", kHint, kNight) + 8, base, m.words, kHint, kNight);
            }),
            m.key);

    // 18: yes and no as they are when the other one is chosen; 19: each as the chosen one.
    for (const bool chosen : {false, true})
        add(screen([&](cairo_t *c) {
                sheet(c);
                sheet_choices(c, chosen, chosen);
            }),
            chosen ? "sa_mc_19" : "sa_mc_18");
    return texture_set(set);
}
