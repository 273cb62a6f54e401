#pragma once
#include "engine/interface/Group.h"
#include "engine/interface/Label.h"

namespace Game {

using namespace engine;

// A short text that pops up beside an anchor. Once it is open, the next touch closes it.
class UIToolTipItem : public Component {
public:
    Ref<Label> toolTipTextLabel;
    void setData(const std::string& text, Node* anchor);

    void created() override;
    void update() override;
    static void describe(auto& f) { f("toolTipTextLabel", &UIToolTipItem::toolTipTextLabel); }

private:
    enum class State { Hidden, Opening, Shown };
    void scaleTo(float scale, Seconds duration, State after);
    State isShowing = State::Hidden;
    Ref<CanvasGroup> cg;
    Ref<Node> anchor;
    Tween sequence, fading;
};

}
