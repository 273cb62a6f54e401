/*
 * Presents the pin and the bag won in a match, one after the other in the same place, and
 * afterwards invites the player to open a bag. The calls must come in order: remember notes the
 * occupied slots before the reward arrives, hold finds the new bag and hides the news, and bring
 * plays it back on a schedule. Later updates of the bags change the invitation.
 */
#include "features/h2h/results/MatchPrizes.h"

#include "account/UserServiceApi.h"
#include "assets/WebImage.h"
#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "features/h2h/TourRules.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/matches/MatchAnalytics.h"
#include "features/store/MysteryBoxServiceApi.h"
#include "features/store/StoreUIUtil.h"
#include "models/User.h"
#include "presentation/audio/GameSoundManager.h"

namespace Game {

static const ComponentClass<MatchPrizes> matchPrizesClass("MatchPrizes");

static const std::vector<std::shared_ptr<MysteryBoxEntry>>& bagsOfPlayer() {
    return player().mysteryBoxUserData->entries;
}

void MatchPrizes::remember() {
    // hold compares with these indexes. Without this call every occupied slot would seem to hold a
    // new bag.
    for (auto& bag : bagsOfPlayer()) slotsBefore.insert(bag->slotIndex);
}

void MatchPrizes::hold(const H2HMatchSessionPointer& finished, const h2HRewardsDefn* reward) {
    match = finished;
    for (auto& slot : slots) {
        slot->simplify();
        // Takes the first slot that is occupied now but wasn't before: with 0 and 2 remembered and
        // 0, 1 and 2 filled, that is slot 1.
        if (!newBag && slot->userEntry && !slotsBefore.contains(slot->slotIndex)) newBag = slot;
    }
    using enum h2HRewardsDefn::MysteryBagAwardType;
    const bool areSlotsFull = reward && reward->mysteryBagAwardType == NONE_MAXED_OUT;
    pinsPart->node().setActive(reward && reward->pins > 0 && isUnlockedBySchool(QSchoolUnlock::PinBag));
    // A winner sees this part either for a new bag or for the coins that replace it when the slots
    // are full.
    bagPart->node().setActive(match->didLocalUserWinMatch() && (newBag || areSlotsFull));
    if (pinsPart->node().isActive()) {
        isPinChestFull = reward->pinAwardType == h2HRewardsDefn::PinAwardType::NONE_MAXED_OUT;
        pinsLabel->setText(translate("game", isPinChestFull ? "label.pin-slots-full" : "label.pin-awarded"));
        pinsPart->setAlpha(1);
        // The bag's part stays active but invisible while the pin has its turn; bringBag fades it
        // in.
        bagPart->setAlpha(0);
        // Takes the new pin out of the picture, so that updateUI in bringPin can make it appear.
        if (!isPinChestFull) pinChest->removeLastPin();
    }
    if (!bagPart->node().isActive()) return;
    if (!newBag) {
        // Whole numbers are divided, so a cost of 250 gives 62 coins.
        const std::string coins = toText(coinsInsteadOfBag(*match->h2hConfig), NumberFormat::Thousands);
        return bagLabel->setText(translate("game", "label.bag-slots-full", {{"amount", coins}}));
    }
    const BagType type = newBag->userEntry->bagType;
    bagLabel->setText(translate("game", "label.bag-awarded", {{"type", BagTypeUtil::getBagTypeDisplayName(type)}}));
    // The slot looks empty until the flying bag lands and refreshState shows the real content.
    newBag->setState(MysteryBoxSlotState::EMPTY);
    AnalyticsUtils::post("award-bag", {{"SOURCE", match->isInTutorial ? "ftue" : "h2h"},
                                       {"TYPE", MatchAnalytics::withCapital(std::string(enumText(type)))}});
}

// Each part shown delays what follows. With a start at 0.5 seconds and both parts, the pin comes
// at 0.5, the bag at 1.5, and updates are heard from 3.5 on, so an offer can't replace a text that
// is still being read.
void MatchPrizes::bring(Seconds after) {
    constexpr Seconds reading{1};
    if (pinsPart->node().isActive()) {
        callLater(this, after, [this] { bringPin(); });
        after += reading;
    }
    if (bagPart->node().isActive()) {
        callLater(this, after, [this] { bringBag(); });
        after += 2 * reading;
    }
    if (match->isInTutorial) return;  // lessons lead to the first bag
    callLater(this, after,
              [this] { hear<MysteryBoxUpdatedEvent>(this, [this](const MysteryBoxUpdatedEvent&) { offerBags(); }); });
}

void MatchPrizes::bringPin() {
    if (isPinChestFull) return GameSoundManager::play(SoundClipTypes::PG_BagSlotsFull);
    pinChest->updateUI();
    GameSoundManager::play(pinChest->getIsClaimable() ? SoundClipTypes::PG_PinBagBoxAppear
                                                      : SoundClipTypes::PG_PinBagAwarded);
}

void MatchPrizes::bringBag() {
    constexpr Seconds change{0.2};
    pinsPart->fadeTo(0, change).onComplete([this] { pinsPart->node().setActive(false); });
    bagPart->fadeTo(1, change);
    if (!newBag) return GameSoundManager::play(SoundClipTypes::PG_BagSlotsFull);
    const Vec3 middleOfPicture{0, 29, 0};  // of a slot, above its foot
    bagPlace->node().setPosition(newBag->container().node().toWorld(middleOfPicture));
    // Subscribed before the clones are spawned, so that no landing is missed.
    bagFlight->deathEvents.subscribe(this, [this] { newBag->refreshState(); });
    const std::string picture = StoreUIUtil::bagPicture(newBag->userEntry->bagType);
    bagFlight->spawnClones(
        [picture](Element& bag) { bag.node().get<WebImage>()->setResourceImageDefaultOnFail(picture); });
    GameSoundManager::play(SoundClipTypes::PG_MysteryBagToSlot);
}

// Bags wait until the player starts one. Between two matches there is time for that, so that the slots don't fill up.
void MatchPrizes::offerBags() {
    const auto bags = bagsOfPlayer();
    const bool isOneOpening = std::ranges::any_of(bags, [](auto& bag) { return bag->canBeSpeedUp(); });
    if (bags.empty()) return bagPart->node().setActive(false);
    // Goes on only when the text has to change. With no bag opening and none offered yet, the
    // offer is made; the next such update stops here, until a bag starts to open.
    if (isOneOpening != isBagOffered) return;
    isBagOffered = !isOneOpening;
    bagLabel->setText(translate("game", isBagOffered ? "label.open-a-bag" : "label.bag-opens"));
    // The part takes touches only while it offers something to open.
    touches->interactable = touches->blocksRaycasts = isBagOffered;
    // A part already in view just changes its text; a hidden one is faded in.
    if (bagPart->node().isActive()) return;
    bagPart->node().setActive(true);
    bagPart->setAlpha(0);
    bagPart->fadeTo(1, Seconds(0.2));
}

}
