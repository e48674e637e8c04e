// SHOW runs the game's frame loop with one thing in it, for whoever makes that thing. It isn't on the disc.
//
// `SHOW=name ./play --program SHOW` shows a sheet of the table in main.cpp, or a file of the disc: a texture
// set, a model, a stream, a film or the table of a stage's effects. tools/sheets takes a picture of every
// sheet.
#pragma once
#include "console/libvu0.h"
#include "prg/cmn/cloadlst.h"
#include <cstdint>
#include <vector>

// A sheet's function is called once a frame, with the frames since the sheet began. It sets up what it needs
// in frame 0, and queues what is to be seen.
void show_title(int frame);
void show_primitives(int frame);
void show_counters(int frame);
void show_textures(int frame); // The set that SHOW names. Left and right turn its pages.
// A model, with the texture set of the same name: from eight sides, until it is turned with the pad; L1 and
// R1 show its objects one by one, and select shows all sides again. TURN="yaw pitch object nearer higher"
// chooses a view: object -1 is all of them, `nearer` enlarges, and `higher` is a part of the model's radius.
// POSE="knee.l 90 0 0, hip.l -90 0 0" bends joints, by degrees about x, y and z.
void show_model(int frame);
// A unit, by its pattern file. L1 and R1 choose a pattern, circle lets its loops end, and select shows twelve
// frames of it in place of playing it. TURN="pattern yaw pitch nearer first last" chooses a view, and some of
// the twelve.
void show_motions(int frame);
// These four show a machine of each side: in a pattern, its feet as it walks, from eight angles, and as an
// outline 40 pixels high.
void show_pattern(int pattern, int frame);
void show_feet(int frame);
void show_machines(int frame);
void show_outlines(int frame);
void show_stream(int frame); // It is played over and over.
void show_film(int frame);   // It is played once, and the program ends with it.
// A stage's sound effects, one after the other. Left and right choose one, and circle repeats it.
void show_effects(int frame);
// A jet circles the listener, two voices meet, a pause comes and goes; the program ends with it.
void show_sound_scene(int frame);
// A memory-card dialog as the options open it; the program ends with it. With the pads of a file, and its
// card: `SHOW=card-save ./play --program SHOW --pad FILE`.
void show_card(int (*start)(), int frame);
void show_fade(int mode, int frame); // It fades out in 40 frames, from frame 2 on.
void show_effect(int mode, int frame);
// A take of the disc's films (studio.h); the program ends with it. Started by itself as `SHOW=take SHOW
// IMAGE`, it reads that disc and writes the footage (footage.h) to its standard output.
void show_take(int frame);
bool is_a_take(const char *name);
template <int START()> void show_card(int frame) {
    show_card(START, frame);
}
template <int PATTERN> void show_pattern(int frame) {
    show_pattern(PATTERN, frame);
}
template <int MODE> void show_fade(int frame) {
    show_fade(MODE, frame);
}
template <int MODE> void show_effect(int frame) {
    show_effect(MODE, frame);
}

// ---- what sheets share ----

// Whatever looks for a file, an object or a joint by its name ends the program when there is none.
uint32_t file_number(const char *name);
uintptr_t load_file(uint32_t file_no, uint32_t command = LOAD_FILE); // Gives where it has been put.
void load_textures(uint32_t file_no);
extern const char *shown_file;
extern bool saves_footage;
// The last frame before the display circuits mix its lines: red, green and blue in the low three bytes.
std::vector<uint32_t> drawn_picture();
// A texture for this frame, at its place in pixels from the screen's top left corner. `flags` can add
// kPriBlend.
void draw_picture(const char *key, float x, float y, float w, float h, uint32_t flags = 0);

struct _paxPx3MDL;
struct _paxPx3OBJ;
struct ShownModel {
    _paxPx3MDL *model; // Its middle lies at the origin.
    float radius;
};
ShownModel load_model(const char *file); // The texture set of the same name is loaded with it.
int object_number(const _paxPx3MDL *model, const char *name);
std::vector<VECTOR> placed_vertices(const _paxPx3OBJ &object); // They are in the world's space.
// Sun, haze, and a camera that sees so much to either side of the origin.
void look_at_models(float half_width);
// Draws it in this frame. At yaw 0 it faces the viewer, and pitch shows its top. Object -1 is all of them.
void draw_model(const ShownModel &shown, float x, float y, float yaw, float pitch, int object = -1,
                float z = 0);
// A unit such as "TAVA1" with its motions and patterns, on the ground at the origin.
_paxPx3MDL *load_unit_model(const char *unit);
const char *object_name(const _paxPx3MDL *model, int object);
bool is_broken_piece(const _paxPx3MDL *model, int object); // Such a piece stands in place of a whole one.
int joint_number(const _paxPx3MDL *model, const char *name);
