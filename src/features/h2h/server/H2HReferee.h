#pragma once
#include "features/h2h/server/H2HStakes.h"
#include "features/matches/server/MatchReferee.h"
#include "models/CourseConfig.h"

// A match of two on the server. Everything that is due stands here as an instant: the server ends with the last
// player's window, and goes on with the next.
namespace Game {

// Who asks to play, and how he pays.
struct H2HEntrant {
    std::string userId;
    std::string requestId;  // to be answered; none of a resident
    CurrencyType currency = CurrencyType::Virtual;
    bool usesMasteryPin = false;
    static void describe(Fields<H2HEntrant>& f);
};

struct H2HSide : MatchPlayer {  // one of the two
    CurrencyPrice fee;          // as he paid it

    // After the match.
    bool hasReadTheEnd = false, hasLeft = false;
    std::optional<H2HEntrant> rematch;  // he wants one

    bool hasPlayed() const { return gear.has_value(); }
    void setHasPlayed(bool has) {
        if (has && !gear) gear.emplace();
    }  // of a state without gear
    static void describe(Fields<H2HSide>& f);
};

struct H2HMatch {
    std::array<H2HSide, 2> sides;
    int tour = 0;
    bool isFirstMatch = false;  // of a new player
    bool isBetweenFriends = false;
    std::vector<int> scores;                // on the match's own hole, as the results show them
    std::optional<Instant> holeEndsAt;      // it is decided, and the last ball still moves
    std::optional<Instant> shotsAwaitedAt;  // of the resident; since then his client could have sent them
    std::optional<Instant> residentShootsAt;
    std::optional<Instant> endedAt;
    std::optional<Instant> residentAnswersAt;  // the wish for a rematch
    // As a tester wants it: he goes on with the last of his shots, or takes all the time that he has.
    bool residentHolesOut = false, residentPlaysSlowly = false;

    int holeIndex() const { return sides[0].awaited.holeIndex; }
    H2HSide* sideOf(const std::string& userId);
    H2HSide& other(const MatchPlayer& side) { return &side == &sides[0] ? sides[1] : sides[0]; }
    static void describe(Fields<H2HMatch>& f);
};

// Who of the two wins, on which holes, and what he wins. Who is away or lets his clocks run out loses.
class H2HReferee final : public MatchReferee {
public:
    static constexpr std::string_view idBegins = "h2h-";

    // Both have paid. Their documents name the match at once. The result is for both of them.
    static MatchInfo begin(GameServer& server, const H2HConfigItem& tour, const std::array<H2HEntrant, 2>& entrants,
                           Opponents opponents);

    H2HReferee(GameServer& server, const std::string& matchId);
    bool isOver() const override { return match.endedAt.has_value(); }
    void follow(const std::string& userId, SentMatchEvents& missed) override;
    void hasRead(const std::string& userId) override;
    void forfeit(const std::string& userId);
    // His search was called off before his game could hear of the match: he has his fee back, and nobody has won.
    void callOff(const std::string& userId);
    static bool hasHeard(GameServer& server, const std::string& matchId, const std::string& userId);
    void letResidentHoleOut();
    bool toggleSlowPlay();  // of the resident: whether he is slow now
    void goOn();            // does what is due by now
    void moveAlong(Duration lost) override;

    // When his client has read the end, his document no longer needs the match.
    static void forget(ServerCall& call, const std::string& token);
    static void tidyUp(GameServer& server, const std::string& matchId);  // once both have left it

private:
    void giveClock(MatchPlayer& player) override;
    void afterShot(MatchPlayer& player) override;
    void hear(MatchPlayer& player, const std::shared_ptr<UserMatchAction>& action) override;
    int mostShots() const override { return isTieBreaker() ? 1 : MatchReferee::mostShots(); }
    int scoreOf(const MatchPlayer& player) const override;
    int totalOf(const MatchPlayer& player) const override;
    HoleStartedEvent::PlayerState stateOf(const MatchPlayer& player) const override;
    GearUsedUp useGear(ServerCall& call) override;

    bool isTieBreaker() const { return holeIndex() > 0; }
    bool isDecided() const;
    std::optional<std::size_t> leader() const;  // of the present hole; none when they are equal
    std::size_t otherThan(const MatchPlayer& player) const { return &player == &match.sides[0] ? 1 : 0; }

    void takeShotsOf(H2HSide& resident, const BotShotListAction& list);
    void endAbsence();
    void goOnFor(H2HSide& player);
    bool hangs(const H2HSide& player) const;
    void goOnForResident(H2HSide& resident, const H2HSide& player);
    Duration thinkingTime();

    void endHole();
    void endHole(const Order& order);
    void decide(std::optional<std::size_t> winner, Status loser);
    void reward(H2HSide& side, std::optional<bool> hasWon, bool isPlayedToTheEnd);
    void rewardFriend(H2HSide& side, std::optional<bool> hasWon);
    std::shared_ptr<H2HMatchRewardGrant> grantFor(std::optional<bool> hasWon) const;
    std::vector<RewardBoost> pinBoosts(ServerCall& call);
    void forgetAtTheEnd(ServerCall& call, const H2HSide& side);

    H2HMatch& match;
};

}
