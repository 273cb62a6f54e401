#pragma once

namespace Game {

// The chest that fills with the pins a player wins, as the results of a match show it.
class PinChestApi {
public:
    virtual bool getIsClaimable() const = 0;  // it is full
    // Takes out a pin that has just been won, so that the player sees it arrive with the next update.
    virtual void removeLastPin() = 0;
    virtual void updateUI() = 0;

protected:
    ~PinChestApi() = default;
};

}
