#pragma once
#include "features/tournaments/TournamentUserData.h"
#include "models/GameDataRecords.h"
#include "models/TournamentConfig.h"

namespace Game {

struct Challenge;

enum class TournamentQualification { QUALIFIED, UNQUALIFIED_RANK, DID_NOT_PARTICIPATE };

// One tournament of the schedule, as this player sees it. In place of a stage's number, `activeStage` means the one that
// is on.
struct TournamentInfo {
    static constexpr int activeStage = TournamentConfigItem::activeStage;

    std::string id;
    std::shared_ptr<TournamentConfigItem> config;
    bool userEligible = false;  // he meets the conditions of entry
    TournamentQualification qualificationStatus{};
    Map<DivisionType, CohortInfo> divisionCohorts;
    std::set<DivisionType> filledDivisions;               // nobody else can enter there
    std::shared_ptr<const Challenge> connectedChallenge;  // set by who plays a challenge as a tournament; never sent

    // What a round is played with: as if he had qualified, without cohorts and full divisions. On the way back, ask the
    // service for the scheduled one.
    TournamentInfo forRound() const;

    std::optional<CurrencyPrice> getEntryCost(const TournamentConfigItem::DivisionConfig& division) const;
    bool displayEvenThoughNotEligible() const;
    bool isDivisionFull(DivisionType division) const { return filledDivisions.contains(division); }
    std::optional<std::string> getLockedBagId() const;  // the bag that everybody plays with, if it has one
    bool isEquipmentLocked() const { return getLockedBagId().has_value(); }

    // By the player's entry of this moment.
    bool isActive(int stageIndex = activeStage) const;
    bool isCompleted(int stageIndex = activeStage) const;
    bool hasEntered(int stageIndex = activeStage) const;

    static void describe(Fields<TournamentInfo>& f);
};
using TournamentInfoPointer = std::shared_ptr<const TournamentInfo>;

}
