// The field's start and end, and what changes for a cut-scene.
#include "prg/cmn/cprocman.h"
#include "prg/gm/field/field_core.h"

namespace {

constexpr uint32_t kDisplayLayer = 37, kDisplayId = kProcAlsoPaused | 0x06040000;

} // namespace

void giInitField(const FIELD &field, const char *name, std::span<const uint8_t> tables) {
    giLoadTables(field, name, tables, SIZE_MAX);
    giInitBuildTable();
    giSetAreaPoint(0);
}

void GmIshInit(const FIELD &field, const ISH_FILES &files) {
    if (!CmnAddProc(kDisplayLayer, kDisplayId, "giDispFieldMap", giDispFieldMap, 0))
        machine::stop("no memory for the field");
    ish_global_event = 0;
    giLoadTables(field, files.name, files.tables, giCountObjects(files.bmap));
    giMakeFieldModel(files);
    giInitBuildTable();
    giSetAreaPoint(0);
    giSetEnvironment();
}

void GmIshClose() {
    CmnDelProc(1, kDisplayLayer, kDisplayId);
    giReleaseDisplay();
    giReleaseTables();
}

void giInitBeforeEvent() {
    giAttachLights(false);
    giSetEnvironment();
}

void giInitAfterEvent() {
    giAttachLights(true);
    giSetEnvironment();
}
