#pragma once
#include "features/tournaments/TournamentServiceApi.h"

namespace Game {

// The tournament service without any tournaments. Tests derive from it, and say what they need.
struct NoTournaments : TournamentServiceApi {
    Promise<Config> getTournamentConfig(const std::string&) override { return {}; }
    Promise<Config> getTournamentRewardsAndUpdateConfigIfNeeded(const std::string&) override { return {}; }
    bool doesTournamentExist(const std::string&) const override { return false; }
    std::optional<bool> isQualifiedForTournament(const std::string&) const override { return {}; }
    std::vector<TournamentInfoPointer> getTournamentsUnlockedBy(const std::string&) const override { return {}; }
    TournamentInfoPointer getTournamentFromUnfilteredSchedule(const std::string&) const override { return {}; }
    std::vector<TournamentInfoPointer> getActiveTournaments() const override { return {}; }
    void setupBackReferencesForTournament(const TournamentInfo&) override {}

    DivisionType getMaxEligibleDivision() const override { return DivisionType::Amateur; }
    std::optional<LeagueDivisionDefn> getLeagueDivision(DivisionType) const override { return {}; }
    std::optional<Entry> getActiveUserTournamentEntry(const std::string&) const override { return {}; }
    std::optional<Entry> getCompletedUserTournamentEntry(const std::string&) const override { return {}; }
    std::optional<Entry> getUserTournamentEntry(const std::string&) const override { return {}; }
    std::shared_ptr<StoreItemDefn> getStoreItem(float) const override { return {}; }
    bool isRoundFreeForUser(const CurrencyPrice&) const override { return true; }

    Promise<PlayTournamentResult> playEvent(const std::string&, DivisionType, int, CurrencyType, int, bool, bool,
                                            std::optional<float>) override {
        return {};
    }
    Promise<PlayTournamentResult> resumeEvent(const std::string&, DivisionType, int) override { return {}; }
    Promise<> rejoinTournament(const std::string&) override { return {}; }
    void playChallenge(std::shared_ptr<const MatchInfo>, const Division&) override {}
    Promise<> resumeChallenge(const ChallengeEntry&, const Division&) override { return {}; }
    void exitEvent(const std::string&) override {}
    void exitEvent(const Challenge&) override {}
    Promise<bool> forfeitTournamentMatch(const std::string&) override { return {}; }
    TournamentMatchSessionPointer getCurrentMatchSession() const override { return {}; }
    Promise<> sendPracticePinAction(bool) override { return {}; }

    Promise<std::shared_ptr<const TournamentLeaderboard>> getTournamentLeaderboard(const std::string&,
                                                                                   std::optional<int>) override {
        return {};
    }
    Promise<std::optional<TournamentLeaderboard::Entry>> getTournamentEntry(const std::string&) override { return {}; }
    void invalidateLeaderboardCaches(const std::string&, std::optional<int>) override {}
    Promise<TournamentLeaderboardResult> getLeaderboard(LeaderboardSpan) override { return {}; }

    std::optional<Entry> getNextTournamentStandingsToDisplay() const override { return {}; }
    std::shared_ptr<TournamentRewardGrant> getPendingRewardGrant(std::int64_t, bool) const override { return {}; }
    std::shared_ptr<TournamentStageRewardGrant> getPendingStageRewardGrant() const override { return {}; }
    std::vector<std::int64_t> getPendingStageRewardGrantIds(const std::optional<std::string>&) const override {
        return {};
    }
};

}
