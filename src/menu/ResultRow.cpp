#include "menu/ResultRow.h"

#include "core/CrashManager.h"
#include "engine/world/World.h"
#include "menu/HomeSteps.h"

namespace Game {

static const ComponentClass<ResultRow> resultRowClass("ResultRow");

static std::string keyOf(const MenuEntries::Result& kind, const std::string& id) { return kind.name + "/" + id; }

void ResultRow::beginVisit() {
    if (!isBusy) shown.clear();
}

Promise<> ResultRow::showAll() {
    using enum MenuEntries::Moment;
    return show({TournamentResult, CupResult, Unlock, RoundResult});
}

// Busy from here on: each window that closes asks for the whole row again.
Promise<> ResultRow::show(std::vector<MenuEntries::Moment> kinds) {
    if (isBusy || !openHome()) return Promise<>::resolved();
    isBusy = true;
    Promise<> done("results");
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
                try {
                    const auto id = next(results[i]);
                    UIView* home = openHome();
                    isMore = id && home;
                    if (!isMore) continue;
                    shown.insert(keyOf(results[i], *id));
                    Promise<> step = results[i].show(*home, *id);
                    co_await untilOver(step);
                } catch (...) {
                    CrashManager::leaveBreadcrumb("A result could not be shown: " + results[i].name);
                    CrashManager::logNonFatalHandledException(Failure::current());
                }
            }
        }
    isBusy = false;
    done.resolve();
}

}
