#pragma once
#include "physics/simulation/BallSimulation.h"
#include "play/input/Golfer.h"
#include "play/states/AimSwingState.h"

namespace Game {

// Finds where to aim so that a perfect swing in calm air comes to rest by the pin. The first aim of a turn allows for
// each club's usual roll; this class tries out the real one with balls that nobody sees, within the frame's budget for
// simulations. The player has to allow for the wind, and can be told what it does.
class SuggestedAim : public Object {
public:
    struct Advice {
        Vec3 aim;             // on the ground
        float windCarries{};  // feet to the right of where the ball would rest in calm air
    };
    using Found = std::function<void(const Advice&)>;

    // For the golfer's next shot, from where the ball lies, with the wind and aim that are set up. If the pin is out of
    // reach, the aim stays as it is. A new call ends an earlier search. For a putt nothing is found.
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
