#pragma once
#include "engine/interface/Label.h"

namespace Game {

using namespace engine;

// A cell with a name and its value.
class LabelValueCell : public Component {
public:
    Ref<Label> labelField, valueField;
    void setLabel(const std::string& label) { labelField->setText(label); }
    void setValue(const std::string& val) { valueField->setText(val); }
    static void describe(auto& f) {
        f("labelField", &LabelValueCell::labelField);
        f("valueField", &LabelValueCell::valueField);
    }
};

// Shows on the label beside it by how many places a player rose or fell.
class PlacementChangeTextController : public Component {
public:
    void setItemDefn(std::optional<int> score = {});
    static void describe(Fields<PlacementChangeTextController>&) {}
};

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
