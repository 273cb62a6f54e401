#pragma once
#include "core/services/SceneBehaviourSingleton.h"
#include "engine/picture/Projector.h"
#include "physics/course/CourseParts.h"

namespace Game {

// The flag throws its shade as soon as it is large enough on the screen for anybody to see it.
class GolfShadowManager : public SceneBehaviourSingleton<GolfShadowManager>, public HoleShadowsApi {
public:
    static constexpr int shadowTransitionFlagHeightInPixels = 10;  // it must be taller

    void setEnableRealtimeShadow(bool isOn);
    bool EnableRealtimeShadow() const { return enableRealtimeShadow; }
    bool enableFlagShadow() const { return isFlagLarge; }

    void initializeForHole() override;
    void cleanupForHole() override { flagShade = nullptr; }
    void Reset() override { flagShade = nullptr; }

    void created() override;
    void update() override;

private:
    Ref<Shade> flagShade;
    bool enableRealtimeShadow = true, isFlagLarge = false;
};

}
