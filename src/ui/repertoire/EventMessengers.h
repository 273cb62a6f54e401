#pragma once
#include "engine/tween/Tween.h"
#include "engine/world/Node.h"

// Components that fire a blueprint's events with a delay, several at a time or one after the other:
//     + EnableDisableMessenger
//       enableMessages  delayTime=0.4 sendOnEnable=badge.On
namespace Game {

using namespace engine;

// Events with one value, for components that are connected in a blueprint.
using DynamicBoolEvent = Event<bool>;
using DynamicFloatEvent = Event<float>;
using DynamicIntEvent = Event<int>;

class EventMessenger : public Component {
public:
    struct Messages {
        std::string groupName;  // a note for the blueprint's author, as in all of these
        float delayTime = 0;    // seconds, counted in frames
        Event<> sendOnEnable;
        static void describe(Fields<Messages>& f);
    };
    std::vector<Messages> events;
    void SendMessages();
    void destroyed() override;
    static void describe(auto& f) {
        f("events", &EventMessenger::events);
        f.method("SendMessages", &EventMessenger::SendMessages);
    }
};

// Fires its events after it was enabled, and others at once when it is disabled.
class EnableDisableMessenger : public Component {
public:
    struct EnableEventGroup {
        std::string groupName;
        float delayTime = 0;
        Event<> sendOnEnable;
        static void describe(Fields<EnableEventGroup>& f);
    };
    struct DisableEventGroup {
        std::string groupName;
        Event<> sendOnDisable;
        static void describe(auto& f) {
            f("groupName", &DisableEventGroup::groupName);
            f.event("sendOnDisable", &DisableEventGroup::sendOnDisable);
        }
    };
    std::vector<EnableEventGroup> enableMessages;
    std::vector<DisableEventGroup> disableMessages;
    void FireEnableMessages();
    void FireDisableMessages();  // with the next frame's actions

    void enabled() override { FireEnableMessages(); }
    void disabled() override;
    void destroyed() override;
    static void describe(Fields<EnableDisableMessenger>& f);
};

// Fires one event after the other, for each guide object that is active.
class CascadeEventMessenger : public Component {
public:
    struct Element {
        Ref<Node> guideObject;
        Event<> onGuideObjectActive;
        static void describe(auto& f) {
            f.optional("guideObject", &Element::guideObject);
            f.event("onGuideObjectActive", &Element::onGuideObjectActive);
        }
    };
    struct Disabling {
        Event<> onDisable;
        static void describe(auto& f) { f.event("onDisable", &Disabling::onDisable); }
    };
    float initialDelay = 0, delayIncrement = 0.2f;  // seconds
    std::vector<Element> elements;
    Disabling disableEvent;
    bool disableWithoutNotification = false;  // for the next time only

    void SendEvents();
    void DisableWithoutNotification();
    void enabled() override;
    void disabled() override;
    void destroyed() override;
    static void describe(Fields<CascadeEventMessenger>& f);
};

class ClicksRequiredEventMessenger : public Component {
public:
    int clicksRequired = 1;
    bool autoReset = false;
    Event<> onFirstClick, onSubsequentClick, onRequiredClicks;

    void OnClick();
    void Reset() { clicksReceived = 0; }
    void SetRequiredClicks(int count) { clicksRequired = count, clicksReceived = 0; }
    static void describe(Fields<ClicksRequiredEventMessenger>& f);

private:
    int clicksReceived = 0;
};

// Fires events when a switch goes on or off, and passes the state on to messengers inside. A new state cancels events
// of the last one that are still waiting. Its delays are in real time.
class BooleanEventMessenger : public Component {
public:
    struct EventGroup {
        float delayTime = 0;
        Event<> onInvoke;
        static void describe(auto& f) {
            f("delayTime", &EventGroup::delayTime);
            f.event("onInvoke", &EventGroup::onInvoke);
        }
    };
    bool isTrue = false;
    bool allowRefresh = false;  // also fires when the state is the same again
    std::vector<EventGroup> trueEvents, falseEvents;
    std::vector<Ref<BooleanEventMessenger>> childMessengers;

    void InvokeEvents(bool state);
    void InvokeTrueEvents() { InvokeEvents(true); }
    void InvokeFalseEvents() { InvokeEvents(false); }
    void Cleanup();

    void disabled() override { Cleanup(); }
    void destroyed() override { Cleanup(); }
    static void describe(Fields<BooleanEventMessenger>& f);

private:
    std::vector<Tween> delayTweens;
};

}
