#pragma once
#include "ui/views/UIView.h"

namespace Game {

// Fades its element in once the view around it has been shown, and takes it away at once when that hides. Once each.
class FadeOnShow : public Component {
public:
    void started() override;
    static void describe(Fields<FadeOnShow>&) {}

private:
    Ref<CanvasGroup> canvasGroup;
    Tween canvasTween;
};

}
