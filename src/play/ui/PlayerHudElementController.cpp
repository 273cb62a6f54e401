/*
 * Runs one player's panel: strokes, trophies, picture, countdown and chat. show() and hide() slide
 * it between originalPosition and a place beside it, and each cancels the other's tween. The
 * strokes go through write(), which also decides whether the trophies have room, until setFinal()
 * freezes them. The timer is worked out afresh from its expiry instant in update(), and its number
 * is redrawn when the whole second changes.
 */
#include "play/ui/PlayerHudElementController.h"

#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "engine/interface/Group.h"
#include "features/h2h/H2HServiceApi.h"
#include "features/social/UserInfoManager.h"
#include "play/ui/BaseGameStateUI.h"
#include "play/ui/GolfTextUtil.h"
#include "ui/theme/GameColors.h"
#include "ui/theme/UISounds.h"
#include "ui/views/UIManager.h"
#include "ui/widgets/GolfUIUtil.h"

namespace Game {

static const ComponentClass<PlayerHudElementController> playerHudElementControllerClass("PlayerHudElementController");

static constexpr Seconds slideInTime{0.4}, slideOutTime{0.3};
static constexpr int lastSeconds = 9;  // counted aloud

void PlayerHudElementController::describe(Fields<PlayerHudElementController>& f) {
    using Hud = PlayerHudElementController;
    f.optional("isOpponent", &Hud::isOpponent);
    f("numShotsField", &Hud::numShotsField), f("trophiesText", &Hud::trophiesText), f("timerField", &Hud::timerField);
    f("userProfilePic", &Hud::userProfilePic), f("trophyBackground", &Hud::trophyBackground);
    f("timer", &Hud::timer), f("timerImage", &Hud::timerImage), f("timerCircle", &Hud::timerCircle);
    f("ballImage", &Hud::ballImage), f("trophiesPart", &Hud::trophiesPart);
    f.optional("chatBubble", &Hud::chatBubble);
}

void PlayerHudElementController::created() {
    // Has to be read before a slide moves the panel; the default colour likewise before
    // hideTimer(), which writes it back to the image.
    originalPosition = Element::on(node()).anchoredPosition();
    timerDefaultColor = timerImage->color();
    hideTimer();
}

void PlayerHudElementController::started() {
    if (!chatBubble) return;
    hear<H2HChatMessagesUpdatedEvent>(this, [this](const H2HChatMessagesUpdatedEvent& event) {
        if (!chatBubbleEnabled) return;
        const auto* matches = serviceIfAny<H2HServiceApi>();
        const auto match = matches ? matches->getCurrentMatchSession() : nullptr;
        const auto hole = match ? match->log.lastHoleStartedEvent() : nullptr;
        // The first hole has index 0, so a later one is a tie-breaker. Without a match or a
        // started hole it counts as regulation.
        const bool breaksTie = hole && hole->holeIndex > 0;
        if (chatBubble->showNewMessageInList(event.chatMessages, breaksTie ? "tie-breaker" : "regulation")) show();
    });
}

void PlayerHudElementController::destroyed() {
    // hide() may have switched the layer off, and a destroyed panel can't call show() to switch it
    // on again.
    GameplayLayer::setVisible(true);
    auto* interface = UIManager::instance();
    UILayer* layer = interface ? interface->getUILayer(LayerType::HUD) : nullptr;
    if (auto* group = layer ? layer->node().get<CanvasGroup>() : nullptr) group->setAlpha(1);
}

Tween PlayerHudElementController::slideTo(float x, Seconds time, Ease ease) {
    Element& panel = Element::on(node());
    return tween(this, panel.anchoredPosition().x, x, time,
                 [this, &panel](float now) {
                     panel.setAnchoredPosition({now, originalPosition.y});
                 })
        .ease(ease)
        .onRealTime();
}

void PlayerHudElementController::show() {
    // Does nothing if the panel is in place or on its way in. While it slides out, the node is
    // still active, so the tween has to be asked as well.
    if (node().isActive() && !hideTween.isActive()) return;
    GameplayLayer::setVisible(true);
    // Otherwise its completion would switch the node off after the panel has come back.
    hideTween.kill();
    node().setActive(true);
    showTween = slideTo(originalPosition.x, slideInTime, Ease::outCubic);
}

void PlayerHudElementController::hide(Leaving leaving) {
    if (!node().isActive() || hideTween.isActive()) return;
    GameplayLayer::setVisible(false);
    showTween.kill();
    hideTween = slideTo(originalPosition.x + (isOpponent ? MOVE_OFFSET : -MOVE_OFFSET), slideOutTime, Ease::inCubic);
    hideTween.onComplete([this] { node().setActive(false); });
    if (leaving == Leaving::AtOnce) hideTween.finish();
}

Promise<> PlayerHudElementController::setUserInfo(const std::string& newUserId, int totalTrophies) {
    userId = newUserId;
    if (chatBubble) chatBubble->setUserId(userId);
    trophiesText->setText(toText(totalTrophies, NumberFormat::Thousands));
    trophyBackground->setColor(GameColors::hudGreen);
    auto* users = UserInfoManager::instance();
    if (userId.empty() || !users) return Promise<>::resolved();
    return users->getSocialUserInfoData(userId)
        .then(this,
              [this, newUserId](const SocialUserInfo& info) {
                  // The panel may have been given to another user while the data was loading; a
                  // late answer must not overwrite that one's picture.
                  if (userId != newUserId) return;
                  userProfilePic->setUserAndImage(info).ifPossible();
                  hasTrophies = !info.celebrity;  // a star's are nobody's business
                  // write() may have switched the trophies off for lack of room, and this must not
                  // bring them back.
                  trophiesPart->setActive(hasTrophies && trophiesPart->isActive());
              })
        .ifPossible();
}

void PlayerHudElementController::setBall(const std::string& ballId) {
    (void)GolfUIUtil::loadBallImageSetDefaultOnFail(ballId, ballImage.get());
}

void PlayerHudElementController::setNumShots(int shots) {
    if (isFinal) return;
    numShots = shots;
    showShots();
}

void PlayerHudElementController::setStrokedOut() {
    if (isFinal) return;
    strokedOut = true;
    showShots();
}

void PlayerHudElementController::showShots() {
    const Replacements value{{"value", std::to_string(numShots)}};
    // Being stroked out comes before the count, but just on the player's own panel. An opponent
    // gets the plain count, or the limit text from maxShotsAllowed on.
    write(strokedOut && !isOpponent    ? translate("game", "label.shots-stroke-out", value)
          : numShots < maxShotsAllowed ? translate("common", "number-shots", value)
                                       : translate("game", "label.shots-stroke-limit", value));
}

// The trophies stand below the strokes, as long as these leave them room.
void PlayerHudElementController::write(const std::string& result) {
    // The text has to be set before its lines are counted.
    numShotsField->setText(result);
    trophiesPart->setActive(hasTrophies && numShotsField->lineCount() < 2);
}

void PlayerHudElementController::setFinal(HoleResult holeResult) {
    isFinal = true;
    write(translate("game", "label.shots-final", {{"value", GolfTextUtil::getHoleResultText(holeResult)}}));
}

void PlayerHudElementController::setTimer(Instant expireTime, int durationSeconds) {
    // updateTimer() dereferences the expiry, so both values are stored before it is called.
    shotTimerExpire = expireTime;
    shotTimerDuration = durationSeconds;
    updateTimer();
    showTimer();
}

void PlayerHudElementController::hideTimer() {
    shotTimerExpire.reset();
    timer->setActive(false);
    // One more than lastSeconds clears the number, circle and colour. The 0 stored afterwards
    // makes a timer that is set with no time left match at once, without a number or a sound.
    showSeconds(lastSeconds + 1);
    timerSeconds = 0;
}

void PlayerHudElementController::update() {
    if (isTimerRunning()) updateTimer();
}

void PlayerHudElementController::updateTimer() {
    // With 30 seconds in all and 7.4 left, the share is 1 - 7.4 / 30 = 0.75 and the number 7. The
    // max() keeps the upper limit from falling below the lower one, which std::clamp does not
    // allow; without a duration the share is 1.
    const double left =
        std::clamp(toSeconds(*shotTimerExpire - TimeUtil::gameTimeNow()), 0.0, double(std::max(shotTimerDuration, 0)));
    setTimerPercentage(shotTimerDuration > 0 ? float(1 - left / shotTimerDuration) : 1);
    const int seconds = int(std::nearbyint(left));
    // Many frames can fall into one second; without this the countdown sound would start again on
    // each of them.
    if (seconds == timerSeconds) return;
    showSeconds(seconds);
    if (seconds <= lastSeconds && !isOpponent) UISounds::playSfx("GP_TimerCountdown");
}

void PlayerHudElementController::showSeconds(int seconds) {
    timerSeconds = seconds;
    const bool isLast = seconds <= lastSeconds;
    timerCircle->node().setActive(isLast);
    timerField->setText(isLast ? std::to_string(seconds) : "");
    timerImage->setColor(isLast ? Palette::brass : timerDefaultColor);
}

}
