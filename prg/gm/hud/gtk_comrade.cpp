// The wingmen's names with a bar whose colour tells how each is doing, and the carrier's life.
#include "prg/gm/field/field.h"
#include "prg/gm/gmstage.h"
#include "prg/gm/gmstate.h"
#include "prg/gm/hud/gtk_ind_core.h"

namespace {

constexpr int kCarrierPlace = 2;
constexpr struct {
    TK_POINT name, bar;
} kPlaces[kWingmanSlots] = {{{153, 144}, {175, 155}}, {{161, 159}, {182, 170}}, {{156, 174}, {178, 185}}};

// What a carrier that is a building had when the stage began.
struct {
    int body, all;
} vk_vital_max;

bool has_carrier() {
    return GmStage->radio.carrier.kind != CARRIER::NONE;
}

const ISH_OBJECT *carrier_building() {
    const CARRIER &carrier = GmStage->radio.carrier;
    if (carrier.kind == CARRIER::BUILDING)
        for (const _ISH_UNIT_LIST *entry = giGetBuildInf(nullptr); entry; entry = giGetBuildInf(entry))
            if (entry->id == carrier.number)
                return entry->unit;
    return nullptr;
}

const _ISH_THINKOBJ *carrier_unit() {
    const CARRIER &carrier = GmStage->radio.carrier;
    return carrier.kind == CARRIER::FIELD_UNIT ? giGetSerialUnitAdd(carrier.number) : nullptr;
}

float carrier_share(bool body_only) {
    int now = 0, most = body_only ? vk_vital_max.body : vk_vital_max.all;
    if (const _ISH_THINKOBJ *const unit = carrier_unit()) {
        (body_only ? giGetUnitVitalityBody : giGetUnitVitality)(unit, &now);
        most = body_only ? unit->vitality_max_body : unit->vitality_max;
    } else if (const ISH_OBJECT *const building = carrier_building()) {
        (body_only ? giGetObjectVitalityBody : giGetObjectVitality)(building, &now);
    }
    return TkFilled(now, most);
}

// The bar blinks while the wingman gives support, which makes his condition an even number.
void TkChangeCondition(_TK_COMRADE *cm, int ally, int condition) {
    struct SHADES {
        uint32_t upper, lower;
    };
    // clang-format off
    constexpr SHADES kDown    = {TkRgba(128,   0,  0), TkRgba( 64,  0, 0)},
                     kBlinked = {TkRgba( 32,  32, 32), kTkBlack};
    constexpr SHADES kShades[] = {{TkRgba(255,   0, 0), TkRgba(128,  0, 0)},  // kSupportHurt
                                  {TkRgba(255, 160, 0), TkRgba(191, 32, 0)},  // kSupportLockedOn
                                  {TkRgba(255, 255, 0), TkRgba( 85, 85, 0)},  // kSupportFoundEnemy
                                  {TkRgba(  0, 255, 0), TkRgba(  0, 85, 0)}}; // kSupportCalm
    // clang-format on
    if (condition < kSupportDown || condition > kSupportCalm + 1)
        return TkSetColor1G4F(&cm->meter[ally], kTkSolid);
    const SHADES shades = condition == kSupportDown                        ? kDown
                          : condition % 2 == 0 && GmBattleTimeCnt % 2 == 0 ? kBlinked
                                                                           : kShades[(condition - 1) / 2];
    const uint32_t upper = TkAlpha(shades.upper, 0x40), lower = TkAlpha(shades.lower, 0x40);
    TkSetColor4G4F(&cm->meter[ally], std::array{upper, upper, lower, lower}.data());
}

// Only the machines that wingmen fly have a name on this sheet; others get -1.
int name_row(int type) {
    return type >= kWzJOWB1 && type <= kWzZN_B1 ? (type - kWzJOWB1) / 2 : -1;
}

} // namespace

void TkSaveVkVitality() {
    vk_vital_max = {};
    if (const ISH_OBJECT *const building = carrier_building()) {
        giGetObjectVitalityBody(building, &vk_vital_max.body);
        giGetObjectVitality(building, &vk_vital_max.all);
    }
}

float TkCarrierHull() {
    return carrier_share(true);
}

float TkCarrierLife() {
    return carrier_share(false);
}

void TkInitComrade(_TK_COMRADE *cm) {
    TkInitPiece(&cm->waku, tk::kComradeFrame);
    for (int i = 0; i < kWingmanSlots; i++) {
        TkInitPiece(&cm->name[i], tk::kCarrierName, kTkStrong);
        TkPlace(&cm->name[i], {0, 0, tk::kComradeName.at.w, tk::kComradeName.at.h}, kPlaces[i].name);
        TkInitG4F(&cm->meter[i], kTkDrawn);
        TkSetCorners(&cm->meter[i], TkBar(1), kPlaces[i].bar);
    }
}

void TkUpdateComrade(_TK_COMRADE *cm) {
    for (int i = 0; i < kWingmanSlots; i++) {
        if (i == kCarrierPlace && has_carrier()) {
            const float hull = TkCarrierHull();
            TkSetCorners(&cm->meter[i], TkBar(hull), kPlaces[i].bar);
            TkSetColor1G4F(&cm->meter[i], TkAlpha(TkWarningColour(1 - hull), 0x40));
            continue;
        }
        TkChangeCondition(cm, i, InfoIndicator.support_status[i]);
        if (const int row = name_row(InfoIndicator.support[i]); row >= 0)
            TkSetPieceST(&cm->name[i], tk::comrade_name(row));
        else
            TkSetSTGT4(&cm->name[i], 0, 0, 0, 0);
    }
}

void TkAddComrade(_TK_COMRADE *cm) {
    TkAddGT4(&cm->waku);
    if (!GmStage->radio.shows_wingmen)
        return;
    for (int i = 0; i < kWingmanSlots; i++)
        if (InfoIndicator.flag & kInfoSupport << i || (i == kCarrierPlace && has_carrier())) {
            TkAddGT4(&cm->name[i]);
            TkAddG4F(&cm->meter[i]);
        }
}
