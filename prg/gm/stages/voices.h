// The voices and the music that the missions ask for, by speaker. disc/sound/lines.cpp has their words.
#pragma once

namespace voices {

struct Voice {
    int stream;
};
struct Music {
    int stream;
};

constexpr Music kColdFront{79}, kStalking{82}, kWarmFront{85}, kSettingOut{88}, kLastEnemy{90},
    kUnderTheMountain{98}, kFastDuel{102}, kQuirHoldsTheLine{104}, kStormyDuel{106}, kCloudComesDown{107};

// The dispatcher of stages 1 and 5.
namespace control {
constexpr Voice kFollowTheNeedle{116}, kItComesAtYou{117}, kThirdMachine{118}, kUseTheBoosters{119},
    kHousesAreCover{120}, kTenMinutesGone{121}, kFiveMinutesLeft{122}, kTimeIsUp{123}, kSeventy{124},
    kThirty{125}, kMachineLost{126}, kVehiclesGone{127}, kTwoMachines{128}, kOneIsDown{422}, kBreakIn{174},
    kAlarm{175}, kTwoMachinesLeft{176}, kUnderTheGround{177}, kSmallAircraft{178}, kThirtyAtTheWorks{180},
    kSeventyAtTheWorks{181}, kStopTheAttack{182}, kItBurns{183};
}

// The operator of stages 2 to 6.
namespace tiq {
constexpr Voice kCarrierMoves{130}, kSomethingBigWaits{132}, kCarrierIsThrough{147}, kLightsAreOut{148},
    kBomber{149}, kSecondBomber{150}, kBomberOverFence{151}, kHangarHit{152}, kHangarGone{153},
    kAnotherMachine{157}, kInsideTheBase{158}, kWingmanUnderFire{159}, kThreeMoreBombers{160}, kLandship{184},
    kNowTheMachines{190}, kNowTheShip{191}, kCarrierAtHalf{389}, kCarrierNearlyLost{390}, kCarrierLost{391},
    kWatchYourArmour{398}, kArmourNearlyGone{399}, kAnswerMe{400};
}

// From the carrier and the boats.
namespace crew {
constexpr Voice kOutOfTheSun{131}, kComeDown{134}, kOneFighter{135}, kTwoFighters{136}, kThreeFighters{137},
    kFourFighters{138}, kFiveFighters{139}, kSixFighters{140}, kSevenFighters{141}, kWindIsTurning{142},
    kNightIsOurs{161}, kFirstBoats{163}, kGunsFoundUs{164}, kHillIsQuiet{165}, kHalfOfTheBoats{169},
    kAllBoatsLanded{171}, kBoatsLost{173}, kUpTheRiver{200};
}

// The player.
namespace bek {
constexpr Voice kOnlyWater{162}, kLastGun{168}, kUpTheHill{170};
}

// The wingmen.
namespace zud_says {
constexpr Voice kRightBehindYou{185}, kFromTheRoof{210};
}
namespace wox_says {
constexpr Voice kAnotherOne{211};
}

// VORX's aces.
namespace ace {
constexpr Voice kWeMeetAgain{133}, kSandWontHideYou{143}, kTooSlow{144}, kYouLetMeClose{145}, kIsThatAll{146},
    kThereYouAre{154}, kLookAtMe{155}, kEnoughForOneNight{156}, kMyShore{166}, kBackIntoTheWater{167},
    kShoreIsYours{172}, kYouAgain{186}, kAScratch{187}, kCloseEnough{188}, kStormIsYours{189},
    kYouFoundTheWay{213}, kDontHoldBack{214}, kMyOwnBearings{215}, kNeverTired{216}, kFollowMe{217},
    kJustYouAndMe{218}, kLookAtIt{219};
}

// Other pilots of VORX.
namespace enemy {
constexpr Voice kOpenTheDoor{193}, kAllThreeTogether{194}, kOffMyShoulders{195}, kFeelThat{196},
    kBrother{197}, kCarryOn{198}, kWaterCarriesShots{202};
}

// The operator of stages 7 to 9.
namespace qib {
constexpr Voice kNightWatch{192}, kGettingLight{199}, kOneMinute{201}, kBoatsStillFloat{203},
    kOneBoatGone{204}, kGateHit{205}, kGateWontHold{206}, kGateGone{207}, kSomethingElse{208},
    kAtTheGate{209}, kInnerHallOpens{212}, kCarrierAtHalf{409}, kCarrierNearlyLost{410}, kCarrierLost{411},
    kClosingIn{412}, kTooClose{413}, kSeventy{418}, kThirty{419}, kBekLost{420};
}

// A machine's own voice.
namespace on_board {
constexpr Voice kPressureRising{220}, kShellOpen{221}, kCoreTooHot{222}, kPressureFalls{223}, kReserveOn{299};
}

// The extra mode's operators, for QUIR and for VORX.
namespace yov {
constexpr Voice kThreeMinutesLeft{227}, kOneMinuteLeft{228}, kTimeIsOver{229}, kSeventy{230}, kThirty{231},
    kContactLost{232}, kMoreOfThem{234}, kYouHeldOut{235}, kAllGone{236}, kFieldIsClear{237},
    kStayByTheMasts{239}, kTheyKnowYou{240}, kInTheValley{241}, kQuarterOfVehicles{242}, kTwoMastsLeft{244},
    kOneMastLeft{245}, kMastsGone{246}, kFindAGoodPlace{247}, kTheirBest{248}, kThreeOfThem{249},
    kStillInTheYard{250}, kHeavyGuard{251}, kCarrierMoves{252}, kCarrierStopped{253}, kOverTheLine{254};
}
namespace yig {
constexpr Voice kThreeMinutesLeft{258}, kOneMinuteLeft{259}, kTooLate{260}, kSeventy{261}, kThirty{262},
    kHeIsOut{263}, kTheRestOfThem{265}, kYouHeldOut{266}, kNowTheMasts{267}, kNoneStanding{268},
    kThreeMasts{270}, kOverTheirLine{272}, kMastsDown{274}, kPassIsOurs{275}, kThreeOfThem{277},
    kSweepTheRoad{278}, kTheGoodOnes{279}, kCarrierStarts{280}, kCarrierLost{281}, kOverTheLine{282};
}

// The duellists, in the QU1 and in the XO1.
namespace dui {
constexpr Voice kYouOrMe{283}, kThatWasFree{284}, kWantToStop{285}, kComeBackLater{286}, kVeryGood{287},
    kNowAwake{288}, kIGiveIn{289};
}
namespace zif {
constexpr Voice kNeverLose{290}, kYouLeanLeft{291}, kBreathe{292}, kALesson{293}, kPractised{294},
    kHalfGone{295}, kNothingToTeach{296}, kWhatItCanDo{297}, kBurntOut{298};
}

} // namespace voices
