#pragma once
#include "engine/blueprint/Plan.h"
#include "engine/tween/Tween.h"

namespace engine {

// How wide the screen is; blueprints may differ on screens wider than 2:3. The interface's canvas keeps it up to date.
struct ScreenShape {
    bool isTablet = false;
    Event<> changed;
    void set(bool wide) {
        if (std::exchange(isTablet, wide) != wide) changed();
    }
};

// The states that a blueprint gives to an element. It is in one at a time; entering one takes back what the last one
// set.
class States final : public Component {
public:
    bool has(std::string_view name) const;
    bool enter(std::string_view name);  // false for an unknown one
    void leave() { enter(""); }         // as the file has it
    const std::string& current() const { return now; }

    // Enters it step by step: numbers, places, angles and colours change smoothly from what they are now, all else at
    // once. What gets switched off stays until the end. The tween is at its end already when there is no such state.
    Tween moveTo(std::string_view name, Seconds duration, Ease ease = Ease::outCubic);

    // How much of the present state shows, from 0 (as the file has it) to 1: a needle's angle, a fill's height.
    float weight() const { return share; }
    void setWeight(float weight);

    // For a change of language: the first brings back the texts of the file, the second writes those of the state in
    // the new language.
    void takeBackTexts();
    void writeTexts();

    void created() override;

private:
    friend class Blueprint;
    // What a state says of one field.
    struct Change {
        blueprint::BuiltField spot;
        blueprint::Value value, original;
        std::optional<blueprint::TextKey> text;
        blueprint::Value wanted(float share) const;
    };
    struct State {
        std::string name;
        std::vector<Change> changes;
    };
    // A field on its way.
    struct Step {
        blueprint::BuiltField spot;
        blueprint::Value to, from, between;
    };
    std::vector<Change*> changesOf(std::string_view state);
    std::vector<Change*> textsShown();
    void turnTo(std::string_view name);
    void show(float progress);
    void finish();
    void followShape();

    std::vector<State> states;
    std::vector<Step> steps;  // not finished yet
    std::string now;
    float share = 1;
    Tween passage;
    bool isWide = false;
};

// Enters a state of the element; false when it has none of that name.
bool setState(const Node& node, std::string_view name);

}
