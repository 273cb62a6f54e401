#pragma once
#include "features/minigames/MiniGameShots.h"

namespace Game {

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
