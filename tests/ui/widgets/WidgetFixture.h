/*
 * Sets up a world with one canvas for widget tests, turns blueprint text into nodes under that
 * canvas, and plays fingers on them in pixels. Time moves on only by whole frames, either through
 * run() or through the touches, which take one frame each. Positions from topLeft() and middle()
 * can go straight into tap(), drag() and swipe().
 */
#pragma once
#include <gtest/gtest.h>

#include "engine/blueprint/Blueprint.h"
#include "engine/files/Folder.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/PointerInput.h"

// A canvas of 1080x1920 units on a screen of as many pixels, on a clock driven by hand, beside the game's own content.
struct WidgetFixture : testing::Test {
    engine::World outer;  // keeps a folder for blueprints that a test writes
    // Members are built in the order they stand here: the folder comes from outer, and world below
    // takes it as a content folder.
    engine::Folder folder = outer.part<engine::DataFolder>();
    engine::World world{{.clock = std::make_shared<engine::ManualClock>(),
                         .contentFolders = {folder.at(""), "content", "build/content"},
                         .usesThreads = false}};
    engine::World::Scope scope{world};
    engine::Node& root = engine::Node::create("Canvas");
    engine::Canvas& canvas = root.add<engine::Canvas>();

    engine::Node& build(std::string_view text) {
        // A new name for each call, Made1, Made2 and so on, so that a second text doesn't replace
        // the first one's file.
        std::string name = "Made" + std::to_string(++built);
        folder.write("blueprints/Blueprints/" + name + ".blueprint", text);
        engine::Node& made = engine::Blueprint::load(world, name)->instantiate(&root);
        canvas.layOutNow();
        return made;
    }
    void run(double seconds) {
        // The small slack keeps rounding in the summed time from costing one more frame; run(0)
        // runs none.
        for (double end = world.time.real + seconds - 1e-6; world.time.real < end;) world.frame();
    }
    engine::Vec2 topLeft(const engine::Element& element) {
        engine::Rect rect = element.worldRect();
        return canvas.toPixels({rect.min.x, rect.max.y});
    }
    engine::Vec2 middle(const engine::Element& element) { return canvas.toPixels(element.worldRect().center()); }

    void touch(engine::InputKind kind, engine::Vec2 pixels, int finger = 1) {
        world.part<engine::Input>().push({.kind = kind, .pointer = finger, .position = pixels});
        world.frame();
    }
    void tap(engine::Vec2 pixels) {
        touch(engine::InputKind::PointerDown, pixels);
        touch(engine::InputKind::PointerUp, pixels);
    }
    // Drags in steps of a frame each; the finger stays down.
    void drag(engine::Vec2 from, engine::Vec2 to, int steps) {
        touch(engine::InputKind::PointerDown, from);
        // With 5 steps the finger moves to 1/5, 2/5 and so on, and ends exactly at `to`.
        for (int i = 1; i <= steps; ++i)
            touch(engine::InputKind::PointerMove, from + (to - from) * (float(i) / float(steps)));
    }
    void swipe(engine::Vec2 from, engine::Vec2 to, int steps = 5) {
        drag(from, to, steps);
        touch(engine::InputKind::PointerUp, to);
    }

private:
    int built = 0;
};
