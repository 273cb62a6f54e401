#pragma once
#include "physics/ball/Ball.h"
#include "presentation/course/GroundMarks.h"

namespace Game {

// The mark where a long shot comes down, the stronger the farther it came. The newest stays until the next shot; older
// ones wait, fade and go.
class BallGroundDecalHandler : public Component, public BallGroundMarkApi {
public:
    int maxDecals = 5;                             // that fade at the same time
    float timeBeforeStartFade = 10, fadeTime = 4;  // seconds
    float minTravelDistForDecal = 30;              // feet

    void onBallMoved(const Vec3& from, const Vec3& to) override;  // far: all marks go
    void destroyAllGroundDecals();

    void created() override;
    void update() override;
    static void describe(Fields<BallGroundDecalHandler>& f);

private:
    struct Mark {
        Vec3 place;
        float intensity = 1;
        double waitsSince = 0;  // game time
    };
    void onBallLaunch();
    void onBallBounce();
    void placeHitDecal(float strength);
    void addToFadeList();
    void show();

    Ref<Ball> ball;
    std::optional<BallTraces> traces;
    std::optional<Mark> mostRecentGroundDecal;
    std::vector<Mark> fadingDecals;  // the oldest first
    bool firstBounceDecalReady = false;
    Vec3 launchPos;
};

}
