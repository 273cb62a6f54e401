#pragma once
#include <optional>

#include "engine/interface/Label.h"
#include "engine/interface/Picture.h"
#include "engine/tween/Tween.h"
#include "features/social/ProfilePicController.h"
#include "play/ui/PanelApis.h"

namespace Game {

enum class HoleResult;

// One player's panel in a match: picture, trophies, ball, strokes, the time left for the shot, and chat messages. The
// mode of the match has one for the player and one for the opponent.
class PlayerHudElementController : public Component {
public:
    static constexpr float MOVE_OFFSET = 500;  // units that it slides out by

    bool isOpponent = false;
    bool chatBubbleEnabled = true;  // a new message opens the panel

    void show();
    enum class Leaving { Slides, AtOnce };
    void hide(Leaving leaving = Leaving::Slides);

    // Resolves once the player's data is there, or cannot be loaded: then the picture stays as it is.
    Promise<> setUserInfo(const std::string& newUserId, int totalTrophies);
    void setBall(const std::string& ballId);

    // Strokes. Once the hole's result is shown, nothing else is until `reset`.
    void setMaxShotsAllowed(int most) { maxShotsAllowed = most; }
    void setNumShots(int shots);
    void setStrokedOut();
    void setFinal(HoleResult holeResult);
    void reset() { isFinal = strokedOut = false; }

    // The shot's clock, by the server's time.
    void setTimer(Instant expireTime, int durationSeconds);
    void hideTimer();
    void showTimer() { timer->setActive(true); }
    void setTimerPercentage(float share) { timerImage->setFillAmount(share); }
    int getTimerSeconds() const { return timerSeconds; }  // 0 while it is hidden
    bool isTimerActive() const { return timer->isActive(); }
    bool isTimerRunning() const { return shotTimerExpire && isTimerActive(); }

    void created() override;
    void started() override;
    void update() override;
    void destroyed() override;
    static void describe(Fields<PlayerHudElementController>& f);

private:
    Tween slideTo(float x, Seconds time, Ease ease);
    void showShots();
    void write(const std::string& result);
    void updateTimer();
    void showSeconds(int seconds);

    Ref<Label> numShotsField, trophiesText, timerField;
    Ref<ProfilePicController> userProfilePic;
    Ref<Graphic> trophyBackground, timerCircle;
    Ref<Node> timer, trophiesPart;
    Ref<Picture> timerImage;
    Ref<WebImage> ballImage;
    Ref<ChatBubbleApi> chatBubble;  // or none

    std::string userId;
    int numShots = 0, maxShotsAllowed = 0;
    bool isFinal = false, strokedOut = false, hasTrophies = true;
    std::optional<Instant> shotTimerExpire;
    int shotTimerDuration = 0, timerSeconds = 0;
    Color timerDefaultColor;
    Vec2 originalPosition{0};
    Tween hideTween, showTween;
};

}
