/*
 * Turns an item of a special offer into what its card shows: name, amount, picture and ground.
 * partOf does the main work: it tries the item as a currency through currencyOf first, then goes
 * through the other types, asking the inventory, pin and mastery code for names and pictures and
 * the groundOf overloads for the paint. showPicture puts such a part into an image, and partsText
 * joins the parts of a whole offer into one text. Nothing is stored here between calls.
 */
#include "features/store/shop/OfferPart.h"

#include "core/Log.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/text/PlainText.h"
#include "features/equipment/CourseMasteryServiceApi.h"
#include "features/equipment/InventoryServiceApi.h"
#include "features/equipment/PinServiceApi.h"
#include "features/store/StoreUIUtil.h"
#include "features/store/rewards/RevealedReward.h"
#include "ui/localization/LocManager.h"
#include "ui/widgets/GolfUIUtil.h"

namespace Game {

std::string dashed(std::string storeItemId) {
    std::ranges::replace(storeItemId, '.', '-');
    return storeItemId;
}

std::string titleOf(const StoreItemDefn& item) {
    if (item.metadata && !item.metadata->title.empty()) return localizedText(item.metadata->title);
    // The empty fallback lets a caller see that there is no title, where it would otherwise get a
    // text it could not tell from a real one.
    return textOr("store", dashed(item.storeItemId), "");
}

std::string masteryPinPicture(const std::string& lockedMastery) {
    // Starts with the player's own tier and replaces it only if a tier's name matches, so an empty
    // or unknown name keeps the player's tier.
    CourseMasteryTier tier = masteryPinTier();
    for (auto& each : enumTable<CourseMasteryTier>())
        if (isSameWord(each.name, lockedMastery)) tier = CourseMasteryTier(each.value);
    return CourseMasteryServiceApi::getMasteryPinPath(tier);
}

OfferPart::Ground groundOf(BagType type) {
    switch (type) {
        case BagType::gold: return OfferPart::Ground::Gold;
        case BagType::platinum: return OfferPart::Ground::Platinum;
        case BagType::diamond: return OfferPart::Ground::Diamond;
        default: return OfferPart::Ground::Plain;
    }
}

OfferPart::Ground groundOf(CardType rarity) {
    if (rarity == CardType::epic) return OfferPart::Ground::Epic;
    return rarity == CardType::rare ? OfferPart::Ground::Rare : OfferPart::Ground::Plain;
}

// Currencies without a case, such as the three kinds of sponsorship tickets, get the plain ground.
static OfferPart::Ground groundOf(CurrencyType type) {
    switch (type) {
        case CurrencyType::Virtual: return OfferPart::Ground::Coins;
        case CurrencyType::Premium:
        case CurrencyType::RewardSeasonPoints: return OfferPart::Ground::Gems;
        case CurrencyType::LuckyShots:
        case CurrencyType::LuckyPutts: return OfferPart::Ground::Epic;
        default: return OfferPart::Ground::Plain;
    }
}

Color colorOf(OfferPart::Ground ground) {
    switch (ground) {
        case OfferPart::Ground::Plain: return Color::rgb(0xF6EDD6);
        case OfferPart::Ground::Coins: return Color::rgb(0xFAE7B5);
        case OfferPart::Ground::Gems: return Color::rgb(0xCFE6EE);
        case OfferPart::Ground::Rare: return Color::rgb(0xC9E0E8);
        case OfferPart::Ground::Epic: return Color::rgb(0xDCCBE8);
        case OfferPart::Ground::Gold: return Color::rgb(0xF6D892);
        case OfferPart::Ground::Platinum: return Color::rgb(0xD9DEE0);
        case OfferPart::Ground::Diamond: return Color::rgb(0xC4E3F2);
    }
    // The switch has no default, so that a compiler can warn about a ground without a colour. This
    // line is reached only by a value outside the enum.
    return {};
}

static OfferPart pinPart(const std::string& pinId) {
    OfferPart part;
    const auto pin = getService<InventoryServiceApi>().getPinProgressionItem(pinId);
    // An unknown pin gives an empty part on plain ground; partOf still adds the amount to it.
    if (!pin) return part;
    part.name = pin->getName();
    part.picture = pin->getSpritePath();
    part.pictureUrl = pin->metadata.overrideImageUrl;
    part.ground = groundOf(pin->cardType);
    return part;
}

// Doubles as the test for whether an item is counted money: null sends the caller on to its cases
// for bags, pins and the rest. A new currency type needs a case here, or partOf treats it as
// unknown.
const Currency* currencyOf(StoreItemDefn::ItemType type) {
    using enum StoreItemDefn::ItemType;
    switch (type) {
        case Virtual: return findCurrency(CurrencyType::Virtual);
        case Premium: return findCurrency(CurrencyType::Premium);
        case LuckyShots: return findCurrency(CurrencyType::LuckyShots);
        case LuckyPutts: return findCurrency(CurrencyType::LuckyPutts);
        case RewardSeasonPoints: return findCurrency(CurrencyType::RewardSeasonPoints);
        case H2HTickets: return findCurrency(CurrencyType::SponsorshipTicketsH2H);
        case TournamentTickets: return findCurrency(CurrencyType::SponsorshipTicketsTournament);
        case ChallengeTickets: return findCurrency(CurrencyType::SponsorshipTicketsChallenge);
        default: return nullptr;
    }
}

OfferPart partOf(const StoreItemDefn::ItemInfo& item) {
    using enum StoreItemDefn::ItemType;
    const std::string amount = StoreUIUtil::timesText(item.quantity);
    // Currencies are dealt with before the switch, which therefore has no cases for them.
    if (const Currency* counted = currencyOf(item.itemType))
        return {.name = translate("base", counted->name),
                .amount = amount,
                .picture = RewardUtil::pictureOf(*counted),
                .ground = groundOf(*counted->type)};
    switch (item.itemType) {
        // No picture path is set for a ball. showPicture sees the id and loads the picture by it.
        // If the inventory does not know the ball, only the name is empty.
        case Balls: {
            const auto ball = getService<InventoryServiceApi>().getBallProgressionItem(item.ballId);
            return {.name = ball ? ball->getName() : "", .amount = amount, .ballId = item.ballId};
        }
        // A bag shows its tour where other things show how many there are; its quantity is not
        // used here.
        case Bag:
            return {.name = translate("ftue", "end.reward-bag",
                                      {{"type", BagTypeUtil::getBagTypeDisplayName(item.bagType)}}),
                    .amount = translate("common", "label.tour", {{"value", std::to_string(item.tour)}}),
                    .picture = StoreUIUtil::bagPicture(item.bagType),
                    .ground = groundOf(item.bagType)};
        // pinPart knows only the id of the pin, so the amount is filled in afterwards.
        case Pins: {
            OfferPart pin = pinPart(item.pinId);
            pin.amount = amount;
            return pin;
        }
        case PinPack:
            return {.name = translate("store", "pinPack"),
                    .amount = translate("store", "pinPack"),  // its colour shows which; a silver bag has clubs in it
                    .picture = StoreUIUtil::pinBagPicture(item.bagType),
                    .ground = groundOf(item.bagType)};
        // The empty name selects the pin picture for the player's own tier.
        case MasteryPins:
            return {.name = translate("store", "masteryPinPack"), .amount = amount, .picture = masteryPinPicture("")};
        case SpecialPins:
            return {.name = translate("store",
                                      "specialPinPack." + PinServiceApi::getSpecialPinStoreId(item.specialPinType)),
                    .amount = amount,
                    .picture = PinServiceApi::getSpecialPinPath(item.specialPinType)};
        // A type without a case is logged and still gets a card: the enum's name as its text, with
        // no amount or picture.
        default:
            LOG_ERROR("Unknown - store special offer item.");
            return {.name = std::string(enumText(item.itemType))};
    }
}

// A picture from the web replaces the built-in one, which stays if the download fails.
void showPicture(const OfferPart& part, WebImage& image) {
    // Switched on first, because an earlier call may have hidden the same image.
    image.node().setActive(true);
    // Balls have their own loader with its own default, so the picture fields of the part are not
    // looked at.
    if (!part.ballId.empty()) return void(GolfUIUtil::loadBallImageSetDefaultOnFail(part.ballId, &image));
    image.resourceImagePathWaitingOn = part.picture;
    image.setResourceImageDefaultOnFail(part.picture);
    // With no built-in sprite the image is hidden, unless a picture from the web is still to come;
    // otherwise an empty frame would be seen.
    if (image.image && !image.image->sprite()) image.node().setActive(!part.pictureUrl.empty());
    if (!part.pictureUrl.empty()) image.replaceBy(part.pictureUrl).ifPossible();
}

std::string partsText(const StoreItemDefn& offer) {
    std::string text;
    if (!offer.metadata) return text;
    for (const auto& item : offer.metadata->items) {
        const OfferPart part = partOf(item);
        // A quantity below 1 is written as 1, so a bag with quantity 0 reads as one bag. The
        // no-break spaces keep the number, the sign and the start of the name on one line.
        addToList(text, toText(std::max(item.quantity, 1), NumberFormat::Thousands) + "\u00a0×\u00a0" + part.name);
    }
    return text;
}

}
