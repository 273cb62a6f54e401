#include "features/store/rewards/RevealedReward.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/equipment/CourseMasteryServiceApi.h"
#include "features/equipment/CourseMasteryUserData.h"
#include "features/equipment/InventoryServiceApi.h"
#include "features/equipment/PinServiceApi.h"
#include "models/GolfUtils.h"

namespace Game {

namespace {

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

std::vector<RevealedReward::Figure> figuresOf(const ClubProgressionItem& club) {
    static constexpr std::size_t most = 3;
    const std::pair<ClubAttributes, int> all[] = {{ClubAttributes::Accuracy, club.accuracy},
                                                  {ClubAttributes::BackSpin, club.backSpin},
                                                  {ClubAttributes::Curl, club.curl},
                                                  {ClubAttributes::ShotView, int(club.ballGuide)}};
    std::vector<RevealedReward::Figure> figures;
    for (auto& [attribute, value] : all)
        if (value > 0 && figures.size() < most)
            figures.push_back({GolfUtils::getLabelForClubAttribute(attribute), value});
    return figures;
}

RevealedReward counted(RevealedReward::Look look, const char* name, const char* picture, std::int64_t quantity) {
    RevealedReward card{.look = look};
    card.title = translate("base", name);
    card.picture = std::string("Images/store/") + picture;
    card.quantity = quantity;
    return card;
}

}

CourseMasteryTier masteryPinTier() {
    const auto user = getService<UserServiceApi>().getUser();
    return user && user->courseMastery ? user->courseMastery->masteryPinTier : CourseMasteryTier::BRONZE;
}

std::vector<RevealedReward> revealOrder(const RewardedItem& reward,
                                        const std::optional<std::set<std::string>>& previousUserClubAndBallIds) {
    const auto& definitions = getService<InventoryServiceApi>();
    std::vector<RevealedReward> cards;
    for (auto& pack : reward.clubCardPacks) {
        const auto club = definitions.getClubProgressionItem(pack.club, 1);
        auto& card = cards.emplace_back(
            cardOf(club ? club->cardType : CardType::common, club ? club->getName() : pack.club, pack.count));
        if (club) card.caption = club->getClubTypeName();
        card.picture = "Images/clubs/" + pack.club;
        card.clubId = pack.club;
        card.isNew = previousUserClubAndBallIds && !previousUserClubAndBallIds->contains(pack.club);
        if (club && card.isNew) card.figures = figuresOf(*club);
    }
    for (auto& pack : reward.ballCardPacks) {
        const auto ball = definitions.getBallProgressionItem(pack.ball);
        auto& card = cards.emplace_back(
            cardOf(ball ? ball->cardType : CardType::common, ball ? ball->getName() : "", pack.count));
        card.picture = "Blueprints/GolfBalls/" + pack.ball + "/Images/ball";
    }
    for (auto& pack : reward.pinCardPacks) {
        const auto pin = definitions.getPinProgressionItem(pack.pin);
        auto& card =
            cards.emplace_back(cardOf(pin ? pin->cardType : CardType::common, pin ? pin->getName() : "", pack.count));
        if (pin) card.picture = pin->getSpritePath();
    }
    for (auto& [pin, count] : reward.specialPins) {
        RevealedReward card{.title = translate("store", "specialPinPack.practicePins-confirm"), .quantity = count};
        card.picture = PinServiceApi::getSpecialPinPath(pin);
        cards.push_back(card);
    }
    using enum RevealedReward::Look;
    const struct {
        std::int64_t amount;
        RevealedReward::Look look;
        const char *name, *picture;
    } amounts[] = {
        {reward.premium, Gems, "premium", "store-premiumPack-1"},
        {reward.virtualCoins, Coins, "coins", "store-virtualPack-0"},
        {reward.luckyShots, Epic, "luckyshots", "store-luckyshots"},
        {reward.miniGolfShots, Epic, "luckyputts", "store-luckyputts"},
        {reward.rewardSeasonPoints, Epic, "rewardseasonpoints", "store-rewardseasonpoints"},
        {reward.clubSeasonPoints, Epic, "clubseasonpoints", "store-clubseasonpoints"},
        {reward.sponsorshipTicketsH2H, Epic, "sponsorshipticketsh2h", "store-sponsorship-h2h"},
        {reward.sponsorshipTicketsBattle, Epic, "sponsorshipticketsbattle", "store-sponsorship-royale"},
        {reward.sponsorshipTicketsTournament, Epic, "sponsorshipticketstournament", "store-sponsorship-tournament"},
        {reward.sponsorshipTicketsChallenge, Epic, "sponsorshipticketschallenge", "store-sponsorship-challenge"},
    };
    for (auto& [amount, look, name, picture] : amounts)
        if (amount > 0) cards.push_back(counted(look, name, picture, amount));
    if (reward.masteryPins > 0) {  // the player's own
        cards.push_back(counted(Epic, "masteryPins", "", reward.masteryPins));
        cards.back().picture = CourseMasteryServiceApi::getMasteryPinPath(masteryPinTier());
    }
    return cards;
}

}
