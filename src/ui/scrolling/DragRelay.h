#pragma once
#include "engine/interface/Element.h"
#include "engine/interface/PointerEvent.h"

namespace Game {

using namespace engine;

// Receives the drags on its element and decides who else gets them.
class DragRelay : public Component, public DragHandler {
public:
    std::vector<Ref<DragHandler>> passTo;
    void addPassToBehaviour(DragHandler* component) {
        if (component) passTo.emplace_back(component);
    }

    void created() override { Element::on(node()); }

protected:
    using Step = void (DragHandler::*)(PointerEvent&);
    // Loops by index, because a listener may add others.
    void pass(Step step, PointerEvent& event) const {
        for (std::size_t i = 0; i < passTo.size(); ++i)
            if (DragHandler* to = passTo[i].get()) (to->*step)(event);
    }
    Vec2 local(const PointerEvent& event) const { return Vec2(node().toLocal(Vec3(event.point, 0))); }
};

}
