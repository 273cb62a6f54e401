#pragma once
#include <optional>

#include "core/services/SceneBehaviourSingleton.h"
#include "engine/physics/ColliderComponents.h"
#include "engine/picture/Projector.h"
#include "engine/picture/Renderer.h"
#include "engine/tween/Tween.h"
#include "physics/ball/Ball.h"
#include "physics/course/CourseParts.h"
#include "physics/ground/Wind.h"

namespace Game {

// The flag in the hole of the present pin. It turns into the wind, and rises out of the cup when the ball that it
// watches rolls near. The course manager makes one for all holes of a mode.
class Flag : public Component, public FlagApi {
public:
    // Told of every flag that was placed. A part of the world.
    struct Events {
        Event<Flag&> OnFlagPlaced;
    };
    static Event<Flag&>& OnFlagPlaced() { return World::current().part<Events>().OnFlagPlaced; }
    static Flag* current();  // or none

    float windDamping = 5;                             // a fifth of the way into the wind in each frame
    std::vector<Ref<Renderer>> animatedFlagRenderers;  // of which one is shown: for a calm, a wind of 1, of 2 ...
    Ref<Node> animatedFlagRoot;                        // turns; its parent is the foot of the flag
    Ref<Renderer> flagPoleRenderer, ferruleRenderer;
    Ref<ColliderComponent> flagPoleCollider;

    bool IsVisible() const { return isVisible; }
    void setIsVisible(bool isVisible);
    void setWind(const Wind& wind);
    void placeAtPin(Node& pin) override;
    void placeAtPosition(const Vec3& position);
    void resetBallToMonitor(Ball* ball);  // or none; a raised flag goes back into the cup
    void setOverrideVisibilityDistanceInFeet(std::optional<float> feet) { overrideVisibilityDistanceInFeet = feet; }
    int getFlagHeightInPixels() const;  // 0 without a camera, and of a hidden one

    void updateMaterialsForHole(const Hole& hole) override;
    Routine setFlagTexture(std::string courseName) override;
    void showSign(const Image& picture);  // on the cloth, from the pole to the loose end

    void update() override;
    static void describe(auto& f) {
        f.optional("windDamping", &Flag::windDamping);
        f("animatedFlagRenderers", &Flag::animatedFlagRenderers);
        f("animatedFlagRoot", &Flag::animatedFlagRoot);
        f("flagPoleRenderer", &Flag::flagPoleRenderer);
        f("ferruleRenderer", &Flag::ferruleRenderer);
        f("flagPoleCollider", &Flag::flagPoleCollider);
    }

private:
    void showCloth();
    void raiseNearBall();

    std::optional<float> overrideVisibilityDistanceInFeet;
    std::optional<Wind> wind;
    int windSpeed = 0;
    bool isVisible = true;
    Tween flagAnimationTween;
    bool isRaised = false;
    Ref<Ball> ballRefToRaiseFlag;
    Vec3 initialFlagPosition;
};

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
