/*
 * Gives the interface tests a world with a canvas, and short ways to put elements on it, to ask
 * where they are and to touch them. box() builds on element(), and both topLeft() and touch()
 * count in pixels from the top left. The members depend on their order: the world first, then its
 * scope, then the nodes.
 */
#pragma once
#include <gtest/gtest.h>

#include "engine/interface/Canvas.h"
#include "engine/interface/Face.h"
#include "engine/interface/LayoutGroup.h"
#include "engine/interface/PointerInput.h"
#include "engine/world/World.h"

// A canvas of 1080x1920 units on a screen of as many pixels, without a picture.
struct InterfaceFixture : testing::Test {
    engine::World world;
    // Node::create() is not handed a world, so the scope has to be there before root is made.
    engine::World::Scope scope{world};
    engine::Node& root = engine::Node::create("Canvas");
    engine::Canvas& canvas = root.add<engine::Canvas>();

    engine::Element& element(engine::Node& parent, std::string name = "Element") {
        return engine::Element::on(engine::Node::create(std::move(name), &parent));
    }
    // An element that stands at these pixels from the top left.
    engine::Element& box(engine::Node& parent, engine::Vec2 from, engine::Vec2 size, std::string name = "Box") {
        engine::Element& made = element(parent, std::move(name));
        made.setAt(engine::Place::topLeft);
        made.setSize({engine::Extent::fixed(size.x), engine::Extent::fixed(size.y)});
        made.setMargin({from.x, from.y, 0, 0});
        return made;
    }
    engine::Vec2 topLeft(const engine::Element& element) {
        // In the world y points upwards, so the upper edge is max.y; toPixels turns it round.
        engine::Rect rect = element.worldRect();
        return canvas.toPixels({rect.min.x, rect.max.y});
    }
    void touch(engine::InputKind kind, engine::Vec2 pixels, int finger = 1) {
        // Tests run world.frame() after this before they look for the effect.
        world.part<engine::Input>().push({.kind = kind, .pointer = finger, .position = pixels});
    }
};
