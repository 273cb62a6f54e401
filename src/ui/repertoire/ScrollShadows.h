#pragma once
#include "engine/interface/Graphic.h"
#include "engine/interface/ScrollView.h"

namespace Game {

using namespace engine;

// Shadows at the upper and lower edge of the scroll view beside it, while there is more beyond.
class ScrollShadows : public Component {
public:
    Ref<Graphic> topShadow, bottomShadow;
    float multiplier = 20;  // 20: whole shadow from a twentieth of the way on

    void created() override { scrollView = node().get<ScrollView>(); }
    void update() override;
    static void describe(Fields<ScrollShadows>& f);

private:
    Ref<ScrollView> scrollView;
    float wanted[2] = {-1, -1};  // opacity that a shadow goes to
};

}
