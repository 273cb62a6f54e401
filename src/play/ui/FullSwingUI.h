#pragma once
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "play/input/Needle.h"
#include "play/ui/BallPullUI.h"

namespace Game {

class SwingArc;
class SwingTutorialController;

// The meter of a full swing. The player takes the ball and pulls it down: the length of the pull is the power, and a
// step aside gives curl. While the player holds the ball, a needle swings over the arc; its place when the ball is let
// go is the accuracy.
//
// Power is -1 for none, 0 for what reaches the aim, and a little more beyond it; accuracy and curl go from -1 to 1.
class FullSwingUI : public BallPullUI {
public:
    static constexpr float PULL_BACK_AREA = 500, longestPull = 600;  // full power, and the length of the strip
    static constexpr float CURL_DEAD_ZONE = 20;                      // this far aside a ball still flies straight
    static constexpr float POWER_DEAD_ZONE = 20;                     // this near to full power counts as full power
    static constexpr float TUTORIAL_POWER_DEAD_ZONE = 45;  // the same for a player who has never pulled a ball
    static constexpr float MAX_PULL_BACK_WIDTH = 300;      // aside, at full power with full curl
    static constexpr float MIN_ACCURACY_DEAD_ZONE = 0.02f, MAX_ACCURACY_DEAD_ZONE = 0.24f;

    bool isTutorialMode = false;

    void updateNeedleAttributes(const NeedleAttributesUpdateEvent& event) override;
    void updateNeedlePosition(const NeedlePositionUpdateEvent& event) override;
    void handleAimButton();

    void created() override;
    static void describe(Fields<FullSwingUI>& f);

protected:
    void onEnterState() override;
    void onExitState() override;
    void pullBegan() override;
    void pull(const Vec2& start, const Vec2& now) override;
    void letGo() override;
    void cancelPull() override { resetShot(); }
    void waitForFinger() override;
    void stopTimers() override;
    bool isNeedleActive() const override { return swing.state.isActive; }

private:
    enum class PowerState { OFF, UNDER, PERFECT, OVER };
    enum class ShotResult { NONE, NORMAL, GOOD, PERFECT };
    struct Pull {
        float length = 0, aside = 0;  // units, down and to the right
        float power = noPower, curl = 0;
    };

    Pull pullOf(const Vec2& start, const Vec2& now) const;
    bool showsMeter(float power) const;
    std::optional<Pull> getFinalPull() const;  // none if it was too quick to hold anything
    void stopNeedle();
    void showNeedle();
    void handleAccuracyChange(float accuracy);
    void handleCurlChange(float curl);
    void launchBall(Pull last);
    void resetShot();
    void followInTutorial();

    void updateNeedleSpeed();
    float overPowerHaste() const;
    void moveNeedle(float roundTrip);
    void resetNeedle();
    void showMeter(bool isShown, double secondsAgo = 0);
    void showPull(float pulled, PowerState state);
    void showAimButton(bool isShown);

    // --- of the blueprint
    Ref<Element> accuracyRect;  // arc and needle, which tilt with the curl
    Ref<Element> needle, buttonUIRect;
    Ref<Animator> shotUIanimator;  // is told all about the shot, whatever its film makes of it
    Ref<Button> aimButton;
    Ref<SwingArc> arc;
    std::vector<Ref<Graphic>> stripes;  // one for each tenth of full power, from the ball down
    Ref<Label> powerField;
    Ref<CanvasGroup> figure;  // the panel around it
    Ref<Node> rule;           // the sentence for players who have not done it yet

    Ref<SwingTutorialController> swingTutorialController;
    float currentAccuracy = 0, currentCurl = 0;
    Pull currentPull;
    Needle swing{50};
    float accuracyAngle = 0;
    bool isMeterShown = false;
    int shownPercent = -1;
    NeedleAttributesUpdateEvent needleAttributes;
    Tween hintDelay, aimButtonTween;
};

}
