/*
 * Builds the list of tournaments for the hub and the texts that go with them. hubEntries() drops
 * what the player cannot see or has hidden, sorts by end time, brings waiting rounds to the front
 * and then writes a head and rows for each section that has any. isInSection() and
 * determineTournamentStatus() judge a single tournament from its config, the service and the cut.
 * Nothing is stored, so status and order hold for the moment of the call.
 */
#include "features/tournaments/hub/HubList.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/tournaments/entry/RoundOffer.h"
#include "models/User.h"

namespace Game {

namespace {

using Config = TournamentConfigItem;

// A rule is known by its class, so the cast gives null for other kinds. Without requirements the
// answer is no.
template <class Rule>
bool hasRule(const Config& config) {
    return std::ranges::any_of(config.entryRequirements,
                               [](auto& each) { return dynamic_cast<const Rule*>(each.get()); });
}
// True for a finishes rule next to a user list rule, false for finishes rules alone or no rules.
bool hasOtherRule(const Config& config) {
    return std::ranges::any_of(config.entryRequirements, [](auto& each) {
        return !dynamic_cast<const Config::TournamentFinishesRule*>(each.get());
    });
}

// Whether a tournament has several rounds, or is one step in a row of tournaments.
bool isMultiStageLike(const TournamentInfo& tournament) {
    const auto& config = *tournament.config;
    // The row is followed both ways: this tournament unlocks others, or it asks for results in
    // others. A finishes rule without ids names no earlier step and does not count.
    if (config.isMultiStage() || !getService<TournamentServiceApi>().getTournamentsUnlockedBy(tournament.id).empty())
        return true;
    return std::ranges::any_of(config.entryRequirements, [](auto& each) {
        const auto* rule = dynamic_cast<const Config::TournamentFinishesRule*>(each.get());
        return rule && !rule->tournamentIds.empty();
    });
}

// Whether the player has qualified for all tournaments that this one leads to; none when it leads nowhere.
std::optional<bool> isQualifiedBeyond(const TournamentInfo& tournament) {
    const auto& service = getService<TournamentServiceApi>();
    const auto next = service.getTournamentsUnlockedBy(tournament.id);
    // Needed because all_of() is true for an empty list, which would make a tournament that leads
    // nowhere look like one already won.
    if (next.empty()) return {};
    // An unknown answer counts as a no: yes, yes and unknown give false.
    return std::ranges::all_of(next, [&](auto& each) { return service.isQualifiedForTournament(each->id) == true; });
}

// None once the tournament has started. A "yes" is only told where results in other tournaments decide it.
std::optional<bool> isQualified(const TournamentInfo& tournament) {
    const auto& config = *tournament.config;
    if (config.hasStarted()) return {};
    const auto answer = getService<TournamentServiceApi>().isQualifiedForTournament(tournament.id);
    // No requirements count as by rank too. With only a user list rule a "yes" becomes none, while
    // a "no" is passed on.
    const bool isByRank = config.entryRequirements.empty() || hasRule<Config::TournamentFinishesRule>(config);
    return answer == true && !isByRank ? std::nullopt : answer;
}

}

bool userCanViewTournament(const std::optional<TournamentEntry>& entry, const TournamentInfo& tournament) {
    const auto& config = *tournament.config;
    if (!config.isAccessible()) return false;
    // Whoever completed a round in the first stage keeps seeing the tournament after its end. For
    // others it goes when it ends, or with several stages already when the first is over, as they
    // can no longer join.
    if (entry && entry->getStageRoundsCompleted(0) > 0) return true;
    return !config.hasEnded() && !(config.isMultiStage() && config.hasStageEnded(0));
}

bool hasHidden(const TournamentInfo& tournament) {
    return player().clientSettings->hiddenTournamentIds.contains(tournament.id);
}

bool isInSection(const TournamentInfo& tournament, HubSection section) {
    const auto& config = *tournament.config;
    const bool isOpen = config.isAccessible(), hasRules = !config.entryRequirements.empty(),
               hasOther = hasOtherRule(config), isLong = isMultiStageLike(tournament);
    // Sections may overlap: a featured tournament of one stage without rules is listed under
    // FEATURED and SINGLE_STAGE. One with rules is in exactly one of MULTI_STAGE and PRIVATE; with
    // finishes rules alone it moves from PRIVATE to MULTI_STAGE when it is long and becomes
    // accessible. One without rules that is not accessible is in none.
    switch (section) {
        case HubSection::FEATURED: return !hasRules && isOpen && config.featured();
        case HubSection::MULTI_STAGE: return !hasOther && isOpen && isLong;
        case HubSection::SINGLE_STAGE: return !hasRules && isOpen && !isLong;
        case HubSection::PRIVATE: return hasRules && (hasOther || !isOpen || !isLong);
    }
    return false;
}

TournamentHubItemStatus determineTournamentStatus(const TournamentInfo& tournament) {
    using enum TournamentHubItemStatus;
    const auto& config = *tournament.config;
    const int stage = config.getActiveStageIndex();
    const bool isStageOver = config.hasStageEnded(stage);
    if (!config.hasEnded()) {
        const CutState cut = CutState::of(tournament);
        // An awaited cut is no miss yet, so the later cases decide then.
        if (cut.isMissed && !cut.isAwaited) return MISSED_CUT;
    }
    if (!isStageOver && tournament.isActive()) return IN_PROGRESS;
    if (!isStageOver && tournament.isCompleted()) return SUBMITTED;
    // Comes before the qualification: a player who has reached all the tournaments beyond this one
    // is told OPTIONAL, even if also qualified for this one.
    if (isQualifiedBeyond(tournament) == true && !config.hasEnded()) return OPTIONAL;
    const auto qualified = isQualified(tournament);
    if (qualified && !config.hasStarted()) return *qualified ? QUALIFIED : NOT_QUALIFIED;
    // Reached only when the player has neither an active nor a completed round here. Index 0 is
    // the start of the tournament, so a new round begins at index 1.
    return !isStageOver && config.isMultiStage() && !config.hasEnded() && config.isAccessible() && stage > 0 ? NEW_ROUND
                                                                                                             : NONE;
}

std::string textOf(TournamentHubItemStatus status) {
    switch (status) {
        case TournamentHubItemStatus::IN_PROGRESS: return translate("battle", "item-started");
        case TournamentHubItemStatus::SUBMITTED: return translate("tournaments", "submitted");
        case TournamentHubItemStatus::MISSED_CUT: return translate("tournaments", "missed-cutline");
        case TournamentHubItemStatus::NEW_ROUND: return translate("tournaments", "new-round");
        case TournamentHubItemStatus::OPTIONAL: return translate("tournaments", "optional");
        case TournamentHubItemStatus::QUALIFIED: return translate("tournaments", "qualified");
        case TournamentHubItemStatus::NOT_QUALIFIED: return translate("tournaments", "not-qualified");
        case TournamentHubItemStatus::NONE: return "";
    }
    return "";
}

std::string roundOf(const TournamentConfigItem& config) {
    // The index counts from 0: index 0 of 4 stages reads as 1 of 4.
    return translate("tournaments", "round-of",
                     {{"current", std::to_string(config.getActiveStageIndex() + 1)},
                      {"total", std::to_string(config.stages.size())}});
}

std::string conditionOf(const TournamentInfo& tournament) {
    return hasRule<Config::CrestalPassRule>(*tournament.config) ? translate("tournaments", "not-qualified-crestal-pass")
                                                                : textOf(TournamentHubItemStatus::NOT_QUALIFIED);
}

std::vector<HubEntry> hubEntries(const std::vector<TournamentInfoPointer>& schedule) {
    const auto& service = getService<TournamentServiceApi>();
    std::vector<TournamentInfoPointer> shown;
    for (const auto& each : schedule)
        if (userCanViewTournament(service.getUserTournamentEntry(each->id), *each) &&
            (each->config->hasEnded() || !hasHidden(*each)))
            shown.push_back(each);
    std::ranges::stable_sort(shown, {}, [](auto& each) { return each->config->getEndTime(); });
    // Who comes back to a round that waits finds it at the top.
    const auto waits = [](auto& each) {
        return determineTournamentStatus(*each) == TournamentHubItemStatus::IN_PROGRESS;
    };
    // Returns the part that does not wait, so its begin is the end of the waiting ones. With B and
    // D waiting, A, B, C, D becomes B, D, A, C; both groups stay sorted by end time. `ownRounds`
    // looks into `shown`, which must not grow or shrink from here on.
    const auto waiting = std::ranges::stable_partition(shown, waits);
    const std::span ownRounds(shown.begin(), waiting.begin());
    std::array sections{HubSection::FEATURED, HubSection::MULTI_STAGE, HubSection::SINGLE_STAGE, HubSection::PRIVATE};
    // Sections with a waiting round move up, the others keep their order: a round waiting only in
    // PRIVATE gives PRIVATE, FEATURED, MULTI_STAGE, SINGLE_STAGE.
    std::ranges::stable_partition(sections, [&](HubSection section) {
        return std::ranges::any_of(ownRounds, [&](auto& each) { return isInSection(*each, section); });
    });
    std::vector<HubEntry> entries;
    for (HubSection section : sections) {
        bool hasHead = false;
        for (const auto& each : shown) {
            if (!isInSection(*each, section)) continue;
            // The head is written with the first row, so an empty section leaves no head behind. A
            // head has no tournament, which tells it from a row.
            if (!std::exchange(hasHead, true)) entries.push_back({.section = section});
            entries.push_back({section, each, each->config->getActiveStageIndex(), each->config->hasEnded(),
                               service.getCompletedUserTournamentEntry(each->id).has_value()});
        }
    }
    return entries;
}

const char* alertFor(const TournamentInfo& tournament) {
    const auto& config = *tournament.config;
    const auto answer = getService<TournamentServiceApi>().isQualifiedForTournament(tournament.id);
    // The first match wins: an unqualified player under both a pass rule and a finishes rule reads
    // about the pass. If none of the texts fits, the test at the end still applies, and null means
    // there is nothing to tell.
    if (!config.hasStarted() && answer) {
        const bool isByRank = hasRule<Config::TournamentFinishesRule>(config);
        if (*answer && isByRank) return "hub.qualified-body";
        if (!*answer && hasRule<Config::CrestalPassRule>(config)) return "hub.not-qualified-crestal-pass-body";
        if (!*answer && isByRank) return "hub.not-qualified-tournament-finishes-body";
        if (!*answer && hasRule<Config::UserListRule>(config)) return "hub.not-qualified-user-list-body";
    }
    return isQualifiedBeyond(tournament) == true && !config.hasEnded() ? "hub.already-qualified-body" : nullptr;
}

}
