#pragma once
#include <functional>

#include "engine/world/Component.h"

namespace Game {

using namespace engine;

// Runs calls after a number of rendered frames, whatever the clock of the game does. Blueprints use it, and code that
// counts frames; code that counts time uses `callLater`. Each game has one dispatcher, made with the first call.
class DelayedActionDispatcher : public Component {
public:
    static constexpr int targetFrameRate = 60;

    // Runs the action unless its owner is destroyed or cancels it before. Returns the action's number.
    static int start(Component* owner, std::function<void()> action, int framesFromNow);
    static int start(Component* owner, std::function<void()> action, float secondsFromNow);  // rounds up to a frame
    // An action that is due in the frame that runs now is no longer stopped.
    static void cancel(const Component* owner);
    static void cancel(int actionId);
    static DelayedActionDispatcher* instance();  // none before the first call, and when the game ends

    void created() override;
    void update() override;

private:
    struct Action {
        Ref<Component> owner;
        const Component* identity;  // known even while the owner is being destroyed
        std::function<void()> call;
        std::int64_t frame;
        int id;
    };
    std::vector<Action> waiting;
};

// Gives a text such as "<color=white>GameScene</color> --> Hole::Flag", for messages to developers.
std::string getOwnerString(const Node* node);

}
