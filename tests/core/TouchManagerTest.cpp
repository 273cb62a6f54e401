/*
 * Feeds pointer events through the world's input, one frame at a time, and writes down what
 * TouchManager reports. While finger 1 is down, finger 2 is left out entirely, and a frame without
 * events reports nothing.
 */
#include "core/input/TouchManager.h"

#include "core/CoreFixture.h"

using namespace Game;

namespace {
struct TouchManagerTest : CoreFixture {};
}

TEST_F(TouchManagerTest, OnlyTheFirstFingerIsTold) {
    auto& touches = manager<TouchManager>();
    std::string told;
    auto note = [&](char what) {
        return [&told, what](const TouchManager::Touch& touch) { told += what + std::to_string(touch.id) + " "; };
    };
    touches.OnTouchDown.subscribe(&touches, note('d'));
    touches.OnTouchDrag.subscribe(&touches, note('m'));
    touches.OnTouchUp.subscribe(&touches, note('u'));
    // All events of one call land in the same frame, so both fingers go down together.
    auto frame = [&](std::vector<InputEvent> events) {
        for (auto& event : events) world.part<Input>().push(event);
        world.frame();
    };
    frame({{InputKind::PointerDown, 1}, {InputKind::PointerDown, 2}});
    frame({});  // resting
    frame({{InputKind::PointerMove, 1, 0, {5, 0}}, {InputKind::PointerMove, 2, 0, {9, 0}}});
    frame({{InputKind::PointerUp, 1, 0, {5, 0}}});
    EXPECT_EQ(told, "d1 m1 u1 ");
}
