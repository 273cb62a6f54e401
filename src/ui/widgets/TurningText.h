#pragma once
#include "engine/interface/Label.h"
#include "engine/tween/Tween.h"

namespace Game {

using namespace engine;

// A line whose texts take turns, each with a fade. It stands on the line's label.
class TurningText final : public Component {
public:
    // The first one comes at once; the same ones just go on. They may have marks (Label::setText).
    void show(std::vector<std::string> newTexts);

    void destroyed() override { turns.kill(); }
    static void describe(Fields<TurningText>&) {}

private:
    void write();
    void turn();
    std::vector<std::string> texts;
    std::size_t next = 0;
    Tween turns;
};

}
