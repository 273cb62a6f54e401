#pragma once
#include "presentation/ball/BallGroundRaytracer.h"
#include "presentation/course/GroundMarks.h"

namespace Game {

// What a rolling ball draws on the ground: on grass a dark line in the dew, which stays until the hole is over; in a
// bunker a furrow, which fades some time after the ball has come to rest. Where the ball hops, the line has a gap.
class BallGroundTrailHandler : public Component, public BallGroundMarkApi {
public:
    float minRollDistToStartTrail = 0.33f, minRollTimeToStartTrail = 0.33f;  // feet, seconds
    float minTimeBeforeFadeTrail = 10, trailFadeTime = 4;                    // seconds after the ball has stopped
    Ref<BallGroundRaytracer> ballGroundRaytracer;

    void onBallMoved(const Vec3& from, const Vec3& to) override;
    void removeAllGroundTrails();

    void created() override;
    void update() override;
    static void describe(auto& f) {
        f("ballGroundRaytracer", &BallGroundTrailHandler::ballGroundRaytracer);
        f.optional("minRollDistToStartTrail", &BallGroundTrailHandler::minRollDistToStartTrail);
        f.optional("minRollTimeToStartTrail", &BallGroundTrailHandler::minRollTimeToStartTrail);
        f.optional("minTimeBeforeFadeTrail", &BallGroundTrailHandler::minTimeBeforeFadeTrail);
        f.optional("trailFadeTime", &BallGroundTrailHandler::trailFadeTime);
    }

private:
    using Line = BallTraces::Line;
    std::optional<Line::Kind> groundThatIsRolledOn(GroundRaytraceResult& below) const;
    void begin(Line::Kind kind, const Vec3& place);
    void extend(const Vec3& place);
    void fadeSand();
    void leaveGround();

    Ref<Ball> ball;
    std::optional<BallTraces> traces;
    std::vector<double> bornAt;  // of the points of the furrow being drawn
    std::optional<Line::Kind> rollsOn;
    bool isMoving = false, isDrawing = false;
    float timeInRollState = 0, timeStopped = 0;
    Vec3 startRollStatePos;
};

}
