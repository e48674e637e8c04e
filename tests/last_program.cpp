// Stands for the program before the one that a test plays (player.h): it leaves it the shared block that is
// in the file `left`, after which that file has the program's path on the disc. The game counts as loaded
// from the save that is on the card.
#include "prg/cmn/csystem.h"
#include <fstream>
#include <string>

int main() {
    CmnInit(0);
    std::ifstream left("left", std::ios::binary);
    left.read(reinterpret_cast<char *>(CmnSaveData), sizeof *CmnSaveData);
    left.read(reinterpret_cast<char *>(CmnGlobalData), sizeof *CmnGlobalData);
    std::ifstream("card/BISLPS-48217/BISLPS-48217", std::ios::binary)
        .read(reinterpret_cast<char *>(CmnCardData), sizeof *CmnCardData);
    std::string path;
    left >> path;
    CmnExecElf(path.c_str());
}
