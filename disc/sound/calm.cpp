// The music away from the battle, under the names that the music player gives it.
#include "disc/sound/song.h"

// clang-format off
static const Song kSongs[] = {
    // Before the wind
    {78, kStill, 76, "aBA",
     {"Gmaj9:8 A/G:8 F#m7:8 Bm9:8",
      "-:2 d5:1 a5 | f#5:4 | -:2 e5:1 a5 | c#6:3 b5:1 | a5:2 e5 | f#5:3 e5:1 | d5:2 c#5 | b4:4"},
     {"Em9:8 D/F#:8 Gmaj7:8 A7sus4:8",
      "b4:1 f#5:3 | g5:2 f#5:1 e5 | a5:4 | f#5:2 d5 | d5:1 b5:3 | a5:2 f#5 | e5:4 | -:4"},
     {"Dmaj9", "d5:1 a5:7"}},
    // Clear air
    {83, kBreeze, 108, "aABbA",
     {"Eadd9 B/D# C#m7 Amaj9 | E/G# F#m7 Amaj7 B7sus4",
      "g#5:1.5 f#5:.5 e5:1 b4 | f#5:3 -:1 | e5:1.5 g#5:.5 b5:1 g#5 | e5:3 c#5:1 | "
      "b4:1 e5 g#5:1.5 b5:.5 | a5:1.5 g#5:.5 f#5:2 | c#5:1 e5 g#5:1.5 e5:.5 | f#5:4"},
     {"Amaj7 B6 G#m7 C#m7 | Dmaj9 A/C# F#m9 B7sus4",
      "c#6:2 b5:1 a5 | g#5:2 f#5 | b5:2 g#5:1 f#5 | e5:4 | a5:2 f#5:1 e5 | e5:2 a5 | g#5:1 a5 c#6:2 | b5:4"},
     {"Eadd9", "e5:8"}},
    // Morning report
    {86, kLounge, 100, "aABA",
     {"Fmaj9 Dm9 Gm9 C9sus4 | Am7 D7 Gm9 C9sus4",
      "-:.75 c5:.25 e5:1 g5 a5 | f5:1.75 e5:.25 d5:2 | -:.75 bb4:.25 d5:1 f5 a5 | g5:3 -:1 | "
      "c6:1.75 a5:.25 g5:1 e5 | f#5:2 a5:1 c5 | bb4:.75 d5:.25 f5:1 a5:2 | g5:2 -:2"},
     {"Bbmaj9 Bbm6 Am7 Dm9 | Ebmaj9 Dm7 Gm7 C7",
      "d5:3 f5:1 | g5:2 db5 | c5:3 e5:1 | a5:4 | g5:2 bb5:1 g5 | f5:3 d5:1 | bb4:2 d5 | e5:4"},
     {"F6/9", "a5:1 g5 f5:6"}},
    // VORX makes its plans
    {87, kPlot, 92, "aABA",
     {"Gm:8 Ebmaj7 D7 | Gm Cm6 Ebmaj7 D7sus4:2 D7:2",
      "g5:1.5 a5:.5 bb5:1 g5 | d5:3 -:1 | eb5:1 g5 bb5:1.5 g5:.5 | f#5:3 -:1 | "
      "g5:1.5 a5:.5 bb5:1 d6 | c6:2 a5 | bb5:1 g5 d5:2 | g5:2 f#5"},
     {"Cm9 F7 Bbmaj7 Ebmaj7 | Am7b5 D7b9 Gm/Bb D7",
      "-:1 eb5 g5 bb5 | a5:3 f5:1 | -:1 d5 f5 a5 | g5:3 eb5:1 | c5:1 eb5 g5:2 | f#5:2 eb5 | d5:2 bb4 | a4:4"},
     {"Gmadd9", "g5:8"}},
    // After the storm
    {92, kHymn, 74, "aBA",
     {"Ab Eb/G Fm7 Dbmaj7 | Ab/C Bbm7 Dbmaj7 Eb7sus4",
      "c5:2 eb5 | eb5:1 db5:.5 c5 bb4:2 | ab4:1 c5 f5:2 | f5:1 eb5 c5:2 | "
      "eb5:2 ab5 | f5:1.5 eb5:.5 db5:2 | c5:1 db5 f5:2 | eb5:2 bb4"},
     {"Fm7 Cm7 Dbmaj9 Ab/C | Gbmaj7 Db/F Bbm7 Eb7",
      "ab4:3 bb4:1 | g4:2 eb4 | f4:1 ab4 c5:2 | eb5:4 | db5:2 bb4 | ab4:2 db5 | f5:2 db5 | bb4:2 g4"},
     {"Abadd9", "ab4:8"}},
    // Night watch
    {93, kLounge, 72, "abA",
     {"C#m9:8 F#m9:8 Amaj7 G#m7 Dmaj7#11 G#7sus4",
      "-:1 g#4 d#5:2 | e5:.75 d#5:.25 b4:3 | -:1 a4 e5:2 | g#5:.75 f#5:.25 c#5:3 | "
      "e5:2 g#5 | f#5:1.75 d#5:.25 b4:2 | c#5:1 f#5 g#5:2 | d#5:4"},
     {"Emaj9:8 Amaj9:8 F#m7 B9 Amaj7 G#7",
      "b5:3 g#5:1 | f#5:4 | -:1 e5 g#5 b5 | c#6:4 | a5:2 e5 | d#5:2 f#5 | e5:2 c#5 | c5:2 d#5"},
     {"C#m9", "e5:1 d#5 c#5:6"}},
    // The wind turns
    {99, kHymn, 92, "aABA",
     {"Bm Gmaj7 D A/C# | Em7 D/F# Gmaj7 Asus4:2 A:2",
      "b4:1 f#5:2 e5:1 | d5:1.5 e5:.5 f#5:2 | a5:3 f#5:1 | e5:4 | "
      "g5:1.5 f#5:.5 e5:1 g5 | f#5:1 a5 d6:2 | b5:2 a5:1 g5 | e5:4"},
     {"Bbmaj7 C6 Dadd9:8 | Bbmaj7 Gm7 Asus4 A",
      "f4:1 bb4 d5:2 | e5:1.5 d5:.5 c5:2 | d5:1 a4 f#5:2 | e5:2 d5 | f5:3 d5:1 | bb4:2 d5 | e5:4 | c#5:2 a4"},
     {"Dadd9", "d5:1 a5 d6:6"}},
    // High clouds
    {101, kStill, 96, "AbBA",
     {"Cmaj9 D/C Cmaj9 D/C | Ebmaj9 F/Eb Abmaj7 G9sus4",
      "e5:1 g5 b5:2 | a5:3 f#5:1 | g5:1 b5 d6:2 | a5:4 | g5:1 bb5 d6:2 | c6:3 a5:1 | g5:2 eb5 | d5:4"},
     {"Am9:8 Fmaj7#11:8 Dm9:8 G9sus4:8",
      "-:1 e5 b5 a5 | e5:4 | -:1 e5 b5 c6 | a5:4 | f5:1 e5 a4:2 | c5:2 e5 | d5:4 | -:4"},
     {"Cmaj9", "g5:2 d6:6"}},
};
// clang-format on

Bytes make(const std::string &name) {
    return arranged(kSongs, name);
}
