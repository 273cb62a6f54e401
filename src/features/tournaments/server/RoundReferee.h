#pragma once
#include "features/matches/server/MatchPage.h"
#include "features/progression/Deeds.h"
#include "features/tournaments/TournamentUserData.h"
#include "models/TournamentConfig.h"

// A round that one player plays, hole by hole, on the server. He may stop after any shot, and go on days later. The page
// whose tournament or challenge it is begins and ends it, and keeps up with it after each of his actions.
namespace Game {

// In the player's own state, by the match's id.
struct TournamentRound {
    PlayedIn mode = PlayedIn::Tournament;
    std::string eventId;  // of the tournament or challenge
    DivisionType division{};
    int stage = 0;
    std::string token;  // of his document's ticket
    bool usesMasteryPin = false;

    std::vector<MatchScorecard::HoleScore> holes;  // that are completed
    std::optional<FinalMatchStatus> end;
    Instant lastHoleAt{};

    // On the present hole.
    int attempt = 0, shotIndex = 0;
    bool isPractice = false;
    int tiebreaker = 0;
    GreenInRegulationType gir{};
    std::optional<ShotInfo> lastShot;
    std::vector<ShotPlayed> shots;
    std::optional<GearUsedUp> gear;  // since the first real one

    int holeIndex() const { return int(holes.size()); }
    std::vector<MatchScorecard::HoleScore> card() const;  // with the present hole
    static void describe(Fields<TournamentRound>& f);
};

class RoundReferee {
public:
    using Config = std::shared_ptr<const TournamentConfigItem>;

    // With the ticket in his document.
    static std::string begin(ServerCall& call, std::string_view idBegins, TournamentRound round);

    RoundReferee(ServerCall& call, const std::string& matchId, Config config);

    MatchInfo info() const;
    void follow(SentMatchEvents& present);
    void act(const std::shared_ptr<UserMatchAction>& action);
    void end(FinalMatchStatus status);  // also one that was over

    TournamentRound& round;
    // A real shot that has just counted, for those who play beside him.
    std::shared_ptr<StrokePlayUserShotTakenAction> counted;

private:
    template <class E>
    std::shared_ptr<E> add(SentMatchEvents& events) const;
    template <class E>
    std::shared_ptr<E> addShot(SentMatchEvents& events) const;
    void addPresentHole(SentMatchEvents& events) const;
    void tell(const SentMatchEvents& events) const;

    bool isMeant(const UserMatchStageAction& action) const;
    GearUsedUp useGear();
    void shoot(const std::shared_ptr<StrokePlayUserShotTakenAction>& shot);
    void practise(const PracticePinAction& action);
    int practicePins() const;
    void endPractice(SentMatchEvents& events);
    void completeHole(SentMatchEvents& events, bool isHoled);
    void beginHole();

    const TournamentConfigItem::DivisionStageConfig& stage() const;
    Occasion occasion() const;

    ServerCall& call;
    const std::string id;
    const Config config;
};

// In the document, for who comes back: he plays the hole with the same ball and pins.
void keepGear(TournamentUserData::ActiveMatchData& match, const TournamentRound& round);

// Ended rounds are kept as long as the client that played them may ask how they ended.
void forgetEndedRounds(ServerPlayer& player);

}
