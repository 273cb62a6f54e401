#pragma once
#include "play/input/SuggestedAim.h"
#include "play/states/AimSwingState.h"

namespace Game {

// Stands on the node of a mode. At the beginning of a shot it puts the ring where a perfect swing in calm air rests by
// the pin, and in the player's first windy holes it says what the wind does to that shot.
class AimAdvisor : public Component {
public:
    static AimAdvisor& of(Node& mode);
    // After the shot is set up. A player who has moved the ring meanwhile keeps his own aim.
    void advise(Golfer& player, AimSwingState& aiming);

private:
    void take(const SuggestedAim::Advice& advice, const Vec3& before);
    void tellWind(float feetToTheRight);
    bool isAiming() const;
    void update() override;

    SuggestedAim search;
    Ref<Golfer> golfer;
    Ref<AimSwingState> state;
    std::string windMessage;  // none when all is said
    float toldFor = 0;        // seconds
};

}
