#pragma once
#include "engine/interface/Graphic.h"
#include "engine/interface/ScrollView.h"

namespace Game {

using namespace engine;

// Shows shadows at the upper and lower edge of the scroll view beside it while there is more content beyond that edge.
class ScrollShadows : public Component {
public:
    Ref<Graphic> topShadow, bottomShadow;
    float multiplier = 20;  // 20: the shadow is complete from a twentieth of the way on

    void created() override { scrollView = node().get<ScrollView>(); }
    void update() override;
    static void describe(Fields<ScrollShadows>& f);

private:
    Ref<ScrollView> scrollView;
    float wanted[2] = {-1, -1};  // the opacity that each shadow is fading to
};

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

// Gives every second row another background. The other rows keep the one from the file.
class ZebraStripe : public Component {
public:
    Ref<Node> bgAlternating;
    void setIndex(int index);

    void created() override { isShownAnyway = bgAlternating && bgAlternating->isActive(); }
    void started() override;
    static void describe(auto& f) { f("bgAlternating", &ZebraStripe::bgAlternating); }

private:
    bool indexSet = false, isShownAnyway = false;
};

}
