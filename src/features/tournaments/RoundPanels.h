#pragma once
#include "engine/interface/Group.h"
#include "engine/interface/Label.h"
#include "engine/time/Time.h"

namespace Game {

using namespace engine;

// The panels around the view before a shot of a round: which hole it is, the time left, and the button for practice.
class RoundPanels final : public Component {
public:
    struct Hole {
        int index = 0, count = 0;
        bool isPractice = false, offersPractice = false;
        int practicePins = 0;
    };
    void write(const Hole& hole);
    void writeTime(std::optional<Duration> left);  // none: there is no end to count down to
    bool show(bool isWanted);                      // returns whether that is a change

    static void describe(auto& f) {
        f("canvasGroup", &RoundPanels::canvasGroup), f("holeNumField", &RoundPanels::holeNumField);
        f("timeRemaining", &RoundPanels::timeRemaining), f("timeSign", &RoundPanels::timeSign);
        f("practiceButtonContainer", &RoundPanels::practiceButtonContainer);
        f("practicePinsCountLabel", &RoundPanels::practicePinsCountLabel);
    }

private:
    Ref<CanvasGroup> canvasGroup;
    Ref<Label> holeNumField, timeRemaining, practicePinsCountLabel;
    Ref<Node> practiceButtonContainer, timeSign;
    bool isShown = false;
    std::int64_t shownSecond = -1;
};

// A round plays the sounds of the course during a hole, and other music while the player reads the card.
void playSoundsOfHole();
void playSoundsOfCard();

}
