#pragma once
#include <array>

#include "engine/blueprint/Blueprint.h"
#include "engine/picture/Renderer.h"
#include "presentation/environment/Birds.h"

namespace Game {

// Birds that sit unseen in a tree. When the camera comes near they burst out of it on all sides, find to one path and
// leave along it for good; the tree shakes for a moment. Feet.
class FlockTreeScatter : public Component {
public:
    BirdParams Params;
    BlueprintRef Blueprint;  // of one bird
    Ref<Node> OverrideTarget;
    Ref<Renderer> ShakeTree;  // one of its own: its shader reads "_BirdShake" with the keyword "_HAS_BIRD_SHAKE"
    Event<> onScatter;
    int NumBirds = 20;
    float SpeedMult = 2.75f, TreeRadius = 5, BurstDistance = 30, VariationDistance = 15, TriggerAtCameraDistance = 40;
    float ShakeTreeIntensity = 1;
    bool DebugScatterAtStart = false;

    void scatter();  // once

    void started() override;
    void update() override;
    void destroyed() override { shakeTree(1); }  // a hole may be left before its trees are calm
    static void describe(Fields<FlockTreeScatter>& f);

private:
    static constexpr int segments = 3;
    struct Individual {
        Ref<Node> bird;  // none once it is gone
        // The progress at which each of them ends.
        std::array<float, segments> FlightSegments;
        std::array<Vec3, segments + 1> OffsetAtTime, UpAtTime;
        float PercentComplete = 0, MoveRate = 0, Delay = 0;
    };
    struct Path {
        Vec3 end;
        std::array<Vec3, segments> segmentWorldPos;
    };
    void setTargets();
    Individual makeBird();
    void watchCamera();
    Path pathAt(float leadProgress) const;
    void fly(Individual& bird, const Path& path);
    void shakeTree(float leadProgress);

    std::vector<Individual> birds;
    Vec3 startPos, initialTarget, endTarget;
    bool hasStartedScatter = false;
    float treeShakeValue = 0;
};

// Lets such a flock fly up from its node, each time anew.
class BirdRelease : public Component {
public:
    BlueprintRef flock;
    void release();
    static void describe(auto& f) {
        f("flock", &BirdRelease::flock);
        f.method("release", &BirdRelease::release);
    }
};

}
