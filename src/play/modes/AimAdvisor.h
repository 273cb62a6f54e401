#pragma once
#include "play/input/SuggestedAim.h"
#include "play/states/AimSwingState.h"

namespace Game {

// Stands on the node of a mode. At the beginning of a shot it moves the ring to where a perfect swing in calm air would
// come to rest by the pin. In the player's first windy holes it also says what the wind will do to that shot.
class AimAdvisor : public Component {
public:
    static AimAdvisor& of(Node& mode);
    // Call this after the shot is set up. If the player moves the ring meanwhile, that aim stays.
    void advise(Golfer& player, AimSwingState& aiming);

private:
    void take(const SuggestedAim::Advice& advice, const Vec3& before);
    void tellWind(float feetToTheRight);
    bool isAiming() const;
    void update() override;

    SuggestedAim search;
    Ref<Golfer> golfer;
    Ref<AimSwingState> state;
    std::string windMessage;  // empty once it has been shown for long enough
    float toldFor = 0;        // seconds that the message has been shown
};

}
