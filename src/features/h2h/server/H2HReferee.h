#pragma once
#include "features/h2h/server/H2HStakes.h"
#include "features/matches/server/MatchReferee.h"
#include "models/CourseConfig.h"

// A match of two on the server. Whatever is due is kept here as an instant, because the server ends with the last
// player's window, and goes on with the next.
namespace Game {

// A player or a resident who enters a match, and how they pay.
struct H2HEntrant {
    std::string userId;
    std::string requestId;  // the one to answer; none for a resident
    CurrencyType currency = CurrencyType::Virtual;
    bool usesMasteryPin = false;
    std::optional<int> trophies;  // on the tour: a resident's, after a match that this one repeats
    static void describe(Fields<H2HEntrant>& f);
};

struct H2HSide : MatchPlayer {  // one of the two
    CurrencyPrice fee;          // as it was paid

    // After the match.
    bool hasReadTheEnd = false, hasLeft = false;
    std::optional<H2HEntrant> rematch;  // set when the player wants one

    bool hasPlayed() const { return gear.has_value(); }
    // For saved states without gear.
    void setHasPlayed(bool has) {
        if (has && !gear) gear.emplace();
    }
    static void describe(Fields<H2HSide>& f);
};

struct H2HMatch {
    std::array<H2HSide, 2> sides;
    int tour = 0;
    bool isFirstMatch = false;  // of a new player
    bool isBetweenFriends = false;
    bool isInterrupted = false;             // the server was ended, and one of the two is not back yet
    std::vector<int> scores;                // on the match's own hole, as the results show them
    std::optional<Instant> holeEndsAt;      // it is decided, and the last ball still moves
    std::optional<Instant> shotsAwaitedAt;  // the resident's; the player's client could have sent them since then
    std::optional<Instant> residentShootsAt;
    std::optional<Instant> endedAt;
    std::optional<Instant> residentAnswersAt;  // a request for a rematch
    std::optional<int> residentTrophies;       // on the tour, once the match has ended
    // As a tester wants it: the resident goes on with the last shot of the list, or takes all the time that there is.
    bool residentHolesOut = false, residentPlaysSlowly = false;

    int holeIndex() const { return sides[0].awaited.holeIndex; }
    H2HSide* sideOf(const std::string& userId);
    H2HSide& other(const MatchPlayer& side) { return &side == &sides[0] ? sides[1] : sides[0]; }
    static void describe(Fields<H2HMatch>& f);
};

// Decides which of the two wins, on which holes, and what the winner gets. A player who stays away, or lets the clock
// run out twice in a row, loses.
class H2HReferee final : public MatchReferee {
public:
    static constexpr std::string_view idBegins = "h2h-";

    // Begins a match for which both have paid. Their documents name it at once. The result is for both of them.
    static MatchInfo begin(GameServer& server, const H2HConfigItem& tour, const std::array<H2HEntrant, 2>& entrants,
                           Opponents opponents);

    H2HReferee(GameServer& server, const std::string& matchId);
    bool isOver() const override { return match.endedAt.has_value(); }
    void follow(const std::string& userId, SentMatchEvents& missed) override;
    void hasRead(const std::string& userId) override;
    void forfeit(const std::string& userId);
    // For a player whose search was called off before their game could hear of the match: returns the fee, and nobody
    // wins.
    void callOff(const std::string& userId);
    static bool hasHeard(GameServer& server, const std::string& matchId, const std::string& userId);
    // The game may be released without a tour on which there is a match. Nobody can go on with it then: both get their
    // fee back, and the match is removed.
    static bool isWithoutTour(GameServer& server, const std::string& matchId);
    void callOffWithoutTour();
    void letResidentHoleOut();
    bool toggleSlowPlay();  // of the resident; returns whether it is slow now
    void goOn();            // does what is due by now
    void moveAlong(Duration lost) override;

    // Removes the match from the player's document, once the player's client has read the end.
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

    void giveBackStake(H2HSide& side);
    void endHole();
    void endHole(const Order& order);
    void decide(std::optional<std::size_t> winner, Status loser);
    bool countsForNothing(const H2HSide& loser);
    void reward(H2HSide& side, std::optional<bool> hasWon, bool isPlayedToTheEnd);
    int trophiesFor(std::optional<bool> hasWon) const;
    void noteTrophies(const H2HSide& resident, std::optional<bool> hasWon);
    void rewardWithStake(H2HSide& side, bool hasWon);
    void rewardFriend(H2HSide& side, std::optional<bool> hasWon);
    void thankGuest(H2HSide& side, std::optional<bool> hasWon);
    std::shared_ptr<H2HMatchRewardGrant> grantFor(std::optional<bool> hasWon) const;
    void forgetAtTheEnd(ServerCall& call, const H2HSide& side);

    H2HMatch& match;
};

}
