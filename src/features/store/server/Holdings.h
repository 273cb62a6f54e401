#pragma once
#include "models/User.h"
#include "server/GameServer.h"

namespace Game {

// What a player owns. Things are added to it, and prices are taken from it. The sideband tells the player.
class Holdings {
public:
    explicit Holdings(ServerCall& call);

    // False if less than nothing would be left, or if it is no currency to pay with.
    bool add(CurrencyType currency, std::int64_t amount);
    // The first card of a club is the club itself; the others are points towards its next level.
    void addClub(const std::string& id, int cards);
    void addBall(const std::string& id, int count);
    void addPin(const std::string& id, int count);
    void addSpecialPin(SpecialPin pin, int count);
    void addPinsEarned(int count);
    int addTrophies(int count);  // returns how many the highest tour had room for
    std::vector<std::shared_ptr<RewardGrant>>& grants() { return user.rewards->rewardsToClaim; }

private:
    ServerCall& call;
    User& user;
};

// These say in the call's sideband what has changed.
void tellChanged(ServerCall& call, const std::shared_ptr<InventoryClub>& club);
void tellChanged(ServerCall& call, const std::shared_ptr<InventoryBall>& ball);
void tellChanged(ServerCall& call, const std::shared_ptr<InventoryPin>& pin);

}
