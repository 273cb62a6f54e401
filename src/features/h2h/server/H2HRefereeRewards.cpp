#include "features/equipment/CourseMasteryUserData.h"
#include "features/equipment/MasteryPinCost.h"
#include "features/equipment/PinOfReward.h"
#include "features/equipment/server/GearPage.h"
#include "features/equipment/server/PropPins.h"
#include "features/h2h/server/H2HReferee.h"
#include "features/h2h/server/H2HStakes.h"
#include "features/progression/FtueServiceApi.h"
#include "features/social/FriendChallengeUserData.h"
#include "features/social/server/Stars.h"
#include "models/User.h"
#include "server/GameDataPage.h"

// What a match of two pays.
namespace Game {

namespace {

// With whom the player had a match that ended before its loser had played, and when. Kept by the one of the two whose id
// comes first.
struct UnplayedMatches {
    Map<std::string, Instant> with;
    static void describe(Fields<UnplayedMatches>& f) { f("with", &UnplayedMatches::with); }
};

}

// A match without a winner is tied: then `hasWon` is none.
static MatchPlayed::End endOf(std::optional<bool> hasWon) {
    return !hasWon ? MatchPlayed::End::Tied : *hasWon ? MatchPlayed::End::Won : MatchPlayed::End::Lost;
}

std::shared_ptr<H2HMatchRewardGrant> H2HReferee::grantFor(std::optional<bool> hasWon) const {
    auto grant = std::make_shared<H2HMatchRewardGrant>();
    grant->reason = GrantReason::h2hMatch;
    h2HRewardsDefn& won = grant->h2HRewardsDefn;
    won.matchId = id;
    won.placementType = !hasWon   ? h2HRewardsDefn::PlacementType::TIED
                        : *hasWon ? h2HRewardsDefn::PlacementType::WON
                                  : h2HRewardsDefn::PlacementType::LOST;
    won.place = hasWon.value_or(true) ? 1 : 2;
    won.purse = gameDataOf(server).h2hConfig.at(match.tour)->getPurse(match.isBetweenFriends);
    return grant;
}

// What the player gets of the purse, with what pins add to it, the course pin first. Call this before the match is told.
static Reward rewardOf(ServerCall& call, MatchPlayed& played, int purse, MatchPay pays) {
    using End = MatchPlayed::End;
    Reward reward;
    const int share = played.end == End::Won ? purse : played.end == End::Tied ? purse / 2 : 0;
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

// The stars who have given the player something today.
struct StarsGifts {
    Map<std::string, Instant> lastOf;
    static void describe(Fields<StarsGifts>& f) { f("lastOf", &StarsGifts::lastOf); }
};

// A star invites friends and plays with them for nothing. They take a bag home, which waits in their news: a better one
// after a win, and one a day from each star.
void H2HReferee::thankGuest(H2HSide& side, std::optional<bool> hasWon) {
    ServerPlayer& player = server.player(side.userId);
    const std::string& host = match.other(side).userId;
    const Resident* resident = findResident(server, host);
    if (!resident || !isStar(server, *resident)) return;
    const Instant today = std::chrono::floor<std::chrono::days>(server.now());
    auto& gifts = player.change<StarsGifts>().lastOf;
    gifts.eraseIf([&](auto& gift) { return gift.second < today; });
    if (gifts.contains(host)) return;
    gifts[host] = server.now();
    const BagType bag = hasWon.value_or(false) ? BagType::gold : BagType::silver;
    auto grant = std::make_shared<VipRewardGrant>();
    grant->reason = GrantReason::vipMatchResult;
    grant->gameMode = "h2h", grant->rewardId = "bag." + std::string(enumText(bag));
    grant->placementType = grantFor(hasWon)->h2HRewardsDefn.placementType;
    Reward reward;
    reward.bags.push_back({.type = bag});
    addGrant(server.callOf(player), grant, reward);
}

// Somebody with two accounts could let one of them give up all day, and lead every league with the other. So such a
// match counts only once a day for the same two.
bool H2HReferee::countsForNothing(const H2HSide& loser) {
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
void H2HReferee::rewardWithStake(H2HSide& side, bool hasWon) {
    ServerCall& call = server.callOf(server.player(side.userId));
    const auto grant = grantFor(hasWon);
    grant->h2HRewardsDefn.guildPointEligibility = h2HRewardsDefn::GuildPointEligibility::EVENT_INELIGIBLE;
    Reward reward;
    if (hasWon) reward.things.virtualCoins = grant->h2HRewardsDefn.purse;
    if (side.usesMasteryPin && !side.hasPlayed()) giveMasteryPins(call, MasteryPinCost::ofMatch(gameDataOf(server)));
    addGrant(call, grant, reward);
    forgetAtTheEnd(call, side);
}

// What the match changes in the trophies of who has won it or not.
int H2HReferee::trophiesFor(std::optional<bool> hasWon) const {
    const H2HConfigItem& tour = *gameDataOf(server).h2hConfig.at(match.tour);
    if (!hasWon) return 0;
    if (*hasWon) return tour.trophiesEarned;
    return info().zeroTrophiesToLose ? 0 : -tour.trophiesLost;
}

void H2HReferee::noteTrophies(const H2HSide& resident, std::optional<bool> hasWon) {
    const int before = info().getPlayer(resident.userId)->getTrophiesForTour(match.tour);
    const int most = std::max(gameDataOf(server).h2hConfig.at(match.tour)->maxTrophies, before);
    match.residentTrophies = std::clamp(before + trophiesFor(hasWon), 0, most);
}

// Trophies count at once. Coins, pins and bag count when the player claims them.
void H2HReferee::reward(H2HSide& side, std::optional<bool> hasWon, bool isPlayedToTheEnd) {
    ServerPlayer& player = server.player(side.userId);
    if (hasWon && match.other(side).isResident)
        learnForm(player, *hasWon, isTieBreaker() ? DecidedOn::TieBreaker : DecidedOn::Hole);
    if (match.isBetweenFriends) {
        if (isPlayedToTheEnd) thankGuest(side, hasWon);
        return rewardFriend(side, hasWon);
    }
    ServerCall& call = server.callOf(player);
    const H2HConfigItem& config = *gameDataOf(server).h2hConfig.at(match.tour);
    User& user = player.change<User>();
    TourEntry& entry = user.h2hUserData->getTourEntry(match.tour);
    const auto grant = grantFor(hasWon);
    h2HRewardsDefn& won = grant->h2HRewardsDefn;
    won.possibleTrophiesEarned = trophiesFor(hasWon);
    const int room = std::max(config.maxTrophies - entry.trophies, 0);
    const int trophies = std::clamp(won.possibleTrophiesEarned, -entry.trophies, room);
    if (hasWon) ++(*hasWon ? entry.wins : entry.losses);
    const H2HSide& other = match.other(side);
    if (other.isResident) noteTrophies(other, hasWon ? std::optional(!*hasWon) : std::nullopt);

    MatchPlayed played{.on = occasion(),
                       .tour = match.tour,
                       .end = endOf(hasWon),
                       .isPlayedToTheEnd = isPlayedToTheEnd,
                       .opponentId = other.userId,
                       .isTiebreakerPlayed = isTieBreaker()};
    if (side.usesMasteryPin) played.boosts = masteryPinBoosts(call);
    Reward reward = rewardOf(call, played, won.purse, {.trophies = trophies, .mostTrophies = room});
    won.possibleTrophiesEarned += played.trophies - trophies;
    entry.trophies += played.trophies;
    entry.maxTrophies = std::max(entry.maxTrophies, entry.trophies);
    if (hasWon.value_or(false)) addPrizes(call, match.tour, match.isFirstMatch, won, reward);
    if (match.isFirstMatch) {
        user.ftueStages.insert(FtueServiceApi::H2H_STAGE_COMPLETE);
        call.sideband().updatedFtueStages = user.ftueStages;
    }
    call.sideband().updatedTourEntries = std::vector{entry};
    played.grantId = addGrant(call, grant, reward);
    server.tell(call, played);
    forgetAtTheEnd(call, side);
}

// Friends get the purse, and a record of how they stand with each other. If there were more, somebody with two windows
// could win it from themselves without end.
void H2HReferee::rewardFriend(H2HSide& side, std::optional<bool> hasWon) {
    ServerPlayer& player = server.player(side.userId);
    ServerCall& call = server.callOf(player);
    const auto grant = grantFor(hasWon);
    const std::string& friendId = match.other(side).userId;
    auto& between = player.change<User>().friendChallenge;
    if (!between) between = std::make_shared<FriendChallengeUserData>();
    auto& stats = between->stats[friendId];
    ++(!hasWon ? stats.ties : *hasWon ? stats.wins : stats.losses);
    const int purse = grant->h2HRewardsDefn.purse;
    if (hasWon.value_or(false)) stats.coinsWon += purse / 2;
    call.sideband().updatedFriendChallengeStats =
        std::make_shared<UpdatedFriendChallengeStats>(UpdatedFriendChallengeStats{friendId, stats});

    MatchPlayed played{.on = occasion(), .end = endOf(hasWon), .isTiebreakerPlayed = isTieBreaker()};
    if (side.usesMasteryPin) played.boosts = masteryPinBoosts(call);
    // The match is not told: code that counts matches leaves out those of friends.
    addGrant(call, grant, rewardOf(call, played, purse, {}));
    forgetAtTheEnd(call, side);
}

}
