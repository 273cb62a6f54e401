/*
 * Translates between the ids of cups and the runs in the calendar, and keeps the groups of players
 * in the shared state. An id is read back into a number to find the plan of a cup; a group stores
 * that id, which is how its table gets to the plan. openGroup creates groups without players, and
 * adding them is left to the caller.
 */
#include "features/leaderboards/server/Cups.h"

#include "engine/text/PlainText.h"

namespace Game {

namespace {

const std::string cupSeries = "crestal";
constexpr std::string_view idBegins = "cup.crestal.";  // and the cup's number, from 1

struct CupGroupsBegun {             // in the shared state
    Map<std::string, int> numbers;  // the latest group, by cup and bracket
    static void describe(Fields<CupGroupsBegun>& f) { f("numbers", &CupGroupsBegun::numbers); }
};

int numberOf(const std::string& cupId) {  // in its series; below 0 for an id that is none
    // "cup.crestal.3" gives 2; a different beginning or an unreadable number gives -1.
    const auto number = cupId.starts_with(idBegins) ? readNumber<int>(cupId.substr(idBegins.size())) : std::nullopt;
    return number.value_or(0) - 1;
}

}

// The ids that players have name no series.
Cups::Cups(GameServer& server) : server(server), calendar(server, "cups.json") {
    // A second series could have cups with the same numbers, and so the same ids.
    calendar.tryAll([](const Run& run) {
        if (run.series != cupSeries) throw std::runtime_error("the only series of cups is " + cupSeries);
    });
}

std::string Cups::idOf(const Run& run) { return std::string(idBegins) + std::to_string(run.number + 1); }

std::optional<Cups::Run> Cups::running() const {
    const auto all = calendar.on(server.now());
    return all.empty() ? std::nullopt : std::optional(all.back());
}

const CupPlan* Cups::planOf(const std::string& cupId) const {
    const auto run = calendar.find(cupSeries, numberOf(cupId));
    return run ? run->entry : nullptr;
}

bool Cups::isCalledOff(const std::string& cupId) const { return calendar.isCalledOff(cupSeries, numberOf(cupId)); }

std::string Cups::logoOfCalledOff(const std::string& cupId) const {
    const auto run = calendar.findCalledOff(cupSeries, numberOf(cupId));
    return run ? run->entry->logo : "";
}

std::string Cups::openGroup(const Run& cup, CrestalCupBracket bracket) {
    const std::string groups = cup.id() + "." + std::string(enumText(bracket));
    // A reference into the shared state, so the ++ below changes the number there; 0 stands for no
    // group yet. With 3 saved, group 3 is returned while it is open, otherwise 4 is tried.
    int& number = server.shared().change<CupGroupsBegun>().numbers[groups];
    const auto idOf = [&](int which) { return groups + "." + std::to_string(which); };
    if (number > 0 && groupOf(idOf(number)).isOpen(server.now())) return idOf(number);
    std::string id;
    // Passes over ids in use, since the assignment below would replace a group together with its
    // players.
    do {
        id = idOf(++number);
    } while (server.shared().has<CupGroup>(id));  // the saved number may have been lost
    // The local idOf hides the one of the class, hence the full name. A group begun late ends with
    // the cup all the same and so runs shorter.
    server.shared().change<CupGroup>(id) = {.crestalCupId = Cups::idOf(cup),
                                            .bracket = bracket,
                                            .begin = server.now(),
                                            .end = cup.end(),
                                            .residents = residentsOfCup(server, id, bracket)};
    return id;
}

CupGroup::Table Cups::table(const std::string& groupId) const {
    const CupGroup& group = groupOf(groupId);
    const CupPlan* plan = planOf(group.crestalCupId);
    return plan ? tableOf(server, groupId, group, *plan, server.now()) : CupGroup::Table();
}

std::optional<Cups::Row> Cups::rowOf(const std::string& groupId, const std::string& userId) const {
    for (Row& row : table(groupId))
        if (row.userId == userId) return std::move(row);
    return std::nullopt;
}

}
