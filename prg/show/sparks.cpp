// What flies about in a take: rounds, and puffs of fire, smoke and dust, all in flat facets.
#include "prg/show/studio.h"
#include <algorithm>
#include <random>

namespace {

constexpr uint32_t kFire = 0xD9982E, kPaleFire = 0xF3C779, kEmber = 0xB8602A;
constexpr uint32_t kSmoke = 0xA3A8A1, kSoot = 0x6E787A;

struct Round {
    Army army;
    Metres from, to;
    int age, frames;
    std::function<void()> on_arrival;
};

// It swells quickly, slows down, rises, and thins out.
struct Puff {
    Metres at, speed;
    float radius, lift;
    int life;
    int burns; // It is fire for so many pictures, and then has its own colour.
    uint32_t rgb;
    int age = 0;
    Metres axis = scatter(1);
};

std::vector<Round> rounds;
std::vector<Puff> puffs;

// From -1 to 1. The engine's numbers are the same with every library; a distribution's aren't.
float chance() {
    static std::minstd_rand engine;
    return float(engine() % 2001) / 1000 - 1;
}

int about(int frames) {
    return frames + int(chance() * float(frames) / 3);
}

void draw(const Round &r) {
    const Metres way = r.to - r.from, step = way * (1 / float(r.frames)), at = r.from + step * float(r.age);
    if (r.army == Army::kQuir)
        return draw_prop("streak", at, step * float(std::min(2, r.frames - r.age)), .7f, kQuirBeam);
    const Metres along = way * (1 / way.length());
    for (int bead = 0; bead < std::min(3, r.age + 1); bead++) {
        const float size = 1.8f - .5f * float(bead);
        draw_prop("ball", at - step * (.4f * float(bead)), along * size, size, kVorxGlow);
    }
}

// A fire is white at first, and red at last.
uint32_t colour(const Puff &p) {
    const float burnt = p.burns ? float(p.age) / float(p.burns) : 1;
    return burnt < .25f  ? kWhiteHot
           : burnt < .5f ? kPaleFire
           : burnt < .8f ? kFire
           : burnt < 1   ? kEmber
                         : p.rgb;
}

void draw(const Puff &p) {
    constexpr float kSolid = .8f; // So much of it hides what is behind it.
    const float t = float(p.age) / float(p.life), size = 2 * p.radius * (1 - 1 / (float(p.age) + 1.8f));
    if (p.lift < 0) // What falls has been flung out, and draws a trail.
        return draw_prop("streak", p.at - p.speed, p.speed * 2, 2 * p.radius * (1 - t), colour(p));
    const Metres level = {p.axis.x, 0, p.axis.z + .001f}; // Its light side stays on top.
    draw_prop("ball", p.at, level * (size / level.length()), size, colour(p), kSolid * (1 - t * t));
}

} // namespace

Metres scatter(float reach) {
    return Metres{chance(), chance(), chance()} * reach;
}

void send_round(Army army, Metres from, Metres to, std::function<void()> on_arrival) {
    const float speed = army == Army::kQuir ? 16 : 8;
    rounds.push_back({army, from, to, -1, std::max(2, int((to - from).length() / speed)), on_arrival});
    const bool quir = army == Army::kQuir;
    puffs.push_back(
        {from, {}, quir ? 1.2f : 2, 0, quir ? 3 : 12, quir ? 0 : 4, quir ? kQuirBeam : lit(kSmoke)});
}

void blast(Metres at, float radius) {
    for (int i = 0; i < 45; i++) { // They stay together as a cloud, which burns longest in its heart.
        const Metres way = scatter(radius) + Metres{0, radius * .3f, 0};
        puffs.push_back({at + way * .3f, way * .05f, radius * (.22f + .1f * chance()), .03f, about(36),
                         int(19 - 11 * way.length() / radius), lit(i % 3 ? kSmoke : kSoot)});
    }
    for (int i = 0; i < 14; i++)
        puffs.push_back(
            {at, scatter(radius * .6f) + Metres{0, radius * .3f, 0}, .35f, -.1f, about(18), 18, kSoot});
    shake_camera(at, 3 * radius);
}

void raise_dust(Metres at, float radius) {
    const int count = 3 + int(2 * radius);
    for (int i = 0; i < count; i++) {
        const float angle = 2 * float(M_PI) * (float(i) + chance() / 2) / float(count);
        const Metres way = Metres{std::cos(angle), 0, std::sin(angle)} * radius;
        puffs.push_back({Metres{at.x, .3f, at.z} + way * .5f, way * .15f, radius * (.17f + .06f * chance()),
                         .012f, about(16), 0, dust_colour()});
    }
}

void smoulder(Metres at) {
    if (chance() > 0)
        puffs.push_back(
            {at + scatter(1.5f), {0, .3f, 0}, 2.5f + .8f * chance(), .06f, about(60), 0, lit(kSmoke)});
}

void move_sparks() {
    constexpr float kDrag = .84f, kWind = .02f;
    for (Puff &p : puffs) {
        p.age++;
        p.at = p.at + p.speed;
        p.speed = p.speed * kDrag + Metres{0, p.lift, kWind};
    }
    std::erase_if(puffs, [](const Puff &p) { return p.age >= p.life; });
    for (Round &r : rounds)
        if (++r.age == r.frames)
            r.on_arrival();
    std::erase_if(rounds, [](const Round &r) { return r.age == r.frames; });
}

void draw_sparks() {
    for (const Round &r : rounds)
        draw(r);
    for (const Puff &p : puffs)
        draw(p);
}
