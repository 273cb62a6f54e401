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
// does not flicker; the classes below say by which clock.
class VisibilityCount : public Component {
public:
    std::vector<Ref<Canvas>> disableCanvasesWhenOff;
    std::vector<Ref<Camera>> disableCamerasWhenOff;
    VisibilityManagerEvents events;
    float disableCanvasesDelayTime = 2.5f;  // seconds

    void IncrementVisible();
    void DecrementVisible();
    int getVisible() const { return visible; }  // how many ask for it
    // Without changing the count, and without events.
    void setCamerasCanvasesAndComponentsEnabled(bool enabled);
    void setCanvasesEnabled(bool enabled);
    void setCamerasEnabled(bool enabled);
    virtual void stopCanvasDisableStepperIfExists() = 0;

    void created() override { visible = 0; }
    void enabled() override { setCamerasCanvasesAndComponentsEnabled(visible > 0); }
    void destroyed() override { stopCanvasDisableStepperIfExists(); }
    static void describe(Fields<VisibilityCount>& f);

protected:
    virtual void disableCanvasesLater() = 0;  // ends with switchCanvases(false)
    void switchCanvases(bool enabled);
    void setVisible(int count);
    int visible = 0;
};

}
