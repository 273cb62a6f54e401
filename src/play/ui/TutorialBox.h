#pragma once
#include "engine/async/Promise.h"
#include "engine/interface/Group.h"
#include "engine/interface/Label.h"

namespace Game {

using namespace engine;

// Tells a player what to do next. Its node has a CanvasGroup, and is switched off until it is shown.
class TutorialBox : public Component {
public:
    static constexpr Seconds showTime{0.22}, hideTime{0.16};

    std::string onEnterSFXClip = "Golf_UI_FTUE_Neutral";

    void setBodyText(const std::string& text);
    void setHintText(const std::string& text);
    // These resolve when the box has appeared, or gone. Each ends what was under way before. If a hide interrupts a
    // show, the promise of the show never resolves.
    Promise<> show();
    Promise<> hide();

    void created() override;
    static void describe(Fields<TutorialBox>& f);

private:
    Ref<Label> body, hint;
    Ref<CanvasGroup> frameCanvas;
    Tween fade;
};

// What the player has done once on this device. Until then, the game tells how to do it.
enum class Gesture { Aim, Swing };

bool isLearned(Gesture gesture);
void learn(Gesture gesture);

}
