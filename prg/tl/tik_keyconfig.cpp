// Key sets: one picture for each, over the whole screen.
#include "disc/files.h"
#include "prg/cmn/pax_pad.h"
#include "prg/tl/tik_main.h"
#include "prg/tl/tik_option.h"
#include "prg/tl/tik_tree.h"
#include <algorithm>

// Shows one key set at a time and lets the player leaf through them, with selectChildNumber as the
// set on view. DRAW builds the picture from its pieces and runs on into CHOOSE, which sends the
// screen back to DRAW after each turn. Circle writes the choice into ikgLocalSystemData, the
// options' working copy, and not into the save data; cross leaves that copy as it was.
enum { BEGIN = 0, DRAW = 19, CHOOSE = 20, LEAVE = 31 };

// The pieces of the pictures: the first is the same for all, others lie over it. -1: none.
static const int ikgKeyConfigChrSet[kKeySets][6] = {
    {kKeySheet, kKeyNumber, -1, -1, -1, -1},
    {kKeySheet, kAttackBelow, kKeyNumber + 1, -1, -1, -1},
    {kKeySheet, kTurnBehind[0], kTurnBehind[1], kKeyNumber + 2, -1, -1},
    {kKeySheet, kAttackBelow, kTurnBehind[0], kTurnBehind[1], kKeyNumber + 3, -1},
    {kKeySheet, kTwoSticks[0], kTwoSticks[1], kTwoSticks[2], kKeyNumber + 4, -1},
    {kKeySheet, kTwoSticks[0], kTwoSticks[1], kTwoSticks[2], kKeyNumber + 5, kAttackBelow},
};
static const uint32_t ikgKeyConfigSystemCode[kKeySets] = {0, 1, 2, 3, 4, 5}; // as they are stored

// Turns a stored code into its place in the table. A code that is not there gives -1, which
// callers must handle before they use it as an index.
int tik_T_option_keyconfig_tip01(uint32_t key_config_type) {
    for (int i = 0; i < kKeySets; i++)
        if (ikgKeyConfigSystemCode[i] == key_config_type)
            return i;
    return -1;
}

int tik_TO_keyConfig(IK_TitleSEQUENCE_tag *seq) {
    const _paxPAD &pad = paxPad[0];
    int &type = seq->selectChildNumber;
    // A held button goes on turning, but at either end the refusal sounds only for a fresh press;
    // otherwise it would repeat for as long as the button is held.
    const auto turn = [&](uint32_t button, int by) {
        if (!(pad.rep & button))
            return;
        if (type + by >= 0 && type + by < kKeySets) {
            tik_sound(SE_PAGE);
            type += by;
            seq->localStep = DRAW;
        } else if (pad.trig & button) {
            tik_sound(SE_REFUSED);
        }
    };

    switch (seq->localStep) {
    case BEGIN:
        tik_allReleaseSprite3D();
        // An unknown code gives -1, which becomes 0, the first set.
        type = std::max(tik_T_option_keyconfig_tip01(ikgLocalSystemData.key_config_type), 0);
        tik_FbLoadXts(1, FILE_SA_OPKC_XTS);
        tik_fadeIn(1);
        seq->localStep = DRAW;
        break;
    case DRAW:
        tik_releaseSprite3Ds("kctypes");
        // Set 1, for example, lays kAttackBelow and then kKeyNumber + 1 over the common sheet and
        // skips the three places with -1.
        for (const int piece : ikgKeyConfigChrSet[type])
            if (piece >= 0)
                tik_setTextureSprite3D("kctypes", piece);
        seq->localStep = CHOOSE;
        [[fallthrough]];
    case CHOOSE:
        tik_menuMusic();
        if (pad.trig & PAD_CIRCLE) {
            tik_sound(SE_DECIDE);
            ikgLocalSystemData.key_config_type = ikgKeyConfigSystemCode[type];
            seq->localStep = LEAVE;
        } else if (pad.trig & PAD_CROSS) {
            tik_sound(SE_BACK);
            seq->localStep = LEAVE;
        } else {
            turn(PAD_LEFT, -1);
            turn(PAD_RIGHT, 1);
        }
        break;
    case LEAVE:
        if (tik_isFadingOut())
            break;
        tik_releaseSprite3Ds("kctypes");
        type = 0;
        return SEQ_BACK;
    }
    return SEQ_STAY;
}
