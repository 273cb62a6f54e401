#pragma once
#include "models/RewardGrants.h"

// What players do, as the server's pages report it to each other (GameServer::tell). Missions, course mastery, club
// points, the school and the statistics of a profile all count the same deeds. The page that judges a deed reports it
// once, when it counts. If a number is missing here, add it for all.
namespace Game {

enum class PlayedIn { Practice, Match, Tournament, Battle, Challenge, LuckyShot, MiniGolf };

// Where something was played.
struct Occasion {
    static void describe(Fields<Occasion>& f);
    PlayedIn mode = PlayedIn::Practice;
    std::string id;      // of the match, tournament, battle or event; empty in practice
    int stage = 0;       // of a tournament or battle
    std::string course;  // its asset name
    int hole = 0;        // on the course, from 0
    int par = 0;
    int holeIndex = 0;  // which hole of the match or round, from 0
};

struct ShotPlayed {  // pages may keep it until the hole is finished
    static void describe(Fields<ShotPlayed>& f);
    enum class Kind { Drive, Approach, Putt };  // Drive: from the tee of a hole longer than a par 3
    Occasion on;
    int stroke = 1;  // on this hole
    Kind kind = Kind::Approach;
    std::string clubId, ballId;
    std::vector<std::string> pinIds;
    float yards = 0;  // from where the ball was hit to where it lies
    float wind = 0;   // its speed, as shown to the player
    bool isHoled = false;
    bool isDunked = false;  // into the cup without a bounce
    // May count as a longest drive or putt: a drive that stays on short grass, or a putt that drops.
    bool isForTheRecord = false;
};

struct HolePlayed {
    Occasion on;
    int strokes = 0;
    bool isHoled = true;
    bool isGreenInRegulation = false;  // on the green with two strokes left to par
    // The player gave up, or the shots ran out. Without that, a hole that was not holed was cut short by others, or was
    // only about the nearest ball.
    bool isFailed = false;
    std::vector<ShotPlayed> shots;
    int score() const { return strokes - on.par; }
};

struct RingHit {  // in a small game, once it has been rewarded
    Occasion on;
    int ring = 0;  // 0 is the innermost
};

struct MatchPlayed {  // against one other player; not told of friends, who play for their own stakes
    enum class End { Won, Lost, Tied };
    Occasion on;
    int tour = 0;
    End end = End::Lost;
    bool isPlayedToTheEnd = true;  // nobody gave up or went away
    std::string opponentId;
    int coins = 0;     // won, with what pins have added; neither a stake that came back, nor coins in place of a bag
    int trophies = 0;  // below 0: lost
    bool isTiebreakerPlayed = false;
    std::vector<RewardBoost> boosts{};  // by mastery pins
    std::int64_t grantId = 0;           // of the player's reward, which also names what the club gets
};

// With a hole of a tournament or battle. A match has it in its coins, and what challenges pay counts nowhere.
struct PinsPaid {
    Occasion on;
    int coins = 0;
};

struct RoundPlayed {  // all holes of one entry in a tournament, battle or challenge
    Occasion on;
    DivisionType division{};
    int holes = 0, strokes = 0, par = 0;
};

struct EventEnded {  // an event in which the player took part, with the player's rank
    Occasion on;
    DivisionType division{};
    int rank = 0, competitors = 0;
    std::int64_t coins = 0;  // that the reward pays
    int holes = 0;           // in all its stages
    bool bringsClubPoints = false;
    std::vector<RewardBoost> boosts{};  // by mastery pins, and by the group in which the player was ranked
    std::int64_t grantId = 0;           // of the player's reward, which also names what the club gets
};

struct BagOpened {
    BagType type{};
    int tier = 0;  // the tour on which it was won
};

// Everything that the player was given. That includes things which the page of rewards does not store: mastery pins,
// season points and club points are added by the pages that keep them.
struct ThingsWon {
    RewardedItem things;
    int trophies = 0, seasonRanks = 0;
};

struct GrantClaimed {
    std::shared_ptr<const RewardGrant> grant;
    RewardedItem things;  // the player's reward for it
};

struct ThingBought {
    std::string storeItemId;
    CurrencyPrice price;  // as it was paid
};

struct GearUsedUp {  // with the first shot of a hole or a match
    static void describe(Fields<GearUsedUp>& f);
    std::string ballId;
    std::vector<std::string> pinIds;
};

struct ClubImproved {
    std::string clubId;
    int level = 0;  // the new one
};

struct SchoolStepDone {  // or skipped; what it unlocks is open already
    std::vector<QSchoolUnlock> unlocks;
};

struct SeasonEnding {  // the player's season is over; points that are given during this call still count for it
    Instant end{};
};

}
