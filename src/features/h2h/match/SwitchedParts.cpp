#include "engine/interface/Group.h"

namespace Game {

using namespace engine;

// Lets testers hide parts of a match's interface, and show them again: "fw" switches the flag's distance and the wind.
// Hidden parts go on working; they only cannot be seen.
class SwitchedParts final : public Component {
public:
    void debugHideUI(std::string letters) {
        for (char letter : letters) {
            if (letter == 'f') turn(flagPart);
            if (letter == 'w') turn(windPart);
            if (letter == 'c') turn(chatPart);
            if (letter == 'v') turn(playersPart);
            if (letter == 'e') turn(exitPart);
        }
    }
    static void describe(Fields<SwitchedParts>& f) {
        using S = SwitchedParts;
        f("flagPart", &S::flagPart), f("windPart", &S::windPart), f("chatPart", &S::chatPart);
        f("playersPart", &S::playersPart), f("exitPart", &S::exitPart);
        f.method("debugHideUI", &S::debugHideUI);
    }

private:
    static void turn(const Ref<CanvasGroup>& part) { part->setAlpha(part->alpha() > 0 ? 0 : 1); }
    Ref<CanvasGroup> flagPart, windPart, chatPart, playersPart, exitPart;
};
static const ComponentClass<SwitchedParts> switchedPartsClass("SwitchedParts");

}
