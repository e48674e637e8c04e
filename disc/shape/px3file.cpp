/*
 * Turns joints, texture names and triangles into the bytes of one model file. px3_file() splits an
 * object's triangles into an opaque and a translucent half. For each half, batches() groups them
 * around shared vertices, and write_list() turns each group into VIF codes and data through
 * Packet. The halves go behind the header and the tables, which are copied in last because they
 * hold offsets and counts that come out of this work.
 */
#include "disc/shape/px3file.h"
#include "console/vif.h"
#include "prg/cmn/px3.h"
#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>

namespace {

using Place = std::array<float, 3>;

// Triangles of one texture that the unit draws in one go.
struct List {
    // Borrowed: they point into the vector given to batches(), which mustn't move or end while a
    // list is in use.
    std::vector<const Px3Triangle *> triangles;
    std::vector<std::array<uint8_t, 3>> corners; // numbers of the batch's vertices
};
// The vertices are distinct, and the lists refer to them by index, so a place shared by several
// triangles is stored once.
struct Batch {
    std::vector<Place> vertices;
    std::vector<List> lists;
};

// The opaque or the translucent triangles of one object. `textures` counts changes, not different
// textures: the order A, B, A makes 3.
struct Half {
    std::vector<uint32_t> words; // of all regions
    std::vector<uint32_t> ends;  // of each region, in words
    int batches = 0, textures = 0, vertices = 0;
};

Place place(const Px3Corner &c) {
    return {c.x, c.y, c.z};
}

// Triangles keep their order. One joins the last batch if its new places still fit, and starts
// another if not; earlier batches aren't searched. A list ends when it is full or the texture
// changes.
std::vector<Batch> batches(const std::vector<Px3Triangle> &triangles) {
    std::vector<Batch> result;
    for (const Px3Triangle &t : triangles) {
        Place missing[3];
        // Collects the places that the last batch lacks, each once even if two corners coincide.
        // They match only if all three floats are equal.
        const auto find_missing = [&] {
            int n = 0;
            for (const Px3Corner &c : t.corner)
                if (result.empty() || (std::ranges::count(result.back().vertices, place(c)) == 0 &&
                                       std::count(missing, missing + n, place(c)) == 0))
                    missing[n++] = place(c);
            return n;
        };
        int n = find_missing();
        if (result.empty() || result.back().vertices.size() + size_t(n) > kPx3BatchVertices) {
            result.emplace_back();
            // The new batch is empty, so places that the previous one already had must be
            // collected again.
            n = find_missing();
        }
        Batch &batch = result.back();
        batch.vertices.insert(batch.vertices.end(), missing, missing + n);
        if (batch.lists.empty() || batch.lists.back().triangles.size() == kPx3ListTriangles ||
            batch.lists.back().triangles.back()->image != t.image)
            batch.lists.emplace_back();
        List &list = batch.lists.back();
        list.triangles.push_back(&t);
        const auto number = [&](const Px3Corner &c) {
            // The index has to fit in a byte, so kPx3BatchVertices can't be more than 256.
            return uint8_t(std::ranges::find(batch.vertices, place(c)) - batch.vertices.begin());
        };
        list.corners.push_back({number(t.corner[0]), number(t.corner[1]), number(t.corner[2])});
    }
    return result;
}

// Packet words, with each code's data filled up to whole words.
struct Packet {
    std::vector<uint32_t> words;

    void code(uint32_t code) { words.push_back(code); }
    // `per_element` says how many items of `data` unpack to one quadword. Nine int16 values at 3
    // per element give a count of 3, and their 18 bytes take 5 words, the last one half zeros.
    void unpack(uint32_t format, int address, const auto &data, size_t per_element) {
        const size_t bytes = data.size() * sizeof data[0];
        code(format | uint32_t(data.size() / per_element) << 16 | uint32_t(address));
        const size_t at = words.size();
        words.resize(at + (bytes + 3) / 4);
        std::memcpy(&words[at], data.data(), bytes);
    }
};

void write_list(Packet &p, const List &list, int buffer, bool texture) {
    // A triangle takes 12 quadwords, four for each corner, and a texture takes one more in front.
    // Counting back from kPx3Commands makes the data end just where the commands begin: two
    // triangles with a texture start 25 before it.
    const int n = int(list.triangles.size()), start = kPx3Commands - 12 * n - texture;
    std::vector<uint32_t> commands = {uint32_t(start)};
    int at = buffer + start;
    if (texture) {
        p.code(kVifUNPACK | 1 << 16 | uint32_t(at++));
        p.code(uint32_t(list.triangles[0]->image));
        p.code(0);
        commands.push_back(PX3_TEX0);
    }
    std::vector<uint8_t> corners, colours;
    std::vector<int16_t> normals;
    std::vector<float> st;
    for (int i = 0; i < n; i++) {
        const Px3Triangle &t = *list.triangles[size_t(i)];
        corners.insert(corners.end(), list.corners[size_t(i)].begin(), list.corners[size_t(i)].end());
        for (const Px3Corner &c : t.corner) {
            // Clamped first, since a component slightly over 1 wouldn't fit in 16 bits; 1 becomes
            // 32767.
            for (const float f : {c.nx, c.ny, c.nz})
                normals.push_back(int16_t(std::lround(std::clamp(f, -1.0f, 1.0f) * 0x7fff)));
            colours.insert(colours.end(), c.rgba, c.rgba + 4);
            st.insert(st.end(), {c.s, c.t});
        }
        commands.insert(commands.end(),
                        {uint32_t(t.both_sides ? PX3_DRAW_PRIM_DBL : PX3_DRAW_PRIM), PX3_DRAW_SCIS});
    }
    commands.push_back(PX3_XGKICK);
    // Commands are unpacked four words at a time, so zeros fill the last group: one triangle with
    // a texture makes 5 words, sent as 8.
    commands.resize((commands.size() + 3) / 4 * 4);

    // Write 3 quadwords, then skip 9. Each of the next four unpacks thus fills its own rows in
    // every triangle's block of 12: vertex numbers from 0, normals from 3, colours from 6, texture
    // coordinates from 9.
    p.code(kVifSTCYCL | 3 << 8 | 12);
    p.unpack(kVifS_8 | kVifUnsigned, at, corners, 1);
    p.unpack(kVifV3_16, at + 3, normals, 3);
    p.unpack(kVifV4_8 | kVifUnsigned, at + 6, colours, 4);
    p.unpack(kVifV2_32, at + 9, st, 2);
    // Back to writing without gaps, for the commands and for the next batch's vertices.
    p.code(kVifSTCYCL | 1 << 8 | 1);
    p.unpack(kVifV4_32, buffer + kPx3Commands, commands, 4);
    p.code(kVifMSCNT);
}

Half half(const std::vector<Px3Triangle> &triangles, bool translucent) {
    Half result;
    // Both run on across batches: the three buffers take turns, and a texture is sent only when it
    // differs from the last one sent. No image is -1, so the first list sends its own.
    int lists = 0, image = -1;
    Packet region;
    const auto end_region = [&] {
        // Adds one to four NOPs to reach whole quadwords: 5 words become 8, and 8 become 12.
        region.words.resize(region.words.size() / 4 * 4 + 4, kVifNOP);
        result.words.insert(result.words.end(), region.words.begin(), region.words.end());
        result.ends.push_back(uint32_t(result.words.size()));
        region.words.clear();
    };
    for (const Batch &batch : batches(triangles)) {
        Packet p;
        result.vertices += int(batch.vertices.size());
        if (result.batches++ == 0) {
            p.code(kVifITOP | uint32_t(translucent));
            p.code(kVifMSCAL | kPx3ObjectInitialize);
        }
        p.unpack(kVifV3_32, kPx3Vertices, batch.vertices, 1);
        p.code(kVifITOP | uint32_t(batch.vertices.size()));
        p.code(kVifMSCAL);
        for (const List &list : batch.lists) {
            const int next = list.triangles[0]->image;
            write_list(p, list, kPx3Buffer[lists++ % 3], next != image);
            result.textures += next != image;
            image = next;
        }
        // Keeps a region within 65535 quadwords, the most that 16 bits can count, padding
        // included. A batch isn't split between regions.
        if ((region.words.size() + p.words.size()) / 4 + 1 > 0xffff)
            end_region();
        region.words.insert(region.words.end(), p.words.begin(), p.words.end());
    }
    if (!region.words.empty())
        end_region();
    return result;
}

// At most 31 characters. No end mark is written, so the field must hold zeros beforehand.
void set_name(char (&field)[32], const std::string &name, const Px3Model &model) {
    if (name.size() >= sizeof field)
        refuse("model %s: the name %s is too long", model.name.c_str(), name.c_str());
    std::memcpy(field, name.data(), name.size());
}

// Notes how far an object's vertices reach, and where their centre is.
void measure(PX3_OBJECT &record, const Px3Object &object) {
    // Corners are taken per triangle, so a place that four triangles use weighs four times in the
    // mean.
    std::vector<Place> places;
    for (const auto *triangles : {&object.opaque, &object.translucent})
        for (const Px3Triangle &t : *triangles)
            for (const Px3Corner &c : t.corner)
                places.push_back(place(c));
    if (places.empty())
        return;
    const float n = float(places.size());
    for (const auto &[x, y, z] : places) {
        record.radBase = std::max(record.radBase, std::hypot(x, y, z));
        record.ax += x / n, record.ay += y / n, record.az += z / n;
    }
    // This needs the finished centre, hence a second pass.
    for (const auto &[x, y, z] : places)
        record.radAvg += std::hypot(x - record.ax, y - record.ay, z - record.az) / n;
}

} // namespace

Bytes px3_file(const Px3Model &model) {
    std::vector<PX3_OBJECT> objects;
    std::vector<PX3_IMAGE> images;
    std::vector<PX3_JOINT> joints;
    for (const std::string &name : model.images)
        set_name(images.emplace_back().image, name, model);
    for (const Px3Joint &joint : model.joints) {
        PX3_JOINT &record = joints.emplace_back();
        set_name(record.name, joint.name, model);
        record.super = joint.parent;
        std::memcpy(record.mat, &joint.place, sizeof record.mat);
    }

    PX3_HEADER header = {};
    header.id = kPx3Id;
    header.version = 1;
    set_name(header.name, model.name, model);
    header.nObj = int(model.objects.size());
    header.nImage = int(images.size());
    header.nJoint = int(joints.size());
    // Rounds up to a multiple of 16: 100 bytes from 0 lead to 112, and 96 bytes to 96.
    const auto after = [](uint32_t at, size_t bytes) { return (at + uint32_t(bytes) + 15) / 16 * 16; };
    header.pObjTop = after(0, sizeof header);
    header.pImageTop = after(header.pObjTop, model.objects.size() * sizeof(PX3_OBJECT));
    header.pJointTop = after(header.pImageTop, images.size() * sizeof(PX3_IMAGE));
    Bytes file(after(header.pJointTop, joints.size() * sizeof(PX3_JOINT)));

    // A half's regions, then their boundaries.
    const auto append = [&](const Half &half) {
        // The list has one offset more than there are regions. Regions that end at words 8 and 20,
        // put at byte 4096, give 4096, 4128 and 4176.
        const uint32_t at = uint32_t(file.size());
        std::vector<uint32_t> list = {at};
        for (const uint32_t end : half.ends)
            list.push_back(at + 4 * end);
        const size_t ends = at + 4 * half.words.size();
        file.resize(after(uint32_t(ends), 4 * list.size()));
        std::memcpy(&file[at], half.words.data(), 4 * half.words.size());
        std::memcpy(&file[ends], list.data(), 4 * list.size());
        return uint32_t(ends);
    };
    for (const Px3Object &object : model.objects) {
        PX3_OBJECT &record = objects.emplace_back();
        set_name(record.name, object.name, model);
        record.iJoint = object.joint;
        // As size_t a negative number becomes huge, so it is refused too.
        if (size_t(object.joint) >= model.joints.size())
            refuse("model %s: %s hangs on joint %d", model.name.c_str(), object.name.c_str(), object.joint);
        for (const auto *triangles : {&object.opaque, &object.translucent})
            for (const Px3Triangle &t : *triangles)
                if (size_t(t.image) >= model.images.size()) // it wouldn't be drawn
                    refuse("model %s: a triangle of %s has texture %d", model.name.c_str(),
                           object.name.c_str(), t.image);
        measure(record, object);
        // Sorting a copy by texture saves texture changes. The translucent triangles aren't
        // sorted, since their order matters to the picture.
        std::vector<Px3Triangle> opaque = object.opaque;
        std::ranges::stable_sort(opaque, {}, &Px3Triangle::image);
        const Half halves[2] = {half(opaque, false), half(object.translucent, true)};
        // A vertex that two batches need counts twice.
        header.uni_vnum += halves[0].vertices + halves[1].vertices;
        record.nPrim = int(opaque.size());
        record.nVList = halves[0].batches;
        record.nRef = uint32_t(halves[0].ends.size());
        record.nTex0 = uint32_t(halves[0].textures);
        record.nPrimA = int(object.translucent.size());
        record.nVListA = halves[1].batches;
        record.nRefA = uint32_t(halves[1].ends.size());
        record.nTex0A = uint32_t(halves[1].textures);
        // An empty half has no regions, and its offset stays 0.
        if (record.nRef)
            record.pRefList = append(halves[0]);
        if (record.nRefA)
            record.pRefListA = append(halves[1]);
    }
    // The size is final only now, after append() has grown the file.
    header.block_size = int(file.size());
    std::memcpy(&file[0], &header, sizeof header);
    const auto table = [&](uint32_t at, const auto &records) {
        if (!records.empty())
            std::memcpy(&file[at], records.data(), records.size() * sizeof records[0]);
    };
    table(header.pObjTop, objects);
    table(header.pImageTop, images);
    table(header.pJointTop, joints);
    return file;
}
