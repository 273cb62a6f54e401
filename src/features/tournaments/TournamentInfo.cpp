/*
 * Answers what a tournament costs this player, which bag it prescribes and how far the player has
 * got in it. The questions about progress fetch the entry from TournamentServiceApi by id at each
 * call, so even an old copy of the info gives the present answer.
 */
#include "features/tournaments/TournamentInfo.h"

#include "core/services/ServiceLocator.h"
#include "features/tournaments/Challenge.h"
#include "features/tournaments/TournamentServiceApi.h"

namespace Game {

TournamentInfo TournamentInfo::forRound() const {
    // Fields that aren't copied keep their defaults, and the default qualificationStatus is the
    // first value, QUALIFIED. connectedChallenge stays empty too, so getLockedBagId on the copy
    // looks only at the config.
    TournamentInfo copy;
    copy.id = id, copy.config = config, copy.userEligible = userEligible;
    return copy;
}

std::optional<CurrencyPrice> TournamentInfo::getEntryCost(const TournamentConfigItem::DivisionConfig& division) const {
    // Both other statuses, a rank too low and no participation, ask for the unqualified cost.
    return division.getEntryCost(qualificationStatus != TournamentQualification::QUALIFIED);
}

bool TournamentInfo::displayEvenThoughNotEligible() const {
    return qualificationStatus == TournamentQualification::UNQUALIFIED_RANK && config &&
           config->getAnyUnqualifiedCost();
}

std::optional<std::string> TournamentInfo::getLockedBagId() const {
    // The challenge's bag goes before the tournament's own. An empty id means that no bag is
    // locked.
    if (connectedChallenge && connectedChallenge->metadata && !connectedChallenge->metadata->lockedBagId.empty())
        return connectedChallenge->metadata->lockedBagId;
    if (!config || config->clubBagId.empty()) return {};
    return config->clubBagId;
}

static std::optional<TournamentEntry> entryOf(const TournamentInfo& info) {
    return getService<TournamentServiceApi>().getUserTournamentEntry(info.id);
}
static int stageOf(const TournamentInfo& info, int stageIndex) {
    // Reads config for the active stage, so callers check config first.
    return stageIndex == TournamentInfo::activeStage ? info.config->getActiveStageIndex() : stageIndex;
}
static bool plays(const TournamentInfo& info, const TournamentEntry& entry, int stage) {
    // With a single stage, any active match counts. With several, a match in stage 1 doesn't count
    // when stage 0 is asked about.
    return entry.activeMatch && (!info.config->isMultiStage() || entry.activeMatch->stageIndex == stage);
}

bool TournamentInfo::isActive(int stageIndex) const {
    const auto entry = entryOf(*this);
    if (!entry || !config || !config->isAccessible()) return false;
    const int stage = stageOf(*this, stageIndex);
    // A match left open stops counting when its stage ends, or the tournament if it has one stage.
    return plays(*this, *entry, stage) && !(config->isMultiStage() ? config->hasStageEnded(stage) : config->hasEnded());
}

bool TournamentInfo::isCompleted(int stageIndex) const {
    const auto entry = entryOf(*this);
    // One finished round is enough, even if another is under way.
    return entry && config && config->isAccessible() && entry->getStageRoundsCompleted(stageOf(*this, stageIndex)) > 0;
}

bool TournamentInfo::hasEntered(int stageIndex) const {
    const auto entry = entryOf(*this);
    if (!entry || !config) return false;
    const int stage = stageOf(*this, stageIndex);
    // Unlike isActive, this ignores access and end times, so an entry still counts after the
    // tournament is over.
    return plays(*this, *entry, stage) || entry->getStageRoundsCompleted(stage) > 0;
}

}
