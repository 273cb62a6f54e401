/*
 * Builds the texts, sprite tags and picture paths with which currencies, prices and rewards are
 * shown. Sprites and names come from what findCurrency knows about a currency, and one that it
 * does not know is treated as real money. Prices are a number joined to a sprite tag, with
 * separate wordings for what is free. Names of rewards depend on loaded game data, so the lookup
 * may throw, and getRewardName turns that into a placeholder. Opening the purchase confirmation is
 * the only step here that shows a window.
 */
#include "features/store/StoreUIUtil.h"

#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "features/store/StoreServiceApi.h"
#include "features/store/shop/ConfirmPurchaseModalController.h"
#include "models/GameDataServiceApi.h"
#include "ui/views/UIManager.h"

namespace Game::StoreUIUtil {

namespace {

std::string tagOf(const std::string& sprite) { return "<sprite name=\"" + sprite + "\">"; }

// Replaces the point with the player's own decimal mark, so 4.99 becomes "4,99" where that is a
// comma. A number without a point stays as it is.
std::string asPlayersWrite(float number) {
    std::string text = numberText(number);
    if (const std::size_t point = text.find('.'); point != text.npos)
        text.replace(point, 1, numberStyle().decimalPoint);
    return text;
}

template <class Shown>
const Shown* as(const IReward& reward) {
    return dynamic_cast<const Shown*>(&reward);
}

const GlobalGameData& gameData() {
    const auto cached = getService<GameDataServiceApi>().getCachedGlobalGameData();
    // Throwing lets nameOf use the data without checks of its own; getRewardName catches it.
    if (!cached) throw std::out_of_range("no game data yet");
    return *cached;
}

// Throws if the game data does not know the thing.
std::string nameOf(const IReward& reward) {
    using namespace RewardUtil;
    if (auto* currency = as<CurrencyReward>(reward)) return getNameByCurrencyType(currency->currencyType);
    // Covers card bags and pin bags alike. A bag made from a web address has no type of its own
    // and is named by the default, special.
    if (auto* bag = as<AnyBag>(reward)) return translate("bagType", enumText(bag->bagType));
    if (auto* balls = as<BallPackItemReward>(reward)) {
        const std::string& ball = balls->ballPacks.at(0).ball;
        // Tested before the lookup, so this name needs no game data.
        if (ball == MYSTERY_BALL_ID) return translate("common", "mystery-ball");
        return gameData().ballProgressionConfig.at(ball)->getName();
    }
    // A club has a list of entries in the game data, and the first one supplies the name.
    if (auto* clubs = as<ClubPackItemReward>(reward))
        return gameData().clubProgressionConfig.at(clubs->cardPacks.at(0).club).at(0)->getName();
    if (auto* pins = as<PinPackItemReward>(reward))
        return gameData().pinProgressionConfig.at(pins->pinPacks.at(0).pin)->getName();
    if (as<GuildPointsReward>(reward)) return translate("base", "clubseasonpoints");
    if (as<MasteryPinReward>(reward)) return translate("base", "masterypin");
    // An empty map must not be read, so it falls through to the exception below.
    if (auto* pins = as<SpecialPinReward>(reward); pins && !pins->specialPins.empty())
        return translate("pins", "special." + inLowerCase(enumText(pins->specialPins.begin()->first)));
    throw std::out_of_range("a reward without a name");
}

}

std::string bagPicture(BagType type) { return std::string(bagSpritePath) + std::string(enumText(type)); }
std::string pinBagPicture(BagType type) { return std::string(pinPackSpritePath) + std::string(enumText(type)); }

std::string getSpriteByCurrencyType(CurrencyType currency) {
    const Currency* known = findCurrency(currency);
    // An unknown currency gets the real money sprite. A known one may have an empty icon, which
    // getSpriteTagByCurrencyType turns into no tag at all.
    return known ? known->icon : "real_money";
}

std::string getSpriteTagByCurrencyType(CurrencyType currency, bool isDisabled) {
    const std::string sprite = getSpriteByCurrencyType(currency);
    return sprite.empty() ? "" : tagOf(sprite + (isDisabled ? "_disabled" : ""));
}

std::string getNameByCurrencyType(CurrencyType currency) {
    const Currency* known = findCurrency(currency);
    return translate("base", known ? known->name : "realmoney");
}

// Never passes on a standard exception: a null reward, missing game data and an unknown id all
// give "NA", so one bad entry does not stop a whole screen.
std::string getRewardName(const IReward* reward) {
    constexpr const char* nameless = "NA";
    try {
        return reward ? nameOf(*reward) : nameless;
    } catch (const std::exception&) {
        return nameless;
    }
}

std::string timesText(std::int64_t number) { return "x" + toText(number, NumberFormat::Thousands); }

// Keeps the decimals of the price and puts the number before the sprite, whereas priceOnButton
// rounds and puts the sprite first.
std::string getCurrencyPriceButtonText(const CurrencyPrice& currencyPrice, bool isDisabled) {
    const std::string sprite = getSpriteByCurrencyType(currencyPrice.currency) + (isDisabled ? "_disabled" : "");
    return asPlayersWrite(currencyPrice.price) + " " + tagOf(sprite);
}

std::string getPriceText(const CurrencyPrice& cost) {
    // Comes before the test for real money, so a real price of zero also reads as free. A real
    // price above zero gives an empty text.
    if (cost.price <= 0) return translate("store", "free");
    if (cost.currency == CurrencyType::RealMoney) return "";
    // Rounds to the nearest whole number, halves upwards: 99.5 is shown as 100.
    const std::string number = toText(std::llround(cost.price), NumberFormat::Thousands);
    const std::string tag = getSpriteTagByCurrencyType(cost.currency, false);
    return tag.empty() ? number : number + " " + tag;
}

std::string priceOnButton(const CurrencyPrice& cost) {
    // Free and real prices have no sprite to put in front, so they get the same text as elsewhere.
    if (cost.price <= 0 || cost.currency == CurrencyType::RealMoney) return getPriceText(cost);
    return getSpriteTagByCurrencyType(cost.currency, false) + " " +
           toText(std::llround(cost.price), NumberFormat::Thousands);
}

std::string getStoreItemButtonText(const StoreItemDefn& storeItem) {
    std::string text;
    // The texts are joined without a separator. Costs in real money add nothing, so an item sold
    // only for real money has an empty text, as has one without costs.
    for (const CurrencyPrice& cost : storeItem.costs) text += getPriceText(cost);
    return text;
}

Promise<Ref<ConfirmPurchaseModalController>> confirmPurchase(std::shared_ptr<ConfirmPurchaseLoadData> confirmLoadData) {
    using Modal = Ref<ConfirmPurchaseModalController>;
    // Real money is refused before any window opens. The data must not be null, and it is read
    // here because the next step moves it away.
    if (confirmLoadData->cost.currency == CurrencyType::RealMoney)
        return Promise<Modal>::rejected(StoreException(StoreException::ErrorCode::PURCHASES_NOT_AVAILABLE));
    return loadWindow(confirmPurchaseModal, std::move(confirmLoadData)).then([](const Ref<UIView>& view) {
        // If the window that opened is of another class, the cast gives null, so callers should
        // check the result before using it.
        return Modal(dynamic_cast<ConfirmPurchaseModalController*>(view.get()));
    });
}

}
