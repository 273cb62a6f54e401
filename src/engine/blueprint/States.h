#pragma once
#include "engine/blueprint/Plan.h"

namespace engine {

// How wide the screen is; blueprints may differ on screens wider than 2:3. The interface's canvas keeps it up to date.
struct ScreenShape {
    bool isTablet = false;
    Event<> changed;
    void set(bool wide) {
        if (std::exchange(isTablet, wide) != wide) changed();
    }
};

// The states that a blueprint gives to an element. It is in one at a time; entering one takes back what the last one set.
class States final : public Component {
public:
    bool has(std::string_view name) const;
    bool enter(std::string_view name);  // false for an unknown one
    void leave() { enter(""); }         // as the file has it
    const std::string& current() const { return now; }

    void created() override;

private:
    friend class Blueprint;
    struct Change {
        Ref<Object> target;
        void* object;  // as the path sees it; good while the target lives
        blueprint::Path path;
        blueprint::Value value, original;
        std::optional<blueprint::TextKey> text;
    };
    struct State {
        std::string name;
        std::vector<Change> changes;
    };
    static void apply(State& state);
    static void takeBack(State& state);
    void followShape();

    std::vector<State> states;
    std::string now;
    bool isWide = false;
};

// Enters a state of the element; false when it has none of that name.
bool setState(const Node& node, std::string_view name);

}
