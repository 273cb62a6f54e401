#pragma once
#include "features/matches/server/MatchReferee.h"
#include "features/tournaments/TournamentUserData.h"
#include "models/TournamentConfig.h"

// A round that one player plays, hole by hole, on the server. The player may stop after any shot, and go on days later.
// The page of the tournament or challenge begins and ends the round, and follows each action of the player.
namespace Game {

// Kept in the player's own state, by the match's id.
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

// A hole of a round. Tees, cups and winds are the same for all who play in a division, in each of their rounds.
MatchHoleInfo holeOfRound(const std::string& eventId, const TournamentConfigItem::DivisionConfig& division, int stage,
                          int index);

// All rounds of a tournament are played on the same ground, those of a challenge each on its own.
std::string groundNameOf(const std::string& tournamentId);

class RoundReferee final : public MatchReferee {
public:
    using Config = std::shared_ptr<const TournamentConfigItem>;

    // Begins a round, and returns the id of its match.
    static std::string enterRound(ServerCall& call, std::string_view idBegins, TournamentRound round);

    RoundReferee(ServerCall& call, const std::string& matchId, Config config);

    bool isOver() const override { return round.end.has_value(); }
    MatchInfo info() const override;
    void follow(const std::string& userId, SentMatchEvents& present) override;  // a practice without a pin begins anew
    void hasRead(const std::string& userId) override;
    void end(FinalMatchStatus status);  // does nothing when it is over already

    TournamentRound& round;
    // Shows a real shot that has just counted to players who are on the same hole of the same event. `roundUnderWay`
    // gives the match of a player's present round there, or nothing.
    void showToOthers(const std::function<std::string(ServerPlayer&)>& roundUnderWay) const;

private:
    void giveClock(MatchPlayer& player) override;
    void afterShot(MatchPlayer& player) override;
    void hear(MatchPlayer& player, const std::shared_ptr<UserMatchAction>& action) override;
    AwaitedShot::Verdict timing(const MatchPlayer& player, const UserShotTakenAction& shot) const override;
    int tiebreakerOf(const MatchPlayer& player, const ShotLanding& landing) const override;
    int mostShots() const override;
    MatchHoleInfo hole(int index) const override;
    GearUsedUp useGear(ServerCall& call) override;
    Ground ground() const override;
    void show(const std::shared_ptr<UserShotTakenAction>& shot) override;
    void keep(const SentMatchEvents&) override {}

    void practise(const PracticePinAction& action);
    int practicePins() const;
    void endPractice();
    void playHole(int attempt);
    void tellEnd();
    const TournamentConfigItem::DivisionConfig& division() const;
    const TournamentConfigItem::DivisionStageConfig& stage() const {
        return division().stages.at(std::size_t(round.stage));
    }

    ServerCall& call;
    const Config config;
    std::shared_ptr<StrokePlayUserShotTakenAction> counted;
};

// Notes ball and pins in the player's document: a player who comes back plays the hole with the same ones.
void keepGear(TournamentUserData::ActiveMatchData& match, const TournamentRound& round);

// Removes rounds that have ended. They are kept as long as the client that played them may ask how they ended.
void forgetEndedRounds(ServerPlayer& player);

}
