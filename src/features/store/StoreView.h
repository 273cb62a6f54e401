#pragma once
#include "engine/async/Promise.h"

namespace Game {

using namespace engine;

enum class StoreSection;

enum class Scrolling { Smoothly, AtOnce };

// The store while it is open, for those who lead the player to one of its sections.
class StoreView {
public:
    // Resolves when it is there; rejected when the store has no such section now, and then it stays where it is.
    virtual Promise<> gotoSection(StoreSection section, Scrolling scrolling = Scrolling::Smoothly) = 0;

protected:
    virtual ~StoreView() = default;
};

}
