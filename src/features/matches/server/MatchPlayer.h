#pragma once
#include "features/matches/MatchEvents.h"
#include "features/progression/Deeds.h"

namespace Game {

// A player's next shot on a hole, and whether it was in time. What comes again, or was judged without it, is known by
// its number.
struct AwaitedShot {
    enum class Verdict { Unexpected, InTime, TooLate };
    // A shot is made when its flight has been computed, which takes a moment; then it has to get here.
    static constexpr Duration computing = std::chrono::seconds(1), underWay = std::chrono::seconds(5);

    int holeIndex = 0, attempt = 0, shotIndex = 0;
    std::optional<Instant> inputStart, inputEnd;  // his clock; none before he was ready
    int clocks = 0;                               // more than one when his game has started anew

    void begin(Instant start, Duration length) { inputStart = start, inputEnd = start + length, ++clocks; }
    void next() { ++shotIndex, inputStart.reset(), inputEnd.reset(), clocks = 0; }
    void moveAlong(Duration lost);
    bool isOfHole(const UserMatchStageAction& action) const {
        return action.stageIndex == holeIndex && action.holeAttempt == attempt;
    }
    bool isMeant(const UserShotAction& action) const { return isOfHole(action) && action.shotIndex == shotIndex; }
    Verdict judge(const UserShotTakenAction& shot) const;
    // Nothing can come any more from somebody who is there since then.
    bool isOver(Instant now, Instant thereSince) const {
        return inputEnd && now > std::max(*inputEnd, thereSince) + underWay;
    }
    static void describe(Fields<AwaitedShot>& f);
};

// One who plays a match, with his card and how he stands on the present hole. What only one kind of match knows of him
// stands in a record below this one.
struct MatchPlayer {
    static constexpr Duration longestAbsence = std::chrono::seconds(60);  // before one shot, in all

    std::string userId;
    bool isResident = false;
    std::string token;  // of his document's ticket
    bool usesMasteryPin = false;
    std::vector<MatchScorecard::HoleScore> holes;  // that are completed

    // On the present hole.
    AwaitedShot awaited;
    Instant askedAt{};         // for that shot
    bool mayAskAgain = false;  // his game has started anew and knows of no clock
    bool isHoled = false, isOutOfPlay = false;
    std::optional<float> feet;  // from the cup to his last ball; none without a shot
    int tiebreaker = 0;
    GreenInRegulationType gir{};
    std::optional<ShotInfo> lastShot;
    Instant stillAt{};   // his last ball lies, and everybody has seen it
    Instant landedAt{};  // that ball lay, by the clock of his client
    std::vector<ShotPlayed> shots;
    bool isPractice = false;  // nothing of it counts

    std::optional<GearUsedUp> gear;  // since his first shot that counts, on this hole or in all the match
    int clocksMissed = 0;            // in a row, while he was there
    std::optional<Instant> awaySince;
    Instant thereSince{};
    Duration heldUp{};  // all absences before this one, since his last shot

    // He has a clock, and nothing is expected of him but his shot.
    bool isReady() const { return awaited.inputEnd && !mayAskAgain; }
    void leave(Instant now, bool isWaitedFor);
    void comeBack(Instant now, bool isWaitedFor);
    Instant isGoneAt() const;  // he has been away for too long; only for who is away

    int strokes() const { return awaited.shotIndex; }
    MatchScorecard::HoleScore presentScore() const {
        return {.strokes = isPractice ? 0 : strokes(), .tiebreaker = tiebreaker, .holeCompleted = isHoled, .gir = gir};
    }
    void beginHole(int holeIndex, int attempt = 0);
    void moveAlong(Duration lost);  // all his instants
    static void describe(Fields<MatchPlayer>& f);
};

}
