#include "engine/interface/Element.h"
#include "engine/tween/MotionSetting.h"
#include "engine/tween/Tween.h"
#include "engine/world/World.h"

namespace Game {

using namespace engine;

namespace {

// A hand that taps the target of a lesson again and again. It does not move for players who want no motion.
class TappingHand : public Component {
public:
    void enabled() override {
        if (world().part<MotionSetting>().isReduced()) return;
        moves = tween(this, 0.0f, 1.0f, round, [this](float time) { node().setLocalScale(Vec3(size.at(time))); })
                    .loops(-1)
                    .onRealTime();
    }
    void disabled() override { moves.kill(); }

private:
    static constexpr Seconds round = 1s;
    const Curve size = Curve::through({{0, 1}, {0.1f, 0.9f}, {0.4f, 1}, {0.5f, 1.05f}, {0.7f, 1}, {1, 1}});
    Tween moves;
};
const ComponentClass<TappingHand> tappingHandClass("TappingHand");

}

}
