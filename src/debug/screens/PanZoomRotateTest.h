#pragma once
#include "camera/InputPanZoomRotate.h"

namespace Game {

// Lets fingers move the camera on its node, to try out InputPanZoomRotate.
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
