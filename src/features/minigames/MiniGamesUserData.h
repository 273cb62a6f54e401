#pragma once
#include "engine/describe/Fields.h"
#include "models/BattleConfig.h"
#include "models/Model.h"

namespace Game {

// What the server remembers about a player in one of the small games. It is updated by the sideband of an answer,
// before the answer itself arrives.
struct MiniGameShots {
    int freeShotsRemaining = 0, paidShotsRemaining = 0;
    int sequenceNumber = 0;               // of the event that these shots belong to
    std::set<int> targetIndexesAchieved;  // rings that were won; empty again once all of them were
    std::optional<Instant> eventEndTime;
    std::optional<Instant> cooldownEndTime;  // the game is closed until then
    bool isInActiveSession = false;

    int shotsRemaining() const { return freeShotsRemaining + paidShotsRemaining; }

    static void describe(auto& f) {
        using S = MiniGameShots;
        f("freeShotsRemaining", &S::freeShotsRemaining);
        f("paidShotsRemaining", &S::paidShotsRemaining);
        f("sequenceNumber", &S::sequenceNumber);
        f("targetIndexesAchieved", &S::targetIndexesAchieved);
        f("eventEndTime", &S::eventEndTime);
        f("cooldownEndTime", &S::cooldownEndTime);
        f("isInActiveSession", &S::isInActiveSession);
    }
};

struct LuckyShotUserData : MiniGameShots {
    bool luckyShotRestriction = false;  // the server does not let this player in
    int shotsTaken = 0;                 // in all events
    MatchWindInfo wind;                 // of the event

    static void describe(Fields<LuckyShotUserData>& f) {
        f.inherit<MiniGameShots>();
        f("luckyShotRestriction", &LuckyShotUserData::luckyShotRestriction);
        f("shotsTaken", &LuckyShotUserData::shotsTaken);
        f("wind", &LuckyShotUserData::wind);
    }
};

struct MiniGamesUserData {
    struct MiniGolfState : MiniGameShots {
        std::string eventId;
        bool miniGolfRestriction = false;
        int assignedTee = 0, assignedPin = 0;  // which of the event's tees and pins the player gets

        static void describe(Fields<MiniGolfState>& f) {
            f.inherit<MiniGameShots>();
            f("eventId", &MiniGolfState::eventId);
            f("miniGolfRestriction", &MiniGolfState::miniGolfRestriction);
            f("assignedTee", &MiniGolfState::assignedTee);
            f("assignedPin", &MiniGolfState::assignedPin);
        }
    };
    std::optional<MiniGolfState> miniGolf;

    static void describe(auto& f) { f("miniGolf", &MiniGamesUserData::miniGolf); }
};

}
