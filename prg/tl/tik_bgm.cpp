// The gallery's music player. selectChildNumber is the track.
#include "disc/files.h"
#include "prg/cmn/pax_pad.h"
#include "prg/tl/tik_gallery.h"
#include "prg/tl/tik_main.h"
#include "prg/tl/tik_tree.h"

// Runs a grid of tracks as a step machine, called with its place in localStep: it waits for the
// gallery's pictures, builds the sprites and then leaves the frames to choose until the player
// goes back. Covers and frame go by "cmns" and stay; what belongs to the chosen track goes by
// "slcts", so a move replaces only that. The save data decide which tracks open.
enum { BEGIN = 0, TRACKS = 11, CHOOSE = 19 };

constexpr int kLockedAlpha = 0x80 / 5; // the alpha of a locked track's cover

// The two negative values are sorted out first, so that only bit numbers reach the shift: track 15
// has opens 7 and needs bit 7 of wz_view_flg.
static bool is_open(int track) {
    const int opens = ikgBGMPlay[track].opens;
    return opens == ALWAYS || (opens == WON ? CmnSaveData->story.flg & STORY_COMPLETED
                                            : CmnSaveData->system.wz_view_flg >> opens & 1);
}

static int tik_T_bgmPlayer_selectedButton(int track) {
    tik_releaseSprite3Ds("slcts");
    if (is_open(track))
        for (const int piece : ikgBGMPlay[track].name)
            if (piece)
                tik_setTextureSprite3D("slcts", piece);
    tik_setTextureSprite3D("slcts", kChosenTracks + track);
    return 1;
}

static void choose(IK_TitleSEQUENCE_tag *seq) {
    const _paxPAD &pad = paxPad[0];
    const bool plays = CikSDStream_check(-1);
    int &track = seq->selectChildNumber;
    static const struct {
        uint32_t button;
        int by;
    } kMoves[] = {{PAD_LEFT, -1}, {PAD_RIGHT, 1}, {PAD_UP, -kTracksInRow}, {PAD_DOWN, kTracksInRow}};
    // Only the ends of the list stop a move, so right from track 5 leads to 6 in the next row.
    // Down from 14 reaches 20, but from 15 it would be 21 and is ignored.
    for (const auto &move : kMoves)
        if (pad.rep & move.button && track + move.by >= 0 && track + move.by < kTracks) {
            track += move.by;
            if (!plays)
                tik_sound(SE_CURSOR);
            tik_T_bgmPlayer_selectedButton(track);
        }

    if (pad.trig & PAD_CIRCLE) {
        if (plays)
            return;
        if (is_open(track))
            CikSDStream_start(ikgBGMPlay[track].stream, pad.data & PAD_SELECT ? 1 : 0);
        else
            tik_sound(SE_REFUSED);
    }
    if (pad.trig & (PAD_TRIANGLE | PAD_SQUARE))
        CikSDStream_allend(1);
    // The stream is asked again, since the buttons above may have changed it in this call. While
    // music plays, cross only ends it; leaving takes another press.
    if (pad.trig & PAD_CROSS) {
        if (CikSDStream_check(-1)) {
            CikSDStream_allend(0);
        } else {
            tik_sound(SE_BACK);
            seq->localStep = kFadeStep;
        }
    }
}

int tik_T_bgmPlayer(IK_TitleSEQUENCE_tag *seq) {
    switch (seq->localStep) {
    case BEGIN:
        CikSDStream_allend(0);
        // The step stays BEGIN, so the next call tries again.
        if (!tik_T_galleryTextureLoad())
            break;
        tik_FbLoadGalleryXts(0, FILE_SA_BGM_XTS);
        tik_fadeIn(10);
        seq->selectChildNumber = 0;
        seq->localStep = TRACKS;
        break;
    case TRACKS:
        tik_show("cmns", {kMusicStrip.first, kMusicFoot.last});
        for (int i = 0; i < kTracks; i++)
            if (auto *const cover = tik_setTextureSprite3D("cmns", kTrackButtons + i); !is_open(i))
                tik_fadeSprite3D(cover, kLockedAlpha, kLockedAlpha, 0);
        tik_T_bgmPlayer_selectedButton(seq->selectChildNumber);
        seq->localStep = CHOOSE;
        [[fallthrough]];
    case CHOOSE:
        choose(seq);
        break;
    case kFadeStep:
    case kLeaveStep:
        return tik_fadeAndLeave(seq);
    }
    return SEQ_STAY;
}
