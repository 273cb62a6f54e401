/*
 * Shows a reward as one picture with a short text, and tells the player more about it when it is
 * tapped. The public setters reduce what they get to a single reward, which setData() displays and
 * keeps for the tap. onItemPressed() then goes by the season standing: it explains the reward,
 * opens a message first, or offers the pass. setData() leaves the standing and the pack ids alone
 * but clears standsForSeveral, so a setter that needs that flag must set it afterwards.
 */
#include "features/progression/MissionsRewardImage.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "features/equipment/BallWindows.h"
#include "features/equipment/CourseMasteryUserData.h"
#include "features/equipment/MasteryWindows.h"
#include "features/equipment/PinWindows.h"
#include "features/h2h/H2HServiceApi.h"
#include "features/progression/missions/MissionsScreenController.h"
#include "features/store/MysteryBoxServiceApi.h"
#include "features/store/RewardIds.h"
#include "features/store/RewardUtil.h"
#include "features/store/StoreUIUtil.h"
#include "ui/views/UIManager.h"
#include "ui/widgets/UIToolTipItem.h"

namespace Game {

static const ComponentClass<MissionsRewardImage> missionsRewardImageClass("MissionsRewardImage");

void MissionsRewardImage::describe(Fields<MissionsRewardImage>& f) {
    f("rewardImage", &MissionsRewardImage::rewardImage);
    f.optional("rewardDescription", &MissionsRewardImage::rewardDescription);
    f.optional("disableBagDescription", &MissionsRewardImage::disableBagDescription);
    f.method("onItemPressed", &MissionsRewardImage::onItemPressed);
}

void MissionsRewardImage::setData(const RewardItem& rewardItem, int index) {
    const ShownRewards all = RewardUtil::GetReward(rewardItem);
    // An index outside the list hides the image: with two rewards, 0 and 1 show one, while -1 and
    // 2 give null.
    setData(index >= 0 && index < int(all.size()) ? all[std::size_t(index)] : nullptr);
}

void MissionsRewardImage::setData(const RewardInstance& rewardInstance, int index) {
    const ShownRewards all = RewardUtil::GetReward(rewardInstance);
    setData(index >= 0 && index < int(all.size()) ? all[std::size_t(index)] : nullptr);
}

// Squeezes a whole season reward into one picture: a bag if there is one, the reward itself if it
// is alone, or else a special bag as a symbol. Balls together with coins, for example, appear as
// that symbol.
void MissionsRewardImage::setSeasonRewardData(const std::optional<RewardItem>& rewardItem, const OfSeason& standing) {
    season = standing;
    const ShownRewards all = rewardItem ? RewardUtil::GetReward(*rewardItem) : ShownRewards();
    if (all.empty()) return setData(nullptr);
    // Kept for explainBag(), which reads the tour from them.
    setPackIds(*rewardItem);
    const auto bag = std::ranges::find_if(
        all, [](auto& reward) { return dynamic_cast<const RewardUtil::BagReward*>(reward.get()) != nullptr; });
    // A bag wins even if other rewards come with it; those are then not shown.
    if (bag != all.end()) return setData(*bag);
    if (all.size() == 1) return setData(all.front());
    setData(std::make_shared<RewardUtil::BagReward>(BagType::special));
    // Has to follow setData(), which resets it. It keeps explainBag() from listing the contents of
    // a bag that the player will not get.
    standsForSeveral = true;
}

void MissionsRewardImage::setPassReward(const RewardInstance& reward, const std::optional<CurrencyPrice>& price) {
    passPrice = price;
    // With a price, the reward is treated as a premium one of the season, so a tap is judged by
    // that standing. Without one, a tap only explains it.
    season = price ? std::optional(OfSeason{.isPremium = true}) : std::nullopt;
    // Only the first of the rewards is shown.
    setData(reward, 0);
}

Vec2 MissionsRewardImage::center() const { return Element::of(rewardImage->node())->worldRect().center(); }

void MissionsRewardImage::setData(std::shared_ptr<const IReward> reward) {
    // Asked before the move below, which leaves `reward` empty.
    node().setActive(reward != nullptr);
    currentSelectedIReward = std::move(reward);
    standsForSeveral = false;
    // Null is stored too, so that a tap cannot explain the previous reward.
    if (!currentSelectedIReward) return;
    lastRewardAmt = showRewardPicture(*rewardImage, *currentSelectedIReward);
    // A bag has its name as text, unless that is switched off; other rewards have their amount,
    // and nothing if it is below 1.
    if (const auto* bag = dynamic_cast<const RewardUtil::AnyBag*>(currentSelectedIReward.get()))
        setRewardDescription(disableBagDescription ? "" : BagTypeUtil::getBagTypeDisplayName(bag->bagType));
    else
        setRewardDescription(lastRewardAmt < 1 ? "" : toText(lastRewardAmt, NumberFormat::Thousands));
}

// Only the first id of each sort is kept; with none, the tour is chosen in another way.
void MissionsRewardImage::setPackIds(const RewardItem& rewardItem) {
    clubPackId = rewardItem.clubPackIds.empty() ? "" : rewardItem.clubPackIds.front();
    pinPackId = rewardItem.pinPackIds.empty() ? "" : rewardItem.pinPackIds.front();
}

void MissionsRewardImage::setRewardDescription(const std::string& description) {
    if (rewardDescription) rewardDescription->setText(description);
}

// --- what it is

// A bag is filled for the tour that its pack's id names, or else for the player's highest one.
void MissionsRewardImage::explainBag(const RewardUtil::AnyBag& bag) {
    // The tooltip is shared by the screen, so the search goes up to the screen and from there
    // down. Outside a screen nothing is explained.
    const Component* screen = node().findAbove<UIScreen>();
    auto* toolTip = screen ? screen->node().findBelow<UIToolTipItem>() : nullptr;
    if (standsForSeveral || !toolTip) return;
    const bool holdsPins = dynamic_cast<const RewardUtil::PinBagReward*>(&bag);
    int tour = getTourFromRewardId(holdsPins ? pinPackId : clubPackId);
    // Below 1 means that the id gave no tour, which is also so when there is no id.
    if (tour < 1) tour = getService<H2HServiceApi>().getHighestTourUnlocked(player());
    const auto& bags = getService<MysteryBoxServiceApi>();
    const auto inside = holdsPins ? bags.getMysteryBagDistribution(pinBagId(bag.bagType, tour))
                                  : bags.getMysteryBagDistribution(bag.bagType, tour);
    // Without known contents, no tooltip appears.
    if (!inside) return;
    toolTip->setData(translate("tournaments", "bag-contents",
                               {{"common", std::to_string(inside->numCommon)},
                                {"rare", std::to_string(inside->numRare)},
                                {"epic", std::to_string(inside->numEpic)}}),
                     &rewardImage->node());
}

void MissionsRewardImage::onItemPressed() {
    if (!currentSelectedIReward) return;
    if (!season) return explain();
    // Comes before the check for unlocked, so a premium reward that is still locked offers the
    // pass too.
    if (season->isPremium && !season->hasPremiumPass) return offerPass();
    if (season->unlocked && season->canCollect) return;  // its row has a button for claiming
    // Unlocked rewards that can still be collected have returned above, so an unlocked one here
    // was claimed before.
    season->unlocked ? prompt("already-claimed") : prompt("locked");
}

// The key completes both text ids: "locked" gives "title.message-locked" and "message.locked".
// Whatever closes the popup, the explanation follows.
void MissionsRewardImage::prompt(const char* key) {
    UIManager::instance()
        ->openGenericPopup(translate("rewardSeason", std::string("title.message-") + key),
                           translate("rewardSeason", std::string("message.") + key), false)
        .then(this, [this](const std::optional<std::string>&) { explain(); });
}

// Players who do not want the pass at least learn what the reward is.
void MissionsRewardImage::offerPass() {
    auto modal = std::make_shared<GenericModalData>(translate("rewardSeason", "title.message-unlock-premium"),
                                                    translate("rewardSeason", "message.get-crestal-pass"), false);
    modal->marks = Marks::Read;
    // The button bears the price if passPrice is set, otherwise a general label.
    auto& pass = modal->addButton(
        "buy", passPrice ? StoreUIUtil::priceOnButton(*passPrice) : translate("missions", "label.incentive"));
    if (passPrice) pass.setFees({*passPrice});
    modal->addButton("ok", translate("common", "cancel"), ActionType::REJECT);
    UIManager::instance()->openGenericPopup(std::move(modal)).then(this, [this](const std::optional<std::string>& id) {
        auto* screen = node().findAbove<MissionsScreenController>();
        // The purchase is left to the missions screen. Cancelling, closing without an answer, or
        // having no such screen above all lead to the explanation.
        id == "buy" && screen ? screen->onCrestalPassPressed() : explain();
    });
}

void MissionsRewardImage::explain() {
    using namespace RewardUtil;
    // This may run long after the tap, when a popup has closed, and explains what is shown by
    // then. If that is null, every cast below fails and nothing opens.
    const IReward* shown = currentSelectedIReward.get();
    if (const auto* bag = dynamic_cast<const AnyBag*>(shown)) return explainBag(*bag);
    if (const auto* balls = dynamic_cast<const BallPackItemReward*>(shown)) {
        // Only the first pack is previewed, with the amount of the whole reward. The list must not
        // be empty, and the same holds for the pins below.
        previewBall(balls->ballPacks.front().ball, int(balls->amount), "season");
    } else if (const auto* pins = dynamic_cast<const PinPackItemReward*>(shown)) {
        previewPin(pins->pinPacks.front().pin, int(pins->amount));
    } else if (const auto* special = dynamic_cast<const SpecialPinReward*>(shown)) {
        // Takes the first type only; there must be at least one.
        const auto& [type, count] = *special->specialPins.begin();
        openWindow(specialPinModal, {.specialPinType = type, .pinCount = count});
    } else if (const auto* mastery = dynamic_cast<const MasteryPinReward*>(shown)) {
        CourseMasteryPinInfoLoadData window{.masteryPinCount = int(mastery->amount), .hideChargesRow = true};
        const auto& own = *player().courseMastery;
        // Tier and percentage are the player's own at this moment, not part of the reward.
        window.masteryPinTier = own.masteryPinTier, window.percentageCompleted = own.percentageCompleted;
        openWindow(courseMasteryPinInfoModal, window);
    } else if (const auto* money = dynamic_cast<const CurrencyReward*>(shown)) {
        // Built only to ask whether the currency is a ticket; its amount is not used. Other
        // currencies open nothing.
        const CurrencyPrice price{float(money->amount), money->currencyType};
        if (price.isTypeOfTicket())
            UIManager::instance()->openGenericPopup(StoreUIUtil::getNameByCurrencyType(money->currencyType),
                                                    translate("rewardSeason", "message.item-ticket"));
    }
}

}
