// The story's films, and those of the title screen. Each of the first ten leads from the end of one stage to
// the briefing of the next: Bek, who reads wind gauges, finds that all weather comes from one place, and the
// carrier makes its way there.
#include "disc/film/tale.h"

using enum Passage::Move;

// clang-format off
// Both roads through the forest begin and end alike.
static const Passage kQibComes =
    {QIB, "I am Qib, from command. I have had an eye on you since the town, Bek, and on your notebook.", kCloser,
     {7, {21300, 12700}, 45, {10, .68}, {{"TAV", -18, 72, 140}, {"JOW", 22, 90, -150}}}, "THE FOREST"};
static const Passage kBrothersCome =
    {ENEMY, "Something white hangs over our wood. Walk softly, brothers.", kAway,
     {7, {18320, 25500}, 0, kLow, {{"KUX", -3, 46, -12, kWalks}, {"KUX", 21, 72, -15}, {"KUX", -28, 84, 10, kWalks}}}};

const std::vector<Tale> kStoryTales = {
    {FILM(MOVIE01), kCalm, {
        {TELLER, "For two hundred years, cold air and warm air have met on one line. It is called the front.", kToTheRight,
         {1, {14200, 14200}, 10, kAloft}, "THE TOWN"},
        {TELLER, "QUIR's fields need the cold, VORX's the warmth. Whoever loses the front loses the harvest.", kToTheLeft,
         {1, {14700, 10200}, 180, kLow, {{"YW2", 8, 52, -25, kWalks}, {"YW2", -24, 105, -10, kWalks}}}},
        {BEK, "I only read the wind gauges. But the wind turns at the same minute every day. It shouldn't.", kCloser,
         {1, {15500, 19250}, 8, {2, .62}, {{"BEK", -1.7, 10, -35}, {"wind gauge", -3.4, 10.8}, {"car", 14, 50, -60}}}},
        {CONTROL, "You, with the notebook! Our pilot never came. Can you work a machine?", kCloser,
         {1, {14150, 22620}, 0, {2.5, .8}, {{"TAV", 4, 40, -28, kKneelsUnarmed}, {"BEK", -3, 25, 150}, {"car", -17, 52, 70}}}}}, 3},
    {FILM(MOVIE02), kResolute, {
        {TELLER, "The town stands, and Bek keeps the machine. He joins a carrier that has to cross the desert.", kCloser,
         {2, {15500, 8000}, 15, kLow, {{"TAV", -14, 52, 150, kWalks}, {"carrier", 45, 260, -130, kStands, 70}}}, "DESERT ROAD"},
        {ZUD, "I'm Zud, and that's Wox. So you're the one who counts the wind?", kToTheRight,
         {2, {15950, 11000}, 170, kLevel, {{"JOW", -11, 46, 20}, {"BUQ", 13, 50, -35}}}},
        {TIQ, "Tiq here. I've drawn your readings on my map, Bek. They all point beyond the desert.", kAway,
         {2, {16600, 13000}, -12, kAloft, {{"carrier", 0, 250, -140, kStands, 62}}}},
        {ACE, "One cold ship, alone on my road. Let the fighters have a look first.", kCloser,
         {2, {14800, 48500}, 10, kLow, {{"YUBA1", 7, 42, -25}, {"fighter", -30, 130, -40, kStands, 42}, {"fighter", -62, 190, -40, kStands, 55}}}}}},
    {FILM(MOVIE03), kUneasy, {
        {TELLER, "The carrier reaches a base, with sand in all its engines. The repairs will take all night.", kCloser,
         {3, {19650, 22900}, 183, {16, .66}, {{"BUQ", 26, 85, -30}, {"JOW", -22, 95, 25}}}, "BASE AT NIGHT"},
        {TIQ, "The base has gauges, too. Their lines cross yours, Bek. At a mountain, beyond the sea.", kToTheLeft,
         {3, {19500, 25500}, 170, kLow, {{"TAV", 7, 40, -35, kKneels}, {"car", -13, 48, 60}}}},
        {ACE, "They have asked where the wind comes from. Nobody asks that. Cut their lights.", kAway,
         {3, {17100, 37000}, 0, kLow, {{"YUB", -4, 44, 15, kWalks}, {"YW2B1", 22, 74, -15, kWalks}, {"YW2B1", -32, 88, 10}}}}}},
    {FILM(MOVIE04), kResolute, {
        {TELLER, "Command wants to know what is in that mountain. At dawn, the carrier and all boats set out.", kToTheRight,
         {4, {22000, 10500}, 75, {14, .62}, {{"boat", -16, 70, -115, kStands, 2.7}, {"boat", 34, 135, -115, kStands, 2.7}, {"boat", -50, 190, -115, kStands, 2.7}, {"carrier", 25, 330, -110, kStands, 70}}}, "THE LANDING"},
        {TELLER, "There is only one beach on the way, and VORX has built a fort above it.", kCloser,
         {4, {23100, 38000}, 8, {13, .66}, {{"VEQB1", -16, 62, 20}, {"YW2B1", 26, 100, -20}}}},
        {WOX, "The water is only knee deep. For you two, that is. I have no knees.", kCloser,
         {4, {22500, 15200}, 0, kLevel, {{"TAV", -2, 62, 170, kWalks}, {"BUQ", 17, 48, -160}, {"JOW", -24, 72, 165, kWalks}}}}}, 2},
    {FILM(MOVIE05), kUneasy, {
        {TIQ, "VORX is looking for the mountain, too. Whoever gets there first has the wind.", kToTheLeft,
         {4, {23300, 39300}, 185, kLevel, {{"TAV", -12, 52, 35}, {"smoke", 2, 130}, {"smoke", 60, 190}, {"JOW", 18, 64, -30}}}, "THE WORKS"},
        {TELLER, "Up in the snow, they are building something that can fly through any weather.", kCloser,
         {5, {20900, 11400}, -40, {95, .3}, {{"great aircraft", -5, 333, -30, kStands, 29}}}},
        {CONTROL, "Control here. Remember me, Bek? The carrier would be seen. One machine won't.", kAway,
         {5, {27500, 18650}, -105, {14, .48}, {{"TAV", 9, 46, -160, kWalks}}}}}, 2},
    {FILM(MOVIE06), kResolute, {
        {TELLER, "The works burn. But while Bek was away, the carrier had to wait on an open plain.", kToTheRight,
         {6, {15200, 18500}, 150, kLevel, {{"JOW", -18, 66, 40}, {"BUQ", 20, 78, -30}, {"carrier", 30, 400, 60, kStands, 56}}}, "THE LANDSHIP"},
        {ACE, "They have burnt my aircraft. Very well. We still have something that does not fly.", kCloser,
         {6, {23000, 11900}, 125, kLow, {{"VEQB1", -11, 48, 20, kWalks}, {"landship", 40, 235, -35}}}},
        {TIQ, "Bek, where are you? They're coming from every side!", kToTheLeft,
         {6, {15500, 35500}, 180, kLevel, {{"TAV", 0, 42, 65, kFlies, 2}}}}}, 1},
    {FILM(MOVIE07A), kUneasy, {
        kQibComes,
        {TIQ, "The carrier is hurt. She can't go on before morning. I'll keep watch from the jet.", kToTheRight,
         {7, {21000, 16800}, 140, {75, .36}, {{"jet", -4, 42, 55, kStands, 70}}}},
        kBrothersCome}, 2},
    {FILM(MOVIE07B), kUneasy, {
        kQibComes,
        {QIB, "The carrier is hurt, and has to lie here until morning. But command has sent us its new wing.", kToTheRight,
         {7, {21000, 16800}, 140, {75, .36}, {{"wing", -4, 46, 55, kStands, 69}}}},
        kBrothersCome}, 1},
    {FILM(MOVIE08), kCalm, {
        {TELLER, "Storms stand around the mountain like a wall. Only the river leads in, and there the carrier has to float.", kToTheRight,
         {8, {17800, 9700}, 80, {26, .55}, {{"boat", -14, 95, 160, kStands, 9.5}, {"boat", 28, 135, 160, kStands, 9.5}, {"carrier", 30, 380, 130, kStands, 17}}}, "RIVER LOCK"},
        {QIB, "One lock, and we are there. It takes an hour to fill. Zud, take Wox's tracks, and look at the road.", kCloser,
         {8, {31200, 23700}, 90, {7, .72}, {{"TAV", -14, 62, 40}, {"BUQ", 16, 72, -30}}}},
        {WOX, "Bek? I have knees today. And so have those lamps in the river.", kCloser,
         {8, {15000, 11000}, 200, {22, .3}, {{"FIK", 5, 66, -15, kWalks}, {"FIK", -20, 76, 10, kWalks}, {"FIK", 24, 100, -10}}}}}, 1},
    {FILM(MOVIE09), kUneasy, {
        {TELLER, "The river ends under the mountain. And out of the mountain comes all the wind there is.", kCloser,
         {9, {11840, 5200}, 0, {8, .72}, {{"TAV", 0, 64, 180, kWalks}, {"JOW", -24, 78, 170, kWalks}, {"JOW", 25, 82, -170, kWalks}}}, "THE MOUNTAIN"},
        {BEK, "Streets. Houses. Somebody lived down here, and looked after something.", kToTheRight,
         {9, {12300, 20140}, 100, {20, .5}, {{"TAV", -18, 82, 150}}}},
        {ACE, "So you have found it, too. Good. I will wait for you below, cold one.", kAway,
         {9, {42240, 43500}, 0, kLow, {{"JIP", 2, 44, -18}}}}}, 2},
    {FILM(MOVIE10), kGlad, {
        shot(MACHINE, "Purpose of visit: noted. Cold air is off. Warm air is off. Good night.", "station-closes"),
        shot(TELLER, "That evening, the front stood still for the first time. By morning, nobody could find it.", "front-stands"),
        shot(ACE, "There are clouds over my desert. I do not know whose side they are on.", "clouds"),
        shot(QIB, "No front, no orders. Turn the carrier round, Tiq. We take everybody home.", "homeward"),
        shot(TIQ, "Bek, what will the weather be tomorrow?", "tomorrow"),
        shot(BEK, "I have no idea. Isn't that wonderful?", "no-idea", kWordMark)}, 0,
     View{1, {15500, 19250}, 8, {2.5, .78}, {{"TAV", 9, 44, -35, kKneels}, {"BEK", -4, 25, 110}, {"TIQ", -2.5, 25.4, -100}}}},
    {FILM(PREVIEW), kResolute, {
        {TELLER, "That was Bek's war. But the front was long, and others stood in it, too.", kToTheRight,
         {11, {14500, 15680}, 90, kHigh, {{"ZN", -8, 125, 170, kRuns}, {"ZN", 10, 150, 175, kAims}}, kEvening}},
        {TELLER, "Some flew machines that you have never seen.", kCloser,
         {10, {16500, 33500}, 0, kLow, {{"JE2", -10, 52, 25, kFlies, 5}, {"HUW", 16, 60, -30}}}},
        {TELLER, "And half of them were warm. Fly for either side, in Tactics Battle.", kAway,
         {12, {17000, 14500}, 40, kLow, {{"PUX", -10, 46, 25}, {"DWI", 16, 56, -25}}, kEvening}, "TACTICS BATTLE"}}, 1},

    {FILM(INFO), kCalm, {
        {TELLER, "This is a war between two kinds of weather. QUIR is the cold air: white, tall and quick.", kCloser,
         {10, {16500, 33500}, 0, kLow, {{"TAV", 0, 46, -20}, {"JOW", -21, 62, 15}, {"BUQ", 22, 60, -35}}}, "QUIR"},
        {TELLER, "VORX is the warm air: round, heavy, and never alone.", kCloser,
         {12, {17000, 14500}, 40, kLow, {{"YUB", 0, 44, 15}, {"YW2", -22, 68, 25}, {"KUX", 24, 74, -20}}}, "VORX"},
        shot(TELLER, "You fly one machine through nine stages, with rifle, saber and boosters, and two friends.", "friends"),
        {TELLER, "What you beat goes into the gallery. What you earn, you may fly in Tactics Battle.", kAway,
         {11, {17610, 13500}, 0, {7, .72}, {{"ZN", -8, 60, 30}, {"VEQ", 14, 60, -30}}}, kWordMark}}},
    {FILM(DEMO02), kResolute, {
        shot(TELLER, "Bring the carrier through the desert.", "escort", "ESCORT"),
        shot(TELLER, "Hold a base in the dark.", "defend", "DEFEND"),
        shot(TELLER, "Take a shore, under its guns.", "land", "LAND"),
        shot(TELLER, "Bring down what is far larger than you.", "attack", "ATTACK"),
        shot(TELLER, "And find out where the wind comes from.", "descend", kWordMark)}},
};
// clang-format on
