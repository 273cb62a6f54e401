#include "features/h2h/results/MatchResultsScreenController.h"

#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/tween/MotionSetting.h"
#include "features/equipment/CourseMasteryServiceApi.h"
#include "features/h2h/results/MatchResultReport.h"
#include "features/h2h/results/ResultSounds.h"
#include "features/social/FriendLimits.h"
#include "features/social/UserInfoManager.h"
#include "net/commands/RequestException.h"
#include "presentation/audio/SoundComponents.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<MatchResultsScreenController> matchResultsScreenClass("MatchResultsScreenController");

void MatchResultsScreenController::describe(Fields<MatchResultsScreenController>& f) {
    using Screen = MatchResultsScreenController;
    f.inherit<UIScreen>();
    f("players", &Screen::players), f("resultLabel", &Screen::resultLabel), f("holeLabel", &Screen::holeLabel);
    f("feeLabel", &Screen::feeLabel), f("coinsLabel", &Screen::coinsLabel), f("coinsPart", &Screen::coinsPart);
    f("coinFlight", &Screen::coinFlight), f("matchPrizes", &Screen::matchPrizes);
    f("rematchOffer", &Screen::rematchOffer);
    f("chatButton", &Screen::chatButton), f("addFriendButton", &Screen::addFriendButton);
    f("addFriendLabel", &Screen::addFriendLabel);
    f("victory", &Screen::victory), f("paper", &Screen::paper), f("tourSign", &Screen::tourSign);
    f.method("onChat", &Screen::onChat), f.method("onAddFriendPressed", &Screen::onAddFriendPressed);
}

// The reward is claimed before the screen is seen.
void MatchResultsScreenController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                             const ViewData& restoreState) {
    heldGains.emplace();
    const auto* given = data.as<MatchResultsData>();
    if (!given || !given->state) throw std::runtime_error("There is no match whose result could be shown");
    match = std::make_shared<H2HMatchSession>(given->state->getMatchSession());
    matchPrizes->remember();
    addLoadDependency(players->show(*match));
    addLoadDependency(claimGains(this, match).then(this, [this, results = given->state](const MatchGains& known) {
        gains = known;
        showResult();
        rematchOffer->show(match, results);
    }));
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void MatchResultsScreenController::showResult() {
    const bool hasWon = match->didLocalUserWinMatch(), isTie = match->didMatchEndInTie();
    resultLabel->setText(translate("game", isTie ? "match.tied" : hasWon ? "match.won" : "match.lost"));
    using Result = h2HRewardsDefn::PlacementType;
    playResult(this, isTie ? Result::TIED : hasWon ? Result::WON : Result::LOST);
    ScreenMusic::play(SoundClipTypes::PG_MusicLoop);
    holeLabel->setText(MatchupRows::holeOf(*match));
    tourSign->show(match->h2hConfig);
    showCoins();
    tellWhatCoursePinBrought();
    chatButton->node().setActive(!match->isInTutorial && !isTie && !match->matchInfo->chatChannelId.empty());
    showAddFriend();
}

// A player who has paid with a ticket, or has started the game anew since, sees no fee.
void MatchResultsScreenController::showCoins() {
    const bool hasPaidCoins = match->paidIn == CurrencyType::Virtual && match->h2hConfig;
    feeLabel->node().setActive(hasPaidCoins);
    if (hasPaidCoins) {
        const auto fee = match->h2hConfig->getPurse(match->isFriendMatch()) / 2;
        feeLabel->setText(translate("game", "match.fee", {{"value", toText(fee, NumberFormat::Thousands)}}));
    }
    coinsPart->setActive(gains.reward != nullptr);
    coinsLabel->setText((gains.coins > 0 ? "+" : "") + toText(gains.coins, NumberFormat::Thousands));
}

void MatchResultsScreenController::tellWhatCoursePinBrought() {
    const auto* player = match->matchInfo->getPlayer(match->localUserId);
    if (!player || !player->masteryPinTier) return;
    const bool hasCoins = gains.reward && gains.reward->placementType != h2HRewardsDefn::PlacementType::LOST;
    getService<CourseMasteryServiceApi>().displayMasteryPinConsumed(
        {.tier = *player->masteryPinTier, .boostedClubPoints = gains.clubPoints > 0, .boostedVC = hasCoins});
}

// Residents can be asked, too: only ids of other computer golfers say that they belong to one.
void MatchResultsScreenController::showAddFriend() {
    const std::string& opponent = match->opponentUserId;
    const auto& friends = getService<FriendServiceApi>();
    addFriendButton->node().setActive(!match->isInTutorial && !opponent.starts_with(UserInfoManager::BotPrefix) &&
                                      !friends.isFriend(opponent) && !friends.hasMessagesFromUser(opponent));
}

void MatchResultsScreenController::onAddFriendPressed() {
    if (const char* why = whyNoMoreRequests()) {
        UIManager::instance()->openGenericPopup(translate("common", "alert"), translate("friends", why));
        return;
    }
    addFriendButton->setInteractable(false);
    getService<FriendServiceApi>()
        .sendFriendRequest(match->opponentUserId)
        .then(this,
              [this](const FriendServiceApi::Refusal& refusal) {
                  if (refusal) throw ServiceApiException(*refusal);
                  addFriendLabel->setText(translate("friends", "added"));
              })
        .catchError(this, [this](const Failure& failure) {
            addFriendButton->setInteractable(true);
            tellFailure(failure);
        });
}

void MatchResultsScreenController::afterLoad() {
    UIScreen::afterLoad();
    matchPrizes->hold(match, gains.reward.get());
}

// First the coins fly to the wallet, which counts up. Then come the pin and the bag.
void MatchResultsScreenController::didShow() {
    constexpr Seconds reading{1}, coinsFly{1.2};
    UIScreen::didShow();
    tellMatchResult(*match, gains);
    tellLostConnection();
    if (match->didLocalUserWinMatch()) celebrate();
    players->count(gains);
    callLater(this, reading, [this] {
        if (gains.coins > 0) coinFlight->OnSpawnClones();
        heldGains.reset();
    });
    matchPrizes->bring(gains.coins > 0 ? reading + coinsFly : reading);
}

// A won match is greeted as what comes out of a bag.
void MatchResultsScreenController::celebrate() {
    constexpr Seconds dawn{0.5}, arrival{0.36};
    constexpr float fromAfar = 0.7f;
    victory->node().setActive(true);
    victory->fadeTo(1, dawn);
    if (world().part<MotionSetting>().isReduced()) return;
    paper->play();
    tween(this, fromAfar, 1.0f, arrival, [this](float size) { resultLabel->node().setLocalScale(Vec3(size)); })
        .ease(Ease::outBack)
        .onRealTime();
}

void MatchResultsScreenController::tellLostConnection() {
    const auto complete = match->log.last<StrokePlayMatchCompleteEvent>();
    if (!complete) return;
    for (auto& player : complete->results)
        if (player.userId == match->localUserId && player.matchStatus == MatchPlayerInfo::MatchStatus::DISCONNECTED)
            UIManager::instance()->openGenericPopup(translate("game", "alert.connection-lost-title"),
                                                    translate("game", "alert.connection-lost-body"));
}

Promise<> MatchResultsScreenController::onBackButton() {
    rematchOffer->onExit();
    return Promise<>::resolved();
}

void MatchResultsScreenController::beginUnload(const ViewPromise& unloadPromise) {
    rematchOffer->decline();
    UIScreen::beginUnload(unloadPromise);
}

}
