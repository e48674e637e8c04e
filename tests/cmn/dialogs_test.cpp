// The memory-card dialogs: what they say and do for each state of the card, and that nothing but a sound save
// gets into the game.
#include "console/disc.h"
#include "disc/files.h"
#include "prg/cmn/ccdload.h"
#include "prg/cmn/cfbman.h"
#include "prg/cmn/cik_mccore.h"
#include "prg/cmn/cik_mctex.h"
#include "prg/cmn/cloadlst.h"
#include "prg/cmn/csave.h"
#include "prg/cmn/csystem.h"
#include "prg/cmn/pax_pad.h"
#include "tests/cmn/card.h"
#include "tests/frame.h"
#include "tests/picture.h"
#include <cstring>
#include <map>
#include <random>
#include <sstream>

// Ranges by their places in the file: the first byte, how many there are and how far apart, and how wide one
// is. One from 1 to -1 has all values but 0.
struct Range {
    int at, count, apart, bytes;
    int32_t low, high;
};
static constexpr Range kRanges[] = {
    {0, 1, 0, 4, 0, 5},          // buttons
    {4, 1, 0, 4, 0, 10},         // volume
    {52, 1, 0, 2, 0, 8},         // stage
    {54, 1, 0, 2, -1, 8},        // highest stage cleared
    {56, 2, 8, 4, 0, 2},         // pilots' levels
    {72, 18, 32, 4, 1, -1},      // times
    {72 + 24, 18, 32, 4, 0, 24}, // sense ranks
    {648, 2, 4, 4, 0, 24},       // the same, total
    {664, 126, 32, 4, 1, -1},    // times in the extra mode
    {664 + 24, 126, 32, 4, 0, 24},
    {4696, 30, 4, 4, -1, 20}, // units
    {4816 + 4, 1, 0, 4, 0, 11},
    {4832 + 4, 1, 0, 4, 0, 9}, // force ranks
};

static int value(const std::string &save, const Range &range, int i) {
    const char *const at = &save[size_t(range.at + i * range.apart)];
    int16_t half;
    int32_t word;
    std::memcpy(&half, at, sizeof half);
    std::memcpy(&word, at, sizeof word);
    return range.bytes == 2 ? half : word;
}

static bool in_range(const std::string &save) {
    for (const Range &range : kRanges)
        for (int i = 0; i < range.count; i++)
            if (uint32_t(value(save, range, i)) - uint32_t(range.low) >
                uint32_t(range.high) - uint32_t(range.low))
                return false;
    return true;
}

// A save with something in every field.
static std::string rich_save(uint32_t seed) {
    std::minstd_rand random(seed);
    std::string save(6128, 0);
    for (char &byte : save)
        byte = char(random() >> 8);
    for (const Range &range : kRanges)
        for (int i = 0; i < range.count; i++) {
            const int32_t value = range.low + int32_t(random() % uint32_t(range.high - range.low + 1));
            std::memcpy(&save[size_t(range.at + i * range.apart)], &value, size_t(range.bytes));
        }
    return save;
}

class Dialogs : public CardTest {
protected:
    // Saves that a card or the game can hold: the game's own, the one that it was loaded from, another, one
    // that is too short, one with a rank that doesn't exist, the beginning of one; and none.
    std::map<std::string, std::string> saves = {{"own", rich_save(1)},
                                                {"loaded", rich_save(3)},
                                                {"other", rich_save(2)},
                                                {"stub", "stub"},
                                                {"none", ""}};

    static void SetUpTestSuite() {
        disc_insert(DISC_FOLDER "/campaign.iso");
        CmnInit(1);
        start_frames();
        paxWinGetPointer(0)->flg = kWinOn;
        CmnInitFbMan(1);
        CmnEntryFbArea(0, 300, 0x310000, 0x374000, 0, 0);
        LOAD_ITEM list[] = {{LOAD_TEXTURES, FILE_SA_MC15_XTS, 0}, {LOAD_END, kLoadUnused, kLoadUnused}};
        CmnInitListLoad();
        CmnListLoadB(list);
    }

    void SetUp() override {
        CardTest::SetUp();
        saves["short"] = saves["other"].substr(1);
        saves["spoilt"] = saves["other"];
        saves["spoilt"][72 + 24] = 25;
        saves["zeros"] = std::string(6128, '\0');
        saves["half zeros"] = saves["other"].substr(0, 4096) + std::string(6128 - 4096, '\0');
        set_live("own");
        set_loaded("loaded");
    }

    void set_loaded(const std::string &which) { std::memcpy(CmnCardData, saves[which].data(), 6128); }
    void set_live(const std::string &which) { std::memcpy(CmnSaveData, saves[which].data(), 6128); }
    std::string name(const std::string &bytes) const {
        for (const auto &[name, save] : saves)
            if (save == bytes)
                return name;
        return "something else";
    }
    std::string live() const {
        return name({reinterpret_cast<const char *>(CmnSaveData), sizeof *CmnSaveData});
    }

    // On the card, with the icons that belong to it.
    void put_save(const std::string &save) const {
        std::filesystem::remove_all(folder / kProduct);
        if (save.empty())
            return;
        write(save);
        for (const auto &[name, file] : {std::pair{"icon.sys", FILE_ICON15_SYS},
                                         {"tyvo_def.ico", FILE_TYVO_DEF_ICO},
                                         {"tyvo_cpy.ico", FILE_TYVO_CPY_ICO},
                                         {"tyvo_del.ico", FILE_TYVO_DLI_ICO}}) {
            std::ofstream(folder / kProduct / name);
            std::filesystem::resize_file(folder / kProduct / name, CmnGetCdFileRealSize(file));
        }
    }

    static void frame(uint32_t keys) {
        paxPad[0].trig = keys;
        draw_frame(CikMCARD_main);
    }

    // What is on the sheet: "save?Y" is a question with yes chosen.
    static std::string shown() {
        static const std::map<std::string, const char *> words = {
            {"sa_mc_02", "formatting"}, {"sa_mc_03", "load?"},    {"sa_mc_04", "damaged"},
            {"sa_mc_05", "no-save"},    {"sa_mc_06", "unloaded"}, {"sa_mc_07", "loading"},
            {"sa_mc_08", "loaded"},     {"sa_mc_09", "save?"},    {"sa_mc_10", "format?"},
            {"sa_mc_11", "unsaved"},    {"sa_mc_12", "replace?"}, {"sa_mc_13", "saving"},
            {"sa_mc_14", "saved"},      {"sa_mc_17", "no-card"},  {"sa_mc_18", "N"},
            {"sa_mc_19", "Y"},          {"sa_mc_20", "no-room"},  {"sa_mc_21", "check"},
            {"sa_mc_22", "loaded"},     {"sa_mc_24", "!"},        {"sa_mc_27", "unformatted"},
            {"sa_mc_30", "/next"},      {"sa_mc_31", "go-on?"},   {"sa_mc_32", "/without-saving"},
            {"sa_mc_33", "/options"},   {"sa_mc_34", "/play"},    {"sa_mc_35", "saved"},
            {"sa_mc_36", "no-room"},
        };
        std::string text;
        for (const char *line : {"mswin1", "mswin2"})
            if (const IK_MCSprite3D_tag *sprite = _ik_mcSearchSprite3D(line))
                for (const IK_MCTextureINFO_tag &t : ikstMCTexInfo)
                    if (CmnGetXtsTex0(t.bmpName, 1, 0) == sprite->prim->tex)
                        text += words.at(t.bmpName);
        return text;
    }

    // Follows a dialog: messages as they appear, the keys O START < > that the player presses, and what
    // happens to the card: -card +card.
    static std::string follow(const std::string &script) {
        static const std::map<std::string, uint32_t> keys = {
            {"O", PAD_CIRCLE}, {"START", PAD_START}, {"<", PAD_LEFT}, {">", PAD_RIGHT}};
        std::istringstream words(script);
        std::string last;
        for (std::string word; words >> word;)
            if (const auto key = keys.find(word); key != keys.end()) {
                frame(key->second);
                last = shown();
            } else if (word == "-card" || word == "+card") {
                put_in_card(machine::panel(), word == "-card" ? kNoCard : kGoodCard);
            } else {
                for (int i = 0; i < 60 && shown() != word && shown() == last; i++)
                    frame(0);
                if (shown() != word)
                    return shown() + " in place of " + word;
                last = word;
            }
        for (int i = 0; i < 60 && !CikMCARD_check(); i++)
            frame(0);
        return CikMCARD_check() ? "" : "it doesn't end, but shows " + shown();
    }
};

struct Dialog {
    const char *opened_as;
    int (*start)();
};
static const Dialog kSave = {"option", CikMCARD_save}, kAutoSave = {"result", CikMCARD_autosave},
                    kOptionsSave = {"option", CikMCARD_autosave},
                    kLeavingSave = {"op_auto", CikMCARD_autosave}, kLoad = {"option", CikMCARD_load},
                    kAutoLoad = {"normal", CikMCARD_autoload};
constexpr CardKind kGood = kGoodCard, kNone = kNoCard, kRaw = kUnformattedCard, kFull = kFullCard;

TEST_F(Dialogs, SayAndDoForEachState) {
    const struct {
        Dialog dialog;
        CardKind card;
        const char *before; // the save on the card
        const char *script;
        int code;          // what closing the dialog gives
        const char *after; // the save on the card
    } rows[] = {
        {kSave, kGood, "none", "save?Y O check! saving! saved O", 1, "own"},
        {kSave, kGood, "none", "save?Y > save?N < save?Y > save?N O", 0, "none"},
        {kSave, kGood, "other", "save?Y O check! replace?N < replace?Y O saving! saved START", 1, "own"},
        {kSave, kGood, "other", "save?Y O check! replace?N O save?N O", 0, "other"},
        {kSave, kGood, "loaded", "save?Y O check! replace?Y O saving! saved O", 1, "own"},
        {kSave, kGood, "short", "save?Y O check! replace?N < O saving! saved O", 1, "own"},
        {kSave, kNone, "none", "save?Y O check! no-card/next O go-on?/options START", 0, "none"},
        {kSave, kNone, "none", "save?Y O check! no-card/next +card check! saving! saved O", 1, "own"},
        {kSave, kNone, "none", "save?Y O check! no-card/next O go-on?/options +card check! saving! saved O",
         1, "own"},
        {kSave, kRaw, "other", "save?Y O check! format?N < O formatting! check! saving! saved O", 1, "own"},
        {kSave, kRaw, "other", "save?Y O check! format?N O save?N O", 0, "other"},
        {kSave, kFull, "none", "save?Y O check! no-room/next O save?Y > O", 0, "none"},
        {kSave, kFull, "other", "save?Y O check! replace?N < O saving! saved O", 1, "own"},
        {kSave, kFull, "stub", "save?Y O check! replace?N < O saving! no-room/next O save?Y > O", 0, "stub"},
        {kAutoSave, kGood, "none", "check! saving! saved", 1, "own"},
        {kAutoSave, kGood, "loaded", "check! saving! saved", 1, "own"},
        {kAutoSave, kGood, "other", "check! replace?N O save?N O", 0, "other"},
        {kAutoSave, kGood, "other", "check! replace?N < O saving! saved", 1, "own"},
        {kAutoSave, kGood, "short", "check! replace?N O save?N O", 0, "short"},
        {kAutoSave, kNone, "none", "check! no-card/next O go-on?/without-saving START", 0, "none"},
        {kAutoSave, kNone, "loaded", "check! no-card/next +card check! saving! saved", 1, "own"},
        {kAutoSave, kNone, "other", "check! no-card/next +card check! replace?N O save?N O", 0, "other"},
        {kAutoSave, kRaw, "other", "check! format?N < O formatting! check! saving! saved", 1, "own"},
        {kAutoSave, kRaw, "other", "check! format?N O save?N O", 0, "other"},
        {kAutoSave, kFull, "none", "check! no-room/next O save?Y > O", 0, "none"},
        {kAutoSave, kFull, "loaded", "check! saving! saved", 1, "own"},
        {kOptionsSave, kGood, "none", "check! saving! saved O", 1, "own"},
        {kOptionsSave, kGood, "other", "check! replace?N O save?N O", 0, "other"},
        {kOptionsSave, kNone, "none", "check! no-card/next O go-on?/options START", 0, "none"},
        {kLeavingSave, kGood, "none", "check! saving! saved", 1, "own"},
        {kLeavingSave, kNone, "none", "check! no-card/next O go-on?/options START", 0, "none"},
        {kLoad, kGood, "other", "load?Y O check! loading! loaded O", 1, "other"},
        {kLoad, kGood, "other", "load?Y > load?N O", 0, "other"},
        {kLoad, kGood, "none", "load?Y O check! no-save O load?Y > O", 0, "none"},
        {kLoad, kGood, "short", "load?Y O check! damaged O load?Y > O", 0, "short"},
        {kLoad, kGood, "spoilt", "load?Y O check! loading! damaged O unloaded O load?Y > O", 0, "spoilt"},
        {kLoad, kGood, "zeros", "load?Y O check! loading! damaged O unloaded O load?Y > O", 0, "zeros"},
        {kLoad, kGood, "half zeros", "load?Y O check! loading! damaged O unloaded O load?Y > O", 0,
         "half zeros"},
        {kLoad, kNone, "other", "load?Y O check! no-card O go-on?/options START", 0, "other"},
        {kLoad, kNone, "other", "load?Y O check! no-card +card check! loading! loaded O", 1, "other"},
        {kLoad, kRaw, "other", "load?Y O check! no-save O load?Y > O", 0, "other"},
        {kLoad, kFull, "other", "load?Y O check! loading! loaded O", 1, "other"},
        {kAutoLoad, kGood, "other", "check! loading! loaded", 1, "other"},
        {kAutoLoad, kGood, "none", "check!", 0, "none"},
        {kAutoLoad, kGood, "short", "check! damaged/play START", 0, "short"},
        {kAutoLoad, kGood, "spoilt", "check! loading! damaged O unloaded/play START", 0, "spoilt"},
        {kAutoLoad, kNone, "other", "check! no-card/next O go-on?/play START", 0, "other"},
        {kAutoLoad, kNone, "other", "check! no-card/next +card check! loading! loaded", 1, "other"},
        {kAutoLoad, kRaw, "other", "check!", 0, "other"},
        {kAutoLoad, kFull, "none", "check! no-room/play START", 0, "none"},
        {kAutoLoad, kFull, "other", "check! loading! loaded", 1, "other"},
        // Another card comes in while something is asked or told about the first, and circle is pressed at
        // once: it is checked, and asked about anew.
        {kSave, kGood, "other", "save?Y O check! replace?N < +card O check! replace?N O save?N O", 0,
         "other"},
        {kSave, kRaw, "other", "save?Y O check! format?N < +card O check! replace?N O save?N O", 0, "other"},
        {kSave, kFull, "none", "save?Y O check! no-room/next +card O check! saving! saved O", 1, "own"},
        {kAutoSave, kGood, "other", "check! replace?N < +card O check! replace?N O save?N O", 0, "other"},
        {kAutoSave, kRaw, "other", "check! format?N < +card O check! replace?N O save?N O", 0, "other"},
        {kAutoSave, kRaw, "loaded", "check! format?N < +card O check! saving! saved", 1, "own"},
        {kLoad, kRaw, "other", "load?Y O check! no-save +card O check! loading! loaded O", 1, "other"},
        {kLoad, kGood, "spoilt",
         "load?Y O check! loading! damaged +card O check! loading! damaged O unloaded "
         "+card O check! loading! damaged O unloaded O load?Y > O",
         0, "spoilt"},
        {kAutoLoad, kFull, "none", "check! no-room/play +card START check!", 0, "none"},
        // Swapped while the dialog checks, while it works, or pulled out in the middle.
        {kAutoSave, kGood, "loaded", "check! +card saving! saved", 1, "own"},
        {kAutoLoad, kGood, "other", "check! +card loading! loaded", 1, "other"},
        {kSave, kGood, "other",
         "save?Y O check! replace?N < O saving! +card unsaved O check! replace?N O save?N O", 0, "other"},
        {kLoad, kGood, "other", "load?Y O check! loading! +card no-card check! loading! loaded O", 1,
         "other"},
        {kSave, kGood, "other", "save?Y O check! replace?N -card no-card/next O go-on?/options START", 0,
         "other"},
        {kSave, kRaw, "none",
         "save?Y O check! format?N < O formatting! -card unformatted O check! no-card/next O go-on?/options "
         "START",
         0, "none"},
    };
    for (const auto &row : rows) {
        SCOPED_TRACE(std::string(row.before) + " on card " + std::to_string(row.card) + ": " + row.script);
        put_save(saves[row.before]);
        set_live("own");
        set_loaded("loaded");
        have_card(row.card);
        CikMCARD_open(row.dialog.opened_as, 1);
        EXPECT_EQ(row.dialog.start(), 1);
        EXPECT_EQ(row.dialog.start(), 0) << "one at a time";
        EXPECT_EQ(follow(row.script), "");
        EXPECT_EQ(CikMCARD_close(), row.code);
        EXPECT_EQ(name(read(save)), row.after);
        const bool loads = row.dialog.start == CikMCARD_load || row.dialog.start == CikMCARD_autoload;
        EXPECT_EQ(live(), loads && row.code ? row.before : "own");
    }
}

// Whoever has begun anew, and hasn't saved that, may still save his options. If he has kept the old story, no
// later save replaces it without a question. Whoever has merely not saved his own goes on as before.
TEST_F(Dialogs, KeepAStoryThatHasComeFurther) {
    const auto save_by_itself = [](const Dialog &dialog, const std::string &script) {
        CikMCARD_open(dialog.opened_as, 1);
        dialog.start();
        EXPECT_EQ(follow(script), "") << dialog.opened_as;
        CikMCARD_close();
    };
    for (const Dialog &dialog : {kOptionsSave, kLeavingSave}) {
        CmnCardData->story.current_stage = 8;
        put_save({reinterpret_cast<const char *>(CmnCardData), sizeof *CmnCardData});
        *CmnSaveData = *CmnCardData;
        for (const uint16_t stage : {8, 0, 8}) { // The last stage leads back to 0.
            CmnSaveData->story.current_stage = stage;
            CmnSaveData->system.mono ^= 1;
            save_by_itself(dialog, std::string("check! saving! saved") +
                                       (dialog.opened_as == kOptionsSave.opened_as ? " O" : ""));
        }
        save_by_itself(kSave, "save?Y O check! replace?Y > O save?N O");
        save_by_itself(kAutoSave, "check! saving! saved");
        const std::string kept = read(save);
        CmnSaveData->story.current_stage = 1;
        save_by_itself(dialog, "check! replace?N O save?N O");
        save_by_itself(kAutoSave, "check! replace?N O save?N O");
        EXPECT_EQ(read(save), kept);
        set_loaded("loaded");
    }
}

// A no to saving a new story holds until that has caught up: whoever presses circle after his next win, as
// always, must lose neither the story that he has kept nor, later on, the new one.
TEST_F(Dialogs, OfferNoWhileAStoryThatWasKeptIsAhead) {
    struct Win {
        uint16_t stage;
        const char *script;
    };
    CmnCardData->story.current_stage = 8;
    put_save({reinterpret_cast<const char *>(CmnCardData), sizeof *CmnCardData});
    CikMCARD_open("result", 1);
    for (const Win &win : {Win{1, "save?Y > save?N O"}, Win{7, "save?Y O check! replace?N O save?N O"},
                           Win{8, "save?Y O check! replace?Y O saving! saved O"}, Win{1, "save?Y > save?N O"},
                           Win{2, "save?Y O check! replace?N < replace?Y O saving! saved O"},
                           Win{3, "save?Y O check! replace?Y O saving! saved O"}}) {
        CmnSaveData->story.current_stage = win.stage;
        CikMCARD_save();
        EXPECT_EQ(follow(win.script), "") << win.stage << ": " << win.script;
    }
    CikMCARD_close();
}

// A save that came onto the card in any other way is somebody's campaign.
TEST_F(Dialogs, ReplaceOnlyWhatWasLoadedOrWrittenWithoutAsking) {
    put_save(saves["other"]);
    CikMCARD_open("result", 1);
    CikMCARD_autoload();
    EXPECT_EQ(follow("check! loading! loaded"), "");
    for (const char *played : {"own", "loaded"}) {
        set_live(played);
        CikMCARD_autosave();
        EXPECT_EQ(follow("check! saving! saved"), "");
        EXPECT_EQ(name(read(save)), played);
    }
    put_save(saves["own"]);
    CikMCARD_autosave();
    EXPECT_EQ(follow("check! replace?N O save?N O"), "");
    EXPECT_EQ(name(read(save)), "own");
    CikMCARD_close();
}

TEST_F(Dialogs, TryAFolderAgainThatCouldNotBeWritten) {
    const std::filesystem::path obstacle = folder / kProduct / ("." + std::string(kProduct) + ".new");
    std::filesystem::create_directories(obstacle);
    have_card(kGoodCard);
    CikMCARD_open("result", 1);
    CikMCARD_save();
    EXPECT_EQ(follow("save?Y O check! saving! unsaved"), "it doesn't end, but shows unsaved");
    EXPECT_EQ(machine::panel().card_fault, uint32_t{EISDIR});
    EXPECT_EQ(follow("O check! save?Y"), "it doesn't end, but shows save?Y") << "here the player can leave";
    std::filesystem::remove(obstacle);
    EXPECT_EQ(follow("O check! saving! saved O"), "");
    EXPECT_EQ(CikMCARD_close(), 1);
    EXPECT_EQ(name(read(save)), "own");
    EXPECT_EQ(machine::panel().card_fault, 0u);
}

TEST_F(Dialogs, GiveUpOnASaveThatCannotBeRead) {
    put_save(saves["other"]);
    CikMCARD_open("normal", 1);
    ASSERT_EQ(mmrOpenFile(0, 0, "letter.txt", MMR_READ), 0); // no other file can be opened now
    CikMCARD_autoload();
    EXPECT_EQ(follow("check! loading! damaged O unloaded/play START"), "");
    EXPECT_EQ(CikMCARD_close(), 0);
    EXPECT_EQ(live(), "own");
}

// A thousand times one value of a rich save is changed, and the game started with it.
TEST_F(Dialogs, TakeOnlySoundSaves) {
    std::minstd_rand random(3);
    int loaded = 0;
    CikMCARD_open("normal", 1);
    for (int i = 0; i < 1000; i++) {
        std::string changed = saves["other"];
        const Range &range = kRanges[random() % std::size(kRanges)];
        const int place =
            i % 4 ? range.at + int(random() % range.count) * range.apart : int(random() % 1532) * 4;
        const int32_t values[] = {range.low - 1, range.low, range.high, range.high + 1, int32_t(random())};
        std::memcpy(&changed[size_t(place)], &values[random() % std::size(values)], range.bytes);
        write(changed);
        set_live("own");
        CikMCARD_autoload();
        for (int frame = 0; frame < 200 && !CikMCARD_check(); frame++) {
            paxPad[0].trig = PAD_START;
            _ik_mcAutoLoad(&ikstMCEnv);
        }
        ASSERT_TRUE(CikMCARD_check());
        const std::string now(reinterpret_cast<const char *>(CmnSaveData), 6128);
        ASSERT_EQ(ikstMCEnv.endStatus, in_range(changed)) << place;
        ASSERT_EQ(now, in_range(changed) ? changed : saves["own"]) << place;
        loaded += ikstMCEnv.endStatus;
    }
    CikMCARD_close();
    EXPECT_GT(loaded, 300);
    EXPECT_LT(loaded, 700);
}

TEST_F(Dialogs, Pictures) {
    constexpr int kWide = 336, kHigh = 144, kX = 88, kY = 88; // each, with some of what is round it
    static uint32_t sheets[4 * kHigh][kWide];
    int row = 0;
    for (const Dialog &dialog : {kSave, kLoad, kAutoSave, kAutoLoad}) {
        have_card(dialog.start == CikMCARD_autoload ? kNoCard : kGoodCard);
        CikMCARD_open(dialog.opened_as, 1);
        dialog.start();
        for (int i = 0; i < 40; i++)
            frame(0);
        const gs::Picture &picture = show_frame(CikMCARD_main);
        for (int y = 0; y < kHigh; y++)
            std::copy_n(&picture.pixel[(kY + y) * picture.width + kX], kWide, sheets[row++]);
        CikMCARD_close();
    }
    expect_picture("dialogs", kWide, 4 * kHigh, sheets[0], kDrawnWithDisc);
}
