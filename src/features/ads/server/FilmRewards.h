#pragma once
#include "features/ads/WatchAndEarnUserData.h"
#include "features/store/server/Rewards.h"

namespace Game {

// What players get for films: one reward after the other, along a track that begins anew each midnight.
class FilmRewards {
public:
    explicit FilmRewards(GameServer& server) : server(server) {}

    void renewTrack(ServerCall& call);                    // if the present one is over
    const std::string* next(ServerPlayer& player) const;  // its id; null when the track has no more
    bool mayBePaid(ServerPlayer& player, const std::string& placement) const;  // now
    Reward takeNext(ServerCall& call);                               // which is there; another one has to wait
    std::vector<std::string> cappedFor(ServerPlayer& player) const;  // placements that pay nothing now

private:
    GameServer& server;
};

}
