#pragma once
#include "engine/interface/PointerEvent.h"
#include "engine/world/Component.h"

namespace Game {

// How the pages are shown that the law asks for: in a window of the menu, which the start puts here.
struct LegalPages {
    std::function<void()> goToTerms, goToPrivacy;
};

// Opens the links in the text beside it: "Terms" and "Privacy" are the game's own pages, all others are addresses.
class OpenRtxLink : public engine::Component, public engine::ClickHandler {
public:
    void pointerClicked(engine::PointerEvent& event) override;
};

}
