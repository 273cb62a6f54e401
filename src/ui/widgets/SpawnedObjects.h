#pragma once
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Element.h"
#include "engine/tween/Tween.h"

namespace Game {

using namespace engine;

// Where copies fly to; each that arrives is told of.
class UISpawnedObjectDestination : public Component {
public:
    Event<> hitEvents;
    void TargetHit() { hitEvents(); }
    static void describe(Fields<UISpawnedObjectDestination>& f) {
        f.event("hitEvents", &UISpawnedObjectDestination::hitEvents);
        f.method("TargetHit", &UISpawnedObjectDestination::TargetHit);
    }
};

// Copies of an element that fly to another one after the other, such as coins into the wallet. With reduced motion they
// fade where they are, and arrive all the same.
class UISpawnedObjectOrigin : public Component {
public:
    int Clones = 1;
    BlueprintRef cloneTemplate;  // made beside this one
    Ref<UISpawnedObjectDestination> cloneDestination;
    float spawnInterval = 0.1f, spawnCompleteDelay = 1, motionDuration = 0.5f;  // seconds of game time
    bool tweenSize = true, tweenAlpha = true;
    bool wiggle = false;        // shakes on its way
    float wiggleStrength = 30;  // degrees
    int wigglesPerSecond = 8;
    float startPositionSpread = 50, endPositionSpread = 0;  // units
    float randomizeStartRotation = 0;                       // degrees to each side
    Curve motionCurve = Curve::easeInOut(), alphaCurve = Curve::easeInOut();
    Event<> spawnEvents, deathEvents;  // for each copy
    Event<> spawnStartEvents, spawnCompleteEvents;

    void OnSpawnClones() { spawnClones(nullptr); }
    void spawnClones(std::function<void(Element&)> postSpawnAction);  // told of each copy
    void setDestination(UISpawnedObjectDestination* destination) { cloneDestination = destination; }
    float SpawnInterval() const { return spawnInterval; }
    float DurationOfAnim() const { return motionDuration + spawnInterval * float(Clones - 1); }

    void disabled() override;  // what is on its way stays where it is, and never arrives
    static void describe(Fields<UISpawnedObjectOrigin>& f);

private:
    void spawnClone(const std::function<void(Element&)>& postSpawnAction);
    void arrive(const Ref<Node>& clone);
    void completeLater();
    std::vector<Tween> flights;
    int activeClones = 0;
};

}
