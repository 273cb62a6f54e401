#pragma once
#include "core/Failures.h"
#include "ui/views/UILayer.h"

// What a layer remembers of what it has begun; for the layer's own files only.
namespace Game {

struct UILayer::Load {
    Load(UIView* view, ViewData data, Way way, std::string name)
        : view(view), identity(view), data(std::move(data)), way(way), caller(std::move(name)) {}

    Ref<UIView> view;
    const UIView* identity;  // also when the view is gone
    ViewData data;
    Way way;
    ViewPromise caller;                 // for who asked
    ViewPromise step;                   // for the view
    std::optional<ViewPromise> unload;  // asked for while it loads
    bool hasStarted = false;            // waits for the next frame, or loads
    bool hasBegun = false;              // the view is loading
    RoutineId routine = 0;
    InputLock lock;
};

struct UILayer::Step {
    StepKind kind;
    Ref<UIView> view;
    const UIView* identity;
    ViewPromise promise;  // for who asked
    RoutineId routine;    // until it begins
    InputLock lock;
};

}
