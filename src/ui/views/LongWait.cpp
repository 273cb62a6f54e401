#include "ui/views/LongWait.h"

#include "engine/describe/Enumeration.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UILayerSteps.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<LongWait> longWaitClass("LongWait");

static constexpr float longWait = 2.5;  // seconds

bool LongWait::isLong() const { return waited >= longWait; }

void LongWait::update() {
    const auto* locks = InputLockManager::instance();
    const bool isWaiting =
        locks && locks->isLocked() && locks->inputLockView->isLockVisible &&
        std::ranges::count(world().part<InputLocks>().held(), LockedBy::Server, &InputLocks::Held::by) > 0;
    waited = isWaiting ? waited + world().time.delta : 0;
    if (content->isActive() != isLong()) content->setActive(isLong());
}

LongWait::Ended LongWait::end() {
    if (!isLong()) return Ended::Nothing;
    auto& loads = world().part<LoadsUnderWay>();
    if (loads.count > 0) return ++loads.timesCalledOff, Ended::Loads;
    InputLockManager::instance()->removeAllLocks();
    return Ended::Locks;
}

// --- how long a layer waits for a view, which may wait for a server that does not answer

namespace {

// Seconds. On the way back it is less, because home is always there. A view that comes back because the next one has
// failed shows what it showed before, and needs nothing new.
constexpr float longestLoad = 8, longestWayBack = 3, longestReturn = 1;
constexpr float longLoad = 0.8f;       // from then on the lock shows that something is going on
constexpr float longestFrame = 0.25f;  // a longer one counts as this long, as nothing could arrive meanwhile

struct Counted {
    explicit Counted(LoadsUnderWay& loads) : loads(loads) { ++loads.count; }
    ~Counted() { --loads.count; }
    Counted& operator=(Counted&&) = delete;
    LoadsUnderWay& loads;
};

// Loads take their lock without its visual.
void showLock(InputLocks& locks, const std::string& key) {
    const auto held = std::ranges::find(locks.held(), key, &InputLocks::Held::key);
    if (held == locks.held().end() || held->showVisual) return;
    locks.remove(key);
    locks.add(key, true);
}

}

Routine UILayer::Load::untilTooLong(Ref<UILayer> layer, LoadPointer load) {
    World& world = layer->world();
    if (layer->name() == enumText(LayerType::Gameplay)) co_return;    // holes are downloaded and built first
    if (layer->name() == enumText(LayerType::Background)) co_return;  // locks nothing, and has a limit of its own
    const bool isReturn = load->way == Way::again, isBack = load->way == Way::back;
    const float longest = isReturn ? longestReturn : isBack ? longestWayBack : longestLoad;
    auto& loads = world.part<LoadsUnderWay>();
    const int calledOffBefore = loads.timesCalledOff;
    float waited = 0;
    {
        const Counted counted(loads);
        while (waited < longest && loads.timesCalledOff == calledOffBefore) {
            co_await nextFrame();
            if (!load->view || layer->loadOf(load->identity) != load) co_return;
            waited += std::min(world.time.realDelta, longestFrame);
            if (waited >= longLoad) showLock(world.part<InputLocks>(), load->lock.key());
        }
    }
    // Settled in place of the view, whose own answer is ignored when it comes after all.
    if (isReturn) co_return load->step.resolveIfPending(load->view);
    const bool isMissed = !isBack && load->view->lockOnLoad && !load->unload && waited >= longest;
    load->step.rejectIfPending(NonFatalException("View " + load->view->name() + " has waited too long"));
    if (isMissed) tellFailure(std::runtime_error("the server does not answer"));
}

}
