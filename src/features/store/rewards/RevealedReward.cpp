/*
 * Turns a reward into the cards that the player sees. revealOrder() goes through the packs,
 * special pins and currencies and has a card made for each, with words, picture, rarity and
 * quantity. Club cards also look at the player's inventory: the level owned gives the figures, and
 * a comparison with the selected club decides whether the card is marked as better. The lookups
 * tolerate an item without game data and then fall back to plain values.
 */
#include "features/store/rewards/RevealedReward.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/equipment/AttributeStats.h"
#include "features/equipment/CourseMasteryServiceApi.h"
#include "features/equipment/CourseMasteryUserData.h"
#include "features/equipment/InventoryServiceApi.h"
#include "features/equipment/PinServiceApi.h"
#include "features/equipment/PinWords.h"
#include "features/store/RewardUtil.h"
#include "models/GearAttributes.h"
#include "models/User.h"

namespace Game {

namespace {

// Whatever is neither epic nor rare is painted as common, though cardOf() still names its own
// rarity in words.
RevealedReward::Look lookOf(CardType rarity) {
    if (rarity == CardType::epic) return RevealedReward::Look::Epic;
    return rarity == CardType::rare ? RevealedReward::Look::Rare : RevealedReward::Look::Common;
}

RevealedReward cardOf(CardType rarity, const std::string& title, std::int64_t quantity) {
    RevealedReward card{.look = lookOf(rarity)};
    card.kind = translate("common", enumText(rarity));
    card.dots = rarity == CardType::epic ? 3 : rarity == CardType::rare ? 2 : 1;
    card.title = title;
    card.quantity = quantity;
    return card;
}

constexpr std::size_t mostFigures = 3;  // on a card

// All that the club can do. Its top spin is left out: it is much the same as the back spin.
std::vector<RevealedReward::Figure> figuresOf(const ClubProgressionItem& club) {
    // The list is not cut here, because beatsTheOneInPlay() adds up all the shares; the club's
    // card shortens its own copy later.
    std::vector<RevealedReward::Figure> figures;
    for (auto& each : enumTable<ClubAttributes>()) {
        const auto attribute = ClubAttributes(each.value);
        if (attribute == ClubAttributes::TopSpin) continue;
        const float value = valueOf(club, attribute);
        const float highest = getService<InventoryServiceApi>().getHighestClubAttribute(club.clubType, attribute);
        // Strengths of zero or less are left out, so they add nothing to a club's total either. A
        // value of 40 where the highest is 80 gives a share of 0.5.
        if (value > 0)
            figures.push_back({getLabelForClubAttribute(attribute), textOf(attribute, value), value / highest});
    }
    return figures;
}

std::vector<RevealedReward::Figure> figuresOf(const BallProgressionItem& ball) {
    std::vector<RevealedReward::Figure> figures;
    // The order is also the priority: the first three attributes with a level above 0 get onto the
    // card, and later ones are dropped.
    for (auto attribute : {BallAttributes::Power, BallAttributes::WindResistence, BallAttributes::BounceSideSpin,
                           BallAttributes::SwingSweetSpot, BallAttributes::PuttSweetSpot}) {
        const float value = valueOf(ball, attribute);
        // Unlike for clubs, the share comes from the level and not from the value itself. The cast
        // to float keeps the division from being cut to 0.
        if (const int level = levelOf(attribute, value); level > 0 && figures.size() < mostFigures)
            figures.push_back({getLabelForBallAttribute(attribute, false),
                               getLabelFormatForBallAttribute(attribute, AttributeDescriptionFormat::SHORT, value),
                               float(level) / InventoryServiceApi::MAX_LEVEL});
    }
    return figures;
}

// What a pin does, and for which club or ball.
std::string captionOf(const PinProgressionItem& pin) {
    if (const auto* prop = dynamic_cast<const PropPinProgressionItem*>(&pin)) return descriptionOf(*prop);
    const auto* stat = dynamic_cast<const StatPinProgressionItem*>(&pin);
    // A pin that is neither of the two kinds gets an empty caption.
    return stat ? stat->getDescription(AttributeDescriptionFormat::LONG) + "\n" + wordsOf(*stat).gear : "";
}

// The level that the player has; for a club that the player does not own, the first one.
std::shared_ptr<const ClubProgressionItem> ownLevel(const std::string& clubId) {
    // The map gives a pointer to a stored pointer, so both are tested before the level is read.
    const auto* owned = player().inventory->clubs.get(clubId);
    return getService<InventoryServiceApi>().getClubProgressionItem(clubId, owned && *owned ? (*owned)->level : 1);
}

// By all that the two can do, each a share of the best that there is.
bool beatsTheOneInPlay(const ClubProgressionItem& club) {
    const User& user = player();
    // A club that the player does not own cannot be put into play, so it does not count as better,
    // however strong it is.
    if (!user.inventory->clubs.contains(club.clubId)) return false;
    const auto& equipment = getService<InventoryServiceApi>();
    const auto played = equipment.getSelectedClub(user, club.clubType);
    const auto its = played ? equipment.getClubProgressionItem(played->clubId, played->level) : nullptr;
    // Shares make different strengths comparable: 0.5 + 0.4 + 0.3 = 1.2 beats 0.6 + 0.5 = 1.1.
    // With equal totals the club in play stays ahead.
    auto total = [](const ClubProgressionItem& each) {
        float sum = 0;
        for (auto& figure : figuresOf(each)) sum += figure.share;
        return sum;
    };
    // Without a selected club of this type there is nothing to beat, and the answer is false.
    return its && its->clubId != club.clubId && total(club) > total(*its);
}

RevealedReward cardOf(const ClubCardPack& pack, bool isNew) {
    // Level 1 is enough for the name, rarity and type; the figures further down come from the
    // level that the player has. If there is no such club, its id serves as the title.
    const auto club = getService<InventoryServiceApi>().getClubProgressionItem(pack.club, 1);
    RevealedReward card =
        cardOf(club ? club->cardType : CardType::common, club ? club->getName() : pack.club, pack.count);
    if (club) card.caption = club->getClubTypeName();
    card.picture = "Images/clubs/" + pack.club;
    card.clubId = pack.club;
    card.isNew = isNew;
    const auto own = ownLevel(pack.club);
    if (!own) return card;
    card.isBetter = beatsTheOneInPlay(*own);
    card.figures = figuresOf(*own);
    // Figures share the space with other parts of the card. A known club with a next level leaves
    // room for 2, and if it is also better than the one in play, for 1.
    std::size_t room = mostFigures;
    if (!isNew && own->nextLevelClubProgressionItem.lock()) --room;  // for how near it is to its next level
    if (card.isBetter) --room;                                       // for its button
    if (card.figures.size() > room) card.figures.resize(room);
    return card;
}

RevealedReward cardOf(const BallCardPack& pack) {
    const auto ball = getService<InventoryServiceApi>().getBallProgressionItem(pack.ball);
    // A ball without game data still gets a card with its picture and count, but with an empty
    // title and the common look.
    RevealedReward card = cardOf(ball ? ball->cardType : CardType::common, ball ? ball->getName() : "", pack.count);
    card.picture = "Blueprints/GolfBalls/" + pack.ball + "/Images/ball";
    if (ball) card.figures = figuresOf(*ball);
    return card;
}

RevealedReward cardOf(const PinCardPack& pack) {
    const auto pin = getService<InventoryServiceApi>().getPinProgressionItem(pack.pin);
    RevealedReward card = cardOf(pin ? pin->cardType : CardType::common, pin ? pin->getName() : "", pack.count);
    // The path comes from the pin itself, so a pin without game data has neither picture nor
    // caption.
    if (pin) card.picture = pin->getSpritePath(), card.caption = captionOf(*pin);
    return card;
}

RevealedReward counted(const Currency& currency, std::int64_t quantity) {
    using enum RevealedReward::Look;
    // Gems and coins have looks of their own; the other currencies borrow the epic look, but
    // without a rarity word or dots.
    const bool areGems = currency.type == CurrencyType::Premium, areCoins = currency.type == CurrencyType::Virtual;
    RevealedReward card{.look = areGems ? Gems : areCoins ? Coins : Epic};
    card.title = translate("base", currency.name);
    card.picture = currency.type == CurrencyType::MasteryPins
                       ? CourseMasteryServiceApi::getMasteryPinPath(masteryPinTier())
                       : RewardUtil::pictureOf(currency, areGems ? 1 : 0);
    card.quantity = quantity;
    return card;
}

}

bool beatsTheOneInPlay(const std::string& clubId) {
    // An empty id stands for a card that is not a club, so callers can pass the clubId of any
    // card.
    const auto club = clubId.empty() ? nullptr : ownLevel(clubId);
    return club && beatsTheOneInPlay(*club);
}

CourseMasteryTier masteryPinTier() { return player().courseMastery->masteryPinTier; }

std::vector<RevealedReward> revealOrder(const RewardedItem& reward,
                                        const std::optional<std::set<std::string>>& previousUserClubAndBallIds) {
    std::vector<RevealedReward> cards;
    for (auto& pack : reward.clubCardPacks) {
        // Without previous ids nothing is known about what the player had, so no club is called
        // new.
        const bool isNew = previousUserClubAndBallIds && !previousUserClubAndBallIds->contains(pack.club);
        cards.push_back(cardOf(pack, isNew));
    }
    for (auto& pack : reward.ballCardPacks) cards.push_back(cardOf(pack));
    for (auto& pack : reward.pinCardPacks) cards.push_back(cardOf(pack));
    for (auto& [pin, count] : reward.specialPins) {
        // The title is the same for all special pins; the picture tells them apart. The look stays
        // at its default, Common, with no rarity word and no dots.
        RevealedReward card{.title = translate("store", "specialPinPack.practicePins-confirm"), .quantity = count};
        card.picture = PinServiceApi::getSpecialPinPath(pin);
        cards.push_back(card);
    }
    // The table of currencies sets the order of these cards, and a currency with nothing in it
    // gets none.
    for (auto& each : currencies())
        if (reward.*each.amount > 0) cards.push_back(counted(each, reward.*each.amount));
    return cards;
}

}
