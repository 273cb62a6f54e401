#pragma once
#include "engine/interface/Element.h"
#include "engine/tween/Tween.h"

namespace Game {

using namespace engine;

// One of the parts of a bar that fills with pins won.
class PinChestSegment : public Component {
public:
    void fillSegment();  // pops up, unless it is full already
    void emptySegment();
    bool isFilled() const { return filled; }
    void created() override { filledSegment->node().setActive(false); }
    static void describe(Fields<PinChestSegment>& f);

private:
    Ref<Element> filledSegment;
    Sequence sequence;
    bool filled = false;
};

}
