#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/replay/WatchedTournament.h"
#include "features/social/UserInfoManager.h"
#include "features/store/RewardServiceApi.h"
#include "features/tournaments/entry/EntryPrice.h"
#include "features/tournaments/entry/RoundPreparation.h"
#include "features/tournaments/hub/HubList.h"
#include "features/tournaments/info/TournamentInfoScreenController.h"
#include "features/tournaments/rewards/RulesRewardsController.h"
#include "features/tournaments/rewards/TournamentRewardsProcessor.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"

// What the player can do on the screen of a tournament.
namespace Game {

using InfoState = TournamentInfoScreenController::State;

void TournamentInfoScreenController::refresh() {
    updateTimerUI();
    if (const State now = stateNow(); std::exchange(currentState, now) != now) enterState(now);
    showButtons();
    showWatching();
}

static bool pays(const TournamentRewardGrant& grant, const DivisionOf<TournamentConfigItem>& division) {
    const TournamentRewardDefn& won = grant.tournamentRewardDefn;
    if (won.hasMysteryBagToClaim() || !division || !division->scaledRewardPreview) return true;
    return won.place > 0 && std::ranges::any_of(division->scaledRewardPreview->rewards,
                                                [&](const auto& row) { return won.place <= row.maxRank; });
}

// A player who has won nothing has nothing to collect: the final table opens by itself and tells them the result.
InfoState TournamentInfoScreenController::stateNow() {
    const auto& config = *tournamentInfo->config;
    const auto due = tournamentService->getNextTournamentStandingsToDisplay();
    const bool isDue = due && due->tournamentId == tournamentInfo->id;
    const auto grant = isDue ? tournamentService->getPendingRewardGrant(due->rewardDefnId, false) : nullptr;
    const bool hasWon = grant && pays(*grant, {tournamentInfo->config, due->division});
    if (!isCollecting) rewardsToClaim = hasWon ? grant : nullptr;
    if (rewardsToClaim || isCollecting) return State::COLLECT_REWARDS;
    if (grant && hasSeenEnd) TournamentRewardsProcessor::processRewards(grant).ifPossible();
    if (!config.hasStarted()) return State::OPEN_NOT_STARTED;
    if (config.isPlayable()) return State::STARTED;
    return config.hasStageEnded(config.getActiveStageIndex()) ? State::ENDED : State::NONE;
}

void TournamentInfoScreenController::enterState(State state) {
    constexpr Duration justNow = 1min;
    const bool isNews = TimeUtil::gameTimeNow() < tournamentInfo->config->getEndTime() + justNow;
    if (state == State::COLLECT_REWARDS && isNews)
        openWindow(tournamentTimesUpModal,
                   {.imageUrl = tournamentInfo->config->imageUrl, .tournamentId = tournamentInfo->id});
    if (state == State::ENDED) closeEntryWindows();
}

// Closes the windows in which the player could still enter the round that is over. Then the result is shown once,
// unless the player looks at something else.
void TournamentInfoScreenController::closeEntryWindows() {
    UILayer* popups = UIManager::instance()->getUILayer(LayerType::Popups);
    std::vector<UIView*> windows;
    if (UIView* window = popups->getCurrentView())
        if (window->path == tournamentEnterModal || window->path == restartModal || window->path == genericModal)
            windows.push_back(window);
    popups->unloadAndHideUIViews(windows).ifPossible().then(this, [this, popups] {
        const bool isPlayer = tournamentService->getUserTournamentEntry(tournamentInfo->id).has_value();
        if (isPlayer && isShowing && !popups->getCurrentView()) onStandingsButton();
    });
}

// As long as something waits to be collected, there is no way back.
Promise<> TournamentInfoScreenController::onBackButton() {
    return backButton->isActive() ? MenuScreen::onBackButton() : Promise<>::resolved();
}

// --- buttons

void TournamentInfoScreenController::showButtons() {
    const auto& config = *tournamentInfo->config;
    const int active = config.getActiveStageIndex();
    const bool hasPlayed = tournamentService->getUserTournamentEntry(tournamentInfo->id).has_value();
    standingsButton->setInteractable(hasPlayed);
    divisionRow->setActive(!hasPlayed && active == 0 && !config.hasStageEnded(active) && config.divisions.size() > 1);
    const bool isHeld = currentState == State::COLLECT_REWARDS && rewardsToClaim && !hasFailedToCollect;
    backButton->setActive(!isHeld);
    for (Component* button :
         std::initializer_list<Component*>{continueButton.get(), restartButton.get(), actionRow->get<Element>()})
        button->node().setActive(false);
    if (road.isUnderWay()) return;
    if (currentState == State::COLLECT_REWARDS) {
        continueButton->node().setActive(rewardsToClaim != nullptr);
        continueButton->setInteractable(!isCollecting);
        continueLabel->setText(translate("common", "button-collect-rewards"));
    } else {
        showOffer();
    }
}

// The flag button is for what costs nothing. Everything else has a button with its price. Players who have not qualified
// read how to.
void TournamentInfoScreenController::showOffer() {
    const RoundOffer offer = RoundOffer::of(*tournamentInfo, selectedDivision);
    using enum RoundOffer::Kind;
    const bool isShutOut = offer.kind == Enter && offer.refusal == RoundOffer::Refusal::NotQualified;
    const char* flagText = nullptr;
    switch (offer.kind) {
        case Nothing:
        case Replay: break;
        case Soon: flagText = "alert-starting-soon"; break;
        case Processing: flagText = "stage-processing"; break;
        case Continue: flagText = "continue-round"; break;
        case BuyBack:
        case Enter: flagText = offer.price ? nullptr : "play-round"; break;
    }
    continueButton->node().setActive(flagText || isShutOut);
    continueButton->setInteractable(offer.kind != Soon && offer.kind != Processing && !isShutOut);
    if (isShutOut)
        continueLabel->setText(conditionOf(*tournamentInfo));
    else if (flagText)
        continueLabel->setText(translate("tournaments", flagText));
    actionRow->setActive(offer.price && !isShutOut && (offer.kind == BuyBack || offer.kind == Enter));
    if (offer.price) {
        showEntryPrice(*priceButton, *offer.price);
        priceButton->node().get<Button>()->setInteractable(canBePaid(*offer.price));
    }
    for (Label* verb : {payVerb.get(), payTicketVerb.get()})
        verb->setText(translate("battle", offer.kind == BuyBack ? "item-resume" : "item-join"));
    sponsorshipButton->node().setActive(offer.tickets.has_value());
    if (offer.tickets) sponsorshipButton->setCosts({*offer.tickets});
    restartButton->node().setActive(offer.canReplay() && (offer.kind == Continue || offer.kind == Replay));
    restartLabel->setText(
        translate("tournaments", "message-replays",
                  {{"next", std::to_string(offer.replays + 1)}, {"max", std::to_string(offer.mostReplays)}}));
}

// --- watching somebody. The schedule says whom, and that changes as time goes on.

void TournamentInfoScreenController::showWatching() {
    const auto scheduled = tournamentService->getTournamentFromUnfilteredSchedule(tournamentInfo->id);
    const std::string me = getService<UserServiceApi>().getUserId().value_or("");
    const bool isOffered = scheduled && currentState == State::STARTED && !road.isUnderWay() && !isGoingToWatch &&
                           scheduled->config->spectatorUserIds.contains(me) &&
                           !scheduled->config->featuredUserIds.empty();
    if (!isOffered) return spectateButton->node().setActive(false);
    const std::string& user = *scheduled->config->featuredUserIds.begin();
    if (std::exchange(watchedUser, user) == user)
        return spectateButton->node().setActive(!spectateLabel->text().empty());
    spectateLabel->setText("");
    spectateButton->node().setActive(false);
    UserInfoManager::instance()
        ->getSocialUserInfoData(user)
        .then(this,
              [this, user](const SocialUserInfo& player) {
                  if (user == watchedUser)
                      spectateLabel->setText(translate("tournaments", "watch", {{"name", player.name}}));
              })
        .ifPossible();
}

void TournamentInfoScreenController::onSpectateButton() {
    if (std::exchange(isGoingToWatch, true)) return;
    TournamentConfigItem::DivisionStageConfig holes;  // of all divisions: the watched golfer may be in any
    for (const auto& division : tournamentInfo->config->divisions)
        for (const auto& hole : division.stages.at(std::size_t(tournamentInfo->config->getActiveStageIndex())).holeInfo)
            holes.holeInfo.push_back(hole);
    spectateButton->node().setActive(false);
    bringHoles(holes, *downloadBar, *downloadPart)
        .then(this,
              [this] {
                  FlowManager::instance()->loadGameMode(replayTournamentGameMode, WatchedTournament{tournamentInfo});
              })
        .catchError(this, [this](const Failure&) { isGoingToWatch = false; });
}

void TournamentInfoScreenController::onContinueButton() {
    if (currentState == State::COLLECT_REWARDS)
        onCollectRewards();
    else
        road.enter(selectedDivision, EntryRoad::Payment::Usual);
}

void TournamentInfoScreenController::onStandingsButton() {
    const UIView* open = UIManager::instance()->getUILayer(LayerType::Popups)->getCurrentView();
    if (open && open->path == standingsScorecardModal) return;
    hasSeenEnd = tournamentInfo->config->hasEnded();
    StandingsScorecardLoadData window;
    window.tournamentId = tournamentInfo->id;
    window.tournamentConfig = tournamentInfo->config;
    window.forceHideHeaderAndButtons = true;
    openWindow(standingsScorecardModal, window);
}

void TournamentInfoScreenController::onRulesRewards() {
    openWindow(tournamentRulesRewards, {tournamentInfo->id, tournamentInfo->config, selectedDivision});
}
void TournamentInfoScreenController::onLeaders() { openWindow(tournamentLeadersModal); }

// --- what has been won. Whatever fails on the way, the player can go on.

void TournamentInfoScreenController::onCollectRewards() {
    if (!rewardsToClaim || std::exchange(isCollecting, true)) return;
    showButtons();
    TournamentRewardsProcessor::processRewards(rewardsToClaim)
        .then(this,
              [this] {
                  hasFailedToCollect = false;
                  return TournamentRewardsProcessor::showClimb(rewardsToClaim, LayerType::Popups);
              })
        .catchError(this,
                    [this](const Failure& failure) {
                        hasFailedToCollect = true;
                        tellFailure(failure);
                    })
        .then(this,
              [this] {
                  const auto stages = tournamentService->getPendingStageRewardGrantIds(tournamentInfo->id);
                  if (stages.empty()) return Promise<>::resolved();
                  return getService<RewardServiceApi>()
                      .claimGlobalRewardGrants(stages, GrantReason::tournamentStageComplete)
                      .then([](const std::vector<ClaimedRewardGrant>&) {});
              })
        .ifPossible()
        .then(this, [this] {
            isCollecting = false;
            refresh();
        });
}

}
