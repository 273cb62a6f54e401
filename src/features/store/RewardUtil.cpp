/*
 * Turns a reward into the list of things that a screen shows, and one such thing into a picture
 * and a number. Both GetReward functions append in a fixed order: a bag, premium and virtual
 * currency, packs, and last the amounts that both kinds of reward share; what is zero or missing
 * gets no entry. Where a reward only names its packs, the ids are split at their dots to find the
 * card and the count. showRewardPicture then picks the picture by the class of the entry.
 */
#include "features/store/RewardUtil.h"

#include "core/services/ServiceLocator.h"
#include "engine/describe/Enumeration.h"
#include "engine/text/PlainText.h"
#include "features/equipment/CourseMasteryServiceApi.h"
#include "features/equipment/InventoryServiceApi.h"
#include "features/equipment/PinServiceApi.h"
#include "features/store/RewardIds.h"
#include "features/store/StoreUIUtil.h"
#include "features/store/rewards/RevealedReward.h"
#include "ui/widgets/GolfUIUtil.h"

namespace Game::RewardUtil {

namespace {

template <class Shown, class... Parts>
void add(ShownRewards& rewards, Parts&&... parts) {
    rewards.push_back(std::make_shared<Shown>(std::forward<Parts>(parts)...));
}
// Zero and negative amounts get no entry, so callers need not check.
void addAmount(ShownRewards& rewards, std::int64_t amount, CurrencyType currency) {
    if (amount > 0) add<CurrencyReward>(rewards, amount, currency);
}

// The things that both kinds of rewards have. They come last.
void addCounted(ShownRewards& rewards, const RewardAmounts& reward) {
    if (!reward.specialPins.empty()) add<SpecialPinReward>(rewards, reward.specialPins);
    if (reward.masteryPins > 0) add<MasteryPinReward>(rewards, reward.masteryPins);
    // The loop below runs over all currencies, so a copy is cleared of what is shown elsewhere.
    // GetReward has already added premium and virtual currency ahead of the packs, mastery pins
    // have just been added, and season points follow after the loop. Without this they would
    // appear twice.
    RewardAmounts others = reward;
    others.premium = others.virtualCoins = others.masteryPins = others.rewardSeasonPoints = 0;
    // Each currency points to its own amount in the reward. One without a type is skipped, as
    // CurrencyReward needs a type.
    for (auto& each : currencies())
        if (each.type) addAmount(rewards, others.*each.amount, *each.type);
    addAmount(rewards, reward.rewardSeasonPoints, CurrencyType::RewardSeasonPoints);
}

// Returns "dewdrop" for "balls.dewdrop.5", and "5".
std::string secondPart(const std::string& id) {
    // With a single dot, the second search gives npos and the length becomes huge, which substr
    // cuts at the end of the text: "pins.silver" gives "silver". Without a dot the result is
    // empty.
    const std::size_t dot = id.find('.');
    if (dot == id.npos) return {};
    return id.substr(dot + 1, id.find('.', dot + 1) - dot - 1);
}
// Reads what follows the last dot. Without a dot, npos + 1 wraps round to 0, and the whole id is
// tried as a number.
std::optional<std::int64_t> countOf(const std::string& id) {
    return readNumber<std::int64_t>(id.substr(id.rfind('.') + 1));
}
// Only the first underscore divides: "pin_compass_1" gives "compass_1". Without one the result is
// empty, not the whole part.
std::string behindUnderscore(const std::string& part) {
    const std::size_t underscore = part.find('_');
    return underscore == part.npos ? "" : part.substr(underscore + 1);
}

// Counts the thresholds that the amount has reached, so the result runs from 0 to the number of
// steps.
int stepOf(std::int64_t amount, std::initializer_list<std::int64_t> steps) {
    return int(std::ranges::count_if(steps, [&](std::int64_t least) { return amount >= least; }));
}

}

// A bag made from its type leaves the URL empty, which is how showRewardPicture knows to use the
// built-in picture.
BagReward::BagReward(BagType bagType) : AnyBag(StoreUIUtil::bagPicture(bagType), bagType) {}
PinBagReward::PinBagReward(BagType bagType) : AnyBag(StoreUIUtil::pinBagPicture(bagType), bagType) {}

ShownRewards GetReward(const RewardInstance& reward) {
    ShownRewards shown;
    if (reward.attributes && reward.attributes->bagType) add<BagReward>(shown, *reward.attributes->bagType);
    addAmount(shown, reward.premium, CurrencyType::Premium);
    addAmount(shown, reward.virtualCoins, CurrencyType::Virtual);
    // These checks are needed: the pack rewards read the first pack with at(0) and would throw on
    // an empty list. All packs of one kind share a single entry.
    if (!reward.ballCardPacks.empty()) add<BallPackItemReward>(shown, reward.ballCardPacks);
    if (!reward.clubCardPacks.empty()) add<ClubPackItemReward>(shown, reward.clubCardPacks);
    if (!reward.pinCardPacks.empty()) add<PinPackItemReward>(shown, reward.pinCardPacks);
    addCounted(shown, reward);
    return shown;
}

ShownRewards GetReward(const RewardItem& reward) {
    ShownRewards shown;
    // A bag is shown only if it has an image and its preview is not switched off; a missing switch
    // counts as not switched off.
    if (reward.metadata && reward.metadata->bagImage) {
        const auto& picture = *reward.metadata->bagImage;
        if (!picture.image.empty() && !picture.disablePreviewImage.value_or(false))
            add<BagReward>(shown, picture.image);
    }
    addAmount(shown, reward.premium, CurrencyType::Premium);
    addAmount(shown, reward.virtualCoins, CurrencyType::Virtual);
    // Only the first id is read. If it has no number at its end, no balls are shown.
    if (!reward.ballPackIds.empty())
        if (const auto pack = ballCardPackFromRewardId(reward.ballPackIds[0]))
            add<BallPackItemReward>(shown, std::vector{*pack});
    // Clubs appear as a bag of the type that the id names, not as cards.
    if (!reward.clubPackIds.empty()) add<BagReward>(shown, getBagTypeFromRewardId(reward.clubPackIds[0]));
    if (!reward.pinPackIds.empty()) addPinRewards(shown, reward.pinPackIds[0]);
    addCounted(shown, reward);
    return shown;
}

std::optional<BallCardPack> ballCardPackFromRewardId(const std::string& rewardId) {
    const auto count = countOf(rewardId);
    return count ? std::optional(BallCardPack{secondPart(rewardId), *count}) : std::nullopt;
}

// "pins.pin_compass_1.2" gives two cards of "compass_1", while "pins.silver" has no number and
// gives a bag.
void addPinRewards(ShownRewards& rewards, const std::string& rewardId) {
    if (const auto count = countOf(rewardId))
        add<PinPackItemReward>(rewards, std::vector{PinCardPack{behindUnderscore(secondPart(rewardId)), *count}});
    else
        add<PinBagReward>(rewards, getBagTypeFromRewardId(rewardId));
}

// Adds nothing unless the id has both a number and a known pin. The map then holds exactly one
// pin, so reading its first entry later is valid.
void addSpecialPinRewards(ShownRewards& rewards, const std::string& rewardId) {
    const auto count = countOf(rewardId);
    const auto pin = PinServiceApi::getSpecialPinOfStoreId(behindUnderscore(secondPart(rewardId)));
    if (!count || !pin) return;
    Map<SpecialPin, int> pins;
    pins[*pin] = int(*count);
    add<SpecialPinReward>(rewards, std::move(pins));
}

// An amount equal to a step counts as having reached it: 499 gives 0, 500 gives 1, 8000 gives 4
// and 10,000 gives 5.
int getPremiumImageIndex(std::int64_t amount) { return stepOf(amount, {500, 1300, 3000, 8000, 10'000}); }
int getVirtualImageIndex(std::int64_t amount) { return stepOf(amount, {20'000, 60'000, 135'000, 680'000, 2'100'000}); }

std::string pictureOf(const Currency& currency, int pile) {
    const std::string_view picture = currency.picture;
    if (picture.empty()) return {};
    // A name that ends in a dash stands for a series of pictures and gets the pile number
    // appended; other names are used as they are, and the pile is ignored.
    return "Images/store/" + std::string(picture) + (picture.ends_with('-') ? std::to_string(pile) : "");
}

std::string getCurrencyImagePathByTypeAndAmount(CurrencyType currencyType, std::int64_t amount) {
    const Currency* currency = findCurrency(currencyType);
    if (!currency) return {};
    // All currencies except premium are measured by the virtual steps.
    return pictureOf(
        *currency, currencyType == CurrencyType::Premium ? getPremiumImageIndex(amount) : getVirtualImageIndex(amount));
}

}

namespace Game {

// The tests are tried in turn, and the first class that fits decides. AnyBag covers both card bags
// and pin bags, and its branch has no return of its own, so bags reach the 1 at the end.
std::int64_t showRewardPicture(WebImage& picture, const IReward& reward) {
    using namespace RewardUtil;
    const auto show = [&](const std::string& path) { picture.setResourceImageDefaultOnFail(path); };
    if (const auto* bag = dynamic_cast<const AnyBag*>(&reward)) {
        if (bag->bagImageURL.empty())
            show(bag->bagImagePath);
        else
            picture.setImageUrl(bag->bagImageURL).ifPossible();
    } else if (const auto* currency = dynamic_cast<const CurrencyReward*>(&reward)) {
        show(getCurrencyImagePathByTypeAndAmount(currency->currencyType, currency->amount));
        return currency->amount;
    } else if (const auto* balls = dynamic_cast<const BallPackItemReward*>(&reward)) {
        // front() relies on the constructor, which throws on an empty list. The amount returned
        // belongs to this same first pack.
        GolfUIUtil::loadBallImageSetDefaultOnFail(balls->ballPacks.front().ball, &picture);
        return balls->amount;
    } else if (const auto* clubs = dynamic_cast<const ClubPackItemReward*>(&reward)) {
        show(clubs->clubImagePath);
        return clubs->amount;
    } else if (const auto* pins = dynamic_cast<const PinPackItemReward*>(&reward)) {
        // A pin that the inventory does not find gets a general bag picture, but its amount is
        // still returned.
        const auto item = getService<InventoryServiceApi>().getPinProgressionItem(pins->pinPacks.front().pin);
        item ? GolfUIUtil::showPinImage(*item, picture) : show("Images/bags/pinBag_special");
        return pins->amount;
    } else if (const auto* special = dynamic_cast<const SpecialPinReward*>(&reward)) {
        // The map must not be empty. Only its first pin is shown and counted, even if there are
        // more.
        show(PinServiceApi::getSpecialPinPath(special->specialPins.begin()->first));
        return special->specialPins.begin()->second;
    } else if (const auto* mastery = dynamic_cast<const MasteryPinReward*>(&reward)) {
        show(CourseMasteryServiceApi::getMasteryPinPath(masteryPinTier()));
        return mastery->amount;
    } else if (const auto* points = dynamic_cast<const GuildPointsReward*>(&reward)) {
        show("Images/store/store-clubseasonpoints");
        return points->amount;
    }
    return 1;
}

}
