#pragma once
#include "physics/simulation/BallSimulation.h"
#include "play/input/Golfer.h"

namespace Game {

// Finds where to aim so that a perfect swing in calm air comes to rest by the pin. The first aim of a turn leaves each
// club its usual run; here the real one is tried out with balls that nobody sees, within the simulations' budget of a
// frame. What the wind does to the shot is left to the player, who can be told.
class SuggestedAim : public Object {
public:
    struct Advice {
        Vec3 aim;             // on the ground
        float windCarries{};  // feet to the right of where the ball would rest in calm air
    };
    using Found = std::function<void(const Advice&)>;

    // For the golfer's next shot, from where his ball lies, with the wind and the aim that are set up. Where the pin is
    // out of reach the aim stays as it is. Ends an earlier search; a putt finds nothing.
    void find(Golfer& player, Found found);
    void cancel();

private:
    enum class Air { Calm, Windy };
    std::shared_ptr<ShotSetupDataModel> setupFor(const Vec3& aim, Air air) const;
    void tryOut(const Vec3& aim, Air air, std::function<void(BallSimulation&)> judge);
    void judge(const Vec3& aim, BallSimulation& shot);
    void askTheWind();
    Vec3 withinReach(const Vec3& aim) const;

    Ref<Golfer> golfer;
    Found told;
    std::shared_ptr<BallSimulation> running;
    Vec3 from{0}, pin{0}, best{0}, bestRest{0};
    float bestMiss = 0;  // feet
    int tries = 0;
};

}
