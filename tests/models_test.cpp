// Models from their files to the picture.
#include "prg/cmn/pax_lgt.h"
#include "tests/frame.h"
#include "tests/models.h"
#include "tests/picture.h"
#include <gtest/gtest.h>

namespace {

Px3Model cube() {
    Px3Model m = {"cube", {"none"}, {{"base", -1, moved(0, 0, 0)}, {"lid", 0, moved(0, -100, 0)}}, {}};
    m.objects.push_back({"body", 0, box(60, 60, 60), {}});
    m.objects.push_back({"lid", 1, box(40, 20, 40), box(70, 10, 70)});
    for (auto &t : m.objects[1].translucent)
        for (auto &c : t.corner)
            c.rgba[3] = 64;
    return m;
}

struct Models : testing::Test {
    void SetUp() override {
        start_frames();
        _paxCrtWIN *win = paxWinGetPointer(0);
        win->flg |= kWinOn;
        paxWinBackColor(win, 60, 80, 120);
        paxLgtSetDirDLGT(pWinDLGT, 0, 1, 1, 1);
        paxLgtSetColDLGT(pWinDLGT, 0, 1, 1, 1);
        paxLgtSetColAMBI(pWinAMBI, 0, .2f, .2f, .3f);
        paxWinAddDLight(win, 0);
    }
};

TEST_F(Models, Picture) {
    _paxPx3MDL *model = paxPx3CreateModel(load_model(px3_file(cube())), 0x60000007);
    model->baseParam.trans = {0, 40, 0, 1};
    model->baseParam.rotate = {.5f, .6f, 0, 0};
    paxCrdUpdate(&model->baseCoord);
    const gs::Picture &p = show_frame([&] {
        paxPx3Plane(1);
        paxPx3Add(model, 1);
    });
    expect_picture("models", p.width, p.height, p.pixel);
}

} // namespace
