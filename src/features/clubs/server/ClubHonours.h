#pragma once
#include "features/clubs/server/Clubs.h"
#include "features/social/server/SocialPage.h"

namespace Game {

// Adds a golfer's club, and what it has reached with them, to what others see of the golfer.
class ClubHonours {
public:
    ClubHonours(GameServer& server, Clubs& clubs);

private:
    void addTo(const SummaryAsked& asked);

    GameServer& server;
    Clubs& clubs;
};

}
