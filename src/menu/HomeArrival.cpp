/*
 * Leads the player through what opens by itself at home. HomeArrival sorts the steps of the
 * features, the lessons and the results by their moment and runs them one after the other.
 * ResultRow shows the waiting results, either as such a step or later from update() when new ones
 * have arrived. Both wait with untilOver(), and both report a failed step and go on, so that one
 * feature can't block the rest.
 */
#include "menu/HomeArrival.h"

#include "core/CrashManager.h"
#include "engine/world/World.h"
#include "ui/views/FlowManager.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"
#include "ui/views/WindowOver.h"

namespace Game {

static const ComponentClass<ResultRow> resultRowClass("ResultRow");
static const ComponentClass<HomeArrival> homeArrivalClass("HomeArrival");
static constexpr double longestSilence = 3;  // seconds

UIView* openHome() {
    UIView* screen = UIManager::viewOn(LayerType::Screen);
    return screen && screen->path == mainMenuScreen && isFreeForWindow(*screen) ? screen : nullptr;
}

Routine untilOver(Promise<> step) {
    const auto& time = World::current().time;
    for (double since = time.real; step.isPending(); co_await nextFrame()) {
        // The silence counts only while home is uncovered. A window that stays open for a minute
        // starts the 3 s anew in each frame.
        if (!openHome()) since = time.real;
        if (time.real - since > longestSilence) co_return;
    }
    // The step is settled by now, so this doesn't wait but passes on its failure.
    co_await step;
}

static std::string keyOf(const MenuEntries::Result& kind, const std::string& id) { return kind.name + "/" + id; }

void ResultRow::beginVisit() {
    // A visit that begins while results are being shown keeps the list of shown ones, so none of
    // them comes twice.
    if (underWay) return;
    shown.clear();
    isDue = false, isComingHome = true;
}

void ResultRow::update() {
    using enum MenuEntries::Moment;
    // Takes the flag at once but keeps it in isDue, so that news which arrives while home is
    // covered is not lost.
    isDue |= std::exchange(world().part<MenuEntries>().hasNewResult, false);
    if (!isDue || isComingHome || underWay || !openHome()) return;
    isDue = false;
    show({TournamentResult, CupResult, Unlock, RoundResult});
}

Promise<> ResultRow::show(std::vector<MenuEntries::Moment> kinds) {
    isComingHome = false;
    // The caller gets the promise of the run that is under way, even if that run shows other
    // kinds.
    if (underWay) return *underWay;
    if (!openHome()) return Promise<>::resolved();
    const Promise<> done("results");
    underWay = done;
    startRoutine(run(std::move(kinds), done));
    return done;
}

// Asks for the waiting results anew each time, because the list may change while a window is open.
// A result that is still listed after it was shown is passed over.
std::optional<std::string> ResultRow::next(const MenuEntries::Result& kind) const {
    for (auto& id : kind.waiting())
        if (!shown.contains(keyOf(kind, id))) return id;
    return {};
}

Routine ResultRow::run(std::vector<MenuEntries::Moment> kinds, Promise<> done) {
    const auto& results = world().part<MenuEntries>().results;
    for (auto moment : kinds)
        for (std::size_t i = 0; i < results.size(); ++i) {
            if (results[i].moment != moment) continue;
            for (bool isMore = true; isMore;) {
                // Tells the two failures apart below: if the set has grown, a result was chosen
                // and its window failed, so the next one gets its turn.
                const std::size_t known = shown.size();
                try {
                    const auto id = next(results[i]);
                    UIView* home = openHome();
                    isMore = id && home;
                    if (!isMore) continue;
                    // Noted before it is shown. Otherwise a result that fails would be chosen
                    // again without end.
                    shown.insert(keyOf(results[i], *id));
                    Promise<> step = results[i].show(*home, *id);
                    co_await untilOver(step);
                } catch (...) {
                    CrashManager::leaveBreadcrumb("A result could not be shown: " + results[i].name);
                    CrashManager::logNonFatalHandledException(Failure::current());
                    isMore = shown.size() > known;  // if it cannot even list its results, it is asked at the next visit
                }
            }
        }
    // Cleared before the promise resolves, so that whoever waits for it can start a new run
    // straight away.
    underWay.reset();
    done.resolve();
}

Promise<> HomeArrival::begin(UIView& home, ResultRow* results, std::function<Promise<>()> lessons) {
    using Moment = MenuEntries::Moment;
    // Stops an earlier arrival and its subscription first, so that steps don't run twice.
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
    // Steps of the same moment keep the order in which they were added: the features' own steps
    // come before the lessons and the results.
    std::ranges::stable_sort(steps, {}, &Step::moment);
    Promise<> over("arrival at home");
    startRoutine(run(over));
    return over;
}

void HomeArrival::end() {
    // The routine has to stop before the steps are cleared, because it reads them by index.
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
            // Such a step may take the player to another screen. Its NonFatalException then ends
            // the arrival without a report, and the remaining steps are dropped.
            if (steps[i].maySendElsewhere && failure.as<NonFatalException>()) break;
            CrashManager::leaveBreadcrumb("Home goes on without " + steps[i].name);
            CrashManager::logNonFatalHandledException(failure);
        }
    }
    over.resolve();
}

}
