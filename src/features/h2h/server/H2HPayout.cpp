#include "features/equipment/CourseMasteryUserData.h"
#include "features/equipment/MasteryPinRules.h"
#include "features/equipment/server/GearPage.h"
#include "features/equipment/server/PropPins.h"
#include "features/h2h/TourRules.h"
#include "features/h2h/server/H2HMatch.h"
#include "features/h2h/server/ResidentOpponents.h"
#include "features/matches/MatchUserData.h"
#include "features/matches/server/MatchPage.h"
#include "features/progression/FtueServiceApi.h"
#include "features/progression/server/SeasonTrack.h"
#include "features/social/SocialUserData.h"
#include "features/social/server/Friends.h"
#include "features/social/server/SocialPage.h"
#include "features/store/server/Rewards.h"
#include "models/User.h"
#include "server/GameDataPage.h"

// What a match of two pays, once it is decided.
namespace Game {

namespace {

// With whom the player had a match that ended before its loser had played, and when. Kept by the one of the two whose
// id comes first.
struct UnplayedMatches {
    Map<std::string, Instant> with;
    static void describe(Fields<UnplayedMatches>& f) { f("with", &UnplayedMatches::with); }
};

// The stars who have given the player something today.
struct StarsGifts {
    Map<std::string, Instant> lastOf;
    static void describe(Fields<StarsGifts>& f) { f("lastOf", &StarsGifts::lastOf); }
};

// Most bags are plain ones.
BagType bagOf(Random& chance) {
    const float draw = chance.unit();
    if (draw < 0.7f) return BagType::bronze;
    if (draw < 0.93f) return BagType::silver;
    return draw < 0.99f ? BagType::gold : BagType::platinum;
}

// Adds a bag and a pin for the chest, each only where there is room. `defn` tells the screen with the results.
void addPrizes(ServerCall& call, int tour, bool isFirstMatch, h2HRewardsDefn& defn, Reward& reward) {
    defn.mysteryBagType = isFirstMatch ? BagType::bronze : bagOf(call.server.random);
    const bool hasSlot = freeBagSlots(call) > 0;
    defn.mysteryBagAwardType =
        hasSlot ? h2HRewardsDefn::MysteryBagAwardType::AWARDED : h2HRewardsDefn::MysteryBagAwardType::NONE_MAXED_OUT;
    if (hasSlot)
        reward.wonBags.push_back({.type = defn.mysteryBagType, .tour = tour});
    else
        reward.things.virtualCoins += coinsInsteadOfBag(*gameDataOf(call.server).h2hConfig.at(tour));
    if (isFirstMatch) return;  // new players have not been told of the chest yet
    defn.pins = 1;
    const bool hasRoom = call.player.get<User>().numberOfPinsEarned < pinsForChest(call);
    defn.pinAwardType = hasRoom ? h2HRewardsDefn::PinAwardType::AWARDED : h2HRewardsDefn::PinAwardType::NONE_MAXED_OUT;
    if (hasRoom) reward.pinsEarned = defn.pins;
}

// What the player gets of the purse, with what pins add to it, the course pin first. Call this before the match is
// told.
Reward rewardOf(ServerCall& call, MatchPlayed& played, int purse, MatchPay pays) {
    using End = MatchPlayed::End;
    Reward reward;
    const int share = entryFor(played.end, {purse, 0, purse / 2});
    reward.things.virtualCoins = share;
    reward.boosts = played.boosts;
    pays.coins = int(reward.certainCoins());
    payPins(call, played, pays);
    reward.things.virtualCoins = pays.coins;
    reward.boosts.clear();  // they raise nothing that is added later
    const auto& mastery = call.player.get<User>().courseMastery;
    if (share > 0 && mastery && !played.boosts.empty()) PinOfReward::name(reward.things, mastery->masteryPinTier);
    played.coins = pays.coins - (played.end == End::Tied ? share : 0);
    played.trophies = pays.trophies;
    return reward;
}

struct H2HPayout {
    GameServer& server;
    H2HMatch& match;
    const Occasion& last;
    const H2HResult& result;

    void pay() {
        H2HSide& first = match.sides[result.winner == &match.sides[1] ? 1 : 0];
        H2HSide& second = match.other(first);
        const bool isOnlyForTheStake = result.winner && countsForNothing(second);
        for (const H2HSide* side : {&first, &second}) {
            if (side->isResident || side->hasReadTheEnd) continue;
            if (result.winner && match.other(*side).isResident)
                learnForm(server.player(side->userId), side == result.winner,
                          match.isTieBreaker() ? DecidedOn::TieBreaker : DecidedOn::Hole);
            if (isOnlyForTheStake)
                payStake(*side);
            else if (match.isBetweenFriends)
                payFriend(*side);
            else
                payInFull(*side);
        }
    }

    using End = MatchPlayed::End;
    using BetweenTwo = FriendChallengeUserData::Stats;
    End endOf(const H2HSide& side) const {
        if (!result.winner) return End::Tied;
        return &side == result.winner ? End::Won : End::Lost;
    }
    const H2HConfigItem& tour() const { return *gameDataOf(server).h2hConfig.at(match.tour); }
    const MatchInfo& info() const { return server.shared().get<MatchInfo>(last.id); }

    // Somebody with two accounts could let one of them give up all day, and lead every league with the other. So such a
    // match counts only once a day for the same two.
    bool countsForNothing(const H2HSide& loser) {
        const H2HSide& winner = match.other(loser);
        if (match.isBetweenFriends || winner.isResident || loser.isResident || loser.hasPlayed()) return false;
        const auto& [keeper, other] = std::minmax(winner.userId, loser.userId);
        auto& before = server.player(keeper).change<UnplayedMatches>().with;
        before.eraseIf([this](auto& each) { return server.now() - each.second >= std::chrono::days(1); });
        if (before.contains(other)) return true;
        before[other] = server.now();
        return false;
    }

    // The match is not told, so nobody counts it. A course pin that had nothing to do comes back.
    void payStake(const H2HSide& side) {
        ServerCall& call = server.callOf(server.player(side.userId));
        const auto grant = grantFor(endOf(side));
        grant->h2HRewardsDefn.guildPointEligibility = h2HRewardsDefn::GuildPointEligibility::EVENT_INELIGIBLE;
        Reward reward;
        if (endOf(side) == End::Won) reward.things.virtualCoins = grant->h2HRewardsDefn.purse;
        if (side.usesMasteryPin && !side.hasPlayed())
            giveMasteryPins(call, MasteryPinCost::ofMatch(gameDataOf(server)));
        addGrant(call, grant, reward);
        forget(call, side);
    }

    // Friends get the purse, and a record of how they stand with each other. If there were more, somebody with two
    // windows could win it from themselves without end.
    void payFriend(const H2HSide& side) {
        if (result.isPlayedToTheEnd) thankGuest(side);
        ServerCall& call = server.callOf(server.player(side.userId));
        MatchPlayed played{.on = last, .end = endOf(side), .isTiebreakerPlayed = match.isTieBreaker()};
        if (side.usesMasteryPin) played.boosts = masteryPinBoosts(call);
        const auto grant = grantFor(played.end);
        const int purse = grant->h2HRewardsDefn.purse;

        countBetween(call, match.other(side).userId, [&](BetweenTwo& stats) {
            if (played.end == End::Tied) ++stats.ties;
            if (played.end == End::Lost) ++stats.losses;
            if (played.end == End::Won) ++stats.wins, stats.coinsWon += purse / 2;
        });
        // The match is not told: code that counts matches leaves out those of friends.
        addGrant(call, grant, rewardOf(call, played, purse, {}));
        forget(call, side);
    }

    // Friends see how they stand with each other, also in matches from before they were friends.
    void countBetween(ServerCall& call, const std::string& otherId, const std::function<void(BetweenTwo&)>& add) {
        constexpr std::size_t mostKnown = 100;  // then the first resident who never became a friend is left out
        auto& between = call.player.change<User>().friendChallenge;
        if (!between) between = std::make_shared<FriendChallengeUserData>();
        const auto stranger = std::ranges::find_if(between->stats, [&](auto& each) {
            return each.first != otherId && findResident(server, each.first) &&
                   !areFriends(server, call.player.id, each.first);
        });
        if (between->stats.size() >= mostKnown && stranger != between->stats.end())
            between->stats.erase(std::string(stranger->first));
        BetweenTwo& stats = between->stats[otherId];
        add(stats);
        call.sideband().updatedFriendChallengeStats =
            std::make_shared<UpdatedFriendChallengeStats>(UpdatedFriendChallengeStats{otherId, stats});
    }

    // A star invites friends and plays with them for nothing. They take a bag home, which waits in their news: a better
    // one after a win, and one a day from each star.
    void thankGuest(const H2HSide& side) {
        ServerPlayer& player = server.player(side.userId);
        const std::string& host = match.other(side).userId;
        const Resident* resident = findResident(server, host);
        if (!resident || !isStar(server, *resident)) return;
        const Instant today = std::chrono::floor<std::chrono::days>(server.now());
        auto& gifts = player.change<StarsGifts>().lastOf;
        gifts.eraseIf([&](auto& gift) { return gift.second < today || gift.second > server.now(); });
        if (gifts.contains(host)) return;
        gifts[host] = server.now();
        const BagType bag = endOf(side) == End::Won ? BagType::gold : BagType::silver;
        auto grant = std::make_shared<VipRewardGrant>();
        grant->reason = GrantReason::vipMatchResult;
        grant->gameMode = "h2h", grant->rewardId = "bag." + std::string(enumText(bag));
        grant->placementType = grantFor(endOf(side))->h2HRewardsDefn.placementType;
        Reward reward;
        reward.bags.push_back({.type = bag});
        addGrant(server.callOf(player), grant, reward);
    }

    // Trophies count at once. Coins, pins and bag count when the player claims them.
    void payInFull(const H2HSide& side) {
        const H2HSide& other = match.other(side);
        if (other.isResident) payResident(other);
        ServerCall& call = server.callOf(server.player(side.userId));
        User& user = call.player.change<User>();
        TourEntry& entry = user.h2hUserData->getTourEntry(match.tour);
        MatchPlayed played{.on = last,
                           .tour = match.tour,
                           .end = endOf(side),
                           .isPlayedToTheEnd = result.isPlayedToTheEnd,
                           .opponentId = other.userId,
                           .isTiebreakerPlayed = match.isTieBreaker()};
        if (played.end == End::Won) ++entry.wins;
        if (played.end == End::Lost) ++entry.losses;
        countBetween(call, other.userId, [&](BetweenTwo& stats) {
            stats.winsForTrophies += played.end == End::Won, stats.lossesForTrophies += played.end == End::Lost;
        });
        if (side.usesMasteryPin) played.boosts = masteryPinBoosts(call);

        const auto grant = grantFor(played.end);
        h2HRewardsDefn& won = grant->h2HRewardsDefn;
        const int possible = trophiesFor(played.end), room = std::max(tour().maxTrophies - entry.trophies, 0);
        const int trophies = std::clamp(possible, -entry.trophies, room);
        Reward reward = rewardOf(call, played, won.purse, {.trophies = trophies, .mostTrophies = room});
        won.possibleTrophiesEarned = possible + played.trophies - trophies;
        entry.trophies += played.trophies;
        entry.maxTrophies = std::max(entry.maxTrophies, entry.trophies);
        if (played.end == End::Won) addPrizes(call, match.tour, match.isFirstMatch, won, reward);
        if (match.isFirstMatch) {
            user.ftueStages.insert(FtueServiceApi::H2H_STAGE_COMPLETE);
            call.sideband().updatedFtueStages = user.ftueStages;
        }
        call.sideband().updatedTourEntries = std::vector{entry};
        played.grantId = addGrant(call, grant, reward);
        server.tell(call, played);
        forget(call, side);
    }

    // What the match changes in somebody's trophies.
    int trophiesFor(End end) const {
        const int lost = info().zeroTrophiesToLose ? 0 : tour().trophiesLost;
        return entryFor(end, {tour().trophiesEarned, -lost, 0});
    }

    // The resident has as many trophies as the results show.
    void payResident(const H2HSide& side) {
        const Resident* resident = findResident(server, side.userId);
        if (!resident) return;  // the golfer of the tutorial
        const End end = endOf(side);
        const MatchPlayerInfo& then = *info().getPlayer(side.userId);
        const int before = then.getTrophiesForTour(match.tour), most = std::max(tour().maxTrophies, before);
        const int change = std::clamp(before + trophiesFor(end), 0, most) - before;
        noteMatch(server, *resident, {then.getTotalTrophies() + change, end != End::Tied, end == End::Won});
    }

    std::shared_ptr<H2HMatchRewardGrant> grantFor(End end) const {
        using enum h2HRewardsDefn::PlacementType;
        auto grant = std::make_shared<H2HMatchRewardGrant>();
        grant->reason = GrantReason::h2hMatch;
        h2HRewardsDefn& won = grant->h2HRewardsDefn;
        won.matchId = last.id;
        won.placementType = entryFor(end, {WON, LOST, TIED});
        won.place = end == End::Lost ? 2 : 1;
        won.purse = tour().getPurse(match.isBetweenFriends);
        return grant;
    }

    // The player's game forgets the match at once. The server keeps it until the player has read how it ended: a player
    // whose game was killed before that sees it at the next start.
    void forget(ServerCall& call, const H2HSide& side) {
        if (!isListening(call.player, last.id)) return;
        User& user = call.player.change<User>();
        const auto standing = user.h2hUserData;
        const auto tickets = user.matchUserData;
        user.h2hUserData = std::make_shared<H2HUserData>(*standing);
        user.matchUserData = std::make_shared<MatchUserData>(tickets ? *tickets : MatchUserData());
        closeMatch(call, side.token);
        user.h2hUserData = standing;
        user.matchUserData = tickets;
    }
};

}

void payMatch(GameServer& server, H2HMatch& match, const Occasion& last, const H2HResult& result) {
    H2HPayout{server, match, last, result}.pay();
}

}
