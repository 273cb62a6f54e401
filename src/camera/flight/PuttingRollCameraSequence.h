#pragma once
#include "camera/flight/ShotCameraSequence.h"
#include "engine/picture/VirtualCamera.h"

namespace Game {

// Films a putt from the stroke to its end, with the crowd's hopes, and celebrates one that drops. Long putts of the
// local player are seen from beside the green, all others from behind the ball. Done when there is nothing more to see.
class PuttingRollCameraSequence final : public ShotCameraSequence {
public:
    void Setup() override;
    void Shutdown() override { useOutput(false); }
    void cancelSequence() override;
    void fixedUpdate() override;
    void lateUpdate() override;
    engine::Camera* Camera() const override;

private:
    enum class Style { behindBall, besideGreen };
    enum class Phase { waiting, filming, over };

    void HandleOnShotResultsComplete(HoleResult result, const ResultData& data) override;
    void filmFromHere() override;
    void useOutput(bool isUsed);

    void filmFromBehind();
    VirtualCamera& addView(int priority);
    VirtualCamera& addFixedView(int priority, float feetNearer);
    void filmFromBesideGreen(float delta);
    void endCamSequence();

    void soundOfHope();
    void soundOfRegret();

    Style style = Style::behindBall;
    Phase phase = Phase::waiting;
    float rolled = 0;  // seconds since the stroke
    bool usesOutput = false, isPlaced = false;
    Ref<VirtualCamera> startView, followView, stopView;
    bool isResultKnown = false;
    HoleResult holeResult{};
    ResultData resultData;
    Tween farewell;

    float closestDistanceToHole = 0;  // feet, so far
    bool hasHoped = false, hasRegretted = false;
};

}
