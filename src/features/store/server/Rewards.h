#pragma once
#include "models/RewardGrants.h"
#include "server/GameServer.h"

// What players win, pay and claim. Each of these functions changes the document of `call.player` and says so in the
// call's sideband: in a command, in a timer, or for the other player of a match (GameServer::callOf) alike.
//
//     giveReward(call, gameDataOf(server).rewards.at("coins_small"));
//     if (!pay(call, entry.price)) return Result{.isTooPoor = true};
//
//     Reward prize(division.rewardPreview->rewards[0]);  // any record that promises something is a Reward
//     prize.boosts = boosts;
//     auto grant = std::make_shared<TournamentRewardGrant>();
//     grant->reason = GrantReason::tournamentComplete, grant->tournamentRewardDefn.place = place;
//     addGrant(call, grant, prize);  // the player sees it at once, and has it when claimGrants is called
namespace Game {

struct MysteryBoxEntry;

// All that can be won. What the records leave to chance, or to the tour on which the player is, is decided when it is
// given. Amounts below 1 are nothing.
struct Reward {
    struct Bag {  // of cards: how many, `mysteryBagDistribution` says
        BagType type{};
        int tour = 0;   // whose clubs are in it, and those before; 0: the highest that he has unlocked
        int cards = 0;  // decided when it was won; 0: as many as its type has
        static void describe(Fields<Bag>& f);
    };
    RewardedItem things;  // what is certain; a ball "mystery" becomes one by chance
    int trophies = 0;     // on the highest tour, up to the most that it has
    int pinsEarned = 0;   // for the pins' chest
    int seasonRanks = 0;
    std::vector<Bag> bags;                          // opened at once
    std::vector<Bag> wonBags;                       // as winBag; a grant keeps the slots until it is claimed
    std::vector<MysteryBagDistribution> clubCards;  // that many, from the tours that he has unlocked
    std::vector<Bag> pinBags;                       // `mysteryBagDistribution` has them as "pin.silver.tier.3"
    std::optional<RewardItem::Range> coins, gems;   // both ends may be drawn
    std::vector<RewardItem::BallInfo> ballChances;
    std::vector<RewardBoost> boosts;  // of coins, trophies, season and club points: percentages first

    Reward() = default;
    Reward(const RewardItem& item);
    Reward(const RewardInstance& instance);
    Reward(const RewardedItem& things) : things(things) {}
    Reward(const BagRewardPreview::RewardDefn& row);
    Reward(const BundleRewardDefn& bundle, std::optional<BagType> bagType = {});  // a bag only with a tour
    Reward(const GuildSeasonRewardDefn& season) : Reward(season, season.clubBagType) {}
    Reward(const ChallengeRewardDefn& challenge) : Reward(challenge, challenge.clubBagType) {
        boosts = challenge.rewardBoosts;
    }
    Reward(const QSchoolRewardDefn& school) : Reward(school, school.clubBagType) { boosts = school.rewardBoosts; }
    static void describe(Fields<Reward>& f);
};

// Gives all of it at once, and tells it as ThingsWon. Mastery pins, season and club points are only told: the pages
// that keep them hear it. The result is what he got, as the window of opened bags takes it: clubs from common to epic,
// and in each rarity the new ones last.
RewardedItem giveReward(ServerCall& call, const Reward& promised);
RewardedItem giveReward(ServerCall& call, const std::vector<Reward>& promised);  // all as one

// A bag that he has won, for instance in a match: it waits in a slot of his until he opens it. False when all four are
// taken, and then he does not get it.
[[nodiscard]] bool winBag(ServerCall& call, const Reward::Bag& bag);
std::shared_ptr<MysteryBoxEntry> firstFreeBag(GameServer& server);  // of a new player, who can open it at once
// How many bags he can still win. Whoever gives one with a reward or a grant asks first: what has no slot is left out.
int freeBagSlots(const ServerCall& call);

// Takes the price, whole or not at all: false when he has too little, or when it is in something that no document holds
// (real money, mastery pins, season points). Throws std::invalid_argument for less than nothing.
[[nodiscard]] bool pay(ServerCall& call, const CurrencyPrice& price);
void giveBack(ServerCall& call, const CurrencyPrice& price);  // what was paid; nobody has won it

// Lets the player claim a reward later. The grant gets its id, which is returned, and its time.
std::int64_t addGrant(ServerCall& call, std::shared_ptr<RewardGrant> grant, const Reward& pays);
// Gives what the grants pay. Those that he has claimed before, or never had, are left out of the result.
std::vector<ClaimedRewardGrant> claimGrants(ServerCall& call, const std::vector<std::int64_t>& grantIds);

// The highest tour that the player has unlocked, from 1.
int highestTourOf(const ServerCall& call);

}
