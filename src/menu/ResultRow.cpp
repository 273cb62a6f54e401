/*
 * Works through the waiting results kind by kind, with at most one run at a time. `show` starts
 * the routine `run` and keeps its promise in `underWay`, which later callers share until the run
 * ends. `update` starts a run by itself once `isDue` is set, but not before the first `show` of a
 * visit has cleared `isComingHome`.
 */
#include "menu/ResultRow.h"

#include "core/CrashManager.h"
#include "engine/world/World.h"
#include "menu/HomeSteps.h"

namespace Game {

static const ComponentClass<ResultRow> resultRowClass("ResultRow");

// The name keeps equal ids of different kinds apart: "cups/7" is not "rounds/7".
static std::string keyOf(const MenuEntries::Result& kind, const std::string& id) { return kind.name + "/" + id; }

void ResultRow::beginVisit() {
    if (underWay) return;
    shown.clear();
    isDue = false, isComingHome = true;
}

void ResultRow::update() {
    using enum MenuEntries::Moment;
    if (!isDue || isComingHome || underWay || !openHome()) return;
    // Cleared before the run, so that a result arriving during it sets the flag again and gets a
    // run of its own afterwards.
    isDue = false;
    show({TournamentResult, CupResult, Unlock, RoundResult});
}

Promise<> ResultRow::show(std::vector<MenuEntries::Moment> kinds) {
    isComingHome = false;
    if (underWay) return *underWay;
    if (!openHome()) return Promise<>::resolved();
    const Promise<> done("results");
    // Set before the routine starts: if `run` came to its end without waiting, a later assignment
    // would undo its reset and block every further run.
    underWay = done;
    startRoutine(run(std::move(kinds), done));
    return done;
}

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
                // Tells the two failures apart. If `shown` has grown, say from 2 to 3, one result
                // failed and the next id gets its turn. If not, listing failed, and asking again
                // at once could loop forever.
                const std::size_t known = shown.size();
                try {
                    const auto id = next(results[i]);
                    UIView* home = openHome();
                    isMore = id && home;
                    if (!isMore) continue;
                    // Noted before it is shown, so that `next` does not offer a failing result
                    // again in this visit.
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
    // Reset first, so that whoever waits for `done` can start a new run at once.
    underWay.reset();
    done.resolve();
}

}
