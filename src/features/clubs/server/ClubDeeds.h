#pragma once
#include "models/GuildSeasonConfig.h"

namespace Game {

// A battle is over in whose last round he was: his club has this place there.
struct ClubPlacedInBattle {
    int rank = 0;
};

// What a resident does in his club, told as a player's deeds are. By themselves residents need none of it: it is for
// who wants one of them to do something now, such as a test.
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
