#pragma once
#include <functional>

#include "engine/world/Component.h"

namespace Game {

using namespace engine;

// Calls that wait for a number of rendered frames, whatever the clock of the game does. Blueprints and those who count
// frames use it; code that counts time has `callLater`. There is one in each game, made with the first call.
class DelayedActionDispatcher : public Component {
public:
    static constexpr int targetFrameRate = 60;

    // The action runs unless its owner is destroyed or cancels it before. Gives its number.
    static int start(Component* owner, std::function<void()> action, int framesFromNow);
    static int start(Component* owner, std::function<void()> action, float secondsFromNow);  // whole frames, upwards
    // What is collected in the frame that runs already runs all the same.
    static void cancel(const Component* owner);
    static void cancel(int actionId);
    static DelayedActionDispatcher* instance();  // none before the first call, or once the game ends

    void created() override;
    void update() override;

private:
    struct Action {
        Ref<Component> owner;
        const Component* identity;  // also of an owner that ends
        std::function<void()> call;
        std::int64_t frame;
        int id;
    };
    std::vector<Action> waiting;
};

// "<color=white>GameScene</color> --> Hole::Flag": for messages to developers.
std::string getOwnerString(const Node* node);

}
