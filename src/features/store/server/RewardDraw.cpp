/*
 * Decides what promised rewards really contain. drawRewards runs one RewardDraw for each promise,
 * which picks clubs, pins, balls and amounts and applies that promise's boosts, and then adds up
 * the results. Only the sum has its spare club cards changed into coins and is sorted for showing.
 * The player's inventory is read but not changed here. The functions at the end answer questions
 * about bags and clubs from the same game data, so that their numbers agree with the draw.
 */
#include "features/store/server/RewardDraw.h"

#include <array>
#include <cmath>
#include <limits>

#include "features/store/RewardIds.h"
#include "features/store/RewardSums.h"
#include "models/GlobalGameData.h"
#include "server/GameDataPage.h"

namespace Game {

namespace {

constexpr int mostKindsOfRarity = 3;  // a bag's cards of one rarity are shared out among so many kinds
// A pack with this id is turned into a pack of one ball that anyBall picks.
constexpr std::string_view mysteryBall = "mystery";

// Keeps one pack for each id by adding to a pack that is already there. Counts of zero or less
// leave no trace.
template <class Pack>
void addCards(std::vector<Pack>& packs, auto Pack::*idOf, const std::string& id, std::int64_t count) {
    if (count <= 0) return;
    auto known = std::ranges::find(packs, id, idOf);
    if (known == packs.end()) return void(packs.push_back({id, count}));
    known->count += count;
}

// If there is no entry for this tour, the type has the cards of the last tour before that has one, or of the next one.
// A type without any entry has no cards.
const MysteryBagDistribution& cardsOf(const GlobalGameData& gameData, BagType type, int tour) {
    // For tour 5, the tiers 3, 4, 7 and 8 become 3, 4, -7 and -8, so 4 is the greatest and wins.
    // With only 7 and 8 left, -7 wins, which is the next tour.
    const auto nearness = [tour](const MysteryBagDistribution& cards) {
        return cards.tier <= tour ? cards.tier : -cards.tier;
    };
    const MysteryBagDistribution* best = nullptr;
    for (auto& [id, cards] : gameData.mysteryBagDistribution)
        if (cards.bagType == type && (!best || nearness(cards) > nearness(*best))) best = &cards;
    // Static because a reference to it is returned.
    static const MysteryBagDistribution none;
    return best ? *best : none;
}

int sumOf(const MysteryBagDistribution& cards) { return cards.numCommon + cards.numRare + cards.numEpic; }

std::array<std::pair<CardType, int>, 3> byRarity(const MysteryBagDistribution& cards) {
    return {{{CardType::epic, cards.numEpic}, {CardType::rare, cards.numRare}, {CardType::common, cards.numCommon}}};
}

// Boosts of one type are added up, and the percentage applies to the original value, not to the
// flat part. A value of 101 with 10 flat, 20 % and 5 % gives 101 + 10 + 26 = 137, as 25.25 is
// rounded up. The result is never negative.
std::int64_t withBoosts(std::int64_t value, const std::vector<RewardBoost>& boosts, RewardBoost::RewardTypes type) {
    std::int64_t flat = 0, percent = 0;
    for (auto& boost : boosts)
        if (boost.rewardType == type)
            (boost.increaseType == RewardBoost::IncreaseType::Flat ? flat : percent) += boost.amount;
    return std::max<std::int64_t>(value + flat + std::int64_t(std::ceil(double(value) * percent / 100)), 0);
}

// Draws one promise. It keeps references to the call and the promise, so both must outlive it, and
// all() can be called only once because it moves the result out.
class RewardDraw {
public:
    RewardDraw(ServerCall& call, const Reward& promised)
        : call(call),
          random(call.server.random),
          gameData(gameDataOf(call.server)),
          tour(highestTourOf(call)),
          promised(promised) {
        drawn.things = promised.things;
        // Ball packs are added again by balls(), which replaces mystery balls. Club and pin packs
        // with fixed ids stay, and drawn cards are added to them.
        drawn.things.ballCardPacks.clear();
        drawn.trophies = promised.trophies;
        drawn.pinsEarned = promised.pinsEarned;
        drawn.seasonRanks = promised.seasonRanks;
        drawn.ticketRoom = promised.ticketRoom;
    }

    Reward all() {
        for (auto& bag : promised.bags) {
            const int itsTour = bag.tour > 0 ? bag.tour : tour;
            clubCards(grown(cardsOf(gameData, bag.type, itsTour), bag.cards), itsTour, bag.isOfThisTour);
        }
        for (auto& cards : promised.clubCards) clubCards(cards, tour);
        for (auto& pack : promised.things.ballCardPacks) balls(pack.ball, pack.count);
        for (auto& chance : promised.ballChances)
            if (random.between(0, 100) < chance.percentChance) balls(chance.ballId, chance.quantity.value_or(1));
        for (auto& bag : promised.pinBags) pinCards(bag.type, bag.tour > 0 ? bag.tour : tour);
        if (promised.coins) drawn.things.virtualCoins += oneOf(*promised.coins);
        if (promised.gems) drawn.things.premium += oneOf(*promised.gems);
        // Boosts come last so that they also raise the coins that were just drawn from a range.
        boost();
        return std::move(drawn);
    }

private:
    // The bound is one more than max so that max itself can be drawn.
    int oneOf(const RewardItem::Range& range) { return random.between(range.min, range.max + 1); }

    // Each extra card is of a rarity that the bag has anyway, most often of the most frequent one.
    MysteryBagDistribution grown(MysteryBagDistribution cards, int count) {
        // The proportions are saved before the loop, so added cards do not shift the chances. With
        // 6 common, 3 rare and 1 epic and a count of 12, two cards are added, each common for 0 to
        // 5, rare for 6 to 8 and epic for 9. A bag without cards stays empty, and a smaller count
        // takes none away.
        const int all = sumOf(cards), common = cards.numCommon, rare = cards.numRare;
        for (int more = all ? count - all : 0; more > 0; --more) {
            const int like = random.between(0, all);
            if (like < common)
                ++cards.numCommon;
            else if (like < common + rare)
                ++cards.numRare;
            else
                ++cards.numEpic;
        }
        return cards;
    }

    void clubCards(const MysteryBagDistribution& cards, int itsTour, bool isOfThisTour = false) {
        for (auto [rarity, count] : byRarity(cards))
            shareOut(clubsOf(rarity, itsTour, isOfThisTour), count, [this](const std::string& id, int share) {
                addCards(drawn.things.clubCardPacks, &ClubCardPack::club, id, share);
            });
    }

    // Clubs of the tours up to `itsTour`. If this rarity is only found in later tours, the first of those counts. Clubs
    // that need no more cards are left out, unless that is true of all of them.
    std::vector<std::string> clubsOf(CardType rarity, int itsTour, bool isOfThisTour) const {
        std::vector<std::pair<int, std::string>> found;
        int firstTour = std::numeric_limits<int>::max();
        for (auto& [id, levels] : gameData.clubProgressionConfig) {
            if (levels.empty() || levels.front()->cardType != rarity || levels.front()->hidden) continue;
            if (gameData.luckyShotClubProgressionConfig.get(id)) continue;  // only lent to players
            found.emplace_back(levels.front()->metadata.foundInTour, id);
            firstTour = std::min(firstTour, found.back().first);
        }
        // Narrows the choice to the tour itself only if it has a club of this rarity; otherwise
        // the earlier tours count as usual.
        if (isOfThisTour && std::ranges::count(found, itsTour, &std::pair<int, std::string>::first))
            std::erase_if(found, [itsTour](auto& club) { return club.first != itsTour; });
        std::vector<std::string> clubs;
        for (auto& [tour, id] : found)
            if (tour <= std::max(itsTour, firstTour)) clubs.push_back(id);
        const auto full =
            std::ranges::stable_partition(clubs, [this](const std::string& id) { return cardsWanted(call, id) > 0; });
        // If the full clubs begin at the very front, there are no others, and all of them stay.
        // Their cards are changed into coins by changeSpareCards.
        if (full.begin() != clubs.begin()) clubs.erase(full.begin(), full.end());
        return clubs;
    }

    // Unlike club cards, pins need an entry for exactly this type and tour; without one, the bag
    // gives no pins.
    void pinCards(BagType type, int itsTour) {
        const auto* cards = gameData.mysteryBagDistribution.get(pinBagId(type, itsTour));
        if (!cards) return;
        for (auto [rarity, count] : byRarity(*cards)) {
            std::vector<std::string> pins;
            for (auto& [id, pin] : gameData.pinProgressionConfig)
                if (pin->cardType == rarity && pin->refillType == RefillType::refillable) pins.push_back(id);
            shareOut(std::move(pins), count, [this](const std::string& id, int share) {
                addCards(drawn.things.pinCardPacks, &PinCardPack::pin, id, share);
            });
        }
    }

    // Picks up to three different ids at random and splits the count among them without losing a
    // card: 10 cards for 3 kinds are shared as 3, 3 and 4. There are never more kinds than cards,
    // so each chosen kind gets at least one. The list is a copy because it gets shuffled.
    template <class Add>
    void shareOut(std::vector<std::string> among, int count, Add add) {
        const int kinds = std::min({count, mostKindsOfRarity, int(among.size())});
        for (int i = 0; i < kinds; ++i) {
            // Swaps in one of the ids from position i onwards, so an id that was already used
            // cannot come up again.
            std::swap(among[std::size_t(i)], among[std::size_t(random.between(i, int(among.size())))]);
            add(among[std::size_t(i)], count * (i + 1) / kinds - count * i / kinds);
        }
    }

    void balls(const std::string& id, std::int64_t count) {
        // The mystery ball is drawn once for the pack, so all of its balls are of the same kind.
        addCards(drawn.things.ballCardPacks, &BallCardPack::ball, id == mysteryBall ? anyBall() : id, count);
    }
    // The game data must have at least one refillable ball that is not hidden, or there is nothing
    // to pick from.
    std::string anyBall() {
        std::vector<std::string> balls;
        for (auto& [id, ball] : gameData.ballProgressionConfig)
            if (ball->refillType == RefillType::refillable && !ball->metadata.hidden) balls.push_back(id);
        return balls.at(std::size_t(random.between(0, int(balls.size()))));
    }

    void boost() {
        auto raise = [this](auto& value, RewardBoost::RewardTypes type) {
            // The sum is made in 64 bits and then converted back to the type of the field.
            value = std::remove_reference_t<decltype(value)>(withBoosts(value, promised.boosts, type));
        };
        raise(drawn.things.virtualCoins, RewardBoost::RewardTypes::Virtual);
        raise(drawn.things.rewardSeasonPoints, RewardBoost::RewardTypes::SeasonPoints);
        raise(drawn.things.clubSeasonPoints, RewardBoost::RewardTypes::GuildPoints);
        raise(drawn.trophies, RewardBoost::RewardTypes::Trophies);
    }

    const ServerCall& call;
    Random& random;
    const GlobalGameData& gameData;
    const int tour;
    const Reward& promised;
    Reward drawn;
};

// What a spare card is worth on the first tour. On each further tour it is worth twice as much, as in the store.
int coinsForSpare(const GlobalGameData& gameData, CardType rarity) {
    const char* setting = rarity == CardType::epic   ? "coinsForSpareEpicCard"
                          : rarity == CardType::rare ? "coinsForSpareRareCard"
                                                     : "coinsForSpareCommonCard";
    return numberSetting(gameData, setting, 0);
}

// Replaces cards with coins if their club has reached its highest level.
void changeSpareCards(const ServerCall& call, RewardedItem& things) {
    const GlobalGameData& gameData = gameDataOf(call.server);
    for (auto& pack : things.clubCardPacks) {
        const auto* levels = gameData.clubProgressionConfig.get(pack.club);
        if (!levels || levels->empty() || pack.count <= 0) continue;
        // If the club still needs 4 cards and the pack has 10, 4 are kept and 6 become coins. The
        // number wanted can be negative, hence the lower limit of 0.
        const std::int64_t taken = std::clamp<std::int64_t>(cardsWanted(call, pack.club), 0, pack.count);
        // The shift doubles the value for each tour after the first: a card worth 5 coins on tour
        // 1 is worth 20 on tour 3.
        const std::int64_t worth = coinsForSpare(gameData, levels->front()->cardType) << (highestTourOf(call) - 1);
        things.virtualCoins += worth * (pack.count - taken);
        pack.count = taken;
    }
}

// The best card comes last.
void sortForReveal(const ServerCall& call, std::vector<ClubCardPack>& clubs) {
    const auto& inventory = call.player.get<User>().inventory;
    const auto& known = gameDataOf(call.server).clubProgressionConfig;
    std::ranges::stable_sort(clubs, {}, [&](const ClubCardPack& pack) {
        const auto* levels = known.get(pack.club);
        const auto rarity = levels && !levels->empty() ? levels->front()->cardType : CardType::beginner;
        // Sorts by rarity first, in the order of the CardType values. Within a rarity, false comes
        // before true, so clubs that the player does not own yet are shown after the owned ones.
        return std::pair(rarity, !inventory || !inventory->clubs.contains(pack.club));
    });
}

}

Reward drawRewards(ServerCall& call, const std::vector<Reward>& promised) {
    Reward all;
    for (auto& each : promised) {
        const Reward drawn = RewardDraw(call, each).all();
        // The sum takes the first id that is not empty, while an attribute that occurs more than
        // once keeps its last value.
        if (all.things.id.empty()) all.things.id = drawn.things.id;
        aggregateRewardedItem(all.things, drawn.things);
        for (auto& [name, value] : drawn.things.attributes) all.things.attributes[name] = value;
        all.trophies += drawn.trophies;
        all.pinsEarned += drawn.pinsEarned;
        all.seasonRanks += drawn.seasonRanks;
        all.ticketRoom += drawn.ticketRoom;
    }
    // This needs the sum of all promises. As the boosts were applied before, coins for spare cards
    // are not boosted.
    changeSpareCards(call, all.things);
    sortForReveal(call, all.things.clubCardPacks);
    return all;
}

// The coins that are known before the draw, with boosts. Coins from a range or for spare cards are
// not in it.
std::int64_t Reward::certainCoins() const {
    return withBoosts(things.virtualCoins, boosts, RewardBoost::RewardTypes::Virtual);
}

Reward bagWithCoins(const GlobalGameData& gameData, const Reward::Bag& bag) {
    const std::string id = "reward.mysterybox.tier-" + std::to_string(bag.tour) + "." + std::string(enumText(bag.type));
    const auto* item = gameData.rewards.get(id);
    Reward reward = item ? Reward(*item) : Reward();
    reward.things.id = id;
    // Replaces any bags of the store item, so that only this bag, with its own card count, is
    // drawn.
    reward.bags = {bag};
    return reward;
}

// How many cards the club needs to reach its last level. At level 2 with 5 points, and with 10 and
// 20 cards for levels 3 and 4, that is 25. For a club not yet owned, all levels count. The result
// is negative if there are more points than needed. The club must be in clubProgressionConfig.
int cardsWanted(const ServerCall& call, const std::string& clubId) {
    const auto& inventory = call.player.get<User>().inventory;
    const auto* owned = inventory ? inventory->clubs.get(clubId) : nullptr;
    int wanted = owned ? -(*owned)->upgradePoints : 0;
    for (auto& level : gameDataOf(call.server).clubProgressionConfig.at(clubId))
        if (!owned || level->level > (*owned)->level) wanted += level->instances;
    return wanted;
}

// Uses the same choice of a nearby tour as the draw, so the number shown matches a bag without
// extra cards.
int cardsIn(const GlobalGameData& gameData, const Reward::Bag& bag) {
    return sumOf(cardsOf(gameData, bag.type, bag.tour));
}

// Fixes the tour and card count when a bag is won, so later progress does not change them. A bag
// that already has a count is returned as it is, which keeps the bonus from being added twice.
Reward::Bag wonInLeague(ServerCall& call, Reward::Bag bag, std::optional<int> divisionId) {
    if (bag.cards > 0) return bag;
    const GlobalGameData& gameData = gameDataOf(call.server);
    if (bag.tour <= 0) bag.tour = highestTourOf(call);
    bag.cards = cardsIn(gameData, bag);
    const auto division = std::ranges::find(gameData.leagueDivisions, divisionId, &LeagueDivisionDefn::id);
    // A player without a division matches none, and the bag keeps its plain count.
    if (division == gameData.leagueDivisions.end()) return bag;
    // The bonus is counted in hundredths of a card: 12 cards with 30 % give 360, so 3 more cards
    // for certain and a fourth with a chance of 60 %.
    const int hundredths = bag.cards * std::max(division->bonusCardPrct, 0);
    bag.cards += hundredths / 100 + (call.server.random.between(0, 100) < hundredths % 100);
    return bag;
}

}
