#pragma once

namespace Game {

// What a season pass is worth beside its rewards. 1 when there is no season.
class RewardSeasonServiceApi {
public:
    virtual ~RewardSeasonServiceApi() = default;
    virtual float getPinPerkMult() const = 0;      // the pin chest needs so many times fewer pins
    virtual float getOpenBagPerkMult() const = 0;  // a bag opens so many times faster
};

}
