#pragma once
#include "engine/interface/Group.h"
#include "engine/interface/Label.h"
#include "engine/time/Time.h"

namespace Game {

using namespace engine;

// What stands around the hole before a shot of a round: which one it is, the time that is left, and the way to a practice.
class RoundPanels final : public Component {
public:
    struct Hole {
        int index = 0, count = 0;
        bool isPractice = false, offersPractice = false;
        int practicePins = 0;
    };
    void write(const Hole& hole);
    void writeTime(std::optional<Duration> left);  // none: it has no end that counts
    bool show(bool isWanted);                      // whether that is new

    static void describe(Fields<RoundPanels>& f);

private:
    Ref<CanvasGroup> canvasGroup;
    Ref<Label> holeNumField, timeRemaining, practicePinsCountLabel;
    Ref<Node> practiceButtonContainer, timeSign;
    bool isShown = false;
    std::int64_t shownSecond = -1;
};

}
