#include "engine/interface/TapPlace.h"

#include "engine/interface/Canvas.h"
#include "engine/interface/Label.h"
#include "engine/interface/PointerInput.h"
#include "engine/text/RichText.h"
#include "engine/world/World.h"

namespace engine {

// Of the button that the element is, or lies in.
static std::optional<Vec2> reach(World& world, Node& node) {
    Node* button = &node;
    while (button && !button->get<ClickHandler>()) button = button->parent();
    Canvas* canvas = node.findAbove<Canvas>();
    if (!button || !canvas || !node.isActiveInTree()) return {};
    const Vec2 middle = canvas->toPixels(Element::on(*button).worldRect().center());
    const Node* hit = world.part<PointerInput>().nodeAt(middle);
    return hit && hit->isInside(*button) ? std::optional(middle) : std::nullopt;
}

std::optional<Vec2> placeToTap(World& world, const std::string& nameOrText) {
    for (Element* element : world.findAll<Element>())
        if (element->node().name() == nameOrText)
            if (auto place = reach(world, element->node())) return place;
    for (Label* label : world.findAll<Label>())
        if (encodeUtf8(parseRichText(label->text()).text) == nameOrText)
            if (auto place = reach(world, label->node())) return place;
    return {};
}

std::string allToTap(World& world) {
    std::string names;
    for (Element* element : world.findAll<Element>())
        if (element->node().get<ClickHandler>() && reach(world, element->node())) names += " " + element->node().name();
    return names;
}

}
