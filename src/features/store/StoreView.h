#pragma once
#include "engine/async/Promise.h"
#include "ui/lists/Scrolling.h"

namespace Game {

using namespace engine;

enum class StoreSection;

// The store while it is open, for code that leads the player to one of its sections.
class StoreView {
public:
    // Resolves when the section is in sight. Rejected if the store has no such section now; then it does not scroll.
    virtual Promise<> gotoSection(StoreSection section, Scrolling scrolling = Scrolling::Smoothly) = 0;

protected:
    virtual ~StoreView() = default;
};

}
