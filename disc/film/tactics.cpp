// The films of the extra mode. Yov reports for QUIR, and Yig for VORX. prg/gm/flow/gmsave.cpp says which is
// played when: a report may follow any of the three missions, flown in any machine.
#include "disc/film/tale.h"

using enum Passage::Move;

// Where machines are shown: QUIR's on the terrace of the masts, VORX's on the road from the carrier's yard.
static View at_the_masts(std::vector<Figure> cast, Weather weather = kFine, Eye eye = kLow) {
    return {10, {16500, 33500}, 0, eye, std::move(cast), weather};
}
static View on_the_steppe(std::vector<Figure> cast, Weather weather = kFine, Eye eye = kLow) {
    return {12, {17000, 14500}, 40, eye, std::move(cast), weather};
}
static View in_the_pass(std::vector<Figure> cast, Weather weather = kFine, Eye eye = kLevel) {
    return {11, {14500, 15680}, 90, eye, std::move(cast), weather};
}

// A licence: the machine as it stands at home, and then at work in the pass.
static Tale new_machine(FilmFile file, Speaker speaker, const char *machine, const char *news,
                        const char *advice, Act act, double up = 0) {
    const std::vector<Figure> standing = {{machine, -3, 46, -25}};
    return {
        file,
        speaker == YOV ? kGlad : kWarm,
        {{speaker, news, kCloser, speaker == YOV ? at_the_masts(standing) : on_the_steppe(standing), machine},
         {speaker, advice, kToTheLeft, in_the_pass({{machine, -3, 52, 50, act, up}}, kFine, kLow)}}};
}

// clang-format off
const std::vector<Tale> kTacticsTales = {
    {FILM(IF_OP), kResolute, {
        shot(TELLER, "Far from the carrier's road, the front runs through a valley, a pass, and a steppe.", "front-line", "TACTICS BATTLE"),
        shot(YOV, "This is Yov, for QUIR. We need pilots. Do well, and you will get better machines.", "quir-calls"),
        shot(YIG, "Yig, for VORX. Come to us. We have more machines, and it is warm.", "vorx-calls"),
        shot(TELLER, "Choose your side.", "choose", kWordMark)}, 0,
     in_the_pass({{"ZN", -10, 52, 80, kStrikes}, {"YW2", 10, 52, -80, kGuards}}, kEvening, {7, .7})},

    new_machine(FILM(IFMOV01), YOV, "QU1", "You've won the QU1. It's yours from today.",
                "The gun on its arm has to unfold. Give it a moment.", kAims),
    new_machine(FILM(IFMOV02), YOV, "XO1", "You've won the XO1. It's yours from today.",
                "While its system is on, each blow counts twice.", kStrikes),
    new_machine(FILM(IFMOV03), YOV, "HUW", "Ten missions! For that, command gives you the HUW.",
                "Nothing reaches farther. Stay back, and aim well.", kAims),
    new_machine(FILM(IFMOV04), YOV, "JE2", "You've proved yourself. You may fly the JE2.",
                "It has six thrusters. Please come down now and then.", kFlies, 3),
    new_machine(FILM(AEX13), YIG, "HEB", "We have dug up a HEB. Nobody else dares to sit in it.",
                "It fires to all sides. Tell me before you do.", kWalks),
    new_machine(FILM(AEX14), YIG, "YUB", "A YUB, for you. That is a commander's machine.",
                "Walk in front. The others will keep in step.", kWalks),
    new_machine(FILM(AEX15), YIG, "JIP", "The ace has left you his JIP. Do not scratch it.",
                "Beams from afar, and claws up close.", kAims),
    new_machine(FILM(AEX16), YIG, "PUX", "Here is a PUX. Careful, it is still hot.",
                "Little armour withstands that gun. Go and find some that does.", kAims),

    {FILM(AEX01), kGlad, {
        {YOV, "Good news! You have a new licence. Look at the machines before your next mission.", kToTheRight,
         at_the_masts({{"ZN", -2, 58, -15}, {"JOW", -19, 64, 10}, {"BUQ", 16, 62, -30}}), "NEW LICENCE"}}},
    {FILM(AEX08), kWarm, {
        {YIG, "You have a new licence. Go to the yard, and see what is standing there.", kToTheLeft,
         on_the_steppe({{"VEQ", 0, 58, -10}, {"FIK", -23, 72, 20}, {"KUX", 24, 74, -25}}), "NEW LICENCE"}}},

    {FILM(AEX03), kUneasy, {
        {YOV, "Somebody has asked for you. It's an exercise, one on one.", kAway,
         on_the_steppe({{"XO1", 3, 70, -10}}, kFine, kLevel), "A DUEL"},
        {ZIF, "I am Zif, and this is the XO1. Beat me, and it is yours.", kCloser,
         on_the_steppe({{"XO1", 3, 40, -25, kDraws}})}}, 1},
    {FILM(AEX02), kUneasy, {
        {YOV, "There is a second exercise for you. Nobody has ever passed it.", kAway,
         on_the_steppe({{"QU1", -3, 70, 10}}, kEvening, kLevel), "A SECOND DUEL"},
        {DUI, "Dui, in the QU1. Come when the wind has dropped.", kCloser,
         on_the_steppe({{"QU1", -3, 40, 30, kAims}}, kEvening)}}, 1},

    {FILM(AEX04), kSad, {
        {YOV, "The mission is done, but only just. Command thinks that you can do better, and so do I.", kAway,
         at_the_masts({{"ZN", 4, 40, -35, kKneels}, {"smoke", 22, 75}, {"car", -12, 44, 60}}, kOvercast)}}},
    {FILM(AEX05), kCalm, {
        {YOV, "The front has moved a little to the east. That was you. Thank you.", kToTheRight,
         at_the_masts({{"ZN", -5, 46, 55, kWalks}, {"ZN", 20, 75, 60, kWalks}})}}},
    {FILM(AEX06), kGlad, {
        {YOV, "Clear sky over the whole map! Everybody here has stood up to see you come in.", kCloser,
         at_the_masts({{"ZN", 0, 50, -25, kFlies, 5}, {"jet", -36, 110, -50, kStands, 42}, {"jet", 40, 140, -50, kStands, 52}})}}},
    {FILM(AEX07), kSad, {
        {YOV, "We're falling back. It has cost us dearly, but we've got you out. Rest now.", kAway,
         in_the_pass({{"ZN", 2, 46, 60, kLies}, {"smoke", 8, 58}, {"YW2", -16, 120, 10}}, kOvercast, kLow)}}},
    {FILM(AEX10), kSad, {
        {YIG, "You call that a victory? Warm yourself, and do it properly next time.", kAway,
         on_the_steppe({{"YW2", -3, 38, 30, kKneels}, {"smoke", 20, 72}}, kOvercast)}}},
    {FILM(AEX09), kWarm, {
        {YIG, "The front has moved west, and it is two degrees warmer. That will do.", kToTheLeft,
         on_the_steppe({{"YW2", 5, 44, -55, kWalks}, {"YW2", -20, 72, -60, kWalks}})}}},
    {FILM(AEX12), kWarm, {
        {YIG, "Ha! They will be thawing for a week. Tonight you sit next to the stove.", kCloser,
         on_the_steppe({{"YW2", 0, 42, 20, kDraws}, {"fighter", -36, 110, 50, kStands, 40}, {"fighter", 38, 140, 50, kStands, 50}}, kEvening)}}},
    {FILM(AEX11), kSad, {
        {YIG, "It is over, and it is getting cold. Leave the wrecks. We have other machines.", kAway,
         in_the_pass({{"YW2", 4, 48, -60, kLies}, {"smoke", 8, 60}, {"ZN", -18, 100, -10}}, kOvercast, kLow)}}},

    {FILM(AEX18), kGlad, {
        {YOV, "Five machines, and all three missions with each. Command has asked me to read you its thanks.", kCloser,
         at_the_masts({{"HUW", 0, 62, -10}, {"ZN", -15, 70, 10}, {"TAV", 15, 70, -20}, {"JOW", -32, 90, 15}, {"BUQ", 33, 90, -25}}), "HONOURS"}}},
    {FILM(AEX17), kWarm, {
        {YIG, "Five machines, and all three missions with each. I am told to praise you. There. I have.", kCloser,
         on_the_steppe({{"YUB", 0, 66, -10}, {"YW2", -20, 82, 10}, {"VEQ", 20, 82, -20}, {"KUX", -46, 118, 15}, {"FIK", 46, 118, -25}}), "HONOURS"}}},
    {FILM(IFMOV05), kGlad, {
        {YOV, "All eight machines, and the highest rank. There's nothing left that QUIR could give you.", kToTheRight,
         at_the_masts({{"TAV", -5, 78, 10}, {"QU1", 5, 78, -10}, {"XO1", -17, 86, 15}, {"JE2", 17, 86, -15}, {"JOW", -31, 96, 20}, {"HUW", 31, 96, -20},
                       {"ZN", -47, 110, 20}, {"BUQ", 47, 110, -25}}), "THE HIGHEST RANK"},
        {YOV, "So we've named the north wind after you. It suits you.", kAway,
         at_the_masts({{"QU1", -6, 50, 150}}, kEvening, kLevel)}}},
    {FILM(IFMOV06), kWarm, {
        {YIG, "All thirteen machines, and the highest rank. Even I have to stand up for you now.", kToTheLeft,
         on_the_steppe({{"YUB", 0, 118}, {"PUX", -22, 120, 10}, {"JIP", 22, 120, -10}, {"YAZ", -43, 124, 15}, {"DWI", 43, 124, -15},
                        {"VEQ", -42, 170, 10}, {"KUX", 42, 170, -10}, {"YW1", -15, 166}, {"YW2", 15, 166},
                        {"FIK", -68, 205, 20}, {"WUF", 68, 205, -20}, {"QOV", -34, 235}, {"HEB", 4, 240}}, kFine, {48, .12}), "THE HIGHEST RANK"},
        {YIG, "I said that they would name a storm after you. It is due on Tuesday.", kAway,
         on_the_steppe({{"YUB", -6, 44, 150}}, kEvening, kLevel)}}},
};
// clang-format on
