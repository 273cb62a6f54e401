/*
 * Runs the display for aiming, whether the player shoots or only watches a replay. Entering the
 * state looks up its two roles, AimState and ITakeShot; either may be null, so the code that
 * depends on them tests them first. From then on lateUpdate refreshes the figures and keeps the
 * distance beside the target ring, while the club picture follows an event heard between entry and
 * exit. A press on the flag goes through handleShootButton to the state's takeShot. Showing and
 * hiding share one tween and one value, shown, so either can take over from the other midway.
 */
#include "play/ui/AimingStateUI.h"

#include "core/events/Hear.h"
#include "core/text/Translation.h"
#include "engine/blueprint/States.h"
#include "engine/interface/Canvas.h"
#include "features/equipment/ClubWindows.h"
#include "features/social/ProfilePicController.h"
#include "features/social/UserInfoManager.h"
#include "physics/ground/GolfPhysicsUtils.h"
#include "play/input/AimMarks.h"
#include "play/input/GolferAvatar.h"
#include "play/input/SwingEvents.h"
#include "play/modes/GameModeManager.h"
#include "play/modes/GolfGameModeBaseDriver.h"
#include "play/states/AimState.h"
#include "play/ui/GolfTextUtil.h"
#include "play/ui/ScreenPlaces.h"
#include "ui/theme/UISounds.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<AimingStateUI> aimingStateUIClass("AimingStateUI");

void AimingStateUI::describe(Fields<AimingStateUI>& f) {
    f.inherit<UIView>();
    f.optional("infoRect", &AimingStateUI::infoRect);
    f.optional("infoField", &AimingStateUI::infoField);
    f("takeShotRect", &AimingStateUI::takeShotRect);
    f("shootButton", &AimingStateUI::shootButton);
    f("clubIndicator", &AimingStateUI::clubIndicator);
    f("clubButton", &AimingStateUI::clubButton);
    f("ringFigure", &AimingStateUI::ringFigure);
    f("ringDistance", &AimingStateUI::ringDistance);
    f("clubReachLabel", &AimingStateUI::clubReachLabel);
    f("lieLabel", &AimingStateUI::lieLabel);
    f("shotFigures", &AimingStateUI::shotFigures);
    f.method("handleShootButton", &AimingStateUI::handleShootButton);
    f.method("openBag", &AimingStateUI::openBag);
    f.method("toggleAimInfo", &AimingStateUI::toggleAimInfo);
}

void AimingStateUI::created() {
    BaseGameStateUI::created();
    shootButton->onClick.subscribe(this, [this] { handleShootButton(); });
}

void AimingStateUI::beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) {
    // Set before the base class begins to load, so that the node is already in its form for
    // watching by then.
    if (GameModeManager::isReplayGameMode()) setState(node(), "watched");
    BaseGameStateUI::beginLoad(loadPromise, data, restoreState);
}

void AimingStateUI::setInfoText(const std::string& info) {
    if (infoField) infoField->setText(info);
}

bool AimingStateUI::toggleAimInfo() {
    // The panel is optional in the blueprint. Without it there is nothing to switch, and the
    // answer is false.
    if (!infoRect) return false;
    infoRect->setActive(!infoRect->isActive());
    return infoRect->isActive();
}

// Somebody who only watches cannot shoot, so the name and picture of the aiming player replace the flag.
static void showWatched(Node& place, const std::string& userId) {
    // Inactive nodes are searched too, as the picture may still be switched off at this moment.
    auto* picture = place.findBelow<ProfilePicController>(Inactive::Include);
    auto* name = place.child("name")->get<Label>();
    // Without a manager or an id the place keeps what it showed before. The inner promise of the
    // picture is returned, so that its loading belongs to the same chain.
    if (auto* users = UserInfoManager::instance(); users && !userId.empty())
        users->getSocialUserInfoData(userId)
            .then(picture,
                  [picture, name](const SocialUserInfo& player) {
                      name->setText(translate("game", "watch.aiming-player", {{"name", player.name}}));
                      return picture->setUserAndImage(player);
                  })
            .ifPossible();
}

void AimingStateUI::onEnterState() {
    aimState = dynamic_cast<AimState*>(gameState.get());
    takeShotHandler = dynamic_cast<ITakeShot*>(gameState.get());
    const Golfer* golfer = aimState ? aimState->getGolfer() : nullptr;
    if (GameModeManager::isReplayGameMode() && golfer && golfer->avatar)
        showWatched(*takeShotRect->node().child("watched"), golfer->avatar->getUserId());
    // Needed once here, because the event below reports changes and not the club already in hand.
    updateSelectedClub();
    const auto* mode = GolfGameModeBaseDriver::running();
    // With no golf mode running the bag stays shut as well: the button goes and the indicator
    // loses its button look.
    const bool opensBag = mode && mode->mayChangeClubs();
    clubButton->node().setActive(opensBag);
    setState(clubIndicator->node(), opensBag ? "button" : "");
    clubChanged = hear<GolferActiveClubChangedEvent>(this, [this](const GolferActiveClubChangedEvent& event) {
        // The sound is for a change marked as made while aiming; the picture follows any change.
        if (event.aiming) UISounds::playSfx("GP_ClubSwitch");
        updateSelectedClub();
    });
}

void AimingStateUI::onExitState() {
    takeShotHandler = nullptr;
    // The bus may already be gone when the game shuts down. Exchanging the token for an empty one
    // keeps a second exit from handing back the same subscription.
    if (EventBusRef::instanceValid()) eventBus().Unsubscribe(std::exchange(clubChanged, {}));
}

void AimingStateUI::updateSelectedClub() {
    const Golfer* golfer = aimState ? aimState->getGolfer() : nullptr;
    // For a putt the indicator keeps the club it last showed.
    if (golfer && !golfer->isPutting() && clubIndicator) clubIndicator->setClubInfo(golfer->selectedClub);
}

void AimingStateUI::handleShootButton() {
    // A state that takes shots without being an AimState passes, since it has no drag to wait for.
    if (!takeShotHandler || (aimState && aimState->isDragging())) return;
    eventBus().Publish(GoToSwingEvent());
    // Tested again because a listener of the event may have left the state, and onExitState clears
    // the pointer.
    if (takeShotHandler) takeShotHandler->takeShot();
}

void AimingStateUI::openBag() {
    if (aimState && !aimState->isDragging()) openWindow(bagInventoryInGame);
}

// The figures are refreshed in each frame, so a text that has not changed is not set again.
static void setNew(Label& label, const std::string& text) {
    if (label.text() != text) label.setText(text);
}

void AimingStateUI::showFigures(const Golfer& golfer, const Vec3& target) {
    setNew(*ringDistance, GolfTextUtil::getFormattedDistance(glm::distance(golfer.ball->position(), target), true));
    // The reach is in yards until the next line turns it into feet, the unit the formatter gets
    // for the ring as well. A carry of 200 with a ball multiplier of 1.1 is 220 yards, shown from
    // 660 feet.
    const float reach = golfer.getClubStat(ClubStatType::CarryDistance) * golfer.getBallStat(BallStatType::PowerMulti);
    setNew(*clubReachLabel, GolfTextUtil::getFormattedDistance(reach * GolfPhysicsUtils::YARDS_TO_FEET, true));
    setNew(*lieLabel, GolfTextUtil::getLieName(golfer.ball->currentTerrainUnderBall()));
}

// The distance stands beside the ring: to the right of it, or to the left where there is no room on the right.
void AimingStateUI::lateUpdate() {
    constexpr float leastRing = 46, arrows = 44, border = 24;  // units
    const TargetAimer* target = TargetAimer::current();
    const Golfer* golfer = aimState ? aimState->getGolfer() : nullptr;
    if (!target || !golfer || golfer->isPutting()) return;
    showFigures(*golfer, target->Position());
    Element& place = Element::on(*ringFigure);
    if (!standOver(place, target->Position())) return;
    Element* pill = Element::of(ringFigure->child("pill"));
    const auto* camera = GolfCameraManager::filming();
    const float ring = target->radius() * unitsPerFoot(*place.canvas(), *camera, target->Position());
    // A small ring counts as 46 units, so the pill keeps its distance from the arrows: a ring of
    // 20 gives 46 + 44 = 90.
    const float aside = std::max(ring, leastRing) + arrows;
    const float half = pill->width() / 2, middle = place.worldRect().center().x;
    // The limit for the pill's middle, counted from the centre of the canvas. On a canvas 1000
    // wide with a pill of 120 it is 500 - 24 - 60 = 416. With aside at 144, a ring at 100 puts the
    // pill at 304, on the right; a ring at 300 would need 504, so it goes left to 96.
    const float screen = place.canvas()->size().x / 2, furthest = screen - border - half;
    const bool hasRoom = middle + aside + half < furthest;
    float to = middle + (aside + half) * (hasRoom ? 1 : -1);
    // A ring whose middle is off the screen is not clamped, so its pill leaves with it instead of
    // sticking to the edge.
    if (std::abs(middle) < screen) to = std::clamp(to, -furthest, furthest);  // beside a short shot's ring is no room
    pill->setAnchoredPosition({to - middle, 0});
}

void AimingStateUI::slide(bool isIn, std::function<void()> complete) {
    constexpr float way = 48;  // units
    sliding.kill();
    // Starts from the present value of shown, so a hide during a show turns back from where it is
    // without a jump.
    sliding = tween(this, shown, isIn ? 1.0f : 0.0f, isIn ? Seconds(0.24) : Seconds(0.16), [this](float share) {
                  shown = share;
                  takeShotRect->setAlpha(share);
                  // The flag comes in from the side: 48 units away at share 0, 12 at 0.75, in
                  // place at 1.
                  Element::on(takeShotRect->node()).setNudge({way * (1 - share), 0});
                  shotFigures->setAlpha(share);
                  if (auto* distance = ringFigure->get<CanvasGroup>()) distance->setAlpha(share);
              }).ease(isIn ? Ease::outCubic : Ease::inCubic);
    sliding.onRealTime().onComplete(std::move(complete));
}

void AimingStateUI::show(const ViewPromise& showPromise, bool reverseAnimation) {
    setAlpha(1);
    setReceivesTouches(true);
    // The base class gets the promise after the slide, so whoever waits for it waits for the slide
    // too.
    slide(true, [this, showPromise, reverseAnimation] { BaseGameStateUI::show(showPromise, reverseAnimation); });
}

void AimingStateUI::hide(const ViewPromise& hidePromise, bool reverseAnimation) {
    // Touches are refused before the slide starts, so the fading flag cannot take a shot.
    setReceivesTouches(false);
    slide(false, [this, hidePromise, reverseAnimation] { BaseGameStateUI::hide(hidePromise, reverseAnimation); });
}

}
