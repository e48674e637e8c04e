// The gallery's films, in four tabs. selectChildNumber is the tab, selectLocalNumber the film's place in it.
#include "prg/cmn/pax_pad.h"
#include "prg/tl/tik_gallery.h"
#include "prg/tl/tik_main.h"
#include "prg/tl/tik_tree.h"
#include <algorithm>

// Shows the films of one tab as a grid of boxes, and plays the chosen one. The steps run from
// loading through BOXES, which builds all sprites, to CHOOSE; from there a film leads through DARK
// and PLAY back to BOXES, while cross leads to the shared closing fade. Tab and place live in the
// sequence, not in the sprites, so the screen can be rebuilt from them after a film. The bits of
// movie_view_flg decide which films have a thumbnail and can be played.
enum { BEGIN = 0, BOXES = 11, CHOOSE = 19, DARK = 20, PLAY = 21 };

static const GALLERY_MOVIE &movie_at(int tab, int place) {
    return movies_of(tab)[size_t(place)];
}
static bool is_open(const GALLERY_MOVIE &movie) {
    return CmnSaveData->system.movie_view_flg >> movie.flag & 1;
}

// Builds a tab's grid anew. Film 7 stands in column 7 % 5 = 2 and row 7 / 5 = 1, at x 224 and y
// 212; three rows hold 15 boxes, enough for the longest tab's 14. A film that is not open gets its
// box without a thumbnail. All are tinted down, so that the chosen one stands out.
static int tik_T_movieViewer_boxs(const char *name, int tab) {
    constexpr uint8_t kHalf = 0x40;
    tik_releaseSprite3Ds(name);
    for (int i = 0; i < ikgMovieNum[tab]; i++) {
        const GALLERY_MOVIE &movie = movie_at(tab, i);
        tik_tintSprite3D(tik_placeSprite3D(name, kMovieBox, float(ikgMovieBox_X[i % kBoxesInRow]),
                                           float(ikgMovieBox_Y[i / kBoxesInRow])),
                         kHalf);
        if (is_open(movie))
            tik_tintSprite3D(tik_setTextureSprite3D(name, kThumbnails + movie.flag), kHalf);
    }
    return 1;
}

// Replaces whatever marks the selection. The frame starts 4 to the left of the box and 4 above it,
// at 220 and 208 for film 7. A film that is not open gets neither bright thumbnail nor name.
static int tik_T_movieViewer_selectBox(int tab, int place) {
    tik_releaseSprite3D("tab");
    tik_releaseSprite3D("fr_box");
    tik_releaseSprite3D("sam_box");
    tik_releaseSprite3Ds("names");
    tik_setTextureSprite3D("tab", ikgMvTabChr[tab]);
    tik_placeSprite3D("fr_box", kMovieFrame, float(ikgMovieBox_X[place % kBoxesInRow] - 4),
                      float(ikgMovieBox_Y[place / kBoxesInRow] - 4));
    const GALLERY_MOVIE &movie = movie_at(tab, place);
    if (!is_open(movie))
        return 1;
    // This second copy of the thumbnail keeps its full colour and gets a z of its own, 50 less,
    // apart from the dimmed one in the grid.
    if (IK_Sprite3D_tag *spr = tik_setTextureSprite3D("sam_box", kThumbnails + movie.flag))
        tik_setInfoSprite3D(spr, spr->x, spr->y, spr->z - 50, spr->w, spr->h, spr->func);
    for (const int piece : movie.name)
        if (piece)
            tik_setTextureSprite3D("names", piece);
    return 1;
}

static void choose(IK_TitleSEQUENCE_tag *seq) {
    const _paxPAD &pad = paxPad[0];
    int &tab = seq->selectChildNumber, &place = seq->selectLocalNumber;
    static const struct {
        uint32_t button;
        int by;
    } kMoves[] = {{PAD_LEFT, -1}, {PAD_RIGHT, 1}, {PAD_UP, -kBoxesInRow}, {PAD_DOWN, kBoxesInRow}};
    // The tab's own length is the limit: with 11 films, down from place 5 leads to 10, but from
    // place 6 it would be 11 and is ignored.
    for (const auto &move : kMoves)
        if (pad.rep & move.button && place + move.by >= 0 && place + move.by < ikgMovieNum[tab]) {
            place += move.by;
            tik_sound(SE_CURSOR);
            tik_T_movieViewer_selectBox(tab, place);
        }

    if (pad.rep & (PAD_L1 | PAD_R1)) {
        const int next = tab + (pad.rep & PAD_R1 ? 1 : 0) - (pad.rep & PAD_L1 ? 1 : 0);
        if (next >= 0 && next < kTabs) { // KEPT: both buttons together lead back to the tab's first film
            tab = next;
            // The old place may not exist in the new tab: place 13 is the last of tab 2, but tab 3
            // ends at 10.
            place = 0;
            tik_sound(SE_PAGE);
            tik_T_movieViewer_boxs("m_boxs", tab);
            tik_T_movieViewer_selectBox(tab, place);
        }
    }

    if (pad.trig & PAD_CROSS) {
        tik_sound(SE_BACK);
        seq->localStep = kFadeStep;
    } else if (pad.trig & PAD_CIRCLE) {
        if (is_open(movie_at(tab, place))) {
            tik_sound(SE_DECIDE);
            tik_fadeOut(10);
            seq->localStep = DARK;
        } else {
            tik_sound(SE_REFUSED);
        }
    }
}

// This runs when the screen opens, and again after a film, which leaves nothing in the texture areas.
static void open_viewer(IK_TitleSEQUENCE_tag *seq) {
    tik_FbLoadGalleryXts(0, FILE_SA_MV115_XTS);
    tik_FbLoadGalleryXts(1, FILE_SA_MV215_XTS);
    tik_fadeIn(10);
    seq->localStep = BOXES;
}

int tik_T_movieViewer(IK_TitleSEQUENCE_tag *seq) {
    switch (seq->localStep) {
    case BEGIN:
        CikSDStream_allend(0);
        if (!tik_T_galleryTextureLoad())
            break;
        open_viewer(seq);
        // Only BEGIN clears the selection; after a film open_viewer leaves it alone, and the
        // player finds the same tab and place again.
        seq->selectChildNumber = seq->selectLocalNumber = 0;
        break;
    case BOXES:
        // Pictures 372 to 387 follow one another. Box and frame are left out, because the two
        // functions above place them film by film.
        for (int i = kMovieStrip.first; i < kTabButtons + kTabs; i++)
            if (i != kMovieBox && i != kMovieFrame)
                tik_setTextureSprite3D("m_cmns", i);
        tik_T_movieViewer_boxs("m_boxs", seq->selectChildNumber);
        tik_T_movieViewer_selectBox(seq->selectChildNumber, seq->selectLocalNumber);
        seq->localStep = CHOOSE;
        break;
    case CHOOSE:
        choose(seq);
        break;
    case DARK:
        if (tik_isFadingOut())
            break;
        tik_allReleaseSprite3D();
        // The film starts one call later, after the sprites have been released.
        seq->localStep = PLAY;
        break;
    case PLAY:
        tik_moviePlay(movie_at(seq->selectChildNumber, seq->selectLocalNumber).file);
        open_viewer(seq);
        break;
    case kFadeStep:
    case kLeaveStep:
        return tik_fadeAndLeave(seq);
    }
    return SEQ_STAY;
}
