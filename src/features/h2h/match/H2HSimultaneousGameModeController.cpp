#include "features/h2h/match/H2HSimultaneousGameModeController.h"

#include "app/ReloadManager.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/ads/BannerAdsChannel.h"
#include "features/h2h/match/MatchStates.h"
#include "features/h2h/match/WaysOutOfMatch.h"
#include "features/replay/ReplayShotData.h"
#include "features/social/SocialUserServiceApi.h"
#include "models/HoleResult.h"
#include "models/User.h"
#include "physics/shots/GolfGameSettings.h"
#include "play/computer/CPUGolferController.h"
#include "play/input/SwingEvents.h"
#include "play/states/AimSwingState.h"
#include "play/states/MessageStates.h"
#include "play/states/PuttingState.h"
#include "play/ui/ClubIndicator.h"
#include "play/ui/PlayerHudElementController.h"
#include "play/ui/WindIndicator.h"
#include "ui/views/UIManager.h"

// A match of two: who stands on the hole, what is shown there, and the way out.
namespace Game {

static const ComponentClass<H2HSimultaneousGameModeController> h2hModeClass("H2HSimultaneousGameModeController");

void H2HSimultaneousGameModeController::describe(Fields<H2HSimultaneousGameModeController>& f) {
    using Mode = H2HSimultaneousGameModeController;
    f.inherit<MatchMode>();
    f("userElement", &Mode::userElement), f("opponentElement", &Mode::opponentElement);
    f("settingsButton", &Mode::settingsButton), f("opponentClub", &Mode::opponentClub);
    f.optional("chatButton", &Mode::chatButton);
    f.method("onChatButton", &Mode::onChatButton);
}

// --- comes and goes

void H2HSimultaneousGameModeController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                                  const ViewData& restoreState) {
    sides.user.panel = userElement, sides.opponent.panel = opponentElement;
    sides.opponent.club = opponentClub;
    enter(getService<H2HServiceApi>().getCurrentMatchSession());
    world().part<CurrentMatch>().id = match().matchInfo->id;
    if (session().h2hConfig) needleSpeed = session().h2hConfig->matchConfig.needleSpeed;
    for (MatchSides::Side* side : sides.both()) {
        const auto* player = match().matchInfo->getPlayer(side->userId);
        side->panel->setUserInfo(side->userId, player ? player->getTotalTrophies() : 0);
    }
    BannerAdsChannel::set("h2h");
    MatchPlay::beginLoad(loadPromise, data, restoreState);
    hear<GolferTookShotEvent>(this, [this](const auto& event) { countStroke(event.golfer); });
}

void H2HSimultaneousGameModeController::makeGolfers() {
    for (auto& player : match().matchInfo->players) {
        if (!player.inventory) throw std::runtime_error("Somebody in the match has no clubs");
        (player.userId == sides.user.userId ? sides.user : sides.opponent).golfer =
            makeGolfer(*player.inventory, player.inventory->selectedBag(), player.totalMaxTrophies);
    }
    golfer = sides.user.golfer;
    if (!golfer || !sides.opponent.golfer) throw std::runtime_error("A match needs two players");
    Golfer& other = *sides.opponent.golfer;
    other.ingamePlayerType = session().isOpponentABot ? InGamePlayerType::CPU : InGamePlayerType::REMOTE;
    other.setAvatarInfo(sides.opponent.userId, true);
    other.setBallTrailBasedOnCarryTime();
    opponent = std::make_unique<OpponentActions>(sides.opponent,
                                                 match().matchInfo->getPlayer(sides.opponent.userId)->inventory);
    if (!session().isOpponentABot) return;
    computer = std::make_unique<ComputerOpponent>(other);
    report.computer = *computer;
    computer->onThinking = [this](int holeIndex) { report.thinks(holeIndex); };
    computer->onThought = [this](const ComputerOpponent::Report& thought) {
        report.thought(thought, golfer->ball->holePosition);
        if (!thought.isSuccess)
            report.diagnostics(std::string("CPU Sim Failure - ") + (thought.holeIndex > 0 ? "DISTANCE" : "SCORE"),
                               currentHoleIndex, shotIndex());
    };
    computer->onSendFailure = [this](const std::string& what) { saveServerPromiseFailureToEventLog(what, false); };
}

// A match that no mode plays would keep the player from the next one, also when the mode could not be loaded. A game
// that starts anew leads back into the match instead.
static bool isToBeGivenUp(const H2HMatchSessionPointer& session) {
    const auto* reload = ReloadManager::instance();
    if (!session || World::current().isEnding() || (reload && reload->willReloadNextFrame())) return false;
    const bool isPresent = session == getService<H2HServiceApi>().getCurrentMatchSession();
    return isPresent && !session->hasLocalUserLeft && !session->log.matchCompleteEvent();
}

void H2HSimultaneousGameModeController::leave() {
    if (isToBeGivenUp(h2hSession)) forfeitMatch();
    computer.reset();
    world().part<CurrentMatch>().id.clear();
    if (h2hSession) {
        getService<H2HServiceApi>().leaveChat(session());
        for (MatchSides::Side* side : sides.both()) forgetPlayer(side->userId);  // both have other trophies now
    }
    MatchPlay::leave();
}

// A new player's first match is a lesson: it is not recorded.
std::shared_ptr<const ReplayGameModeData> H2HSimultaneousGameModeController::getReplayGameModeData() const {
    if (!session().h2hConfig || session().isInTutorial) return nullptr;
    auto data = std::make_shared<H2HReplayGameModeData>();
    data->needleSpeed = getArrowSpeedModifier();
    data->tourName = session().h2hConfig->getName();
    return data;
}

// --- the hole

// The winds of a hole take turns while it is being played, the same for both.
std::optional<MatchWindInfo> H2HSimultaneousGameModeController::nextWind() const {
    constexpr int secondsOfAWind = 30;
    const auto& holes = match().matchInfo->matchCourseInfo.holes;
    const auto& winds = holes.at(std::min(std::size_t(currentHoleIndex), holes.size() - 1)).wind;
    if (winds.empty()) return std::nullopt;
    const int seconds = std::abs(int(toSeconds(TimeUtil::now() - presentHole()->timestamp)));
    return winds[std::size_t(seconds / secondsOfAWind) % winds.size()];
}

// The players tee off side by side: each two feet from the tee, and as far from the pin as the tee is.
Vec3 H2HSimultaneousGameModeController::teeOf(const Golfer& player) const {
    const Vec3 tee = startingTee(), pin = golfer->ball->holePosition, way = tee - pin;
    const float angle = 2 * std::asin(1 / std::max(glm::length(way), 1.0f)) * (player.playerIndex == 0 ? 1.0f : -1.0f);
    return pin + glm::angleAxis(angle, Vec3(0, 1, 0)) * way;
}

void H2HSimultaneousGameModeController::placePlayers(const HoleStartedEvent& hole) {
    for (MatchSides::Side* side : sides.both()) placeBall(*side, hole);
    settleGear();
    lastSelectedClub.reset();
    sides.beginHole();
    for (MatchSides::Side* side : sides.both())  // after a return to the match, some may have finished the hole
        if (hasHoledOut(*side)) side->panel->setFinal(determineHoleResult(side->getStrokes()));
    if (!hasHoledOut(sides.opponent)) opponent->selectClub(ClubType::Driver);
    if (computer) computer->holeIsThere(currentHoleIndex);
}

// A player who has finished the hole looks from the tee: cameras and aims need a place on the hole until the player
// watches the opponent, or the results are there.
void H2HSimultaneousGameModeController::placeBall(const MatchSides::Side& side, const HoleStartedEvent& hole) {
    const bool hasFinished = hasHoledOut(side);
    const auto* state = hasFinished ? nullptr : hole.playerStates.get(side.userId);
    side.golfer->ball->reset();
    place(*side.golfer, state && state->lastShotInfo ? &state->lastShotInfo->ballSetupData : nullptr);
    side.golfer->ball->node().setActive(!hasFinished);
}

void H2HSimultaneousGameModeController::hideHoledBalls() {
    for (auto& each : getGolfers())
        if (each->ball->shotResultsData->isBallInCup) each->ball->node().setActive(false);
}

// --- the other player

void H2HSimultaneousGameModeController::update() {
    if (!isLoaded) return;
    if (isOnHole()) followOpponent();
    MatchPlay::update();
    if (isOnHole()) watchClock();
}

void H2HSimultaneousGameModeController::handleOthersAction(const std::shared_ptr<const UserMatchAction>& action) {
    if (opponent) opponent->receive(action);
}

// The strokes of a computer golfer are counted by the server alone.
void H2HSimultaneousGameModeController::followOpponent() {
    for (auto& action : opponent->takeNew()) {
        if (opponent->show(*action)) {
            if (computer)
                hideHoledBalls();
            else
                eventBus().Publish(GolferTookShotEvent(sides.opponent.golfer.get()));
        }
        const auto* shot = dynamic_cast<const UserShotAction*>(action.get());
        addDebugDumpItem(
            EventItem("UserMatchAction: OPPONENT shotIndex=" + std::to_string(shot ? shot->shotIndex : -1)));
    }
    if (!computer) return;
    computer->step(session());
    sides.opponent.holeIndex = computer->holeIndex();
}

// --- what stands around the hole

void H2HSimultaneousGameModeController::handleGameStateChanged(GameState* from, GameState& to) {
    MatchPlay::handleGameStateChanged(from, to);
    const bool isCovered = dynamic_cast<const GameModeLoadingState*>(&to);
    if (!isCovered) raiseReadyToShow();
    const bool isResult = dynamic_cast<const MatchScreenState*>(&to);
    const bool isPlay = &to == aimSwingState.get() || &to == puttingState.get() ||
                        dynamic_cast<const TimesUpState*>(&to) || dynamic_cast<const WaitForGameCompleteState*>(&to);
    sides.showHud(isPlay);
    // A ball that comes to rest behind the results brings no picture back.
    sides.opponent.golfer->setAvatarInfo(sides.opponent.userId, !isResult);
    settingsButton->node().setActive(!isResult);  // also while a ball flies: there is a way out at any time
    for (MatchSides::Side* side : sides.both()) {
        side->panel->chatBubbleEnabled = !isResult;
        if (isResult) side->golfer->displayAvatar(false);
    }
    if (isResult && windIndicator) windIndicator->hide();
    const bool canChat = !isResult && !session().isInTutorial && !match().matchInfo->chatChannelId.empty();
    if (chatButton) chatButton->node().setActive(canChat && !isCovered);
}

// In the last second, nothing may cover the player's ball: this closes all windows. Once the time is up, the player may
// leave again, while the server judges.
void H2HSimultaneousGameModeController::watchClock() {
    constexpr int lastSeconds = 1;
    const bool isLast = modeState() == ModeState::PLAY_SHOT && userElement->isTimerRunning() &&
                        userElement->getTimerSeconds() < lastSeconds;
    if (settingsButton->interactable() == !isLast) return;
    settingsButton->setInteractable(!isLast);
    if (chatButton) chatButton->setInteractable(!isLast);
    if (isLast) UIManager::instance()->getUILayer(LayerType::Popups)->unloadAndHideAllViews();
}

// --- out of the match

// A new player cannot leave the first match.
void H2HSimultaneousGameModeController::onBack() {
    if (session().isInTutorial) {
        tell(translate("game", "alert.ftue-quit"));
        return;
    }
    askToForfeit(session(), windowLayer()).then(this, [this](bool isWanted) {
        if (!isWanted) return;
        match().log.events().empty() ? exitMode() : forfeitMatch();  // a server that is silent gives no results
    });
}

void H2HSimultaneousGameModeController::forfeitMatch() {
    if (session().hasLocalUserLeft) return;
    report.forfeit();
    addDebugDumpItem(EventItem("SendForfeitMatch"));
    logFailure(getService<H2HServiceApi>().sendForfeitMatchAction(), "sendForfeitMatchAction");
}

// Gives up first: otherwise the next start of the game would lead back into the same hole.
void H2HSimultaneousGameModeController::exitMode() {
    forfeitMatch();
    MatchPlay::exitMode();
}

std::string H2HSimultaneousGameModeController::getFriendlyName() const {
    return session().isInTutorial ? "ftue" : MatchMode::getFriendlyName();
}

}
