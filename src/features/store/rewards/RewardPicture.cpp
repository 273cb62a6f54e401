/*
 * Chooses the picture for a store reward and returns the number to show with it. The kind of
 * reward is found by trying one type after another, and the first that fits decides both picture
 * and number.
 */
#include "features/store/RewardPicture.h"

#include "core/services/ServiceLocator.h"
#include "features/equipment/CourseMasteryServiceApi.h"
#include "features/equipment/InventoryServiceApi.h"
#include "features/equipment/PinServiceApi.h"
#include "features/store/rewards/RevealedReward.h"
#include "ui/widgets/GolfUIUtil.h"

namespace Game {

std::int64_t showRewardPicture(WebImage& picture, const IReward& reward) {
    using namespace RewardUtil;
    // The cast drops the result on purpose: nothing here waits for the picture.
    const auto show = [&](const std::string& path) { (void)picture.setResourceImageDefaultOnFail(path); };
    if (const auto* bag = dynamic_cast<const AnyBag*>(&reward)) {
        // An address for the picture goes before the path of a built-in one. A bag has no amount
        // of its own, so the function goes on to the final 1.
        if (bag->bagImageURL.empty())
            show(bag->bagImagePath);
        else
            picture.setImageUrl(bag->bagImageURL).ifPossible();
    } else if (const auto* currency = dynamic_cast<const CurrencyReward*>(&reward)) {
        show(getCurrencyImagePathByTypeAndAmount(currency->currencyType, currency->amount));
        return currency->amount;
    } else if (const auto* balls = dynamic_cast<const BallPackItemReward*>(&reward)) {
        // A reward may hold several packs, but the first one gives the picture, while the number
        // is the amount of the whole reward. The list must not be empty; the same holds for pins.
        GolfUIUtil::loadBallImageSetDefaultOnFail(balls->ballPacks.front().ball, &picture);
        return balls->amount;
    } else if (const auto* pins = dynamic_cast<const PinPackItemReward*>(&reward)) {
        const auto item = getService<InventoryServiceApi>().getPinProgressionItem(pins->pinPacks.front().pin);
        item ? GolfUIUtil::showPinImage(*item, picture) : show("Images/bags/pinBag_special");
        return pins->amount;
    } else if (const auto* special = dynamic_cast<const SpecialPinReward*>(&reward)) {
        // Picture and number both come from the first entry of the map, which must have at least
        // one.
        show(PinServiceApi::getSpecialPinPath(special->specialPins.begin()->first));
        return special->specialPins.begin()->second;
    } else if (const auto* mastery = dynamic_cast<const MasteryPinReward*>(&reward)) {
        show(CourseMasteryServiceApi::getMasteryPinPath(masteryPinTier()));
        return mastery->amount;
    } else if (const auto* points = dynamic_cast<const GuildPointsReward*>(&reward)) {
        show("Images/store/store-clubseasonpoints");
        return points->amount;
    }
    // Bags and kinds not listed above count as one thing; for the latter the picture is left as it
    // was.
    return 1;
}

}
