#pragma once
#include "camera/InputPanZoomRotate.h"

namespace Game {

// Lets fingers lead the camera of its node, to try out what InputPanZoomRotate makes of them.
class PanZoomRotateTest final : public Component {
public:
    static constexpr float leastField = 10, mostField = 100;  // degrees

    Ref<InputPanZoomRotate> input;
    Ref<engine::Camera> camera;

    void created() override;
    void lateUpdate() override;
    void destroyed() override;
};

}
