#pragma once
#include "features/h2h/server/H2HMatch.h"
#include "features/matches/server/MatchReferee.h"

namespace Game {

// Decides which of the two wins, and on which holes. H2HPayout.cpp says what they get. A player who stays away, or lets
// the clock run out twice in a row, loses.
class H2HReferee final : public MatchReferee {
public:
    H2HReferee(GameServer& server, const std::string& matchId);
    bool isOver() const override { return match.endedAt.has_value(); }
    void follow(const std::string& userId, SentMatchEvents& missed) override;
    void hasRead(const std::string& userId) override;
    void forfeit(const std::string& userId);
    // For a player whose search was called off before their game could hear of the match: returns the fee, and nobody
    // wins.
    void callOff(const std::string& userId);
    // The game may be released without a tour, a course or a hole on which there is a match, and the match's record may be
    // damaged. Nobody can go on with it then: both get their fee back and a letter, and the match is removed. Returns
    // false while it can be judged.
    bool callOffIfBroken();
    void goOn();  // does what is due by now
    void moveAlong(Duration lost) override;

    static void tidyUp(GameServer& server, const std::string& matchId);  // removes a match that both have left

private:
    void giveClock(MatchPlayer& player) override;
    void afterShot(MatchPlayer& player) override;
    void hear(MatchPlayer& player, const std::shared_ptr<UserMatchAction>& action) override;
    int mostShots() const override { return match.isTieBreaker() ? 1 : MatchReferee::mostShots(); }
    int scoreOf(const MatchPlayer& player) const override;
    int totalOf(const MatchPlayer& player) const override;
    HoleStartedEvent::PlayerState stateOf(const MatchPlayer& player) const override;
    GearUsedUp useGear(ServerCall& call) override;

    bool canBeJudged() const;
    bool isDecided() const;
    H2HSide* leader() const;  // of the present hole; none when they are equal

    void takeShotsOf(H2HSide& resident, const BotShotListAction& list);
    Duration thinkingTime();
    void goOnForResident(H2HSide& resident, const H2HSide& player);
    void playResidentsShot(H2HSide& resident, const StrokePlayUserShotTakenAction& planned);

    void endAbsence();
    void goOnFor(H2HSide& player);
    bool hangs(const H2HSide& player) const;

    void giveBackStake(H2HSide& side);
    void endHole();
    void endHole(const Order& order);
    void decide(H2HSide* winner, Status loser);  // nobody wins without a winner

    H2HMatch& match;
};

}
