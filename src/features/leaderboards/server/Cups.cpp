#include "features/leaderboards/server/Cups.h"

#include "engine/text/PlainText.h"

namespace Game {

namespace {

const std::string cupSeries = "crestal";
constexpr std::string_view idBegins = "cup.crestal.";  // and the cup's number, from 1

int numberOf(const std::string& cupId) {  // in its series; below 0 for an id that is none
    const auto number = cupId.starts_with(idBegins) ? readNumber<int>(cupId.substr(idBegins.size())) : std::nullopt;
    return number.value_or(0) - 1;
}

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
