#pragma once
#include "features/clubs/server/Clubs.h"
#include "features/social/server/SocialPage.h"

namespace Game {

// What others see of a golfer: their club, and what it has reached with them.
class ClubHonours {
public:
    ClubHonours(GameServer& server, Clubs& clubs);

private:
    void addTo(const SummaryAsked& asked);

    GameServer& server;
    Clubs& clubs;
};

}
