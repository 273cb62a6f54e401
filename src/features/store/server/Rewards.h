#pragma once
#include "models/RewardGrants.h"
#include "server/GameServer.h"

// What players win, pay and claim. Each of these functions changes the document of `call.player`, and reports the
// change in the call's sideband. They work the same in a command, in a timer, and for the other player of a match
// (GameServer::callOf).
//
//     giveReward(call, rewardCalled(server, "coins_small"));
//     if (!pay(call, entry.price)) return Result{.isTooPoor = true};
//
//     Reward prize(division.rewardPreview->rewards[0]);  // any record that promises something is a Reward
//     prize.boosts = boosts;
//     auto grant = std::make_shared<TournamentRewardGrant>();
//     grant->reason = GrantReason::tournamentComplete, grant->tournamentRewardDefn.place = place;
//     addGrant(call, grant, prize);  // the player sees it at once, and has it when claimGrants is called
namespace Game {

struct MysteryBoxEntry;

// Everything that a player can win. What the records leave to chance, or to the player's tour, is decided when it is
// given. Amounts below 1 count as nothing.
struct Reward {
    struct Bag {  // of cards: `mysteryBagDistribution` says how many
        BagType type{};
        int tour = 0;               // whose clubs are in it, and those before; 0: the player's highest
        int cards = 0;              // decided when it was won; 0: as many as its type has
        bool isOfThisTour = false;  // clubs of earlier tours only where this one has none so rare
        static void describe(Fields<Bag>& f);
    };
    RewardedItem things;  // what is certain; a ball "mystery" becomes one by chance
    int trophies = 0;     // on the highest tour, up to the most that it has
    int pinsEarned = 0;   // for the chest of pins
    int seasonRanks = 0;
    int ticketRoom = 0;  // so many more tickets of each kind can be kept; only with a `ticketCapacity` in settings.json
    std::vector<Bag> bags;                          // opened at once
    std::vector<Bag> wonBags;                       // given by winBag; a grant keeps the slots until it is claimed
    std::vector<MysteryBagDistribution> clubCards;  // that many, from the tours that the player has unlocked
    std::vector<Bag> pinBags;                       // `mysteryBagDistribution` has them as "pin.silver.tier.3"
    std::optional<RewardItem::Range> coins, gems;   // both ends may be drawn
    std::vector<RewardItem::BallInfo> ballChances;
    std::vector<RewardBoost> boosts;  // of coins, trophies, season and club points: percentages first

    std::int64_t certainCoins() const;  // those that are not left to chance, with the boosts

    Reward() = default;
    Reward(const RewardItem& item);
    Reward(const RewardInstance& instance);
    Reward(const RewardedItem& things) : things(things) {}
    Reward(const BagRewardPreview::RewardDefn& row);
    Reward(const BundleRewardDefn& bundle, std::optional<BagType> bagType = {});  // a bag only if there is a tour
    Reward(const GuildSeasonRewardDefn& season) : Reward(season, season.clubBagType) {}
    Reward(const ChallengeRewardDefn& challenge) : Reward(challenge, challenge.clubBagType) {
        boosts = challenge.rewardBoosts;
    }
    Reward(const QSchoolRewardDefn& school) : Reward(school, school.clubBagType) { boosts = school.rewardBoosts; }
    static void describe(Fields<Reward>& f);
};

// As the game data have it. Empty if there is none, such as for a rank that has no reward.
Reward rewardCalled(GameServer& server, const std::string& rewardId);

// Gives all of it at once, and reports it as ThingsWon. Mastery pins, season points and club points are only reported:
// the pages that keep them listen for that. Returns what the player got, in the order for the window of opened bags:
// clubs from common to epic, and in each rarity the new ones last.
RewardedItem giveReward(ServerCall& call, const Reward& promised);
RewardedItem giveReward(ServerCall& call, const std::vector<Reward>& promised);  // all as one

// Gives a bag that the player has won, for instance in a match. It lies in a slot until the player opens it. If all
// four slots are taken, the player does not get it, and the result is false.
[[nodiscard]] bool winBag(ServerCall& call, const Reward::Bag& bag);
std::shared_ptr<MysteryBoxEntry> firstFreeBag(GameServer& server);  // for a new player, who can open it at once
// How many more bags the player can win. Ask before you put a bag into a reward or a grant: bags without
// a slot are left out.
int freeBagSlots(const ServerCall& call);

// Takes the whole price or nothing. False if the player has too little, or if no document holds the currency (real
// money, mastery pins, season points). Throws std::invalid_argument for a price below 0.
[[nodiscard]] bool pay(ServerCall& call, const CurrencyPrice& price);
void giveBack(ServerCall& call, const CurrencyPrice& price);  // a payment; it does not count as won

// Lets the player claim a reward later. Sets the grant's id, which is returned, its time, and the coins that it names:
// screens show them before the claim is answered, and they are what it will pay.
std::int64_t addGrant(ServerCall& call, std::shared_ptr<RewardGrant> grant, const Reward& pays);
// The answer to the grant's claim names these points, too. The player's club has had them already: they aren't given again.
void nameClubPoints(ServerCall& call, std::int64_t grantId, int points);
// Gives what the grants pay. Grants that the player has already claimed, or never had, are missing in the result.
std::vector<ClaimedRewardGrant> claimGrants(ServerCall& call, const std::vector<std::int64_t>& grantIds);

// The highest tour that the player has unlocked, from 1.
int highestTourOf(const ServerCall& call);

}
