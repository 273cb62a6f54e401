#pragma once
#include "engine/interface/Canvas.h"
#include "engine/picture/Camera.h"

namespace Game {

using namespace engine;

struct VisibilityManagerEvents {
    Event<> onShow, onHidden;
    static void describe(auto& f) {
        f.event("onShow", &VisibilityManagerEvents::onShow);
        f.event("onHidden", &VisibilityManagerEvents::onHidden);
    }
};

// Counts who needs its canvases and cameras, and switches them off while nobody does. Canvases wait a while first, so
// that a part that comes back soon does not flicker. The derived classes decide which clock that wait uses.
class VisibilityCount : public Component {
public:
    std::vector<Ref<Canvas>> disableCanvasesWhenOff;
    std::vector<Ref<Camera>> disableCamerasWhenOff;
    VisibilityManagerEvents events;
    float disableCanvasesDelayTime = 2.5f;  // seconds

    void IncrementVisible();
    void DecrementVisible();
    int getVisible() const { return visible; }  // how many need it now
    // Changes neither the count nor fires events.
    void setCamerasCanvasesAndComponentsEnabled(bool enabled);
    void setCanvasesEnabled(bool enabled);
    void setCamerasEnabled(bool enabled);
    virtual void stopCanvasDisableStepperIfExists() = 0;

    void created() override { visible = 0; }
    void enabled() override { setCamerasCanvasesAndComponentsEnabled(visible > 0); }
    void destroyed() override { stopCanvasDisableStepperIfExists(); }
    static void describe(Fields<VisibilityCount>& f);

protected:
    virtual void disableCanvasesLater() = 0;  // must end with switchCanvases(false)
    void switchCanvases(bool enabled);
    void setVisible(int count);
    int visible = 0;
};

}
