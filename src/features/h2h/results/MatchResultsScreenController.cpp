#include "features/h2h/results/MatchResultsScreenController.h"

#include "account/UserServiceApi.h"
#include "assets/WebImage.h"
#include "core/Failures.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/blueprint/States.h"
#include "engine/tween/MotionSetting.h"
#include "features/equipment/CourseMasteryServiceApi.h"
#include "features/equipment/PinServiceApi.h"
#include "features/h2h/HighestTour.h"
#include "features/h2h/results/ResultSounds.h"
#include "features/h2h/service/BagInstead.h"
#include "features/social/FriendServiceApi.h"
#include "features/social/UserInfoManager.h"
#include "features/store/EntryFee.h"
#include "features/store/MysteryBoxServiceApi.h"
#include "features/store/RewardServiceApi.h"
#include "features/store/Spending.h"
#include "features/store/StoreUIUtil.h"
#include "models/GameDataServiceApi.h"
#include "models/User.h"
#include "net/commands/RequestException.h"
#include "presentation/audio/GameSoundManager.h"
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
    f("pinsPart", &Screen::pinsPart), f("pinsLabel", &Screen::pinsLabel);
    f("bagPart", &Screen::bagPart), f("bagLabel", &Screen::bagLabel);
    f("rematchButton", &Screen::rematchButton), f("rematchLabel", &Screen::rematchLabel);
    f("chatButton", &Screen::chatButton);
    f("addFriendButton", &Screen::addFriendButton), f("addFriendLabel", &Screen::addFriendLabel);
    f("victory", &Screen::victory), f("paper", &Screen::paper);
    f("coinFlight", &Screen::coinFlight), f("bagSlots", &Screen::bagSlots), f("bagFlight", &Screen::bagFlight);
    f("bagPlace", &Screen::bagPlace), f("tourSign", &Screen::tourSign);
    f.method("onRematch", &Screen::onRematch), f.method("onExit", &Screen::onExit);
    f.method("onChat", &Screen::onChat), f.method("onAddFriendPressed", &Screen::onAddFriendPressed);
}

// --- what the match has brought

// The reward is claimed before the screen is seen. If it doesn't come in time, it is left for the menu to claim.
void MatchResultsScreenController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                             const ViewData& restoreState) {
    heldGains.emplace();
    const auto* given = data.as<MatchResultsData>();
    if (!given || !given->state) throw std::runtime_error("There is no match whose result could be shown");
    results = given->state;
    h2hService = &getService<H2HServiceApi>();
    matchSession = std::make_shared<H2HMatchSession>(results->getMatchSession());
    const bool hasGivenUp = matchSession->forfeitUserId() == matchSession->localUserId;  // and wants to go on
    const Seconds patience{hasGivenUp ? 1 : 5};
    if (const auto user = getService<UserServiceApi>().getUser(); user && user->mysteryBoxUserData)
        for (auto& bag : user->mysteryBoxUserData->entries) slotsBefore.insert(bag->slotIndex);
    rewardFound = Promise<>("the reward of a match");
    const Promise<> found = *rewardFound;
    addLoadDependency(found);
    addLoadDependency(players->show(*matchSession));
    found.then(this, [this] { showResult(); });
    hear<GlobalRewardsToClaimUpdatedEvent>(this, [this](const auto&) { findReward(); });
    hear<H2HChatMessagesUpdatedEvent>(this, [this](const auto& event) { handleChatMessage(event); });
    hearWhatWasSaid();
    callLater(this, patience, [this] {
        if (auto waiting = std::exchange(rewardFound, std::nullopt)) waiting->resolve();
    }).onRealTime();
    UIScreen::beginLoad(loadPromise, data, restoreState);
    findReward();
    tellWhatPinsBrought();
}

void MatchResultsScreenController::findReward() {
    const auto user = getService<UserServiceApi>().getUser();
    if (userRewardGrant || !rewardFound || !user || !user->rewards) return;
    for (auto& grant : user->rewards->rewardsToClaim)
        if (auto match = std::dynamic_pointer_cast<H2HMatchRewardGrant>(grant);
            match && match->h2HRewardsDefn.matchId == matchSession->matchInfo->id)
            userRewardGrant = match;
    if (!userRewardGrant) return;
    auto settle = [this] {
        if (auto waiting = std::exchange(rewardFound, std::nullopt)) waiting->resolve();
    };
    getService<RewardServiceApi>()
        .claimGlobalRewardGrants({userRewardGrant->grantId}, GrantReason::h2hMatch)
        .then(this,
              [this, settle](const std::vector<ClaimedRewardGrant>& claimed) {
                  for (auto& each : claimed) clubPoints = each.rewardedItem.clubSeasonPoints;
                  settle();
              })
        .catchError(this, [settle](const Failure&) { settle(); });
}

void MatchResultsScreenController::showResult() {
    const bool hasWon = matchSession->didLocalUserWinMatch(), isTie = matchSession->didMatchEndInTie();
    resultLabel->setText(translate("game", isTie ? "match.tied" : hasWon ? "match.won" : "match.lost"));
    using Result = h2HRewardsDefn::PlacementType;
    playResult(this, isTie ? Result::TIED : hasWon ? Result::WON : Result::LOST);
    ScreenMusic::play(SoundClipTypes::PG_MusicLoop);
    showGains();
    tellWhatCoursePinBrought();
    if (const CurrencyPrice fee = rematchFee(); fee.price > 0)
        rematchLabel->setText(translate("game", "match.rematch-for", {{"price", StoreUIUtil::getPriceText(fee)}}),
                              Marks::Read);
    chatButton->node().setActive(!matchSession->isInTutorial && !isTie &&
                                 !matchSession->matchInfo->chatChannelId.empty());
    showAddFriend();
    if (matchSession->isFriendMatch()) setState(node(), "friendly");
    if (matchSession->isInTutorial) {  // the flag leads on to the player's first bag
        setState(node(), "first");
        needToRejectRematch = false;
    } else {
        showNewTour();
    }
}

// If the match has opened a tour, the flag leads there: in a row of rematches, nobody would hear of it.
void MatchResultsScreenController::showNewTour() {
    const auto* player = matchSession->matchInfo->getPlayer(matchSession->localUserId);
    const auto user = getService<UserServiceApi>().getUser();
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    if (!player || !user || !user->h2hUserData || !gameData || matchSession->isFriendMatch()) return;
    const int matchesBefore = user->h2hUserData->getTotalWins() + user->h2hUserData->getTotalLosses() - 1;
    for (auto& [number, tour] : gameData->h2hConfig) {
        const bool wasOpen = opensTour(*gameData, *tour, player->totalMaxTrophies, matchesBefore);
        if (wasOpen || !isTourOpen(*gameData, *tour, *user)) continue;
        leadsToNewTour = true;
        setState(node(), "newTour");
        rematchLabel->setText(translate("game", "match.new-tour", {{"tour", tour->getName()}}));
    }
}

// Residents can be asked, too: only ids of other computer golfers say that they belong to one.
void MatchResultsScreenController::showAddFriend() {
    const std::string& opponent = matchSession->opponentUserId;
    const auto& friends = getService<FriendServiceApi>();
    addFriendButton->node().setActive(!matchSession->isInTutorial &&
                                      !opponent.starts_with(UserInfoManager::BotPrefix) &&
                                      !friends.isFriend(opponent) && !friends.hasMessagesFromUser(opponent));
    addFriendLabel->setText(translate("friends", "add-friend"));
}

void MatchResultsScreenController::onAddFriendPressed() {
    auto& friends = getService<FriendServiceApi>();
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    const auto limits = gameData && gameData->friendConfig ? *gameData->friendConfig : GlobalGameData::FriendConfig();
    const bool isFull = int(friends.getFriends().size()) >= limits.maxFriends;
    if (isFull || int(friends.getSentFriendRequestMessages().size()) >= limits.maxFriendRequests) {
        UIManager::instance()->openGenericPopup(translate("common", "alert"),
                                                translate("friends", isFull ? "max-friends" : "max-requests"));
        return;
    }
    addFriendButton->setInteractable(false);
    friends.sendFriendRequest(matchSession->opponentUserId)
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

MatchGains MatchResultsScreenController::gains() const { return {*matchSession, userRewardGrant.get()}; }

// A player who has paid with a ticket, or has started the game anew since, sees no fee.
void MatchResultsScreenController::showGains() {
    holeLabel->setText(MatchupRows::holeOf(*matchSession));
    tourSign->show(matchSession->h2hConfig);
    const bool hasPaidCoins = matchSession->paidIn == CurrencyType::Virtual && matchSession->h2hConfig;
    feeLabel->node().setActive(hasPaidCoins);
    if (hasPaidCoins)
        feeLabel->setText(translate(
            "game", "match.fee",
            {{"value",
              toText(matchSession->h2hConfig->getPurse(matchSession->isFriendMatch()) / 2, NumberFormat::Thousands)}}));
    coinsWon = gains().coins;  // with what pins have brought
    coinsPart->setActive(userRewardGrant != nullptr);
    coinsLabel->setText((coinsWon > 0 ? "+" : "") + toText(coinsWon, NumberFormat::Thousands));
}

// What prop pins have brought is told by separate notices, so the result does not wait for it.
void MatchResultsScreenController::tellWhatPinsBrought() {
    const auto hole = matchSession->log.lastHoleCompleteEvent();
    if (!hole) return;
    auto& pins = getService<PinServiceApi>();
    pins.getPropPinResults(matchSession->matchInfo->id, hole->holeIndex, 0)
        .then(this,
              [this, &pins](const std::vector<PropPinResult>& results) {
                  if (results.empty()) return;
                  completedPropPins = results;
                  pins.showPropConclusion(results);
              })
        .ifPossible();
}

void MatchResultsScreenController::tellWhatCoursePinBrought() {
    const auto* player = matchSession->matchInfo->getPlayer(matchSession->localUserId);
    if (!player || !player->masteryPinTier) return;
    const bool hasCoins =
        userRewardGrant && userRewardGrant->h2HRewardsDefn.placementType != h2HRewardsDefn::PlacementType::LOST;
    getService<CourseMasteryServiceApi>().displayMasteryPinConsumed(
        {.tier = *player->masteryPinTier, .boostedClubPoints = clubPoints > 0, .boostedVC = hasCoins});
}

// --- before the player's eyes

void MatchResultsScreenController::afterLoad() {
    UIScreen::afterLoad();
    findPinChest();
    findNewBag();
}

// The chest holds the new pin already, because the reward has been claimed. The pin is hidden until its turn comes.
void MatchResultsScreenController::findPinChest() {
    const h2HRewardsDefn* reward = userRewardGrant ? &userRewardGrant->h2HRewardsDefn : nullptr;
    for (UIView* view : pinsPart->node().findAllBelow<UIView>())
        if (auto* chest = dynamic_cast<PinChestApi*>(view)) pinChest = chest;
    if (!reward || reward->pins == 0) return pinsPart->node().setActive(false);
    isPinChestFull = reward->pinAwardType == h2HRewardsDefn::PinAwardType::NONE_MAXED_OUT;
    pinsLabel->setText(translate("game", isPinChestFull ? "label.pin-slots-full" : "label.pin-awarded"));
    pinsPart->setAlpha(1);
    bagPart->setAlpha(0);
    if (!isPinChestFull) pinChest->removeLastPin();
}

// The bag lies in its slot already, because the reward has been claimed. The slot looks empty until its turn comes.
void MatchResultsScreenController::findNewBag() {
    for (UIView* view : bagSlots->findAllBelow<UIView>(Inactive::Include))
        if (auto* slot = dynamic_cast<MysteryBoxSlotApi*>(view)) slots.push_back(slot);
    for (MysteryBoxSlotApi* slot : slots) {
        slot->simplify();
        if (!newBag && slot->userEntry && !slotsBefore.contains(slot->slotIndex)) newBag = slot;
    }
    const bool isFull = userRewardGrant && userRewardGrant->h2HRewardsDefn.mysteryBagAwardType ==
                                               h2HRewardsDefn::MysteryBagAwardType::NONE_MAXED_OUT;
    bagPart->node().setActive((newBag || isFull) && matchSession->didLocalUserWinMatch());
    if (!bagPart->node().isActive()) return;
    if (!newBag)
        return bagLabel->setText(
            translate("game", "label.bag-slots-full",
                      {{"amount", toText(coinsInsteadOfBag(*matchSession->h2hConfig), NumberFormat::Thousands)}}));
    const std::string name = BagTypeUtil::getBagTypeDisplayName(newBag->userEntry->bagType);
    bagLabel->setText(translate("game", "label.bag-awarded", {{"type", name}}));
    newBag->setState(MysteryBoxSlotState::EMPTY);
    tellAwardedBag(*matchSession, newBag->userEntry->bagType);
}

// First the coins fly to the wallet, which counts up. Then come the pin and the bag.
void MatchResultsScreenController::didShow() {
    constexpr Seconds reading{1}, coinsFly{1.2};
    UIScreen::didShow();
    tellHowItEnded();
    if (matchSession->didLocalUserWinMatch()) celebrate();
    players->count(gains());
    const auto theirs = gains().isStakeOnly ? Promise<int>::resolved(0) : opponentsClubPoints(*matchSession);
    theirs.then(this, [this](int opponents) {
        players->countForClubs(
            PinServiceApi::getValueBoostedByProps(completedPropPins, clubPoints, RewardBoost::RewardTypes::GuildPoints),
            opponents);
    });
    callLater(this, reading, [this] {
        if (coinsWon > 0) coinFlight->OnSpawnClones();
        heldGains.reset();
    });
    Seconds next = reading + (coinsWon > 0 ? coinsFly : Seconds(0));
    if (pinsPart->node().isActive()) {
        callLater(this, next, [this] { bringPin(); });
        next += reading;
    }
    if (bagPart->node().isActive()) {
        callLater(this, next, [this] { bringBag(); });
        next += 2 * reading;
    }
    callLater(this, next,
              [this] { hear<MysteryBoxUpdatedEvent>(this, [this](const MysteryBoxUpdatedEvent&) { offerBags(); }); });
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

void MatchResultsScreenController::tellHowItEnded() {
    tellMatchResult(*matchSession, userRewardGrant ? &userRewardGrant->h2HRewardsDefn : nullptr, gains());
    const auto complete = matchSession->log.last<StrokePlayMatchCompleteEvent>();
    if (!complete) return;
    for (auto& player : complete->results)
        if (player.userId == matchSession->localUserId &&
            player.matchStatus == MatchPlayerInfo::MatchStatus::DISCONNECTED)
            UIManager::instance()->openGenericPopup(translate("game", "alert.connection-lost-title"),
                                                    translate("game", "alert.connection-lost-body"), true,
                                                    SoundClipTypes::popupEnter, true, false);
}

void MatchResultsScreenController::bringPin() {
    if (isPinChestFull) return GameSoundManager::play(SoundClipTypes::PG_BagSlotsFull);
    pinChest->updateUI();
    GameSoundManager::play(pinChest->getIsClaimable() ? SoundClipTypes::PG_PinBagBoxAppear
                                                      : SoundClipTypes::PG_PinBagAwarded);
}

void MatchResultsScreenController::bringBag() {
    constexpr Seconds change{0.2};
    pinsPart->fadeTo(0, change).onComplete([this] { pinsPart->node().setActive(false); });
    bagPart->fadeTo(1, change);
    if (!newBag) return GameSoundManager::play(SoundClipTypes::PG_BagSlotsFull);
    const Vec3 middleOfPicture{0, 29, 0};  // of a slot, above its foot
    bagPlace->node().setPosition(newBag->container().node().toWorld(middleOfPicture));
    bagFlight->deathEvents.subscribe(this, [this] { newBag->refreshState(); });
    const std::string picture = "Images/bags/mysteryBag_" + std::string(enumText(newBag->userEntry->bagType));
    bagFlight->spawnClones(
        [picture](Element& bag) { (void)bag.node().get<WebImage>()->setResourceImageDefaultOnFail(picture); });
    GameSoundManager::play(SoundClipTypes::PG_MysteryBagToSlot);
}

// Bags wait until the player starts one. Between two matches there is time for that, so that the slots don't fill up.
void MatchResultsScreenController::offerBags() {
    const auto user = getService<UserServiceApi>().getUser();
    if (matchSession->isInTutorial || !user || !user->mysteryBoxUserData) return;
    const auto& bags = user->mysteryBoxUserData->entries;
    const bool isOneOpening = std::ranges::any_of(bags, [](auto& bag) { return bag->canBeSpeedUp(); });
    if (bags.empty()) return bagPart->node().setActive(false);
    if (isOneOpening != isBagOffered) return;
    isBagOffered = !isOneOpening;
    bagLabel->setText(translate("game", isBagOffered ? "label.open-a-bag" : "label.bag-opens"));
    auto& touches = *bagSlots->get<CanvasGroup>();
    touches.interactable = touches.blocksRaycasts = isBagOffered;
    if (bagPart->node().isActive()) return;
    bagPart->node().setActive(true);
    bagPart->setAlpha(0);
    bagPart->fadeTo(1, Seconds(0.2));
}

// --- once more

CurrencyPrice MatchResultsScreenController::rematchFee() const {
    const auto& tour = matchSession->h2hConfig;
    if (!tour) return {};
    return {float(matchSession->isFriendMatch() ? tour->friendChallengeCoinCost : tour->coinCost),
            CurrencyType::Virtual};
}

void MatchResultsScreenController::onRematch() {
    if (matchSession->isInTutorial || leadsToNewTour) return onExit();
    if (isLeaving) return;
    rematchInitiated = true;
    needToRejectRematch = false;
    rematchButton->setWorking(true);
    chooseFee(rematchFee(), {float(matchSession->h2hConfig->sponsorshipCost), CurrencyType::SponsorshipTicketsH2H})
        .then(this, [this](const CurrencyPrice& fee) { askForRematch(fee); })
        .catchError(this, [this](const Failure&) { resetRematchButton(); });
}

void MatchResultsScreenController::askForRematch(const CurrencyPrice& fee) {
    spend(this, fee, {.on = "h2h", .type = "entry_fee"})
        .then(this,
              [this, fee] {
                  if (isLeaving) throw NonFatalException("The player has left the results");
                  return h2hService->rematch(matchSession->h2hConfig, matchSession->matchInfo->id, fee.currency);
              })
        .then(this,
              [this](const std::shared_ptr<const MatchInfo>& next) {
                  if (results) results->rematch(next->id);
              })
        .catchError(this, [this](const Failure& failure) { handleRematchFailure(failure); });
}

void MatchResultsScreenController::handleRematchFailure(const Failure& failure) {
    if (isLeaving) return;
    const auto* refused = failure.as<ServiceApiException>();
    if (refused && refused->errorCode == "REJECTED_MATCH_REQUEST") {
        rematchInitiated = false;
        rematchButton->node().setActive(false);
    } else {
        resetRematchButton();
        if (!wasCalledOff(failure))
            UIManager::instance()->openGenericPopup(translate("common", "sorry"),
                                                    translate("game", "alert.unable-create"), true,
                                                    SoundClipTypes::popupEnter, true, false);
    }
}

void MatchResultsScreenController::resetRematchButton() {
    rematchButton->setWorking(false);
    needToRejectRematch = true;
    rematchInitiated = false;
}

// The opponent may have said something before this screen came. A new subscriber gets the whole chat at once.
void MatchResultsScreenController::hearWhatWasSaid() {
    if (!matchSession->chatChannelSubscription) return;
    const auto once = std::make_shared<ChatChannelSubscription>(matchSession->chatChannelSubscription->channelId);
    once->messagesUpdatedHandler = [this](const std::vector<ChatMessage>& messages) {
        handleChatMessage({{}, messages});
    };
    auto& chats = getService<ChatServiceApi>();
    chats.registerSubscription(once);
    chats.unregisterSubscription(once);
}

// Either player may say no. After that, nobody can ask for a rematch.
void MatchResultsScreenController::handleChatMessage(const H2HChatMessagesUpdatedEvent& event) {
    if (matchSession->isInTutorial) return;  // the flag leads on to something else
    for (auto& message : event.chatMessages) {
        const auto* said = dynamic_cast<const ChatMessage::InGameChatItemPayload*>(message.payload.get());
        const auto* phrase = said ? dynamic_cast<const PreCannedTextChatItem*>(said->inGameChatItem.get()) : nullptr;
        if (!phrase || phrase->id != H2HServiceApi::rejectedRematchChatId) continue;
        rematchButton->node().setActive(false);
        needToRejectRematch = false;
    }
}

void MatchResultsScreenController::onExit() {
    isLeaving = true;
    if (rematchInitiated) h2hService->cancelMatch(), needToRejectRematch = true;
    if (results) results->exit();
}
Promise<> MatchResultsScreenController::onBackButton() {
    onExit();
    return Promise<>::resolved();
}

void MatchResultsScreenController::beginUnload(const ViewPromise& unloadPromise) {
    if (std::exchange(needToRejectRematch, false) && h2hService && matchSession)
        h2hService->rejectRematch(matchSession->matchInfo->id);
    UIScreen::beginUnload(unloadPromise);
}

}
