/*
 * Takes a player through a battle: into the lobby, out of it again, into the match, and to the
 * reward. Two records must agree: the shared lobby with its entrants, and the player's own active
 * entries. Entering writes both, and paying back removes both. When the match begins, the entry
 * gets its id and token. When the player is out, the reward is granted and the token closed, but
 * the entry stays active until closeBattleFor() moves it to the completed ones.
 */
#include "features/battles/server/BattleEntries.h"

#include "engine/math/ContentHash.h"
#include "features/equipment/CourseMasteryUserData.h"
#include "features/equipment/MasteryPinRules.h"
#include "features/equipment/server/GearPage.h"
#include "features/leaderboards/server/CrestalCupPage.h"
#include "features/store/server/Rewards.h"
#include "server/ChangeRecord.h"
#include "server/GameDataPage.h"

namespace Game {

const BattleEntrant* BattleLobby::find(const std::string& userId) const {
    // The result points into the list of entrants, so it must not be kept across a change of the
    // lobby.
    const auto found = std::ranges::find(entrants, userId, &BattleEntrant::userId);
    return found == entrants.end() ? nullptr : &*found;
}

std::vector<const Resident*> residentsWaiting(GameServer& server, const Battle& battle, DivisionType division) {
    const BattleLobby& lobby = server.shared().get<BattleLobby>(battle.id);
    const auto players = std::ranges::count(lobby.entrants, division, &BattleEntrant::division);
    const int places = battle.division(division)->maxParticipants - int(players);
    // Must come before front() is read below. Nobody waiting means no residents either.
    if (lobby.entrants.empty()) return {};
    const Instant first = lobby.entrants.front().cameAt;
    // Free places fill up evenly from the first entrant's arrival to the start. With 40 free
    // places, a start after 60 seconds and 15 seconds gone, the share is 0.25 and 10 residents
    // wait. The lower bound of 1 second prevents a division by zero, and the limits below keep the
    // count between 0 and the free places.
    const double share = toSeconds(server.now() - first) / std::max(toSeconds(lobby.startsAt - first), 1.0);
    return BattleField::residentsOf(server, battle, division,
                                    std::size_t(std::max(0.0, places * std::min(share, 1.0))));
}

int golfersWaiting(GameServer& server, const Battle& battle) {
    const BattleLobby& lobby = server.shared().get<BattleLobby>(battle.id);
    // A set, so that the residents of a division are counted once however many players wait in it.
    // Divisions without a player add nothing.
    std::set<DivisionType> divisions;
    for (auto& entrant : lobby.entrants) divisions.insert(entrant.division);
    int count = int(lobby.entrants.size());
    for (const DivisionType division : divisions) count += int(residentsWaiting(server, battle, division).size());
    return count;
}

static constexpr std::size_t mostCompleted = 20;

static BattleUserData& dataOf(ServerCall& call) { return changeRecord(call, &User::battleUserData); }

// --- in and out

const char* enterBattle(ServerCall& call, const Battle& battle, Instant start, const JoinBattleCommand::Params& wish) {
    // Returns null on success, else the reason for the refusal. The checks that cost nothing come
    // first, so a refused player has not paid.
    const DivisionType type = wish.division;
    const auto* division = battle.division(type);
    if (!division) return "UNKNOWN_DIVISION";
    // Relies on the divisions being declared from the lowest to the highest.
    if (type > highestDivisionOf(call.server, call.player)) return "DIVISION_TOO_HIGH";
    auto& lobby = call.server.shared().change<BattleLobby>(battle.id);
    if (lobby.hasBegun) return "BATTLE_ALREADY_STARTED";
    const auto& data = call.player.get<User>().battleUserData;
    if (data)
        for (auto& [id, entry] : data->activeEntries)  // a player who is out may still be watching
            if (entry.activeMatch || entry.battleMatchId.empty()) return "IN_A_BATTLE";
    if (std::ranges::count(lobby.entrants, type, &BattleEntrant::division) >= division->maxParticipants)
        return "DIVISION_FULL";

    BattleEntrant entrant{.userId = call.player.id, .division = type, .cameAt = call.server.now()};
    // Picks the price in the currency that the player chose. If neither price is in it, the amount
    // stays 0 and the test below refuses a battle that is not free.
    for (auto& price : {division->cost, division->sponsorshipCost})
        if (price && price->currency == wish.currencyType) entrant.paid = *price;
    const bool isFree = !division->cost || division->cost->price == 0;
    // Clears a sponsorship price that may have been picked, so that a free battle takes nothing
    // and leaving it gives nothing back.
    if (isFree) entrant.paid = {};
    // Compared before paying, so a player who was shown another price is not charged.
    if (wish.expectedPrice && wish.expectedPrice != entrant.paid.price) return "OTHER_PRICE";
    // Paying is the last step that can refuse. A refusal added further down would have to give the
    // price back.
    if (!isFree && (entrant.paid.price <= 0 || !pay(call, entrant.paid))) return "CANNOT_PAY";
    if (wish.usingMasteryPin) {
        entrant.masteryPins = MasteryPinCost::ofBattle(gameDataOf(call.server), battle.stages());
        // Too few pins do not keep the player out: they enter without, and the 0 stops payBack()
        // from handing out pins that were not taken.
        if (!takeMasteryPins(call, entrant.masteryPins)) entrant.masteryPins = 0;
    }
    lobby.entrants.push_back(entrant);
    lobby.startsAt = start;
    lobby.keepIt(call.server.now());
    // The empty match id marks the entry as waiting until beginBattleFor() fills it in.
    dataOf(call).activeEntries[battle.id] = {
        .battleId = battle.id, .battleMatchId = {}, .division = type, .startTime = start};
    return nullptr;
}

const char* leaveLobby(ServerCall& call, const std::string& battleId) {
    // Once the battle has begun, nothing is returned.
    if (call.server.shared().get<BattleLobby>(battleId).hasBegun) return "CANT_CANCEL";
    payBack(call, battleId);
    return nullptr;  // also for who is out already: the game may ask twice before it has an answer
}

void payBack(ServerCall& call, const std::string& battleId) {
    auto& lobby = call.server.shared().change<BattleLobby>(battleId);
    const auto entrant = std::ranges::find(lobby.entrants, call.player.id, &BattleEntrant::userId);
    // Makes a second call harmless: the entrant has gone, so nothing is given back twice.
    if (entrant == lobby.entrants.end()) return;
    // Returns what was noted on entering, not today's price. This must happen before the erase,
    // which ends the iterator.
    if (entrant->paid.price > 0) giveBack(call, entrant->paid);
    if (entrant->masteryPins > 0) giveMasteryPins(call, entrant->masteryPins);
    lobby.entrants.erase(entrant);
    if (lobby.entrants.empty()) lobby.startsAt = {};  // nobody waits any more: it begins by the calendar
    dataOf(call).activeEntries.erase(battleId);
}

void forgetLostEntries(BattlePlans& plans, ServerPlayer& player) {
    const auto isLost = [&](auto& entry) { return !plans.find(entry.first); };
    const auto& data = player.get<User>().battleUserData;
    // Looks first and asks for a changeable record just when there is something to remove.
    if (data && std::ranges::any_of(data->activeEntries, isLost))
        player.change<User>().battleUserData->activeEntries.eraseIf(isLost);
}

void beginBattleFor(ServerCall& call, const Battle& battle, const BattlePlayer& player, const std::string& matchId,
                    Instant start) {
    BattleEntry& entry = dataOf(call).activeEntries[battle.id];
    entry.startTime = start;
    // The id and the active match turn a waiting entry into a running one. The token is kept so
    // that closeBattleFor() can close the ticket if the match's end was not told.
    entry.battleMatchId = matchId;
    entry.activeMatch.emplace();
    entry.activeMatch->matchToken = player.token;
}

// --- what the player wins

static const BagRewardPreview::RewardDefn* prizeOf(const BattleConfig::DivisionConfig& division, int place) {
    const auto& prizes = division.rewardPreview->rewards;
    // Takes the first row that reaches down to the place, so the rows must be sorted by maxRank.
    // With rows up to 1, 3 and 10, place 2 gets the second row and place 11 gets none.
    const auto prize = std::ranges::find_if(prizes, [&](auto& row) { return place <= row.maxRank; });
    return prize == prizes.end() ? nullptr : &*prize;
}

// What the player has scored in all stages, without what they had from the stages before.
static int scoredIn(const BattleMatch& match, const std::string& userId) {
    int scored = 0;
    for (auto& table : match.complete)
        if (const auto* row = table.find(userId)) scored += row->points - row->baseScore;
    return scored;
}

static void noteEnd(ServerCall& call, const std::string& battleId, const BattleRewardDefn& won, DivisionType division,
                    std::int64_t coins) {
    BattleUserData& data = dataOf(call);
    BattleEntry& entry = data.activeEntries[battleId];
    entry.rewardDefnId = won.id;
    // The entry itself stays, so the player can go on watching, but it no longer blocks entering
    // another battle.
    entry.activeMatch.reset();
    auto& stats = data.stats[division];
    stats.coinsWon += coins;
    // Coins count at whatever stage the player leaves; the rounds and ranks below count for the
    // final stage alone.
    if (!won.isFinalStage) return;
    ++stats.finalRoundCount;
    ++stats.finalRankCounts[won.place];
}

void endBattleFor(ServerCall& call, const Battle& battle, const BattleMatch& match, const std::string& matchId,
                  const BattleReferee::Finished& finished, const std::string& winner) {
    constexpr int leavesWholeNumbers = 12;  // bits: so that JSON keeps them to the last digit
    const BattlePlayer& player = *finished.player;
    auto grant = std::make_shared<BattleRewardGrant>();
    grant->reason = GrantReason::battleComplete;
    BattleRewardDefn& won = grant->battleRewardDefn;
    // Made from the match id alone, so the same match gives the same reward id. Shifting 64 bits
    // by 12 leaves 52, within the 53 bits that a double holds exactly.
    won.id = std::int64_t(ContentHash().add(matchId).value() >> leavesWholeNumbers);
    // The place must be set by now, as it is read without a check.
    won.battleId = battle.id, won.winnerUserId = winner, won.place = *player.place;
    won.stageCount = battle.stages(), won.isFinalStage = finished.isFinalStage;

    EventEnded ended{.on = {.mode = PlayedIn::Battle, .id = matchId, .stage = finished.stage},
                     .division = match.division,
                     .rank = won.place,
                     .competitors = int(match.players.size() + match.residents.size()),
                     .holes = battle.stages(),
                     .bringsClubPoints = battle.config->guildBonusEnabled};
    Reward pays;
    // A place without a prize leaves the reward empty, but the grant is still added and the end
    // still told.
    if (const auto* prize = prizeOf(*battle.division(match.division), won.place)) {
        if (prize->clubDefn) won.clubBagType = prize->clubDefn->bagType, won.clubMulti = prize->clubMulti;
        pays = Reward(*prize);
    }
    if (player.usesMasteryPin) {
        pays.boosts = ended.boosts = masteryPinBoosts(call);
        if (const auto& mastery = call.player.get<User>().courseMastery)
            PinOfReward::name(pays.things, mastery->masteryPinTier);
    }
    // Read once the prize is in, as both the event and the player's statistics use this sum.
    ended.coins = pays.certainCoins();
    if (won.isFinalStage) pays.things.sponsorshipTicketsBattle = 1;
    if (battle.config->zcPointsEnabled)
        call.server.tell(call, CupBattleEnded{.rank = won.place,
                                              .stages = finished.stage + 1,
                                              .scored = scoredIn(match, player.userId),
                                              .stats = grant->crestalCupStats});
    // The grant comes before the event, which carries its id.
    ended.grantId = addGrant(call, grant, pays);
    call.server.tell(call, ended);
    noteEnd(call, battle.id, won, match.division, ended.coins);
    closeMatchTicket(call, player.token);
}

void closeBattleFor(ServerCall& call, const std::string& battleId) {
    BattleUserData& data = dataOf(call);
    const BattleEntry* entry = data.activeEntries.get(battleId);
    if (!entry) return;
    if (entry->activeMatch) closeMatchTicket(call, entry->activeMatch->matchToken);  // its end could not be told
    // Copied before the erase below, because the entry is a pointer into the active ones.
    data.completedEntries.push_back(*entry);
    data.completedEntries.back().activeMatch.reset();
    // The oldest entry is at the front: the 21st pushes out the first.
    if (data.completedEntries.size() > mostCompleted) data.completedEntries.erase(data.completedEntries.begin());
    data.activeEntries.erase(battleId);
}

std::shared_ptr<BattleRewardGrant> waitingGrantOf(ServerPlayer& player, const std::string& battleId) {
    const auto& rewards = player.get<User>().rewards;
    if (rewards)
        for (auto& grant : rewards->rewardsToClaim)
            if (auto its = std::dynamic_pointer_cast<BattleRewardGrant>(grant);
                its && its->battleRewardDefn.battleId == battleId)
                return its;
    return nullptr;
}

}
