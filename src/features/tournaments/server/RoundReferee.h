#pragma once
#include "features/matches/server/MatchReferee.h"
#include "features/tournaments/TournamentUserData.h"
#include "models/TournamentConfig.h"

// A round that one player plays, hole by hole, on the server. He may stop after any shot, and go on days later. The page
// whose tournament or challenge it is begins and ends it, and keeps up with it after each of his actions.
namespace Game {

// In the player's own state, by the match's id.
struct TournamentRound : MatchPlayer {
    PlayedIn mode = PlayedIn::Tournament;
    std::string eventId;  // of the tournament or challenge
    DivisionType division{};
    int stage = 0;

    std::optional<FinalMatchStatus> end;
    Instant lastHoleAt{};

    int holeIndex() const { return int(holes.size()); }
    static void describe(Fields<TournamentRound>& f);

private:  // as states had them before all matches kept them alike
    int attempt() const { return awaited.attempt; }
    void setAttempt(int attempt) { awaited.attempt = attempt; }
    int shotIndex() const { return awaited.shotIndex; }
    void setShotIndex(int index) { awaited.shotIndex = index; }
};

class RoundReferee final : public MatchReferee {
public:
    using Config = std::shared_ptr<const TournamentConfigItem>;

    // With the ticket in his document.
    static std::string enterRound(ServerCall& call, std::string_view idBegins, TournamentRound round);

    RoundReferee(ServerCall& call, const std::string& matchId, Config config);

    bool isOver() const override { return round.end.has_value(); }
    MatchInfo info() const override;
    void follow(const std::string& userId, SentMatchEvents& present) override;  // only how things are now
    void hasRead(const std::string& userId) override;
    void end(FinalMatchStatus status);  // also one that was over

    TournamentRound& round;
    // A real shot that has just counted, for those who play beside him.
    std::shared_ptr<StrokePlayUserShotTakenAction> counted;

private:
    void giveClock(MatchPlayer& player) override;
    void afterShot(MatchPlayer& player) override;
    void hear(MatchPlayer& player, const std::shared_ptr<UserMatchAction>& action) override;
    AwaitedShot::Verdict timing(const MatchPlayer& player, const UserShotTakenAction& shot) const override;
    int tiebreakerOf(const MatchPlayer& player, const ShotLanding& landing) const override;
    int mostShots() const override;
    MatchHoleInfo hole(int index) const override;
    GearUsedUp useGear(ServerCall& call) override;
    void show(const std::shared_ptr<UserShotTakenAction>& shot) override;
    void keep(const SentMatchEvents&) override {}

    void practise(const PracticePinAction& action);
    int practicePins() const;
    void endPractice();
    void playHole(int attempt);
    void tellEnd();
    const TournamentConfigItem::DivisionStageConfig& stage() const;

    ServerCall& call;
    const Config config;
};

// In the document, for who comes back: he plays the hole with the same ball and pins.
void keepGear(TournamentUserData::ActiveMatchData& match, const TournamentRound& round);

// Ended rounds are kept as long as the client that played them may ask how they ended.
void forgetEndedRounds(ServerPlayer& player);

}
