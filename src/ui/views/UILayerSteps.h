#pragma once
#include "core/Failures.h"
#include "ui/views/UILayer.h"

// What a layer remembers of the loads and steps that it has begun. Only the layer's own files use this.
namespace Game {

struct UILayer::Load {
    Load(UIView* view, ViewData data, Way way, std::string name)
        : view(view), identity(view), data(std::move(data)), way(way), caller(std::move(name)) {}

    Ref<UIView> view;
    const UIView* identity;  // known even when the view is gone
    ViewData data;
    Way way;
    ViewPromise caller;                 // for the caller
    ViewPromise step;                   // for the view
    std::optional<ViewPromise> unload;  // if an unload was asked for while it loads
    bool hasStarted = false;            // waits for the next frame, or loads
    bool hasBegun = false;              // the view is loading
    float waited = 0;                   // seconds since then
    RoutineId routine = 0;
    InputLock lock;

    // Ends the load when it has taken too long, or the player has had enough: an old view comes back as it was, and any
    // other one fails.
    static Routine untilTooLong(Ref<UILayer> layer, LoadPointer load);
};

struct UILayer::Step {
    StepKind kind;
    Ref<UIView> view;
    const UIView* identity;
    ViewPromise promise;  // for the caller
    RoutineId routine;    // waits for the step to begin
    InputLock lock;
};

}
