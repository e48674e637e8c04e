// The memory card as the game's access layer sees it, and what is on it after a crash.
#include "tests/cmn/card.h"
#include <csignal>
#include <cstring>
#include <fcntl.h>
#include <functional>
#include <sys/file.h>
#include <sys/ptrace.h>
#include <sys/wait.h>

namespace fs = std::filesystem;

// The card of CardTest with one complete save to put on it: the description in icon_sys, three
// icons and a block of data. It is set up anew for every test, which so starts from a good card
// without a save folder.
class Card : public CardTest {
protected:
    static constexpr int kSize = 6128;
    MMR_ICON_SYS icon_sys = {};
    char icon[3][1500] = {};
    MMR_SAVE_INFO info = {
        &icon_sys, {{icon[0], 1500, "view.ico"}, {icon[1], 1024, "copy.ico"}, {icon[2], 1, "del.ico"}}};
    // Every byte differs between the two, so a file that mixes them equals neither.
    // KilledSaveLeavesTheOldOrTheNewFile rests on that.
    std::string old = std::string(kSize, 'o'), fresh = std::string(kSize, 'f');

    void SetUp() override {
        CardTest::SetUp();
        std::strcpy(icon_sys.FnameCopy, "copy.ico");
        std::strcpy(icon_sys.FnameDel, "del.ico");
    }

    // Lists the set's files with their sizes in a fixed order and leaves out absent ones. A file
    // by another name goes unseen.
    std::string files() const {
        std::string names;
        for (const char *name : {"icon.sys", kProduct, "view.ico", "copy.ico", "del.ico"})
            if (fs::exists(folder / kProduct / name))
                names +=
                    std::string(name) + ":" + std::to_string(fs::file_size(folder / kProduct / name)) + " ";
        return names;
    }
};

TEST_F(Card, AnswersForEachState) {
    const struct {
        CardKind kind;
        int check, insert, formatted, exists, room, format, save, load;
    } cases[] = {
        {kGoodCard, 1, 1, 1, -4, 1, 1, 1, 1},
        {kNoCard, 0, 0, 0, -253, 0, -253, -253, -253},
        {kUnformattedCard, 1, 1, 0, -2, 0, 1, 1, 1},
        {kFullCard, 1, 1, 1, -4, 0, 1, -3, -4},
    };
    // The calls build on one another: the save follows the format, so an unformatted card, which
    // answers -2 before, takes it with 1 and the load finds it. On the full card the format
    // succeeds but the save gives -3, so the load has no file and gives -4.
    for (const auto &is : cases) {
        have_card(is.kind);
        // Neither 0 nor 1, so an answer that was never written shows.
        int insert = 9, formatted = 9;
        EXPECT_EQ(mmrCardCheck(0, 0, &insert, &formatted), is.check) << is.kind;
        EXPECT_EQ(insert, is.insert) << is.kind;
        EXPECT_EQ(formatted, is.formatted) << is.kind;
        EXPECT_EQ(mmrFileExist(0, 0, kSize), is.exists) << is.kind;
        EXPECT_EQ(mmrFreeArea(0, 0, &info, kSize), is.room) << is.kind;
        EXPECT_EQ(mmrCardFormat(0, 0), is.format) << is.kind;
        EXPECT_EQ(mmrSaveData(0, 0, &info, old.data(), kSize), is.save) << is.kind;
        std::string loaded(kSize, ' ');
        EXPECT_EQ(mmrLoadData(0, 0, loaded.data(), kSize), is.load) << is.kind;
        EXPECT_EQ(loaded == old, is.load == 1) << is.kind;
        fs::remove_all(folder / kProduct);
    }
    int insert, formatted;
    EXPECT_EQ(mmrCardCheck(0, 1, &insert, &formatted), 0) << "the other slots are empty";
    EXPECT_EQ(mmrCardCheck(3, 0, &insert, &formatted), 0);
}

TEST_F(Card, IsNoticedWhenItIsAnotherOne) {
    mmrGetCardType(0, 0);
    // The first round replaces a good card by a good one: putting one in counts as a change even
    // when the kind stays the same. The next access reports it with -1, or -2 for an unformatted
    // card, while mmrCardCheck answers 1 straight away.
    for (const CardKind kind : {kGoodCard, kUnformattedCard}) {
        const int code = kind == kGoodCard ? -1 : -2;
        put_in_card(machine::panel(), kind);
        EXPECT_EQ(mmrFileExist(0, 0, kSize), code);
        EXPECT_EQ(mmrGetCardType(0, 0), 2);
        put_in_card(machine::panel(), kind);
        int insert, formatted;
        EXPECT_EQ(mmrCardCheck(0, 0, &insert, &formatted), 1);
        EXPECT_EQ(insert, 1);
        EXPECT_EQ(formatted, kind == kGoodCard);
    }
}

TEST_F(Card, HoldsTheWholeSetOfFiles) {
    const std::string all = "icon.sys:964 BISLPS-48217:6128 view.ico:1500 copy.ico:1024 del.ico:1 ";
    ASSERT_EQ(mmrSaveData(0, 0, &info, old.data(), kSize), 1);
    EXPECT_EQ(files(), all);
    EXPECT_EQ(read(folder / kProduct / "icon.sys").substr(260, 8), "view.ico");

    // Another time only the save is written, and what is missing or has another size.
    std::ofstream(folder / kProduct / "icon.sys") << std::string(964, 'i');
    // icon.sys has the right size with strange contents, copy.ico has 5 bytes in place of 1024 and
    // del.ico is gone. The save has to mend the last two; the 'i' at 260 shows that it passed over
    // the first.
    std::ofstream(folder / kProduct / "copy.ico") << "short";
    fs::remove(folder / kProduct / "del.ico");
    ASSERT_EQ(mmrSaveData(0, 0, &info, fresh.data(), kSize), 1);
    EXPECT_EQ(files(), all);
    EXPECT_EQ(read(save), fresh);
    EXPECT_EQ(read(folder / kProduct / "icon.sys")[260], 'i');

    // Without icons of their own, the first stands for the others.
    fs::remove_all(folder / kProduct);
    info.SaveIcons.Copy.Data = nullptr;
    info.SaveIcons.Delete.Size = 0;
    ASSERT_EQ(mmrSaveData(0, 0, &info, old.data(), kSize), 1);
    EXPECT_EQ(files(), "icon.sys:964 BISLPS-48217:6128 view.ico:1500 ");
    EXPECT_STREQ(icon_sys.FnameDel, "view.ico");

    info.SaveIcons.Browse.Filename[0] = 0;
    EXPECT_EQ(mmrSaveData(0, 0, &info, old.data(), kSize), 0);
}

TEST_F(Card, RoomIsCountedInClusters) {
    // 1 + view 2 + copy 1 + delete 1, 3 for the names, 2 to spare; then the data.
    const int free = mmrGetCardFree(0, 0);
    // The sum above is 10 clusters. With 100 free, 90 * 1024 = 92160 bytes fill the rest exactly;
    // one byte more would begin another cluster.
    EXPECT_EQ(mmrFreeArea(0, 0, &info, (free - 10) * 1024), 1);
    EXPECT_EQ(mmrFreeArea(0, 0, &info, (free - 10) * 1024 + 1), 0);
}

TEST_F(Card, WrongSizesAndArguments) {
    write(old.substr(1));
    std::string data = fresh;
    EXPECT_EQ(mmrFileExist(0, 0, kSize), -250);
    EXPECT_EQ(mmrLoadData(0, 0, data.data(), kSize), -250);
    EXPECT_EQ(data, fresh);
    EXPECT_EQ(mmrOpenFile(0, 0, "", 1), -4);
    EXPECT_EQ(mmrOpenFile(0, 0, "a", 0x204), -252);
    EXPECT_EQ(mmrOpenFile(0, 0, "/none", 1), -254);
    EXPECT_EQ(mmrCloseFile(-1), -5);
    int size = 0;
    EXPECT_EQ(mmrReadFile(0, data.data(), &size), -252);
    EXPECT_EQ(mmrChangeDirectory(0, 0, "/../.."), 0);
    EXPECT_EQ(mmrOpenFile(0, 0, "../letter.txt", 1), 0) << "above the card's root is the root";
    EXPECT_EQ(mmrCloseFile(0), 0);
}

TEST_F(Card, ListsGoOnWhereTheyEnded) {
    // f10 to f29 have two digits so that the order of names is that of numbers. The first 16 end
    // with f25; going on from entry 16 leaves f26 to f29, four.
    for (int i = 0; i < 20; i++)
        std::ofstream(folder / ("f" + std::to_string(10 + i)));
    McEntry list[16];
    EXPECT_EQ(mmrGetEntryList(0, 0, "/f*", 0, 16, list), 16);
    EXPECT_STREQ(list[15].EntryName, "f25");
    EXPECT_EQ(mmrGetEntryList(0, 0, "/f*", 16, 16, list), 4);
    EXPECT_STREQ(list[0].EntryName, "f26");
}

TEST_F(Card, OldFileStaysWhenAWriteFails) {
    write(old);
    const int fd = mmrOpenFile(0, 0, save.lexically_relative(folder).c_str(), MMR_CREATE);
    ASSERT_EQ(fd, 0);
    int size = 100;
    EXPECT_EQ(mmrWriteFile(fd, fresh.data(), &size), 0);
    // The card is away for one write, after 100 bytes were accepted. That it is back by the time
    // of the close must not help: the file was not written whole, so closing fails too and the old
    // one stays.
    put_in_card(machine::panel(), kNoCard);
    size = 100;
    EXPECT_LT(mmrWriteFile(fd, fresh.data(), &size), 0);
    put_in_card(machine::panel(), kGoodCard);
    EXPECT_LT(mmrCloseFile(fd), 0);
    EXPECT_EQ(read(save), old);
}

TEST_F(Card, OnePutInAfterTheLastLookIsLeftAlone) {
    write(old);
    const std::string path = "/" + std::string(kProduct) + "/" + kProduct;
    // The last look is at the card of SetUp, which the next line replaces. From here sceMc is
    // called directly, so nothing looks at the new card first. A failed request must not count as
    // a look either: the second and third have to fail as well.
    mmrGetCardType(0, 0);
    put_in_card(machine::panel(), kGoodCard);
    for (const auto &request : std::initializer_list<std::function<int()>>{
             [&] { return sceMcOpen(0, 0, path.c_str(), kMcForWriting | kMcCreate); },
             [&] { return sceMcOpen(0, 0, path.c_str(), kMcForReading); },
             [] { return sceMcFormat(0, 0); }}) {
        EXPECT_EQ(request(), 0);
        int command, result = 0;
        sceMcSync(0, &command, &result);
        EXPECT_EQ(result, kMcFailed) << command;
    }
    EXPECT_EQ(read(save), old);
}

TEST_F(Card, OtherCardsLeaveTheUsualOneAlone) {
    write(old);
    for (const CardKind kind : {kUnformattedCard, kGoodCard}) {
        put_in_card(machine::panel(), kind, true);
        mmrGetCardType(0, 0);
        EXPECT_EQ(mmrCardFormat(0, 0), 1);
        EXPECT_EQ(mmrSaveData(0, 0, &info, fresh.data(), kSize), 1);
        EXPECT_EQ(read(save), old);
        // What was saved on it is there the next time, and no formatting is asked for.
        put_in_card(machine::panel(), kNoCard);
        put_in_card(machine::panel(), kind, true);
        mmrGetCardType(0, 0);
        EXPECT_EQ(mmrFileExist(0, 0, kSize), 1);
        EXPECT_EQ(mmrGetCardFormat(0, 0), 4);
    }
}

// A link to itself can't be read, whoever runs the test.
TEST_F(Card, OneThatCannotBeReadIsNamedOnceAndMissingUntilItCan) {
    fs::create_directory_symlink(kProduct, folder / kProduct);
    testing::internal::CaptureStderr();
    for (int i = 0; i < 3; i++)
        EXPECT_EQ(mmrGetCardType(0, 0), 0);
    EXPECT_EQ(testing::internal::GetCapturedStderr(),
              "the memory card " + folder.string() + " can't be read: Too many levels of symbolic links\n");
    fs::remove(folder / kProduct);
    EXPECT_EQ(mmrGetCardType(0, 0), 2);
    EXPECT_EQ(mmrSaveData(0, 0, &info, fresh.data(), kSize), 1);
}

TEST_F(Card, ASaveThatIsALinkStaysOne) {
    write("");
    fs::remove(save);
    // The target counts from the save's folder, so it is elsewhere/saved on the card. That folder
    // is missing at first and the save fails. A save that put a new file in the link's place would
    // leave no link.
    fs::create_symlink("../elsewhere/saved", save);
    EXPECT_EQ(mmrSaveData(0, 0, &info, fresh.data(), kSize), -5) << "the stick is out";
    fs::create_directory(folder / "elsewhere");
    EXPECT_EQ(mmrSaveData(0, 0, &info, fresh.data(), kSize), 1);
    EXPECT_TRUE(fs::is_symlink(save));
    EXPECT_EQ(read(folder / "elsewhere/saved"), fresh);
}

TEST_F(Card, ALockedFolderIsBusyAndNotWaitedForWithoutEnd) {
    write(old);
    const int other = open((folder / kProduct).c_str(), O_RDONLY);
    // flock belongs to the open file and not to the process, so this lock shuts out the save
    // although the test itself holds it. Closing the descriptor lets go of it.
    flock(other, LOCK_EX);
    EXPECT_EQ(mmrSaveData(0, 0, &info, fresh.data(), kSize), -5);
    EXPECT_EQ(machine::panel().card_fault, uint32_t{EBUSY});
    close(other);
    EXPECT_EQ(mmrSaveData(0, 0, &info, fresh.data(), kSize), 1);
}

TEST_F(Card, ASaveWithoutItsIconsIsSavedAllTheSame) {
    fs::create_directories(folder / kProduct / ".view.ico.new"); // in the icon's way
    EXPECT_EQ(mmrSaveData(0, 0, &info, fresh.data(), kSize), 1);
    EXPECT_EQ(read(save), fresh);
}

// A process that saves `fresh`, killed when it has made this many system calls; returns how many it made.
template <class F> static int save_and_kill(int calls, F save) {
    const pid_t child = fork();
    if (child == 0) {
        // The child stops itself before it saves, so the parent's first waitpid finds it there and
        // misses no system call of the save.
        ptrace(PTRACE_TRACEME, 0, nullptr, nullptr);
        raise(SIGSTOP);
        save();
        // Leaves without going back into the test, whose TearDown would remove the folder under
        // the parent.
        _exit(0);
    }
    int made = 0, status;
    // PTRACE_SYSCALL lets the child run to the next entry into or exit from a system call, so one
    // call makes two stops and both are counted. With INT32_MAX the loop ends when the child does.
    for (waitpid(child, &status, 0); WIFSTOPPED(status) && made < calls; made++) {
        ptrace(PTRACE_SYSCALL, child, nullptr, nullptr);
        waitpid(child, &status, 0);
    }
    if (WIFSTOPPED(status)) {
        kill(child, SIGKILL);
        waitpid(child, &status, 0);
    }
    return made;
}

TEST_F(Card, KilledSaveLeavesTheOldOrTheNewFile) {
    const auto save_fresh = [&] { mmrSaveData(0, 0, &info, fresh.data(), kSize); };
    for (const std::string &before : {std::string(), old}) {
        const auto prepare = [&] {
            fs::remove_all(folder / kProduct);
            // An empty string here means no file at all. read gives an empty string for a missing
            // file, so the comparison with before holds in both cases.
            if (!before.empty())
                write(before);
        };
        prepare();
        // A run to the end counts the stops; then the save is repeated and killed after 1, 2, 3
        // and so on up to that count. The 50 makes sure that there is something to interrupt.
        const int calls = save_and_kill(INT32_MAX, save_fresh);
        ASSERT_GT(calls, 50);
        int left_old = 0, left_new = 0;
        for (int i = 1; i <= calls; i++) { // before and after every one, or the one that matters is missed
            prepare();
            save_and_kill(i, save_fresh);
            const std::string after = read(save);
            left_old += after == before;
            left_new += after == fresh;
            EXPECT_TRUE(after == before || after == fresh) << i << ": " << after.size();
            EXPECT_EQ(mmrSaveData(0, 0, &info, old.data(), kSize), 1) << "the next one is none the worse";
            EXPECT_EQ(read(save), old);
        }
        // Both outcomes must have come up, or the kills all fell on one side of the moment when
        // the new file takes the old one's place.
        EXPECT_GT(left_old, 5);
        EXPECT_GT(left_new, 5);
    }
}
