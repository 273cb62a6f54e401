#pragma once
#include "ui/views/UIView.h"

namespace Game {

// Fades its element in once the view around it has been shown, and hides it at once when that view hides. Each happens
// only once.
class FadeOnShow : public Component {
public:
    void started() override;
    static void describe(Fields<FadeOnShow>&) {}

private:
    Ref<CanvasGroup> canvasGroup;
    Tween canvasTween;
};

}
