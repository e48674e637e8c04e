// The scenes' cut-ins. STnnsscc.CUT says where one stands, how long it stays, and when its face talks and
// blinks; STnnSCss.XTS has the pictures of all of a scene.
#include "disc/effect/kit.h"
#include "disc/scene/acting.h"
#include "disc/scene/portraits.h"
#include "disc/sound/cast.h"
#include "prg/gm/gmstage.h"
#include <cstring>

namespace {

using namespace people;

// ---- pictures ----

// They are shown at about half their size, and painted so.
constexpr int kShrunk = 2;

// Near enough for the eyes and the mouth to lie where the game lays their parts.
Texture picture(const _MK_EFF_CUT_IN &cut, int part, int number, const Draw &draw) {
    const int pixels = (part == CUT_FACE ? kCutInSize : kCutInPartSize) / kShrunk;
    const Painting painting = paint(pixels, pixels, [&](cairo_t *c) {
        cairo_identity_matrix(c);
        cairo_scale(c, 1. / kShrunk, 1. / kShrunk);
        cairo_translate(c, 165 - kCutInPartOffsets[part][0], 96 - kCutInPartOffsets[part][1]);
        cairo_scale(c, 4.5, 4.1);
        cairo_translate(c, -32, -29);
        draw(c);
    });
    return {mkCutInKey(cut, part, number).data(), 8, painting, mkCutInKey(cut, CUT_FACE, 1).data()};
}

void add_pictures(std::vector<Texture> &set, const _MK_EFF_CUT_IN &cut) {
    const auto &[speaker, tense] = cameo_in(cut);
    const Person &who = *face_of(speaker);
    set.push_back(picture(cut, CUT_FACE, 1, [&](cairo_t *c) {
        people::ground(c, who);
        bust(c, who, tense);
        box(c, -8, 58, 80, 10, kNight);
        text(c, 24, 65.4, who.name, {Type::kBold, 6.6, 1}, kWhite, kCentre); // the middle of the picture
        emblem(c, who.side, 2.5, 14, 4.5, false);
    }));
    for (int number = 1; number <= kCutInPartPictures; number++) {
        const double way = double(number) / kCutInPartPictures;
        set.push_back(picture(cut, CUT_MOUTH, number, [&](cairo_t *c) { open_mouth(c, way); }));
        for (const int eye : {CUT_FAR_EYE, CUT_NEAR_EYE})
            set.push_back(
                picture(cut, eye, number, [&](cairo_t *c) { eyelid(c, who, eye == CUT_FAR_EYE, way); }));
    }
}

// The white overlay shows the three brothers on a card, one behind the other, with their side's emblem as its
// seal.
std::vector<Texture> overlay() {
    const auto brothers = [](cairo_t *c) {
        box(c, 0, 0, 256, 256, kVorxJoint);
        disc(c, 128, 150, 122, kVorxDark);
        for (const auto &[x, y, size, wears] :
             {std::tuple{-6., 88., 2.4, kMoustache}, {108, 88, 2.4, kGlasses}, {32, 62, 3, kBeard}}) {
            Person brother = kRaider;
            brother.wears = wears;
            cairo_save(c);
            cairo_translate(c, x, y);
            cairo_scale(c, size, size);
            bust(c, brother, true);
            cairo_restore(c);
        }
    };
    return {{kOverlayPicture, 8, paint(256, 256, brothers)},
            {kOverlayHat, 8, paint(64, 64, [](cairo_t *c) { emblem(c, kVorx, 32, 27, 23, true); })}};
}

Bytes pictures_of_scene(int stage, int scene) {
    std::vector<Texture> set;
    for (const _MK_EFF_CUT_IN &cut : cut_in)
        if (cut.stage == stage && cut.scene == scene)
            add_pictures(set, cut);
    return texture_set(set.empty() ? overlay() : set);
}

// ---- commands ----

using Commands = std::vector<_MK_EFF_CUT_IN_BUN>;

_MK_EFF_CUT_IN_BUN command(uint32_t id, uint32_t value = 0) {
    return {0, id, 0, 0, {value}};
}

// A moving part goes round three pictures: none, which leaves the face's own, then half way, then all the
// way.
void go_round(Commands &part, uint32_t half, uint32_t whole, uint32_t none) {
    for (const uint32_t frames : {half, whole, none})
        part.push_back(command(CUT_NEXT, frames));
}

Commands talking(uint32_t frames) {
    constexpr uint32_t kSyllables = 22; // frames of a pass
    Commands mouth;
    go_round(mouth, 0, 0, 8);
    mouth.push_back(command(CUT_LOOP));
    go_round(mouth, 2, 3, 2);
    go_round(mouth, 3, 0, 2);
    go_round(mouth, 2, 4, 4);
    mouth.push_back(command(CUT_LOOP_END, std::max(frames / kSyllables, 1u)));
    return mouth;
}

Commands blinking(uint32_t first, uint32_t frames) {
    constexpr uint32_t kBetween = 55, kBlink = 4;
    Commands eye;
    go_round(eye, 0, 0, first);
    eye.push_back(command(CUT_LOOP));
    go_round(eye, 1, 2, kBetween);
    eye.push_back(command(CUT_LOOP_END, std::max((frames - first) / (kBetween + kBlink), 1u)));
    return eye;
}

Dialogue said_in_scene_of(const _MK_EFF_CUT_IN &cut) {
    for (const STAGE *stage : GmStages)
        for (const SCENE &scene : stage->scenes)
            if (cut.load_item - scene.first_cut_in < scene.cut_ins)
                return dialogue(lines_of(scene.stream));
    refuse("no scene shows cut-in %u", cut.load_item);
}

Bytes cut_in_file(const _MK_EFF_CUT_IN &cut) {
    constexpr float kScale = .625f, kMargin = 44;
    _MK_EFF_CUT_IN_BIN_HEADER header{};
    header.nobj = CUT_PARTS;
    header.stage = cut.stage;
    header.scene = cut.scene;
    header.cutnum = cut.cutnum;
    // A scene's first stands at the upper left, its second at the upper right, and its third below the first.
    header.dispx = cut.cutnum == 2 ? 320 - kMargin - kCutInSize * kScale : kMargin - 320;
    header.dispy = cut.cutnum == 3 ? -24 : kMargin - 240;
    header.scale = {kScale, kScale, 0, 0};
    std::ranges::copy(std::array{.01f, .01f, .99f, .01f, .01f, .99f, .99f, .99f}, header.texpos);

    // Whoever speaks appears with his turn, and stays until his last one has been answered. The others only
    // look in.
    constexpr double kLooksIn = 4, kAfterwards = .4; // seconds
    const Dialogue said = said_in_scene_of(cut);
    const Dialogue::Turn *const turn = turn_in(said, cut);
    const auto frames = [](double seconds) { return uint32_t(seconds * kSceneRate); };
    double answered = 0;
    for (size_t i = 0; turn && i < said.turns.size(); i++)
        if (said.turns[i].speaker == turn->speaker)
            answered = said.turns[std::min(i + 1, said.turns.size() - 1)].to;
    const uint32_t stays = frames(turn ? answered - turn->from + kAfterwards : kLooksIn);
    Bytes file(sizeof header);
    const Commands eye = blinking(12 + 11 * uint32_t(cut.cutnum), stays);
    for (Commands part :
         {{command(CUT_NEXT, stays)}, turn ? talking(frames(turn->to - turn->from)) : Commands(), eye, eye}) {
        part.push_back(command(CUT_END));
        append(file, _MK_BLOCK_HEADER{uint32_t(sizeof(_MK_BLOCK_HEADER) + part.size() * sizeof part[0]), {}});
        for (const _MK_EFF_CUT_IN_BUN &record : part)
            append(file, record);
    }
    header.filesize = uint32_t(file.size());
    std::memcpy(file.data(), &header, sizeof header);
    return file;
}

} // namespace

Bytes make(const std::string &name) {
    int stage, scene, cutnum;
    if (std::sscanf(name.c_str(), "ST%2dSC%2d", &stage, &scene) == 2)
        return pictures_of_scene(stage, scene);
    if (std::sscanf(name.c_str(), "ST%2d%2d%2d", &stage, &scene, &cutnum) == 3)
        for (const _MK_EFF_CUT_IN &cut : cut_in)
            if (cut.stage == stage && cut.scene == scene && cut.cutnum == cutnum)
                return cut_in_file(cut);
    refuse("%s names no cut-in", name.c_str());
}
