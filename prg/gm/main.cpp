// CAMPN1 to CAMPN9 and BONUS1 to BONUS3. This is the only file that is compiled for each of the twelve.
#include "prg/gm/flow/gmanager.h"
#include "prg/gm/gmstage.h"

int main() {
    GmPlayStage(THIS_STAGE);
}
