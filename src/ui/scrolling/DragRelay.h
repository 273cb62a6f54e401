#pragma once
#include "engine/interface/ScrollView.h"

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

// Stands on something touchable inside a scroll view that lies in another scroll view. It hands each drag to the one of
// the two that can follow it.
class PassDrag : public DragRelay {
public:
    Ref<ScrollView> parentScrollRect;  // the next one further out when none is named

    void created() override;
    void dragBegan(PointerEvent& event) override;
    void dragged(PointerEvent& event) override;
    void dragEnded(PointerEvent& event) override;
    static void describe(auto& f) {
        f.optional("passTo", &PassDrag::passTo);
        f.optional("parentScrollRect", &PassDrag::parentScrollRect);
    }

private:
    Ref<ScrollView> scrollRect, activeScrollRect;
};

}
