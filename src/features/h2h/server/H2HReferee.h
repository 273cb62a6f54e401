#pragma once
#include "features/matches/server/MatchPage.h"
#include "features/progression/Deeds.h"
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

struct H2HSide {  // one of the two
    std::string userId;
    bool isResident = false;
    std::string token;  // of his document's ticket
    CurrencyPrice fee;  // as he paid it
    bool usesMasteryPin = false;

    // On the present hole.
    AwaitedShot awaited;
    Instant askedAt{};         // for that shot
    bool mayAskAgain = false;  // his game has started anew and knows of no clock
    bool isHoled = false, isOutOfPlay = false;
    std::optional<float> feet;  // from the cup to his last ball; none without a shot
    GreenInRegulationType gir{};
    std::optional<ShotInfo> lastShot;
    Instant stillAt{};  // his last ball lies, and everybody has seen it
    std::vector<ShotPlayed> shots;

    int clocksMissed = 0;  // in a row
    bool hasPlayed = false;
    std::optional<Instant> awaySince;
    Instant thereSince{};

    // After the match.
    bool hasReadTheEnd = false, hasLeft = false;
    std::optional<H2HEntrant> rematch;  // he wants one

    int strokes() const { return awaited.shotIndex; }
    static void describe(Fields<H2HSide>& f);
};

struct H2HMatch {
    std::array<H2HSide, 2> sides;
    int tour = 0, holeIndex = 0;
    bool isFirstMatch = false;  // of a new player
    Instant holeStartedAt{};
    std::vector<int> scores;                // on the match's own hole, as the results show them
    std::optional<Instant> holeEndsAt;      // it is decided, and the last ball still moves
    std::optional<Instant> shotsAwaitedAt;  // of the resident; since then his client could have sent them
    std::optional<Instant> residentShootsAt;
    std::optional<Instant> endedAt;
    std::optional<Instant> residentAnswersAt;  // the wish for a rematch

    H2HSide* sideOf(const std::string& userId);
    H2HSide& other(const H2HSide& side) { return &side == &sides[0] ? sides[1] : sides[0]; }
    static void describe(Fields<H2HMatch>& f);
};

// Judges one match, within the present call. What it does reaches both players when the call has succeeded.
class H2HReferee {
public:
    static constexpr std::string_view idBegins = "h2h-";
    static constexpr Duration longestAbsence = std::chrono::seconds(60);

    // Both have paid. Their documents name the match at once. The result is for both of them.
    static MatchInfo begin(GameServer& server, const H2HConfigItem& tour, const std::array<H2HEntrant, 2>& entrants);

    H2HReferee(GameServer& server, const std::string& matchId);
    void follow(const std::string& userId, SentMatchEvents& missed);
    void act(const std::string& userId, const std::shared_ptr<UserMatchAction>& action);
    void forfeit(const std::string& userId);
    void goOn();  // does what is due by now

    // When his client has read the end, his document no longer needs the match.
    static void forget(ServerCall& call, const std::string& token);
    static void remove(GameServer& server, const std::string& matchId);

private:
    using Status = MatchPlayerInfo::MatchStatus;

    template <class E>
    std::shared_ptr<E> add();
    template <class E>
    std::shared_ptr<E> addOf(const H2HSide& side);
    void tellNews();

    void beginHole(int index);
    void askForShot(H2HSide& side);
    void ready(H2HSide& side, const UserShotReadyAction& action);
    void shoot(H2HSide& side, const std::shared_ptr<StrokePlayUserShotTakenAction>& shot);
    void takeShotsOf(H2HSide& resident, const BotShotListAction& list);
    void missShot(H2HSide& side);
    void afterShot(H2HSide& side);
    void useUpGear(H2HSide& side);

    bool isTieBreaker() const { return match.holeIndex > 0; }
    bool isDone(const H2HSide& side) const;
    bool isDecided() const;
    std::optional<std::size_t> leader() const;  // of the present hole; none when they are equal
    int scoreOf(const H2HSide& side) const;

    void noticeWhoIsThere(H2HSide& side);
    void endAbsence();
    void goOnFor(H2HSide& player);
    void goOnForResident(H2HSide& resident, const H2HSide& player);

    void endHole();
    void completeHole(std::optional<std::size_t> winner, Status loser);
    void end(std::optional<std::size_t> winner, Status loser);
    void reward(H2HSide& side, std::optional<bool> hasWon, bool isPlayedToTheEnd);
    Occasion occasion() const;
    const H2HConfigItem& tour() const;

    GameServer& server;
    const std::string id;
    H2HMatch& match;
    const MatchInfo& info;
    SentMatchEvents news;
};

}
