#include "menu/HomeArrival.h"

#include "core/CrashManager.h"
#include "engine/world/World.h"
#include "menu/HomeSteps.h"
#include "menu/ResultRow.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<HomeArrival> homeArrivalClass("HomeArrival");

Promise<> HomeArrival::begin(UIView& home, ResultRow* results, std::function<Promise<>()> lessons) {
    using Moment = MenuEntries::Moment;
    end();
    hasTold = false;
    UIManager::instance()->getUILayer(LayerType::Popups)->onViewShow.subscribe(this, [this](UIView*) {
        hasTold = true;
    });
    for (auto& arrival : world().part<MenuEntries>().arrivals)
        steps.push_back(
            {arrival.moment, arrival.name, [&home, run = arrival.run] { return run(home); }, arrival.maySendElsewhere});
    steps.push_back({Moment::BagLessons, "a bag to teach with", std::move(lessons)});
    if (results)
        for (auto moment : {Moment::TournamentResult, Moment::CupResult, Moment::Unlock, Moment::RoundResult})
            steps.push_back({moment, "results", [results, moment] { return results->show({moment}); }});
    std::ranges::stable_sort(steps, {}, &Step::moment);
    Promise<> over("arrival at home");
    startRoutine(run(over));
    return over;
}

void HomeArrival::end() {
    stopAllRoutines();
    if (auto* interface = UIManager::instance()) interface->getUILayer(LayerType::Popups)->onViewShow.unsubscribe(this);
    steps.clear();
}

static bool isMessage(MenuEntries::Moment moment) {
    return moment == MenuEntries::Moment::Messages || moment == MenuEntries::Moment::LuckyShot;
}

static bool isUnlocked() {
    const auto* locks = InputLockManager::instance();
    return !locks || !locks->isLocked();
}

Routine HomeArrival::run(Promise<> over) {
    for (std::size_t i = 0; i < steps.size(); ++i) {
        if (hasTold && isMessage(steps[i].moment)) continue;
        if (!isUnlocked()) co_await until(isUnlocked);  // still locked by the last window; results need it free
        try {
            Promise<> step = steps[i].run();
            co_await untilOver(step);
        } catch (...) {
            const Failure failure = Failure::current();
            if (steps[i].maySendElsewhere && failure.as<NonFatalException>()) break;
            CrashManager::leaveBreadcrumb("Home goes on without " + steps[i].name);
            CrashManager::logNonFatalHandledException(failure);
        }
    }
    over.resolve();
}

}
