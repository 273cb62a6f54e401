/*
 * Keeps calls in a list until the world's frame number reaches the one worked out for each, then
 * runs them from update(). The static functions find the dispatcher through a part of the current
 * world, and start() makes one on a node that stays through scene loads if there is none. The
 * created() of that new component registers it, which start() relies on in its next step.
 */
#include "ui/widgets/messengers/DelayedActionDispatcher.h"

#include "engine/world/World.h"

namespace Game {

namespace {
const ComponentClass<DelayedActionDispatcher> dispatcherClass("DelayedActionDispatcher");

// Lives in the world and not in the dispatcher, so the numbering goes on if another dispatcher
// takes over.
struct Dispatching {
    Ref<DelayedActionDispatcher> dispatcher;
    int actions = 0;  // number of actions ever started
};
}

DelayedActionDispatcher* DelayedActionDispatcher::instance() {
    return World::current().part<Dispatching>().dispatcher.get();
}

void DelayedActionDispatcher::created() {
    auto& registered = world().part<Dispatching>().dispatcher;
    if (!registered) registered = this;
}

int DelayedActionDispatcher::start(Component* owner, std::function<void()> action, int framesFromNow) {
    World& world = World::current();
    // Numbers count up from 0, so cancelling -1 matches nothing.
    if (world.isEnding()) return -1;
    auto& dispatching = world.part<Dispatching>();
    if (!dispatching.dispatcher) {
        Node& home = Node::create("DelayedActionDispatcher");
        home.keepOnSceneLoad();
        home.add<DelayedActionDispatcher>();
    }
    dispatching.dispatcher->waiting.push_back(
        {owner, owner, std::move(action), world.time.frame + framesFromNow, dispatching.actions});
    return dispatching.actions++;
}

int DelayedActionDispatcher::start(Component* owner, std::function<void()> action, float secondsFromNow) {
    // Calculates in single precision, so that 0.2 s is 12 frames and not 13.
    return start(owner, std::move(action), int(std::ceil(float(targetFrameRate) * secondsFromNow)));
}

void DelayedActionDispatcher::cancel(const Component* owner) {
    if (auto* dispatcher = instance())
        std::erase_if(dispatcher->waiting, [owner](const Action& action) { return action.identity == owner; });
}
void DelayedActionDispatcher::cancel(int actionId) {
    if (auto* dispatcher = instance())
        std::erase_if(dispatcher->waiting, [actionId](const Action& action) { return action.id == actionId; });
}

void DelayedActionDispatcher::update() {
    // Due actions leave the list before the first one runs, so a call may start or cancel others
    // without disturbing this loop. An action started here with 0 frames waits for the next
    // update.
    std::vector<Action> due;
    std::erase_if(waiting, [&](Action& action) {
        if (action.frame > world().time.frame) return false;
        due.push_back(std::move(action));
        return true;
    });
    for (Action& action : due) {
        // An earlier call in this round may have destroyed the owner.
        if (!action.owner) continue;
        try {
            action.call();
        } catch (...) {
            world().report(Failure::current(), "a delayed action");
        }
    }
}

std::string getOwnerString(const Node* node) {
    if (!node) return "";
    constexpr int mostNames = 50;
    std::string path = node->name();
    // Goes on to the root even when the path has its 50 names, since the root's name opens the
    // text.
    const Node* top = node;
    for (int names = 1; top->parent(); top = top->parent())
        if (names++ < mostNames) path = top->parent()->name() + "::" + path;
    return "<color=white>" + top->name() + "</color> --> " + path;
}

}
