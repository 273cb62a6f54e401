#pragma once
#include "camera/flight/ShotCameraSequence.h"
#include "engine/picture/VirtualCamera.h"

namespace Game {

// Films through the virtual camera on its own node, whose view the shared output camera takes over while it is live.
class ShotVirtualCameraSequence : public ShotCameraSequence {
public:
    void Setup() override;
    void Shutdown() override { virtualCamera->setEnabled(false); }
    engine::Camera* Camera() const override;
    void created() override;

protected:
    enum class Start { cut, ease };

    static CameraBrain& brain();
    bool canUseFairwayLocator() const;  // long tee shots; not in battles, where everybody waits
    int bounces() const;                // so far, without the grass that the ball touches when it leaves
    void setFov(float fov) override { virtualCamera->field = fov; }
    void filmFromHere() override;
    void goLive(Start start, float seconds = 0);  // from the view that is shown now
    void goLiveHere();                            // a cut to the place and direction of its own node

    Ref<VirtualCamera> virtualCamera;
};

// One of the cameras that share a shot. It films until it says itself that its part is over; it stays alive and may
// film again.
class ShotPartCameraSequence : public ShotVirtualCameraSequence {
public:
    void Setup() override;
    void Shutdown() override;
    void fixedUpdate() override;

protected:
    virtual bool isOver() = 0;  // asked in each fixed step while it films
    bool isFilming() const { return films; }
    void complete();

    // The shot has been seen: the ball has bounced twice, or rests, or has dropped.
    bool hasLanded() const { return bounces() > 1 || !ball->isBallInMotion(); }

private:
    bool films = false;
};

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
