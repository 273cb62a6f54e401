#include "engine/files/Folder.h"
#include "engine/interface/Group.h"
#include "engine/interface/InterfaceFixture.h"
#include "engine/interface/Look.h"
#include "engine/tween/MotionSetting.h"

using namespace engine;

namespace {
using ReducedMotionTest = InterfaceFixture;
}

TEST_F(ReducedMotionTest, NothingTravelsAndWhatFadesTakes120Milliseconds) {
    auto run = [&](int frames) {
        for (int i = 0; i < frames; ++i) world.frame();
    };
    Element &place = box(root, {0, 0}, {400, 100}), &track = box(place.node(), {0, 0}, {400, 32}),
            &bar = element(track.node());
    auto& look = track.node().add<BarLook>();
    look.bar = &bar;
    auto& group = place.node().add<CanvasGroup>();
    run(1);
    for (bool isReduced : {false, true}) {
        world.part<MotionSetting>().setReduced(isReduced);
        look.setShareAtOnce(0.25f), group.setAlpha(0);
        look.setShare(1), group.fadeTo(1, 0.5s, Ease::linear);
        run(3);  // 50 ms
        EXPECT_EQ(bar.width() == 400, isReduced);
        EXPECT_NEAR(group.alpha(), isReduced ? 0.42f : 0.1f, 0.02f);
        run(60);
        EXPECT_EQ(bar.width(), 400);
        EXPECT_EQ(group.alpha(), 1);
    }
}

TEST(ReducedMotion, StaysAsThePlayerLeftIt) {
    World shelf;
    for (bool isSecond : {false, true}) {
        World world({.dataFolder = shelf.part<DataFolder>().at("")});
        World::Scope scope(world);
        EXPECT_EQ(world.part<MotionSetting>().isReduced(), isSecond);
        world.part<MotionSetting>().setReduced(true);
    }
}
