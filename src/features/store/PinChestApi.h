#pragma once

namespace Game {

// The chest of the pins won, as the results of a match show it.
class PinChestApi {
public:
    virtual bool getIsClaimable() const = 0;  // it is full
    // A pin that has just been won is taken out, to come before the player's eyes with the next update.
    virtual void removeLastPin() = 0;
    virtual void updateUI() = 0;

protected:
    ~PinChestApi() = default;
};

}
