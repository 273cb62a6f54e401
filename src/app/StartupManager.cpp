/*
 * Boots in a fixed order: failure handlers and crash reports first, then the base managers, then
 * whatever the derived class has named, created in one go. After that it only listens to the
 * initializers, notes in reached how far the start has come and passes this on through its events.
 * The last step, the ready game, is reported by the derived class through raiseOnGameReady().
 */
#include "app/StartupManager.h"

#include "core/AnalyticsServiceApi.h"
#include "core/Failures.h"
#include "core/events/EventBus.h"
#include "core/events/EventHub.h"
#include "core/events/SubscriptionList.h"
#include "core/startup/StartupInitializerManager.h"
#include "core/tasks/TaskManager.h"
#include "net/PeriodicPing.h"

namespace Game {

void StartupManager::created() {
    installUnhandledExceptionHandler();
    CrashManager::init(getCrashManagerLoadData());
    SceneBehaviourSingleton::created();
}

void StartupManager::installUnhandledExceptionHandler() {
    // The handlers capture the world and not this, because they stay in place when the manager is
    // gone.
    World& game = world();
    game.unhandledRejectionFilter = [](const Failure& failure) { return !failure.as<NonFatalException>(); };
    game.onUnhandledRejection = [](const Failure& failure) { CrashManager::fatalException(failure); };
    game.onException = [&game](const Failure& failure, std::string_view where) {  // may be called on any thread
        if (failure.as<NonFatalException>()) return;
        World::Scope scope(game);
        CrashManager::leaveBreadcrumb("nobody caught an exception in " + std::string(where), LogLevel::Error);
        if (!isOutOfSpaceException(failure)) return CrashManager::fatalException(failure);
        // The exception may come from another thread, but the message belongs on the main one. The
        // failure is copied because the call runs later, and the instance is checked because the
        // manager may be gone by then.
        game.post([failure] {
            if (instance()) instance()->showFatalOutOfSpaceMessage(failure);
        });
    };
}

void StartupManager::started() {
    preInitialize();
    addBaseManagers();
    addManagers();
    registerServices();
    // Needs the base managers, because the makers of services register them with the
    // ServiceLocator.
    announced().makeAll();

    onLoadingComplete.subscribe(this, [this] { handleLoadingComplete(); });
    auto& initializers = *StartupInitializerManager::instance();  // they begin after this call
    initializers.onInitializerComplete.subscribe(
        this, [this](const std::string& name, int) { handleInitializerComplete(name); });
    initializers.initializationComplete.subscribe(this, [this] { handleInitializationComplete(); });
}

void StartupManager::addBaseManagers() {
    // Comes first because the locator's initializer is added to it.
    auto& initializers = addSceneBehaviour<StartupInitializerManager>();
    auto& locator = addSceneBehaviour<ServiceLocator>();
    initializers.addInitializer(&locator, &ServiceLocator::startupInitializer);
    addSceneBehaviour<EventHub>();
    addSceneBehaviour<EventBusRef>();
    addSceneBehaviour<SubscriptionNotifier>();
    addSceneBehaviour<TaskManager>();
    addSceneBehaviour<AutoPromiseTimer>();
    addSceneBehaviour<PeriodicPing>();
}

void StartupManager::handleInitializerComplete(const std::string& initializerName) {
    // Looks for a part of the name, so a name with a namespace in front matches too.
    if (initializerName.find("CoreSystemsManager") == std::string::npos) return;
    // Set before the event, so that handlers already get true from coreLoaded().
    reached.core = true;
    onCoreLoaded();
}

void StartupManager::handleInitializationComplete() {
    reached.loading = true;
    onLoadingComplete();
}

void StartupManager::raiseOnGameReady() {
    if (reached.game) return;
    onGameReady();
    // Set after the event, unlike the other two: while the handlers run, gameReady() is still
    // false.
    reached.game = true;
}

void StartupManager::destroyed() {
    // The entries hold a pointer to this manager and must not outlive it.
    announced().clear();
    CrashManager::stoppingGame();
    SceneBehaviourSingleton::destroyed();
}

// Analytics events of the last second are saved to disk, and the next start sends them.
void StartupManager::applicationQuits() {
    CrashManager::leaveBreadcrumb("APP QUITTING");
    AnalyticsUtils::post("shutting-down");
    if (auto* analytics = dynamic_cast<ServiceLocator::IDestroy*>(AnalyticsUtils::getAnalyticsService()))
        analytics->destroy();
}
void StartupManager::applicationFocused(bool hasFocus) {
    CrashManager::leaveBreadcrumb(hasFocus ? "IN FOCUS" : "OUT OF FOCUS");
}
void StartupManager::applicationPaused(bool isPaused) {
    CrashManager::leaveBreadcrumb(isPaused ? "PAUSED" : "UNPAUSED");
}

const std::string& StartupManager::objectName(const std::type_info& type) {
    auto* known = findComponentClass(type);
    if (!known)
        throw std::logic_error(std::string("a manager needs a ComponentClass with its full name: ") + type.name());
    return known->name;
}

// Searches depth first from all roots and returns the first match. An inactive node is skipped
// with everything below it, so destroySceneBehaviour() does not find a manager there. The lambda
// gets itself as an argument because it cannot call itself by name.
Node* StartupManager::findObject(std::string_view name) const {
    auto search = [name](auto& self, std::span<Node* const> nodes) -> Node* {
        for (Node* each : nodes) {
            if (!each->isActiveInTree()) continue;
            if (each->name() == name) return each;
            if (Node* found = self(self, each->children())) return found;
        }
        return nullptr;
    };
    return search(search, world().roots());
}

}
