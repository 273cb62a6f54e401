#pragma once
#include "engine/interface/PointerEvent.h"
#include "engine/world/Component.h"

namespace Game {

// Shows the pages that the law requires, in a window of the menu. The start of the game puts the function here.
struct LegalPages {
    std::function<void()> goToTerms, goToPrivacy;
};

// Opens the links in the text beside it. "Terms" and "Privacy" are the game's own pages; all other links are web
// addresses.
class OpenRtxLink : public engine::Component, public engine::ClickHandler {
public:
    void pointerClicked(engine::PointerEvent& event) override;
};

}
