#pragma once
#include "features/tournaments/TournamentUserData.h"
#include "models/GameDataRecords.h"
#include "models/TournamentConfig.h"

namespace Game {

struct Challenge;

enum class TournamentQualification { QUALIFIED, UNQUALIFIED_RANK, DID_NOT_PARTICIPATE };

// One tournament of the schedule, as this player sees it. `activeStage` can be given in place of a stage's number: it
// means the stage that is on now.
struct TournamentInfo {
    static constexpr int activeStage = TournamentConfigItem::activeStage;

    std::string id;
    std::shared_ptr<TournamentConfigItem> config;
    bool userEligible = false;  // the player meets the conditions of entry
    TournamentQualification qualificationStatus{};
    Map<DivisionType, CohortInfo> divisionCohorts;
    std::set<DivisionType> filledDivisions;               // nobody else can enter there
    std::shared_ptr<const Challenge> connectedChallenge;  // set when a challenge is played as a tournament; never sent

    // A copy to play a round with. In it the player counts as qualified, and there are no cohorts and no full
    // divisions. On the way back from the round, ask the service for the scheduled tournament.
    TournamentInfo forRound() const;

    std::optional<CurrencyPrice> getEntryCost(const TournamentConfigItem::DivisionConfig& division) const;
    bool displayEvenThoughNotEligible() const;
    bool isDivisionFull(DivisionType division) const { return filledDivisions.contains(division); }
    std::optional<std::string> getLockedBagId() const;  // the bag that everybody plays with, if it has one
    bool isEquipmentLocked() const { return getLockedBagId().has_value(); }

    // These look at the player's present entry.
    bool isActive(int stageIndex = activeStage) const;
    bool isCompleted(int stageIndex = activeStage) const;
    bool hasEntered(int stageIndex = activeStage) const;

    static void describe(auto& f) {
        using T = TournamentInfo;
        f("id", &T::id), f("config", &T::config), f("userEligible", &T::userEligible);
        f("qualificationStatus", &T::qualificationStatus), f("divisionCohorts", &T::divisionCohorts);
        f("filledDivisions", &T::filledDivisions);
    }
};
using TournamentInfoPointer = std::shared_ptr<const TournamentInfo>;

}
