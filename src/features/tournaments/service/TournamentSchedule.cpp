/*
 * Holds the schedule in two lists: the full one as it came from the server, and a filtered one
 * with what the player may see. A push replaces both, while fetch adds or renews a single
 * tournament in them. Listeners are told only once the global game data is there too, because the
 * holes take their course and par from it. Questions about eligibility and unlocking use the full
 * list, those about what is shown use the filtered one.
 */
#include "features/tournaments/service/TournamentService.h"

// Which tournaments there are, and which of them the player may see.
namespace Game {

using FinishesRule = TournamentConfigItem::TournamentFinishesRule;

// Takes either list, and also none at all, which is the state before the first schedule.
static TournamentInfoPointer findIn(const auto& schedule, const std::string& id) {
    if (!schedule) return nullptr;
    const auto found = std::ranges::find_if(*schedule, [&](auto& info) { return info->id == id; });
    return found == schedule->end() ? nullptr : *found;
}
TournamentInfoPointer TournamentService::find(const std::string& id) const { return findIn(scheduledTournaments, id); }
TournamentInfoPointer TournamentService::getTournamentFromUnfilteredSchedule(const std::string& id) const {
    return findIn(unFilteredScheduledTournaments, id);
}

// --- a new schedule comes

void TournamentService::handleSchedule(const std::vector<std::shared_ptr<TournamentInfo>>& tournaments) {
    // The full list has to be in place before the filter runs, since passesScheduleFilter looks up
    // required tournaments in it.
    unFilteredScheduledTournaments = std::make_shared<const Schedule>(tournaments.begin(), tournaments.end());
    auto filtered = std::make_shared<Schedule>();
    for (auto& info : tournaments)
        if (info->config) takeKnownRewards(*info);
    for (auto& info : tournaments)
        if (passesScheduleFilter(*info)) filtered->push_back(info);
    scheduledTournaments = filtered;
    pruneHiddenTournaments();
    tellSchedule();
}

// Called when either the schedule or the game data arrives. The first of the two calls returns at
// the check, and the second one publishes.
void TournamentService::tellSchedule() {
    if (!globalGameData || !scheduledTournaments) return;
    for (auto& info : *unFilteredScheduledTournaments) setupBackReferencesForTournament(*info);
    scheduleUpdated.publishState();
}

// Being eligible or forced to display is enough. Otherwise a tournament is shown only if its
// metadata does not forbid it and its requirements could still be met; missing metadata does not
// hide it.
bool TournamentService::passesScheduleFilter(const TournamentInfo& info) const {
    if (info.displayEvenThoughNotEligible() || info.userEligible) return true;
    if (!info.config || (info.config->metadata && !info.config->metadata->displayWhenIneligible)) return false;
    return std::ranges::all_of(info.config->entryRequirements, [this](auto& requirement) {
        const auto* rule = dynamic_cast<const FinishesRule*>(requirement.get());
        // Other kinds of requirement do not hide a tournament. A finishes rule needs just one of
        // its tournaments in the schedule: for A or B it is enough that B is there, while a rule
        // with an empty list fails.
        return !rule || std::ranges::any_of(rule->tournamentIds, [this](auto& id) {
            return getTournamentFromUnfilteredSchedule(id) != nullptr;
        });
    });
}

void TournamentService::pruneHiddenTournaments() {
    const auto user = userService.getUser();
    // With an empty schedule every hidden ID would look outdated, and the player's choices would
    // be lost.
    if (!user || scheduledTournaments->empty()) return;
    const auto gone = std::erase_if(user->clientSettings->hiddenTournamentIds, [this](auto& id) { return !find(id); });
    if (gone) userService.updateClientSettings(user->clientSettings).ifPossible();
}

// Writes into the hole data of the config although info is const. A hole whose course is unknown
// is left as it is, and one that its course does not list keeps its par.
void TournamentService::setupBackReferencesForTournament(const TournamentInfo& info) {
    if (!info.config || !globalGameData) return;
    for (auto& division : info.config->divisions)
        for (auto& stage : division.stages)
            for (auto& hole : stage.holeInfo)
                if (const auto* course = globalGameData->courseConfig.get(hole.course)) {
                    hole.configItem = *course;
                    if (const auto* played = (*course)->getHoleInfo(hole.hole)) hole.par = played->par;
                }
}

// --- a tournament that is not in it

Promise<TournamentInfoPointer> TournamentService::fetch(const std::string& id) {
    return connectionService.runCommand<GetTournamentInfoCommand>({id}).then(
        this, [this, id](const GetTournamentInfoCommand::Result& result) {
            const TournamentInfoPointer info = result.tournamentInfo;
            if (!info || !info->config) throw std::runtime_error("Unknown tournament ID " + id);
            setupBackReferencesForTournament(*info);
            // Before the first schedule nothing is stored, as one tournament alone would pass for
            // the whole schedule.
            if (!scheduledTournaments) return info;
            auto replacedIn = [&](const Schedule& schedule, bool isShown) {
                // Changes a copy, because the present list is const and may still be held by those
                // who received it. The renewed tournament moves to the end.
                auto changed = std::make_shared<Schedule>(schedule);
                std::erase_if(*changed, [&](auto& each) { return each->id == id; });
                if (isShown) changed->push_back(info);
                return changed;
            };
            // Goes first, so that the filter in the next line already sees the fetched tournament
            // in the full list.
            unFilteredScheduledTournaments = replacedIn(*unFilteredScheduledTournaments, true);
            scheduledTournaments = replacedIn(*scheduledTournaments, passesScheduleFilter(*info));
            return info;
        });
}

// Asks the server only when the tournament is unknown or came without a config.
Promise<TournamentService::Config> TournamentService::getTournamentConfig(const std::string& id) {
    const auto known = getTournamentFromUnfilteredSchedule(id);
    if (known && known->config) return Promise<Config>::resolved(known->config);
    return fetch(id).then(this, [](const TournamentInfoPointer& info) { return info->config; });
}

// --- questions

bool TournamentService::doesTournamentExist(const std::string& id) const { return find(id) != nullptr; }

// Empty means that there is nothing to qualify for, or that the tournament or its config is not
// known. That differs from false, which is a failed condition.
std::optional<bool> TournamentService::isQualifiedForTournament(const std::string& id) const {
    const auto info = getTournamentFromUnfilteredSchedule(id);
    const bool hasConditions = info && info->config && !info->config->entryRequirements.empty();
    return hasConditions ? std::optional(info->userEligible) : std::nullopt;
}

// Reads the finishes rules backwards and includes tournaments that the filter hides. One with
// several rules that name this ID is still listed once.
std::vector<TournamentInfoPointer> TournamentService::getTournamentsUnlockedBy(const std::string& id) const {
    std::vector<TournamentInfoPointer> unlocked;
    if (!unFilteredScheduledTournaments) return unlocked;
    for (auto& info : *unFilteredScheduledTournaments)
        if (info->config && std::ranges::any_of(info->config->entryRequirements, [&](auto& requirement) {
                const auto* rule = dynamic_cast<const FinishesRule*>(requirement.get());
                return rule && std::ranges::count(rule->tournamentIds, id);
            }))
            unlocked.push_back(info);
    return unlocked;
}

std::vector<TournamentInfoPointer> TournamentService::getActiveTournaments() const {
    std::vector<TournamentInfoPointer> active;
    if (scheduledTournaments)
        for (auto& info : *scheduledTournaments)
            if (info->isActive()) active.push_back(info);
    return active;
}

}
