#pragma once
#include "camera/GolfCameraSequence.h"

namespace engine {
class ClipPlayer;
}

namespace Game {

// Flies over the present hole from the tee to the flag and circles that; done after ten seconds of it. The way is the
// hole's own film, or the nodes inside its "FlyByPath", or the middle of its outer boundary.
class FlybySequence final : public GolfCameraSequence {
public:
    bool playTweensSeparately = true;  // rests at each point of the way and takes the same time to the next

    void Setup() override;
    void Play() override;
    void lateUpdate() override;

    // A curve from the first to the last point; the points between only draw it towards them. It has as many points as
    // were given, times the smoothness.
    static std::vector<Vec3> MakeSmoothCurve(const std::vector<Vec3>& arrayToCurve, float smoothness);

private:
    std::vector<Vec3> pathOfHole(const Vec3& tee) const;
    void fly();
    void flySegment(float way);
    void flyPath(float length, float share);
    void lookAt(const Vec3& place);
    void glideToFlag();
    void circleFlag();

    Vec3 flag;
    std::vector<Vec3> path;  // empty when there is a film
    Ref<ClipPlayer> film;
    Ref<Node> filmEye;
    Tween flight;
    bool isCircling = false;
};

}
