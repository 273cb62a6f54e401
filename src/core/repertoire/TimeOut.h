#pragma once
#include "engine/world/World.h"

namespace Tarnwick {

using namespace engine;

class TimeOutListener {
public:
    virtual ~TimeOutListener() = default;
    virtual void OnTimeOut(const std::string& timeoutId) = 0;
};

// Tells its listener once, after some seconds of game time. It waits on a component, and ends with that.
class TimeOut {
public:
    explicit TimeOut(std::string id) : id(std::move(id)) {}
    TimeOut(const TimeOut&) = delete;
    ~TimeOut() { StopTimeOut(); }

    void SetComponent(Component& host) { component = &host; }
    void SetTimeOutListener(TimeOutListener* heard) { listener = heard; }  // outlives this
    void SetTimeOutSeconds(float seconds) { timeoutSeconds = seconds; }
    void StartTimeOut();  // anew if it runs
    void StopTimeOut();

private:
    Routine run();

    std::string id;
    float timeoutSeconds = 30;
    Ref<Component> component;
    TimeOutListener* listener = nullptr;
    RoutineId running = 0;
};

}
