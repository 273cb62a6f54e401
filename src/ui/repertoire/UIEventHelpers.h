#pragma once
#include "engine/blueprint/Blueprint.h"
#include "engine/tween/Tween.h"
#include "engine/world/Node.h"

// Small components whose methods a blueprint binds to events.
namespace Game {

using namespace engine;

// Moves its target to and fro in the world, and turns it about its own axes, while it is enabled.
class LoopTweenOnEnable : public Component {
public:
    Ref<Node> tweenTarget;
    Vec3 position{0}, rotation{0};  // how far the target moves and turns
    Curve positionCurve = Curve::easeInOut();
    float positionDuration = 2, rotationDuration = 2;
    bool tweenPosition = true, tweenRotation = true;
    void pause() { rotTween.pause(); }
    void resume() { rotTween.play(); }
    void enabled() override;
    void disabled() override { posTween.kill(), rotTween.kill(); }
    static void describe(Fields<LoopTweenOnEnable>& f);

private:
    void shift(const Vec3& to);
    void turn(const Quat& to);
    Vec3 shifted{0};  // the current shift, and the current turn
    Quat turned{1, 0, 0, 0};
    Tween posTween, rotTween;
};

// Builds a blueprint when asked to. There is one instance at a time.
class BlueprintInstantiator : public Component {
public:
    struct Events {
        Event<> onInstantiate, onDestroy;
        static void describe(auto& f) {
            f.event("onInstantiate", &Events::onInstantiate);
            f.event("onDestroy", &Events::onDestroy);
        }
    };
    BlueprintRef blueprint;
    Ref<Node> target;               // its own node when none is named
    float destroyAfterSeconds = 1;  // 0: it stays
    Events events;
    void InstantiateBlueprint();
    void DestroyInstantiatedBlueprint();
    void destroyed() override;
    static void describe(Fields<BlueprintInstantiator>& f);

private:
    Ref<Node> instantiatedBlueprint;
};

// Passes an event on at most once in a while of game time. Events that come too early are lost.
class RateLimitedEventMessenger : public Component {
public:
    Event<> eventMessage;
    float rateLimitSeconds = 0.1f;
    void SendMessages();
    void InvokeEventMessage() { eventMessage(); }
    void disabled() override { busyUntil = 0; }
    static void describe(Fields<RateLimitedEventMessenger>& f);

private:
    double busyUntil = 0;
};

// A UIEventAnnouncer shows and hides all nodes that listen to its name, wherever they are.
class UIEventListener : public Component {
public:
    std::string eventName;
    static void describe(auto& f) { f("eventName", &UIEventListener::eventName); }
};
class UIEventAnnouncer : public Component {
public:
    std::string eventName;
    void ActivateUI() { announce(true); }
    void DeactiveUI() { announce(false); }
    void enabled() override { ActivateUI(); }
    void disabled() override { DeactiveUI(); }
    static void describe(Fields<UIEventAnnouncer>& f);

private:
    void announce(bool isShown);
};

// The parts of an item in the bag, which is locked, on its way, or the player's own.
class InventoryItemBasic : public Component {
public:
    enum class ItemStates { Locked, InProgress, Unlocked };
    bool notify = false;
    ItemStates state = ItemStates::Unlocked;
    Ref<Node> lockedObject, notificationIcon, explanationText, actionButton, progressButton, progressBar;
    void update() override;
    static void describe(Fields<InventoryItemBasic>& f);
};

}
