/*
 * Keeps a player's picture hanging over their ball. The component holds the ball, the golfer and
 * the user, while the visible bubble is a separate node under the running mode, made at the first
 * enableAvatar that finds a mode. From then on lateUpdate places it anew in each frame through
 * follow. The events of the ball can hide and show it, and destroyed takes the bubble away.
 */
#include "play/input/GolferAvatar.h"

#include "engine/device/Device.h"
#include "engine/interface/Canvas.h"
#include "features/social/ProfilePicController.h"
#include "play/input/AimMarks.h"
#include "play/input/Golfer.h"
#include "play/modes/GameModeBaseDriver.h"
#include "play/ui/ScreenPlaces.h"

namespace Game {

static const ComponentClass<GolferAvatar> golferAvatarClass("GolferAvatar");

static constexpr float offset = 0.2f;                    // feet above the ball
static constexpr float TRANSLUCENT_AVATAR_ALPHA = 0.7f;  // of an opponent
static constexpr Seconds showTime{0.18}, hideTime{0.14};

// Units from the lower edge. A picture lower than this would show from behind the buttons.
static float heightOfButtons(const Canvas& canvas) {
    constexpr float buttons = 264;  // with the gap below them
    const auto screen = Device::current().screen();
    // On a canvas 2000 units high and a screen of 1000 pixels with 50 of them unsafe, this gives
    // 264 + 100 = 364. The max keeps a height of 0 from being a divisor.
    return buttons + float(screen.safeBottom) * canvas.size().y / float(std::max(screen.height, 1));
}

void GolferAvatar::describe(Fields<GolferAvatar>& f) { f("bubble", &GolferAvatar::bubble); }

// May be called again for another ball or user: the old subscriptions go first, so no event is
// handled twice. The events are shared by all balls, hence the comparison in each handler.
void GolferAvatar::setAvatarInfo(const std::string& newUserId, Ball& newBall, Golfer& newGolfer,
                                 bool autoEnableAndDisableOnLaunch) {
    ball = newBall;
    golfer = newGolfer;
    auto& events = Ball::events();
    events.onBallLaunch.unsubscribe(this);
    events.onBallStopped.unsubscribe(this);
    if (autoEnableAndDisableOnLaunch) {
        events.onBallLaunch.subscribe(this, [this](Ball& launched) {
            if (ball == &launched) enableAvatar(false);
        });
        events.onBallStopped.subscribe(this, [this](Ball& stopped) {
            // A ball in the cup leaves the picture hidden.
            if (ball == &stopped && !stopped.shotResultsData->isBallInCup) enableAvatar(true);
        });
    }
    // An unchanged user is not loaded again. Without a bubble showUser does nothing, and
    // makeBubble calls it later.
    if (std::exchange(userId, newUserId) != newUserId) showUser();
}

void GolferAvatar::showUser() {
    auto* picture =
        avatarCanvasGroup ? avatarCanvasGroup->node().findBelow<ProfilePicController>(Inactive::Include) : nullptr;
    if (picture && !userId.empty()) picture->setUserAndImage(userId, "").ifPossible();
}

bool GolferAvatar::makeBubble() {
    auto* mode = GameModeManager::getCurrentGameMode();
    if (avatarCanvasGroup || !mode || !bubble) return bool(avatarCanvasGroup);
    Node& made = bubble.instantiate(&mode->node());
    made.setSiblingIndex(0);  // behind all that can be touched
    avatarCanvasGroup = made.get<CanvasGroup>();
    // The first fade has to start from nothing.
    avatarCanvasGroup->setAlpha(0);
    showUser();
    return true;
}

void GolferAvatar::enableAvatar(bool isEnabled) {
    if (isEnabled) {
        node().setActive(true);
        if (!makeBubble()) return;
        // Placed before it fades in, so it does not appear somewhere else first.
        follow();
        avatarCanvasGroup->fadeTo(golfer && golfer->isLocal() ? 1 : TRANSLUCENT_AVATAR_ALPHA, showTime);
    } else if (avatarCanvasGroup) {
        // This node goes inactive only when the fade is over, so the bubble follows the ball until
        // then.
        Tween fade = avatarCanvasGroup->fadeTo(0, hideTime).onComplete([this] { node().setActive(false); });
        if (!animateOffOnDeactivate) fade.finish();
    }
}

void GolferAvatar::lateUpdate() { follow(); }

// While the local player aims, the pictures of others fade where they would hide the flag.
static void fadeWhileAiming(Node& bubble, bool isLocal, float seconds) {
    constexpr float aside = 0.35f, perSecond = 4;
    const auto* ring = TargetAimer::current();
    const float wanted = !isLocal && ring && ring->isActive() ? aside : 1;
    // The change is limited by time: a frame of 0.05 seconds moves alpha by at most 0.2, so 1 goes
    // to 0.8, 0.6, 0.4 and then 0.35. This alpha belongs to the child, apart from the one
    // enableAvatar fades.
    if (auto* picture = bubble.child("picture")->get<CanvasGroup>(); picture->alpha() != wanted)
        picture->setAlpha(picture->alpha() +
                          std::clamp(wanted - picture->alpha(), -seconds * perSecond, seconds * perSecond));
}

void GolferAvatar::follow() {
    if (!ball || !avatarCanvasGroup) return;
    fadeWhileAiming(avatarCanvasGroup->node(), golfer && golfer->isLocal(), world().time.realDelta);
    Element& shown = *Element::of(avatarCanvasGroup->node());
    const Canvas* canvas = shown.canvas();
    const bool isSeen = canvas && standOver(shown, ball->position() + up * offset) &&
                        shown.worldRect().min.y > canvas->element().worldRect().min.y + heightOfButtons(*canvas);
    // Only the bubble is switched off, not this component's node, so lateUpdate goes on and can
    // bring it back.
    shown.node().setActive(isSeen);
}

void GolferAvatar::destroyed() {
    // The bubble hangs under the mode's node and would outlive this component.
    if (avatarCanvasGroup) avatarCanvasGroup->node().destroy();
}

}
