/*
 * Plays random input against the three view layers for an hour of world time and checks that
 * nothing stays stuck. Four small blueprints are written first; then each pass of the loop may
 * open, go back, hide, destroy, pause or touch, and runs one frame. The promises of the opened
 * views are collected and looked at only after the loop, when they must have settled one way or
 * the other.
 */
#include "engine/random/Random.h"
#include "ui/framework/GenericModalController.h"
#include "ui/framework/ViewFixture.h"

using namespace Qorvane;

// An hour of a player who touches everything, with screens that are slow or fail and a phone that is put aside.
TEST_F(ViewFixture, AnHourOfAnything) {
    write("A", "SampleScreen  at=fill\n  Button  at=fill onClick=tap\n    Image  at=fill\n");
    write("B",
          "SampleScreen  at=fill cache=true showAnimation=FADE_IN hideAnimation=FADE_OUT\n  UIView panel  at=fill\n");
    write("C", "SampleScreen  at=fill lockOnLoad=false\n  UILayer nested  at=fill defaultViewPath=D\n");
    write("D", "SampleScreen  at=fill showAnimation=GROW hideAnimation=SHRINK\n");
    const char* names[] = {"A", "B", "C", "D"};
    const LayerType levels[] = {LayerType::Screen, LayerType::Gameplay, LayerType::Popups};
    // The seed is fixed, so a failing run can be repeated with the same draws.
    Random random(20260613);
    auto chance = [&](double share) { return random.unit() < float(share); };
    // The upper bound is exclusive: with four names the index is 0 to 3.
    auto pick = [&](auto& list) { return list[std::size_t(random.between(0, int(std::size(list))))]; };

    int frames = 0, opened = 0, refused = 0, answers = 0, asked = 0;
    double lockedSince = -1;
    std::vector<ViewPromise> loads;
    while (world.time.real < 3600) {
        UILayer& layer = *ui.getUILayer(pick(levels));
        if (chance(0.05)) {
            ViewData data = chance(0.3) ? ViewData() : sample(pick(names), random.between(0, 12), chance(0.25));
            loads.push_back(layer.addView(pick(names), data));
        }
        if (chance(0.02)) layer.goBack();
        if (chance(0.01)) layer.unloadAndHideCurrentView();
        if (chance(0.002)) layer.unloadAndHideAllViews();
        // The node goes without the layer being asked, so the layer has to cope with a view that
        // vanished.
        if (chance(0.002) && layer.getCurrentView()) layer.getCurrentView()->node().destroy();
        if (chance(0.01)) {
            ++asked;
            ui.openGenericPopup("Title", "Message").then(&ui, [&answers] { ++answers; });
        }
        if (chance(0.001)) world.pause(true), world.pause(false);
        Vec2 point{random.between(0.0f, 1080.0f), random.between(0.0f, 1920.0f)};
        if (chance(0.1))
            world.part<Input>().push(
                {.kind = chance(0.5) ? InputKind::PointerDown : InputKind::PointerUp, .pointer = 1, .position = point});
        world.frame(chance(0.02) ? 0.6f : 0.1f);
        ++frames;
        // lockedSince is the time at which the present lock began, or -1 while there is none. One
        // unlocked frame starts the count afresh, so only an unbroken lock of 60 seconds fails.
        if (!input.isLocked())
            lockedSince = -1;
        else if (lockedSince < 0)
            lockedSince = world.time.real;
        ASSERT_LT(lockedSince < 0 ? 0 : world.time.real - lockedSince, 60) << "a lasting lock";
    }
    run(10);
    EXPECT_FALSE(input.isLocked());
    for (auto& load : loads) {
        ASSERT_FALSE(load.isPending()) << load.name();
        ++(load.isResolved() ? opened : refused);
    }
    EXPECT_GT(opened, 300);
    EXPECT_GT(refused, 100);
    for (LayerType level : levels) {  // there is a way on everywhere
        UILayer& layer = *ui.getUILayer(level);
        auto load = layer.addView("A", sample("last"));
        run(2);
        ASSERT_TRUE(load.isResolved());
        EXPECT_TRUE(load.value()->doneShowing);
        layer.resetLayerHistory();
        // The limit of 50 rounds keeps a layer that never empties from hanging the test; the next
        // line fails instead.
        for (int i = 0; i < 50 && layer.getCurrentView(); ++i) layer.unloadAndHideAllViews(), run(1);
        EXPECT_EQ(layer.getCurrentView(), nullptr);
    }
    EXPECT_EQ(answers, asked);
    int kept = 0;
    // Only blueprint B sets cache, so a screen left over must come from it, and alive must not
    // count one outside the tree.
    for (auto* screen : interface.findAllBelow<SampleScreen>(Inactive::Include)) {
        EXPECT_TRUE(screen->cache) << screen->node().path();
        ++kept;
    }
    EXPECT_EQ(SampleScreen::alive, kept);
    EXPECT_LE(kept, 3);  // one of each level
}
