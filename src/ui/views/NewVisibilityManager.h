#pragma once
#include "engine/interface/Canvas.h"
#include "engine/picture/Camera.h"

namespace Game {

using namespace engine;

struct VisibilityManagerEvents {
    Event<> onShow, onHidden;
    static void describe(Fields<VisibilityManagerEvents>& f) {
        f.event("onShow", &VisibilityManagerEvents::onShow);
        f.event("onHidden", &VisibilityManagerEvents::onHidden);
    }
};

// Switches canvases and cameras off while nobody asks for them. Canvases wait a while, so that what comes back soon
// does not flicker.
class NewVisibilityManager : public Component {
public:
    std::vector<Ref<Canvas>> disableCanvasesWhenOff;
    std::vector<Ref<Camera>> disableCamerasWhenOff;
    VisibilityManagerEvents events;
    float disableCanvasesDelayTime = 2.5f;  // seconds of game time

    void IncrementVisible();
    void DecrementVisible();
    int getVisible() const { return visible; }  // how many ask for it
    void setCamerasCanvasesAndComponentsEnabled(bool enabled);
    void stopCanvasDisableStepperIfExists();

    void created() override { visible = 0; }
    void enabled() override { setCamerasCanvasesAndComponentsEnabled(visible > 0); }
    void destroyed() override { stopCanvasDisableStepperIfExists(); }
    static void describe(Fields<NewVisibilityManager>& f);

private:
    void setCanvasesEnabled(bool enabled);
    Routine disableCanvasesLater();
    int visible = 0;
    RoutineId disableCanvasesStepper = 0;
};

// Whoever switches layouts off once they are in place leaves those of this element on.
class LayoutDisablerIgnore : public Component {
public:
    bool IncludeChildren = false;  // and all inside
    static void describe(Fields<LayoutDisablerIgnore>& f) {
        f.optional("includeChildren", &LayoutDisablerIgnore::IncludeChildren);
    }
};

}
