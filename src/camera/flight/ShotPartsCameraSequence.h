#pragma once
#include "camera/flight/ShotVirtualCameraSequence.h"

namespace Game {

// A shot in several parts, each with a camera of its own among the nodes inside. Cuts from one to the next; then it
// takes the view back and celebrates a ball that has dropped. Done when there is nothing more to see.
class ShotPartsCameraSequence : public ShotVirtualCameraSequence {
public:
    void Setup() override;
    void Play() override;
    void Shutdown() override;
    void cancelSequence() override;
    void created() override;

protected:
    virtual ShotPartCameraSequence& firstPart() = 0;
    // None after the last part: the shot has been seen.
    virtual ShotPartCameraSequence* partAfter(const ShotPartCameraSequence& part) = 0;
    virtual void resultIsKnown() = 0;  // while it films
    virtual bool celebrates() const { return ball->shotResultsData->isBallInCup; }
    virtual float lastLook() const { return 1; }  // seconds in which a ball at rest is still looked at

    void show(ShotPartCameraSequence& part);
    void endCamSequence();

private:
    enum class Phase { filming, over };

    void HandleOnShotResultsComplete(HoleResult result, const ResultData& data) override;
    void partIsDone();

    Ref<ShotPartCameraSequence> current;
    Phase phase = Phase::over;
    HoleResult holeResult{};
    ResultData resultData;
    Tween farewell;
};

}
