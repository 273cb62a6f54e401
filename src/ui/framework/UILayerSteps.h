#pragma once
#include "core/Failures.h"
#include "ui/framework/UILayer.h"

// What a layer remembers of what it has begun; for the layer's own files only.
namespace Qorvane {

struct UILayer::Load {
    Ref<UIView> view;
    const UIView* identity = nullptr;  // also when the view is gone
    ViewData data;
    bool reverse = false;
    ViewPromise caller;    // for who asked
    ViewPromise step;      // for the view
    Ref<UIView> previous;  // leaves when this one is there, and comes back when it fails
    const UIView* previousIdentity = nullptr;
    std::optional<ViewPromise> leaving;  // the previous one's unload
    bool hasSavedPrevious = false;       // whose state lies on top of the stack
    bool hasBegun = false, hasPushedData = false;
    RoutineId routine = 0;
    InputLock lock;
};

struct UILayer::Step {
    enum class Kind { Show, Hide, Unload } kind;
    const UIView* view;
    ViewPromise promise;  // for who asked
    RoutineId routine;    // until it begins
    InputLock lock;
};

namespace detail {
// What a view throws ends its step.
template <class F>
void attempt(const ViewPromise& step, F call) {
    try {
        call();
    } catch (...) {
        if (step.isPending()) step.reject(Failure::current());
    }
}
}

}
