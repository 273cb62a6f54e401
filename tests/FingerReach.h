#pragma once
#include <string>
#include <vector>

#include "engine/interface/Button.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Group.h"
#include "engine/interface/PointerInput.h"
#include "engine/world/World.h"

// What can be tapped on a canvas but does not answer a finger in a circle of 9 mm around its middle, or up to halfway
// to its neighbour. Things out of sight or covered do not count; `looked` goes up by one for each thing that does.
inline std::vector<std::string> outOfReach(engine::World& world, int* looked = nullptr) {
    using namespace engine;
    constexpr float radius = PointerInput::fingertip / 2 - 2;  // units
    auto& input = world.part<PointerInput>();
    auto tappedAbove = [](Node* node) {
        while (node && !node->get<ClickHandler>() && !node->get<Pressable>()) node = node->parent();
        return node;
    };
    // Whether the node lies in something that is dragged by itself, such as a list, or a ball that can be turned.
    auto isDraggedApart = [](Node* node, const Node& from) {
        while (node && !from.isInside(*node) && !node->get<DragHandler>()) node = node->parent();
        return node && !from.isInside(*node);
    };
    auto isInSight = [](const Element& element, Vec2 point) {  // lists cut off what lies beyond their border
        for (Node* above = element.node().parent(); above; above = above->parent()) {
            const Element* window = Element::of(*above);
            const bool isBorder = above->get<Mask>() || above->get<Canvas>();
            if (window && isBorder && !window->worldRect().contains(point)) return false;
        }
        return true;
    };
    std::vector<std::string> found;
    for (Element* element : world.findAll<Element>()) {
        Node& node = element->node();
        const auto* pressable = node.get<Pressable>();
        if (!node.get<ClickHandler>() || (pressable && !pressable->canBePressed())) continue;
        const Canvas& canvas = *element->canvas();
        const Rect place = element->worldRect();
        const Vec2 middle = place.center();
        if (!isInSight(*element, middle) || tappedAbove(input.nodeAt(canvas.toPixels(middle), 1)) != &node) continue;
        if (looked) ++*looked;
        for (Vec2 way :
             {Vec2(0, 1), {0, -1}, {1, 0}, {-1, 0}, {0.7f, 0.7f}, {0.7f, -0.7f}, {-0.7f, 0.7f}, {-0.7f, -0.7f}}) {
            const Vec2 point = middle + way * radius;
            if (!isInSight(*element, point)) continue;
            Node* hit = input.nodeAt(canvas.toPixels(point), 1);
            Node* tapped = tappedAbove(hit);
            const Vec2 nearest = glm::clamp(point, place.min + 1.0f, place.max - 1.0f);
            const Node* there = input.nodeAt(canvas.toPixels(nearest));
            const bool isCovered = !there || !there->isInside(node);  // such as by a badge on its corner
            if (tapped == &node || isCovered || isDraggedApart(hit, node)) continue;
            if (tapped) {
                const Rect other = Element::of(*tapped)->worldRect();
                auto far = [&](const Rect& from) {
                    return glm::distance(point, glm::clamp(point, from.min, from.max));
                };
                const bool isNearer = node.isInside(*tapped) && other.contains(point)
                                          ? glm::distance(point, other.center()) <= glm::distance(point, middle) + 2
                                          : far(other) <= far(place) + 2;
                if (isNearer) continue;
            }
            found.push_back(node.path() + " does not answer " + std::to_string(int(way.x * radius)) + "," +
                            std::to_string(int(way.y * radius)) + " beside its middle, where " +
                            (hit ? hit->path() : "nothing") + " is hit");
            break;
        }
    }
    return found;
}
