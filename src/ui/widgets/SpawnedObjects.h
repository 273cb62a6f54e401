#pragma once
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Element.h"
#include "engine/tween/Tween.h"

namespace Game {

using namespace engine;

// The place that copies fly to. It reports each copy that arrives.
class UISpawnedObjectDestination : public Component {
public:
    Event<> hitEvents;
    void TargetHit() { hitEvents(); }
    static void describe(auto& f) {
        f.event("hitEvents", &UISpawnedObjectDestination::hitEvents);
        f.method("TargetHit", &UISpawnedObjectDestination::TargetHit);
    }
};

// Lets copies of an element fly to another one, one after the other, such as coins into the wallet. With reduced motion
// they fade where they are, and still count as arrived.
class UISpawnedObjectOrigin : public Component {
public:
    int Clones = 1;
    BlueprintRef cloneTemplate;  // copies are built beside this node
    Ref<UISpawnedObjectDestination> cloneDestination;
    float spawnInterval = 0.1f, spawnCompleteDelay = 1, motionDuration = 0.5f;  // seconds of game time
    bool tweenSize = true, tweenAlpha = true;
    bool wiggle = false;        // shakes on its way
    float wiggleStrength = 30;  // degrees
    int wigglesPerSecond = 8;
    float startPositionSpread = 50, endPositionSpread = 0;  // units
    float randomizeStartRotation = 0;                       // degrees to each side
    Curve motionCurve = Curve::easeInOut(), alphaCurve = Curve::easeInOut();
    Event<> spawnEvents, deathEvents;  // fired for each copy
    Event<> spawnStartEvents, spawnCompleteEvents;

    void OnSpawnClones() { spawnClones(nullptr); }
    void spawnClones(std::function<void(Element&)> postSpawnAction);  // called with each copy
    void setDestination(UISpawnedObjectDestination* destination) { cloneDestination = destination; }
    float SpawnInterval() const { return spawnInterval; }
    float DurationOfAnim() const { return motionDuration + spawnInterval * float(Clones - 1); }

    void disabled() override;  // copies on their way stay where they are, and never arrive
    static void describe(Fields<UISpawnedObjectOrigin>& f);

private:
    void spawnClone(const std::function<void(Element&)>& postSpawnAction);
    void arrive(const Ref<Node>& clone);
    void completeLater();
    std::vector<Tween> flights;
    int activeClones = 0;
};

}
