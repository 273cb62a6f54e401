#pragma once
#include "engine/interface/ScrollView.h"

namespace Game {

using namespace engine;

// Makes the items of a horizontal scroll view grow towards its middle.
class GrowFromCenterScroll : public Component {
public:
    Ref<ScrollView> scrollRect;  // the one beside it when none is named
    float scaleFactor = 0.8f;    // scale of items far from the middle
    float maxDistance = 200;     // units

    void created() override;
    void lateUpdate() override;
    static void describe(Fields<GrowFromCenterScroll>& f);
};

}
