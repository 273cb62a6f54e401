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

}
