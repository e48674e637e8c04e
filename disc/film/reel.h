// A film's file: pictures are encoded one by one, and go together with the sound.
#pragma once
#include "disc/make/recipe.h"
#include "disc/paint/look.h"

struct AVCodecContext;

constexpr int kFilmWidth = 640, kFilmHeight = 480, kFilmRate = 30; // The rate is in pictures a second.

struct Encoding {
    int group = 15;    // Of so many pictures one is stored whole. Where little moves, long groups save much.
    int quantiser = 2; // The higher, the coarser. Flat colours and sharp edges show every fault.
};

struct EncodedPicture {
    Bytes data;
    int64_t shown, decoded; // in pictures
};

class Reel {
public:
    explicit Reel(int width = kFilmWidth, int height = kFilmHeight, Encoding encoding = {});
    ~Reel();
    void add(const Painting &picture);
    std::vector<EncodedPicture> finish();

private:
    void encode(struct AVFrame *frame);
    AVCodecContext *encoder;
    struct SwsContext *colours;
    struct AVFrame *frame;
    std::vector<EncodedPicture> pictures;
};

// Sound as it stands in the file. The frames, for left and right, 48,000 a second, begin with the first
// picture.
Bytes film_sound(const std::vector<float> &frames, size_t pictures);

Bytes film_file(const std::vector<EncodedPicture> &pictures, const Bytes &sound);
