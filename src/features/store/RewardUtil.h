#pragma once
#include "models/Rewards.h"

namespace Game {

class WebImage;

// One kind of thing in a reward, as screens show it: a picture and, for most, an amount. The class says which kind.
struct IReward {
    virtual ~IReward() = default;
};
using ShownRewards = std::vector<std::shared_ptr<const IReward>>;

// What a reward consists of, in the order in which all screens show it. Rows with little room show
// only the first things.
namespace RewardUtil {

struct AnyBag : IReward {
    BagType bagType = BagType::special;
    std::string bagImagePath;  // the built-in picture; empty if there is one from the web
    std::string bagImageURL;
    AnyBag(std::string picture, BagType bagType) : bagType(bagType), bagImagePath(std::move(picture)) {}
    explicit AnyBag(std::string url) : bagImageURL(std::move(url)) {}
};
struct BagReward : AnyBag {
    explicit BagReward(BagType bagType);
    explicit BagReward(std::string url) : AnyBag(std::move(url)) {}
};
struct PinBagReward : AnyBag {
    explicit PinBagReward(BagType bagType);
    explicit PinBagReward(std::string url) : AnyBag(std::move(url)) {}
};

struct CurrencyReward : IReward {
    std::int64_t amount;
    CurrencyType currencyType;
    CurrencyReward(std::int64_t amount, CurrencyType currencyType) : amount(amount), currencyType(currencyType) {}
};

// With several packs, the amount is that of the first one. Never made without a pack.
struct BallPackItemReward : IReward {
    std::vector<BallCardPack> ballPacks;
    std::int64_t amount;
    explicit BallPackItemReward(std::vector<BallCardPack> packs) : ballPacks(packs), amount(packs.at(0).count) {}
};
struct ClubPackItemReward : IReward {
    std::vector<ClubCardPack> cardPacks;
    std::int64_t amount;
    std::string clubImagePath;
    explicit ClubPackItemReward(std::vector<ClubCardPack> packs)
        : cardPacks(packs), amount(packs.at(0).count), clubImagePath("Images/clubs/" + packs.at(0).club) {}
};
struct PinPackItemReward : IReward {
    std::vector<PinCardPack> pinPacks;
    std::int64_t amount;
    explicit PinPackItemReward(std::vector<PinCardPack> packs) : pinPacks(packs), amount(packs.at(0).count) {}
};

struct MasteryPinReward : IReward {
    std::int64_t amount;
    explicit MasteryPinReward(std::int64_t amount) : amount(amount) {}
};
struct SpecialPinReward : IReward {
    Map<SpecialPin, int> specialPins;
    explicit SpecialPinReward(Map<SpecialPin, int> specialPins) : specialPins(std::move(specialPins)) {}
};
struct GuildPointsReward : IReward {  // missions promise these; no other reward holds any
    std::int64_t amount;
    explicit GuildPointsReward(std::int64_t amount) : amount(amount) {}
};

ShownRewards GetReward(const RewardInstance& rewardInstance);
ShownRewards GetReward(const RewardItem& rewardItem);  // the first of its packs of each kind

// Read the ids of packs: "balls.dewdrop.5", "pins.pin_compass_1.2", "pins.silver". An id without a number of cards is
// no pack of balls; among pins, it is a bag.
std::optional<BallCardPack> ballCardPackFromRewardId(const std::string& rewardId);
void addPinRewards(ShownRewards& rewards, const std::string& rewardId);
void addSpecialPinRewards(ShownRewards& rewards, const std::string& rewardId);

// The larger the amount, the larger the pile in the picture. Empty for currencies without a picture.
std::string getCurrencyImagePathByTypeAndAmount(CurrencyType currencyType, std::int64_t amount);
int getPremiumImageIndex(std::int64_t amount);  // 0 to 5; so is the next
int getVirtualImageIndex(std::int64_t amount);
std::string pictureOf(const Currency& currency, int pile = 0);  // by that index

}

// Shows one kind of thing in a reward, and returns how many of it there are. A bag of cards counts as one.
std::int64_t showRewardPicture(WebImage& picture, const IReward& reward);

}
