#pragma once
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Group.h"

namespace Game {

using namespace engine;

class Ball;
class Golfer;

// The player's picture over the ball. It has the same size wherever the ball lies, and hangs in the interface
// of the running mode.
class GolferAvatar : public Component {
public:
    bool animateOffOnDeactivate = true;  // fades when it is hidden

    // With `autoEnableAndDisableOnLaunch` the picture is hidden while the ball is on its way.
    void setAvatarInfo(const std::string& newUserId, Ball& newBall, Golfer& newGolfer,
                       bool autoEnableAndDisableOnLaunch);
    void enableAvatar(bool isEnabled);
    const std::string& getUserId() const { return userId; }

    void lateUpdate() override;
    void destroyed() override;
    static void describe(Fields<GolferAvatar>& f);

private:
    bool makeBubble();
    void follow();
    void showUser();

    BlueprintRef bubble;
    Ref<CanvasGroup> avatarCanvasGroup;  // of the bubble that was made
    std::string userId;
    Ref<Ball> ball;
    Ref<Golfer> golfer;
};

}
