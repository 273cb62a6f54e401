/*
 * Checks what the store would show for rewards and prices by comparing text. shown() writes a list
 * of rewards on one line, in order, so that a wrong kind, count or position is seen at once in the
 * comparison. Names and prices are expected as text keys such as store.free, next to the sprite
 * tags of their currencies.
 */
#include "features/store/RewardUtil.h"

#include <gtest/gtest.h>

#include "core/services/ServiceLocator.h"
#include "engine/describe/Enumeration.h"
#include "features/store/StoreUIUtil.h"

using namespace Game;

namespace {

// "gems 20, bag gold": what a screen would show.
std::string shown(const ShownRewards& rewards) {
    using namespace RewardUtil;
    std::string text;
    // The first kind that fits wins, and anything else becomes "?" instead of vanishing from the
    // line. Of several packs only the first is named.
    for (auto& reward : rewards) {
        if (!text.empty()) text += ", ";
        if (auto* currency = dynamic_cast<const CurrencyReward*>(reward.get()))
            text += std::string(enumText(currency->currencyType)) + " " + std::to_string(currency->amount);
        else if (auto* bag = dynamic_cast<const AnyBag*>(reward.get()))
            text += bag->bagImagePath + bag->bagImageURL;
        else if (auto* balls = dynamic_cast<const BallPackItemReward*>(reward.get()))
            text += balls->ballPacks[0].ball + " " + std::to_string(balls->amount);
        else if (auto* pins = dynamic_cast<const PinPackItemReward*>(reward.get()))
            text += pins->pinPacks[0].pin + " " + std::to_string(pins->amount);
        else
            text += "?";
    }
    return text;
}

}

TEST(RewardUtil, ShowsEachKindOnceAndInOrder) {
    World world;
    World::Scope scope(world);
    RewardItem item;
    item.virtualCoins = 100, item.premium = 20, item.sponsorshipTicketsChallenge = 2;
    // Of two packs of a kind only the first is shown: the gold bag and 5 dewdrop balls appear,
    // silver and breeze do not. The pin id loses its "pin_" and keeps compass_1, with 3 as the
    // count.
    item.clubPackIds = {"store.clubPack.tier-3.gold", "clubs.silver"};
    item.ballPackIds = {"balls.dewdrop.5", "balls.breeze.5"};
    item.pinPackIds = {"pins.pin_compass_1.3"};
    EXPECT_EQ(shown(RewardUtil::GetReward(item)),
              "Premium 20, Virtual 100, dewdrop 5, Images/bags/mysteryBag_gold, compass_1 3, "
              "SponsorshipTicketsChallenge 2");
    item = {};
    // A picture from the metadata stands as a bag of its own, ahead of the pins, until
    // disablePreviewImage takes it away. The ball id without a count is left out in both cases.
    item.metadata.emplace().bagImage = RewardItem::BagImage{"https://a/bag.png", {}};
    item.pinPackIds = {"pins.silver"};
    item.ballPackIds = {"balls.dewdrop"};
    EXPECT_EQ(shown(RewardUtil::GetReward(item)), "https://a/bag.png, Images/bags/pinBag_silver");
    item.metadata->bagImage->disablePreviewImage = true;
    EXPECT_EQ(shown(RewardUtil::GetReward(item)), "Images/bags/pinBag_silver");

    RewardInstance instance;
    instance.attributes.emplace().bagType = BagType::free;
    // The trophies do not appear in the result.
    instance.sponsorshipTicketsTournament = 5, instance.trophies = 9;
    EXPECT_EQ(shown(RewardUtil::GetReward(instance)), "Images/bags/mysteryBag_free, SponsorshipTicketsTournament 5");
    EXPECT_EQ(shown(RewardUtil::GetReward(RewardInstance())), "");

    const auto picture = [](CurrencyType currency, std::int64_t amount) {
        return RewardUtil::getCurrencyImagePathByTypeAndAmount(currency, amount);
    };
    // The number at the end grows with the amount: 499 gems give 0 and 1300 give 2. Mastery pins
    // have no such picture and give an empty path.
    EXPECT_EQ(picture(CurrencyType::Premium, 1300), "Images/store/store-premiumPack-2");
    EXPECT_EQ(picture(CurrencyType::Premium, 499), "Images/store/store-premiumPack-0");
    EXPECT_EQ(picture(CurrencyType::Virtual, 2'100'000), "Images/store/store-virtualPack-5");
    EXPECT_EQ(picture(CurrencyType::MasteryPins, 10), "");
}

TEST(StoreUIUtil, WritesPricesWithTheirPictures) {
    World world;
    World::Scope scope(world);
    Node::create("Services").add<ServiceLocator>();
    using enum CurrencyType;
    StoreItemDefn item;
    // A price of 0 becomes store.free with no sprite, and the next price follows without a space.
    // Season points have no sprite either, so their number stands alone.
    const struct {
        std::vector<CurrencyPrice> costs;
        const char* text;
    } cases[] = {
        {{{2500, Premium}}, "2,500 <sprite name=\"gems\">"},
        {{{0, Virtual}, {50, Premium}}, "store.free50 <sprite name=\"gems\">"},
        {{{2500, RewardSeasonPoints}}, "2,500"},
    };
    for (auto& each : cases) {
        item.costs = each.costs;
        EXPECT_EQ(StoreUIUtil::getStoreItemButtonText(item), each.text);
    }
    // This function writes 1500 without a comma, unlike the item text above, and keeps a fraction
    // such as 0.5. The flag picks the disabled sprite.
    EXPECT_EQ(StoreUIUtil::getCurrencyPriceButtonText({1500, Virtual}, true), "1500 <sprite name=\"coins_disabled\">");
    EXPECT_EQ(StoreUIUtil::getCurrencyPriceButtonText({0.5f, Premium}, false), "0.5 <sprite name=\"gems\">");
    EXPECT_EQ(StoreUIUtil::getNameByCurrencyType(MasteryPins), "base.masterypin");
    EXPECT_EQ(StoreUIUtil::getSpriteTagByCurrencyType(LuckyShots, true), "");

    using namespace RewardUtil;
    // The id "mystery" has a name of its own. An unknown id and a null reward both give NA.
    const BallPackItemReward mystery({{"mystery", 3}});
    const ClubPackItemReward unknown({{"nobody", 3}});
    EXPECT_EQ(StoreUIUtil::getRewardName(&mystery), "common.mystery-ball");
    EXPECT_EQ(StoreUIUtil::getRewardName(&unknown), "NA");
    EXPECT_EQ(StoreUIUtil::getRewardName(nullptr), "NA");
}
