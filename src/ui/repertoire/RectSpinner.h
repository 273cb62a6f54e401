#pragma once
#include "engine/world/World.h"

namespace Game {

using namespace engine;

// Turns its element clockwise, in game time.
class RectSpinner : public Component {
public:
    float rotationsPerMinute = 10;
    void update() override;
    static void describe(auto& f) { f.optional("rotationsPerMinute", &RectSpinner::rotationsPerMinute); }
};

// Keeps its element upright while the elements above it turn.
class ZeroRotation : public Component {
public:
    void update() override;
    static void describe(Fields<ZeroRotation>&) {}
};

// Shows the back of a card while the back is turned towards the player. Stands on the element that turns.
class CardBackDisplay : public Component {
public:
    Ref<Node> cardFront, cardBack;
    void update() override;
    static void describe(Fields<CardBackDisplay>& f);
};

}
