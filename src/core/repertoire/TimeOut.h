#pragma once
#include "engine/world/World.h"

namespace Tarnwick {

using namespace engine;

class TimeOutListener {
public:
    virtual ~TimeOutListener() = default;
    virtual void OnTimeOut(const std::string& timeoutId) = 0;
};

// Calls its listener once, after some seconds of game time. It runs on a component, and ends with that.
class TimeOut {
public:
    explicit TimeOut(std::string id) : id(std::move(id)) {}
    TimeOut& operator=(TimeOut&&) = delete;
    ~TimeOut() { StopTimeOut(); }

    void SetComponent(Component& host) { component = &host; }
    void SetTimeOutListener(TimeOutListener* heard) { listener = heard; }  // must outlive this object
    void SetTimeOutSeconds(float seconds) { timeoutSeconds = seconds; }
    void StartTimeOut();  // starts anew if it is running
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
