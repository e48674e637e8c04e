// The boot program: the first on the disc. It writes the shared block's defaults and starts the title
// program.
#include "prg/cmn/csystem.h"
#include "prg/mf/defaults.h"

int main() {
    CmnInit(1);
    CmnSetDefaultSaveData();
    CmnSetDefaultGlobalData();
    CmnExecElf("cdrom0:\\ELF\\OPENER.ELF;1");
}
