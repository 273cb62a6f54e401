#pragma once
#include "models/GuildSeasonConfig.h"

namespace Game {

// A battle is over in which the player was in the last round. The player's club has this place there.
struct ClubPlacedInBattle {
    int rank = 0;
};

// For a while the store has more gems for the player: see User::rewards.
struct GemBonusGiven {};

// What a resident does in their club, told like the deeds of players. Residents do all this by themselves. These are
// for code that wants one of them to do something now, such as a test:
//     server.tell(call, ResidentSpeaks{clubId, residentId, "Hello!"});
struct ResidentSpeaks {
    std::string clubId, residentId, text;
};
struct ResidentApplies {
    std::string clubId, residentId;
};
struct ResidentScores {
    std::string residentId;
    GuildPointsCategory category{};
    int points = 0;
};

}
