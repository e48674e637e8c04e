// The music of the battles, but for the two great pieces (battle1, battle2). Names are the music player's.
#include "disc/sound/song.h"

// clang-format off
static const Song kSongs[] = {
    // Warm front
    {80, kMarch, 112, "aABbA",
     {"Fm Fm/Ab Db Eb | Fm Bbm7 Db Csus4:2 C:2",
      "f5:1.5 f5:.5 ab5:1 g5:.5 f5 | c5:3 c5:1 | db5:1.5 f5:.5 ab5:1 f5 | g5:2 eb5 | "
      "f5:1.5 ab5:.5 c6:2 | db6:1.5 c6:.5 bb5:2 | ab5:1 f5 db5 f5 | g5:2 e5"},
     {"Ab Eb/G Dbmaj7 Ab/C | Bbm7 Fm/Ab Gm7b5 C7",
      "eb5:2 ab5 | g5:1.5 f5:.5 eb5:2 | f5:2 c6 | ab5:4 | "
      "bb5:1.5 ab5:.5 f5:2 | ab5:2 c5 | db5:2 f5 | e5:2 g5"},
     {"Fm", "f5:8"}},
    // The base at night, and the duel in the sand
    {82, kStalk, 128, "aAB-ACbA>aABcC-<aABA",
     {"F#m:8 Gmaj7:8 F#m:8 Dmaj7 C#7sus4",
      "c#5:3 f#5:1 | a5:1.5 g#5:.5 f#5:2 | b5:3 f#5:1 | d5:4 | "
      "c#5:3 f#5:1 | a5:1.5 b5:.5 c#6:2 | a5:2 f#5 | g#5:4"},
     {"Bm7:8 F#m/A:8 Gmaj7 Em7 C#7sus4 C#7",
      "b4:1 d5 f#5:2 | e5:1 d5 b4:2 | a4:1 c#5 f#5:2 | c#5:4 | d5:2 b4 | g4:1 b4 e5:2 | f#5:4 | f5:4"},
     {"F#madd9", "f#5:8"},
     {"Dmaj7 E6 C#m7 F#m7 | Bm7 E7 Amaj7 C#7",
      "a5:3 f#5:1 | g#5:2 e5 | g#5:1.5 e5:.5 c#5:2 | a5:4 | "
      "d5:1 f#5 b5:2 | b5:1 g#5 d5:2 | e5:2 c#5 | f5:2 g#5"}},
    // Setting out; also the extra mode's first menu
    {88, kMarch, 122, "aABbAC>aACB-b<aABCA",
     {"G F/G C/G G | Em7 Cmaj7 Am7 Dsus4:2 D:2",
      "d5:.75 d5:.25 g5:2 d5:1 | f5:1.5 g5:.5 a5:2 | g5:1 e5 c5 e5 | d5:4 | "
      "e5:.75 e5:.25 b5:2 g5:1 | e5:1.5 g5:.5 b5:2 | c6:1 b5 a5 e5 | g5:2 f#5"},
     {"Ebmaj7 F Gm7:8 | Ebmaj7 Cm7 Dsus4 D",
      "g5:3 bb5:1 | a5:2 f5 | d5:1 g5 bb5:2 | f5:4 | eb5:1 g5 d6:2 | c6:2 g5 | a5:4 | f#5:2 d5"},
     {"Gadd9", "g5:8"},
     {"C D/C Bm7 Em | C Am7 D7sus4:8",
      "e5:1 g5 c6:2 | d6:1.5 c6:.5 a5:2 | b5:3 f#5:1 | g5:4 | "
      "e5:1 c5 g5:2 | a5:1 g5 e5:2 | d5:2 g5 | a5:4"}},
    // Thermals
    {89, kLift, 118, "aABbA",
     {"Dm9 G9 Dm9 G9 | Bbmaj7 Am7 Gm9 A7sus4",
      "a4:.75 c5 d5:1.5 f5:.5 e5 | d5:.75 b4 g4:1.5 -:1 | a4:.75 c5 d5:1.5 f5:.5 g5 | a5:3 -:1 | "
      "a5:.75 f5 d5:1.5 f5:1 | g5:.75 e5 c5:1.5 e5:1 | f5:.75 d5 bb4:1.5 d5:1 | e5:3 -:1"},
     {"Fmaj9 Gm7 Am7 Bbmaj7 | C6 Dm7 Ebmaj7 A7",
      "c5:2 f5:1 a5 | bb5:2 g5 | e5:2 a5:1 c6 | d6:2 a5 | g5:2 a5:1 c6 | d6:3 c6:1 | bb5:2 g5 | e5:2 c#5"},
     {"Dm9", "d5:8"}},
    // The last enemy
    {90, kStorm, 152, "aABAbCBA>aACB-bcC<aABCBA",
     {"Dm:8 Bb C | Dm Eb Gm A",
      "d5:1.5 e5:.5 f5:1 a5 | d6:3 a5:1 | bb5:1.5 a5:.5 f5:2 | g5:1.5 f5:.5 e5:2 | "
      "d5:1.5 f5:.5 a5:2 | bb5:1.5 g5:.5 eb6:2 | d6:1 bb5 g5 bb5 | a5:2 c#6"},
     {"Gm7 C Fmaj7 Bbmaj7 | Em7b5 A7 Bb A7",
      "bb5:3 a5:.5 g5 | e5:2 c6 | a5:3 g5:.5 f5 | d5:2 bb5 | g5:3 f5:.5 e5 | c#5:2 a5 | f5:2 d5 | e5:4"},
     {"D5", "d6:8"},
     {"F C/E Dm Bb | F C/E Gm A7",
      "c6:3 a5:1 | g5:3 c6:1 | f5:1 a5 d6:2 | d6:1 bb5 f5:2 | "
      "a5:1 c6 f6:2 | e6:1 c6 g5:2 | bb5:1 d6 g6:2 | e6:2 c#6"}},
    // Cold front
    {91, kChase, 138, "aAB-bA",
     {"Bm7:8 Gmaj7:8 Em9:8 F#m7:8",
      "f#5:1.5 b5 a5:1 | f#5:2 d5:1 e5 | f#5:1.5 b5 d6:1 | b5:4 | "
      "g5:1.5 f#5 e5:1 | b4:2 d5:1 e5 | c#5:1.5 e5 a5:1 | f#5:4"},
     {"Gmaj7 A Bm7 D/F# | Gmaj7 A F#7sus4 F#7",
      "d6:3 b5:1 | c#6:2 a5 | b5:1 a5 f#5:2 | a5:4 | b5:2 d6 | e6:2 c#6 | b5:4 | a#5:4"},
     {"Bmadd9", "b5:8"}},
    // The gun unfolds
    {96, kStalk, 108, "-ABA",
     {"Ebm:8 Bmaj7:8 Abm7:8 Bb7sus4 Bb7",
      "eb5:2 -:1 eb5:.5 f5 | gb5:2 f5:1 eb5 | bb5:4 | gb5:2 eb5 | "
      "ab5:2 -:1 ab5:.5 bb5 | b5:2 gb5 | f5:4 | d5:4"},
     {"Gb Db/F Ebm7 Bmaj7 | Emaj7:8 Bb7sus4 Bb7",
      "gb4:1 bb4 db5:2 | ab4:3 db5:1 | eb5:1 gb5 eb5 db5 | bb4:4 | b4:2 eb5 | e5:2 ab4 | eb5:4 | d5:2 f5"},
     {"Ebmadd9", "eb5:8"}},
    // Long range
    {97, kPlot, 124, "aABbA",
     {"Em:8 F/E:8 Em Am7 Fmaj7 B7",
      "b5:4 | g5:1 a5 b5 e5 | c6:4 | a5:1 g5 f5:2 | "
      "e5:1.5 g5:.5 b5:2 | c6:1.5 d6:.5 e6:2 | c6:2 a5 | b5:2 d#5"},
     {"Cmaj7 G/B Am7 Em7 | Cmaj7 Am6 B7sus4 B7",
      "e5:.5 g5 b5:3 | d5:.5 g5 b5:3 | c5:.5 e5 a5:2 g5:1 | e5:4 | g5:.5 b5 e6:3 | c6:2 f#5 | e5:4 | d#5:4"},
     {"Emadd9", "e5:8"}},
    // Under the mountain
    {98, kStalk, 144, "aAbBCA-b>aABcCB-<aABCA",
     {"Cm:8 Dbmaj7:8 Cm Abmaj7 Fm6 G7",
      "g5:1 c5:2 eb5:1 | d5:1 eb5 g5:2 | ab5:1 c5:2 f5:1 | c6:2 ab5 | "
      "g5:1 c6:2 bb5:1 | g5:2 eb5 | ab5:2 d5 | b4:2 d5"},
     {"Abm:8 Eb/G:8 F#dim7:8 G7sus4 G7",
      "eb5:3 b4:1 | ab4:4 | bb4:3 eb5:1 | g5:4 | f#5:2 eb5 | c5:2 a4 | c5:4 | b4:4"},
     {"Cmadd9", "c5:8"},
     {"Fm7 Bb7 Ebmaj7 Abmaj7 | Dm7b5 G7 Cm:8",
      "c6:2 ab5:1 f5 | d5:2 f5:1 ab5 | g5:3 bb5:1 | c6:4 | "
      "ab5:1 f5 d5:2 | b4:1 d5 f5:2 | eb5:4 | g5:4"}},
    // Pressure rises
    {100, kStorm, 132, "-aABBA",
     {"Am Bb/A Am G/A | F Dm7 Bb E7",
      "a4:1 c5:.5 d5 e5:2 | f5:1.5 d5:.5 bb4:2 | c5:1 e5:.5 g5 a5:2 | b5:1.5 g5:.5 d5:2 | "
      "f5:1 a5 c6:2 | d6:1.5 c6:.5 a5:2 | bb5:2 f5 | g#5:2 b5"},
     {"Dm Em F G | Am Bm7b5 Cmaj7 E7",
      "d5:1 f5:3 | e5:1 g5:3 | f5:1 a5:3 | g5:1 b5:3 | a5:1 c6:3 | b5:1 d6:3 | e6:2 b5 | g#5:2 e5"},
     {"Amadd9", "a5:8"}},
    // The duel with the fast machine
    {102, kChase, 160, "AaBA-BA",
     {"G#m:8 Emaj7 F# | G#m C#m7 Amaj7 D#7",
      "d#5:.5 g#5 b5:1 a#5:.5 g#5 d#5:1 | f#5:.5 g#5:2.5 -:1 | e5:.5 g#5 b5:1 d#6 b5 | c#6:1.5 a#5 f#5:1 | "
      "d#5:.5 g#5 b5:1 c#6:.5 b5 g#5:1 | e6:1.5 c#6 g#5:1 | a5:1.5 g#5 e5:1 | g5:2 a#5"},
     {"C#m7 F# Bmaj7 Emaj7 | Amaj7:8 D#7sus4 D#7",
      "e5:2 g#5 | a#5:3 f#5:1 | d#5:2 f#5 | g#5:3 b5:1 | c#6:4 | g#5:2 e5 | g#5:4 | g5:4"},
     {"G#madd9", "g#5:8"}},
    // The second engine
    {103, kChase, 126, "-AbBA",
     {"Am9 D9 Am9 D9 | Fmaj7 G6 Esus4 E7",
      "-:.5 e5 e5 g5 a5:1 e5 | f#5:1.5 e5:.5 d5:2 | -:.5 e5 e5 g5 b5:1 c6 | a5:4 | "
      "-:.5 a5 a5 c6 e6:1 c6 | d6:1.5 b5:.5 g5:2 | a5:2 b5 | g#5:4"},
     {"Cmaj7:8 Bbmaj7:8 Dm9 Fmaj7 Esus4 E",
      "g5:3 e5:1 | b5:4 | a5:3 f5:1 | d5:4 | e5:1 f5 a5:2 | c6:2 e6 | b5:4 | g#5:2 e5"},
     {"Am9", "a5:8"}},
    // QUIR holds the line
    {104, kLift, 134, "AB-abC>aACB-b<aABCA",
     {"A G/A D/A A | F#m7 Dmaj7 Bm7 E7sus4",
      "e5:1.5 a5 e5:1 | d5:1.5 g5 b4:1 | a4:.5 d5 f#5:1.5 e5:.5 d5:1 | c#5:3 -:1 | "
      "c#5:1.5 f#5 a5:1 | a5:1.5 f#5 c#5:1 | d5:.5 e5 f#5:1.5 d5:.5 b4:1 | e5:3 -:1"},
     {"Fmaj7 G Am7 C/E | Dm7 Fmaj7 Esus4 E",
      "a5:2 c6 | b5:1.5 a5:.5 g5:2 | e5:2 a5 | g5:4 | f5:1 a5 d6:2 | c6:2 a5 | b5:4 | g#5:2 b5"},
     {"Aadd9", "a5:8"},
     {"Dmaj7 E/D C#m7 F#m7 | Bm7 G Dmaj7 E7sus4",
      "f#5:3 a5:1 | g#5:2 b5 | e5:3 g#5:1 | a5:4 | d5:1 f#5 b5:2 | d6:1.5 b5:.5 g5:2 | a5:2 f#5 | b5:4"}},
    // Six thrusters
    {105, kLift, 148, "aAABbBA",
     {"Gm7:8 Bb6 C | Gm7:8 Ebmaj7 D7",
      "g4:.5 bb4 d5 f5:1 d5:.5 g5:1 | -:1 f5:.5 d5 c5 bb4 g4:1 | bb4:.75 d5 f5:2.5 | e5:.75 c5 g5:2.5 | "
      "g4:.5 bb4 d5 f5:1 g5:.5 bb5:1 | -:1 a5:.5 g5 f5 d5 f5:1 | g5:.75 eb5 bb4:2.5 | a4:.75 d5 f#5:2.5"},
     {"Cm7 F7 Dm7 Gm7 | Ebmaj7 Abmaj7 D7sus4 D7",
      "g5:3 eb5:1 | a5:2 c6 | a5:3 f5:1 | bb5:2 d6 | d6:2 bb5 | c6:2 eb5 | g5:4 | f#5:4"},
     {"Gm9", "g5:8"}},
    // You or me
    {106, kStorm, 142, "ABabBA",
     {"Em B7/D# Em/D A/C# | Cmaj7 G/B Am6 B7",
      "e5:.5 g5 b5:2 -:1 | a5:.5 f#5 b4:2 -:1 | e5:.5 g5 b5:1 e6 b5 | c#6:2 a5 | "
      "g5:.5 b5 e6:2 -:1 | d6:.5 b5 g5:2 -:1 | c6:1 a5 f#5 e5 | d#5:2 f#5"},
     {"G D/F# Em7 Bm7 | Fmaj7 C/E F#m7b5 B7",
      "b5:1 b5 d6:2 | a5:1 a5 f#5:2 | g5:1 g5 b5:2 | f#5:4 | a5:1 a5 c6:2 | g5:1 g5 e5:2 | a5:2 c6 | b5:4"},
     {"E5", "e5:8"}},
    // The cloud comes down
    {107, kMarch, 100, "aBAC>aACB<bABCA",
     {"Bbm Bbm/Ab Gbmaj7 F | Bbm Ebm Gb Fsus4:2 F:2",
      "bb5:3 f5:1 | db6:1.5 c6:.5 bb5:2 | bb5:1 ab5:.5 gb5 f5:2 | c5:2 f5 | "
      "f5:.75 f5:.25 bb5:2 db6:1 | eb6:1.5 db6:.5 bb5:2 | db6:1 bb5 gb5:2 | f5:4"},
     {"Db Ab/C Bbm7 Fm7 | Gbmaj7 Bmaj7 Cm7b5 F7",
      "ab5:3 f5:1 | eb5:4 | db5:1 f5 ab5:2 | c5:4 | db5:1 f5 bb5:2 | bb5:2 gb5 | eb5:2 gb5 | f5:2 a5"},
     {"Bbm", "bb5:8"},
     {"Gb Ab Fm7 Bbm | Ebm7 Ab7 Dbmaj7 F7",
      "bb5:2 db6 | c6:3 ab5:1 | ab5:1.5 eb5:.5 c5:2 | f5:4 | "
      "gb5:1 bb5 eb6:2 | c6:1.5 gb5:.5 eb5:2 | f5:2 ab5 | a5:2 c6"}},
};
// clang-format on

Bytes make(const std::string &name) {
    // Each row keeps rules that a change must hold to. A chord with no length fills a bar of four
    // beats, so "Csus4:2 C:2" shares one. In a tune, a note with no length has that of the note
    // before: "f5:1.5 f5:.5 ab5:1 g5:.5 f5" comes to 1.5 + .5 + 1 + .5 + .5 = 4. Chords and tune
    // of a part must come out equally long, as in the first row, with eight bars of each. A form
    // with c or C in it needs the fourth part after the short closing one, and only those rows
    // have it.
    return arranged(kSongs, name);
}
