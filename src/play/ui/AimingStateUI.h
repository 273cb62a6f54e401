#pragma once
#include "core/events/EventBus.h"
#include "engine/interface/Button.h"
#include "engine/tween/Tween.h"
#include "play/input/ShotInputApis.h"
#include "play/ui/BaseGameStateUI.h"
#include "play/ui/ClubIndicator.h"

namespace Game {

class AimState;

// Shown while the player aims: how far away the ring is, the club and its reach, the lie and what it costs, and the
// flag that takes the shot.
class AimingStateUI : public BaseGameStateUI {
public:
    Ref<Node> infoRect;  // for developers
    Ref<Label> infoField;
    Ref<CanvasGroup> takeShotRect;
    Ref<Button> shootButton;
    Ref<ClubIndicator> clubIndicator;
    Ref<Button> clubButton;  // opens the bag, if the mode allows a change of clubs
    Ref<Node> ringFigure;
    Ref<Label> ringDistance, clubReachLabel, lieLabel;
    Ref<CanvasGroup> shotFigures;

    bool isInfoTextActive() const { return infoField && infoField->node().isActiveInTree(); }
    void setInfoText(const std::string& info);
    bool toggleAimInfo();  // returns whether it is shown now
    void handleShootButton();
    void openBag();
    void updateSelectedClub();

    void created() override;
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void show(const ViewPromise& showPromise, bool reverseAnimation) override;
    void hide(const ViewPromise& hidePromise, bool reverseAnimation) override;
    using BaseGameStateUI::hide;
    using BaseGameStateUI::show;
    static void describe(Fields<AimingStateUI>& f);

protected:
    void onEnterState() override;
    void onExitState() override;

private:
    void lateUpdate() override;
    void showFigures(const Golfer& golfer, const Vec3& target);
    void slide(bool isIn, std::function<void()> complete);

    Ref<AimState> aimState;
    ITakeShot* takeShotHandler = nullptr;  // the entered state; none otherwise
    SubscriptionToken clubChanged;
    Tween sliding;
    float shown = 0;  // 0 to 1
};

}
