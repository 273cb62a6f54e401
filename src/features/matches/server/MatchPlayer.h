#pragma once
#include "features/matches/MatchEvents.h"
#include "features/progression/Deeds.h"

namespace Game {

// A player's next shot on a hole, and whether it was in time. A shot that comes twice, or after it was counted as
// missed, is recognized by its number.
struct AwaitedShot {
    enum class Verdict { Unexpected, InTime, TooLate };
    // A client needs a moment to compute the flight of a shot. Then the shot has to get here.
    static constexpr Duration computing = std::chrono::seconds(1), underWay = std::chrono::seconds(5);

    int holeIndex = 0, attempt = 0, shotIndex = 0;
    std::optional<Instant> inputStart, inputEnd;  // the player's clock; none before the player is ready
    int clocks = 0;                               // more than one when the player's game was restarted

    void begin(Instant start, Duration length) { inputStart = start, inputEnd = start + length, ++clocks; }
    void next() { ++shotIndex, inputStart.reset(), inputEnd.reset(), clocks = 0; }
    void moveAlong(Duration lost);
    bool isOfHole(const UserMatchStageAction& action) const {
        return action.stageIndex == holeIndex && action.holeAttempt == attempt;
    }
    bool isMeant(const UserShotAction& action) const { return isOfHole(action) && action.shotIndex == shotIndex; }
    Verdict judge(const UserShotTakenAction& shot) const;
    // No shot can come any more from a player who has been there since `thereSince`.
    bool isOver(Instant now, Instant thereSince) const {
        return inputEnd && now > std::max(*inputEnd, thereSince) + underWay;
    }
    static void describe(auto& f) {
        f("hole", &AwaitedShot::holeIndex), f("attempt", &AwaitedShot::attempt), f("shot", &AwaitedShot::shotIndex);
        f("start", &AwaitedShot::inputStart), f("end", &AwaitedShot::inputEnd), f("clocks", &AwaitedShot::clocks);
    }
};

// Somebody who plays a match, with their card and how they stand on the present hole. A kind of match that has to know
// more of its players derives a record from this one.
struct MatchPlayer {
    static constexpr Duration longestAbsence = std::chrono::seconds(60);  // before one shot, in all

    std::string userId;
    bool isResident = false;
    std::string token;  // of the ticket in the player's document
    bool usesMasteryPin = false;
    std::vector<MatchScorecard::HoleScore> holes;  // that are completed

    // On the present hole.
    AwaitedShot awaited;
    Instant askedAt{};         // for that shot
    bool mayAskAgain = false;  // the player's game was restarted and knows of no clock
    bool isHoled = false, isOutOfPlay = false;
    std::optional<float> feet;  // from the cup to the last ball; none without a shot
    int tiebreaker = 0;
    GreenInRegulationType gir{};
    std::optional<ShotInfo> lastShot;
    Instant stillAt{};   // when the last ball lies, and everybody has seen it
    Instant landedAt{};  // when that ball lay, by the clock of the player's client
    std::vector<ShotPlayed> shots;
    bool isPractice = false;  // nothing of it counts

    std::optional<GearUsedUp> gear;  // since the first shot that counts, on this hole or in all the match
    int clocksMissed = 0;            // in a row, while the player was there
    std::optional<Instant> awaySince;
    Instant thereSince{};
    Duration heldUp{};         // all absences before this one, since the last shot
    Instant serverGoesOnAt{};  // after it was away itself

    // The player has a clock, and only the shot has yet to come.
    bool isReady() const { return awaited.inputEnd && !mayAskAgain; }
    // The server was away, and the player has just come back to it. That doesn't count.
    bool isAwayWithServer() const;
    void leave(Instant now, bool isWaitedFor);
    void comeBack(Instant now, bool isWaitedFor);
    Instant isGoneAt() const;  // when the absence is too long; only for an absent player

    int strokes() const { return awaited.shotIndex; }
    MatchScorecard::HoleScore presentScore() const {
        return {.strokes = isPractice ? 0 : strokes(), .tiebreaker = tiebreaker, .holeCompleted = isHoled, .gir = gir};
    }
    void beginHole(int holeIndex, int attempt = 0);
    // The server goes on after it was away for so long. Moves all instants but `landedAt`.
    void moveAlong(Duration lost, Instant now);
    static void describe(auto& f) {
        using P = MatchPlayer;
        f("user", &P::userId), f("isResident", &P::isResident), f("token", &P::token);
        f("usesMasteryPin", &P::usesMasteryPin), f("holes", &P::holes);
        f("awaited", &P::awaited), f("askedAt", &P::askedAt), f("mayAskAgain", &P::mayAskAgain);
        f("isHoled", &P::isHoled), f("isOutOfPlay", &P::isOutOfPlay), f("feet", &P::feet);
        f("tiebreaker", &P::tiebreaker), f("gir", &P::gir), f("lastShot", &P::lastShot), f("stillAt", &P::stillAt);
        f("landedAt", &P::landedAt);
        f("shots", &P::shots), f("isPractice", &P::isPractice), f("gear", &P::gear);
        f("clocksMissed", &P::clocksMissed);
        f("awaySince", &P::awaySince), f("thereSince", &P::thereSince), f("heldUp", &P::heldUp);
        f("serverGoesOnAt", &P::serverGoesOnAt);
    }
};

}
