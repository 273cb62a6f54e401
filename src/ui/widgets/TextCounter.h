#pragma once
#include "engine/interface/Label.h"

namespace Game {

using namespace engine;

// Counts a number up from 0 within a second of game time. After the first count it shows each new amount at once.
class TextCounter : public Component {
public:
    Ref<Label> field;  // the one beside it when none is named

    TextCounter& setAmount(int amount, bool instant = false);
    TextCounter& setPrefix(std::string text) { return prefix = std::move(text), *this; }
    TextCounter& setSuffix(std::string text) { return suffix = std::move(text), *this; }

    void created() override;
    void update() override;
    static void describe(Fields<TextCounter>& f);

private:
    float t = 0;  // seconds since the count began
    int currentAmount = -1, targetAmount = -1;
    std::string prefix, suffix;
};

}
