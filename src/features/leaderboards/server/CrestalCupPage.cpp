#include "features/leaderboards/server/CrestalCupPage.h"

#include "account/server/AccountPage.h"
#include "engine/math/ContentHash.h"
#include "engine/text/PlainText.h"
#include "features/leaderboards/CrestalCupUserData.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/leaderboards/cup/CrestalCupCommands.h"
#include "features/leaderboards/server/CupGroup.h"
#include "features/news/server/Letters.h"
#include "features/social/server/SocialPage.h"
#include "features/store/server/Purse.h"
#include "features/store/server/Rewards.h"
#include "server/Calendar.h"
#include "server/ChangeRecord.h"
#include "server/OneByOne.h"
#include "server/Testers.h"

namespace Game {

namespace {

constexpr Duration looksAtCups = std::chrono::minutes(1);  // between two updates of a player's cup
constexpr Duration settledAfter = 10s;                 // the end: tournaments that end with the cup are closed by then
constexpr Duration lastChance = std::chrono::days(3);  // before the end; then nobody joins any more
constexpr std::size_t mostCupsKept = 52;               // cups that are over, in a player's document: two years
constexpr int shownAtTop = 25, shownAround = 10;       // above the player, and as many below
const std::string cupSeries = "crestal";
constexpr std::string_view idBegins = "cup.crestal.";  // and the cup's number, from 1

struct CupGroupsBegun {             // in the shared state
    Map<std::string, int> numbers;  // the latest group, by cup and bracket
    static void describe(Fields<CupGroupsBegun>& f) { f("numbers", &CupGroupsBegun::numbers); }
};

using Entry = CrestalCupLeaderboard::Entry;
using Run = Calendar<CupPlan>::Run;

std::string cupIdOf(const Run& run) { return std::string(idBegins) + std::to_string(run.number + 1); }

// Writes a row of the table as the player's document has it.
void write(const Entry& row, CrestalCupEntry& entry) {
    entry.crestalCupRank = row.crestalCupRank.value_or(0), entry.crestalCupScore = row.crestalCupScore.value_or(0);
    entry.tournamentRank = row.tournamentRank.value_or(0), entry.tournamentScore = row.tournamentScore.value_or(0);
    entry.battleRank = row.battleRank.value_or(0), entry.battleScore = row.battleScore.value_or(0);
}
std::array<int, 6> figuresOf(const CrestalCupEntry& entry) {
    return {entry.crestalCupRank,  entry.crestalCupScore, entry.tournamentRank,
            entry.tournamentScore, entry.battleRank,      entry.battleScore};
}

TournamentTrophyStats trophiesOf(const CupGroup::Player& player) {
    TournamentTrophyStats stats{.totalTournaments = int(player.tournaments.size()),
                                .cupPointsEarned = player.tournamentScore()};
    if (player.tournaments.empty()) return stats;
    int places = 0;
    for (auto& each : player.tournaments) places += each.rank, stats.firstPlaceFinishes += each.rank == 1;
    stats.avgFinishPosition = double(places) / stats.totalTournaments;
    stats.avgScore = double(stats.cupPointsEarned) / stats.totalTournaments;
    return stats;
}

double battlesADay(const CupBattles& battles, const CupGroup& group, Instant now) {
    const Duration played = std::min(now, group.end) - group.begin;
    return battles.battles / std::max(1.0, toSeconds(played) / toSeconds(std::chrono::days(1)));
}
BattleTrophyStats trophiesOf(const CupBattles& battles, const CupGroup& group) {
    return {.firstPlaceFinishes = battles.firstPlaces,
            .topTenFinishes = battles.topTen,
            .finalRoundAppearances = battles.lastStages,
            .secondRoundAppearances = battles.secondStages,
            .avgFinishPosition = battles.average(battles.places),
            .avgBattlesPerDay = battlesADay(battles, group, group.end),
            .avgScore = battles.average(battles.points),  // for the cup, like those of tournaments beside them
            .totalBattles = battles.battles};
}

class CrestalCupPage : public ServerPage {
public:
    explicit CrestalCupPage(GameServer& gameServer) : server(gameServer), cups(server, "cups.json") {
        server.when(PlayerMoment::Came, [this](ServerPlayer& player) {
            if (!player.has<User>()) return;
            ServerCall& call = server.callOf(player);
            attend(call);
            giveAddresses(call);
        });
        server.when(PlayerMoment::Gone, [this](ServerPlayer& player) { forget(player); });
        server.every(looksAtCups, [this] {
            eachConnected(server, [this](ServerPlayer& player) {
                if (player.has<User>()) attend(server.callOf(player));
            });
        });
        server.hear<CupTournamentEnded>(
            [this](ServerCall& call, const CupTournamentEnded& ended) { count(call, ended); });
        server.hear<CupBattleEnded>([this](ServerCall& call, const CupBattleEnded& ended) { count(call, ended); });
        server.hear<SummaryAsked>([](ServerCall&, const SummaryAsked& asked) {
            const auto cups = asked.player ? asked.player->get<User>().crestalCupUserData : nullptr;
            if (!cups) return;
            auto& all = asked.summary.crestalCupEntries;
            if (cups->activeEntry) all.push_back(std::make_shared<CrestalCupEntry>(*cups->activeEntry));
            for (auto& entry : cups->completedEntries) all.push_back(std::make_shared<CrestalCupEntry>(entry));
        });
        answerQuestions();
        answerTesters();
    }

private:
    // --- what clients ask

    void answerQuestions() {
        using Player = CrestalCupPlayerParams;
        server.on<GetCrestalCupLeaderboardCommand>(
            [this](ServerCall&, const Player& player) { return leaderboard(player); });
        server.on<GetCrestalCupTournamentTrophiesCommand>(
            [this](ServerCall& call, const Player& player) { return tournamentTrophies(call, player); });
        server.on<GetCrestalCupBattleTrophiesCommand>(
            [this](ServerCall&, const Player& player) { return battleTrophies(player); });
        server.on<GetCrestalCupRewardsCommand>([this](ServerCall&, const CrestalCupRewardsParams& params) {
            CrestalCupRewards rewards;
            if (const CupPlan* plan = planOf(params.crestalCupId))
                rewards.bagRewardPreview.rewards = prizes(*plan, CrestalCupType::OVERALL, params.bracket);
            rewards.rewardTableHash = ContentHash().add(writeJson(rewards.bagRewardPreview)).text();
            return rewards;
        });
    }

    // All rows, with the ids of the best and of those around the player, by each of the three ranks.
    CrestalCupLeaderboardResult leaderboard(const CrestalCupPlayerParams& player) {
        CrestalCupLeaderboardResult result;
        result.entries = table(player.crestalCupInstanceId);
        const auto list = [&](std::optional<int> Entry::*rank, auto& top, auto& local) {
            std::map<int, std::string> places;
            int own = 0;
            for (const Entry& entry : result.entries) {
                if (!(entry.*rank)) continue;
                places.emplace(*(entry.*rank), entry.userId);
                if (entry.userId == player.userId) own = *(entry.*rank);
            }
            for (auto& [place, id] : places) {
                if (place <= shownAtTop) top.push_back(id);
                if (own && std::abs(place - own) <= shownAround) local.push_back(id);
            }
        };
        list(&Entry::crestalCupRank, result.topCrestalCupPlayers, result.userLocalCrestalCupPlayers);
        list(&Entry::tournamentRank, result.topTournamentPlayers, result.userLocalTournamentPlayers);
        list(&Entry::battleRank, result.topBattlePlayers, result.userLocalBattlePlayers);
        return result;
    }

    CrestalCupTournamentTrophies tournamentTrophies(ServerCall& call, const CrestalCupPlayerParams& who) {
        const CupGroup& group = groupOf(who.crestalCupInstanceId);
        const Entry row = rowOf(who).value_or(Entry());
        CrestalCupTournamentTrophies trophies{.crestalCupId = group.crestalCupId,
                                              .crestalCupTournamentRank = row.tournamentRank,
                                              .crestalCupTournamentScore = row.tournamentScore,
                                              .bracket = group.bracket,
                                              .tournamentEntries = {}};
        const auto player = std::ranges::find(group.players, who.userId, &CupGroup::Player::userId);
        if (player != group.players.end()) trophies.tournamentEntries = player->tournaments;
        for (auto& each : trophies.tournamentEntries) each.imageUrl = pictureAddress(call, each.imageUrl);
        return trophies;
    }

    CrestalCupBattleTrophies battleTrophies(const CrestalCupPlayerParams& who) {
        const CupGroup& group = groupOf(who.crestalCupInstanceId);
        const Entry row = rowOf(who).value_or(Entry());
        CrestalCupBattleTrophies trophies{.crestalCupId = group.crestalCupId,
                                          .crestalCupBattleRank = row.battleRank,
                                          .crestalCupBattleScore = row.battleScore,
                                          .totalBattles = {},
                                          .bracket = group.bracket};
        const CupPlan* plan = planOf(group.crestalCupId);
        if (!plan) return trophies;
        const CupBattles battles = battlesOf(server, who.crestalCupInstanceId, group, *plan, who.userId, server.now());
        trophies.totalBattles = battles.battles, trophies.tiebreakerScore = battles.scored;
        trophies.firstPlaceFinishes = battles.firstPlaces, trophies.topTenFinishes = battles.topTen;
        trophies.avgZCPoints = battles.average(battles.points), trophies.avgScore = battles.average(battles.scored);
        trophies.avgFinishPosition = battles.average(battles.places);
        trophies.avgBattlesPerDay = battlesADay(battles, group, server.now());
        return trophies;
    }

    void answerTesters() {
        server.on<EndCrestalCupCommand>([this](ServerCall& call, const Empty&) {
            if (const CrestalCupEntry* active = testersCup(call)) {
                server.shared().change<CupGroup>(active->crestalCupInstanceId).end = server.now();
                settle(call);
            }
            return Empty();
        });
        server.on<SetCrestalCupRanksCommand>([this](ServerCall& call, const CrestalCupRanks& ranks) {
            if (const CrestalCupEntry* active = testersCup(call)) {
                auto* player = server.shared().change<CupGroup>(active->crestalCupInstanceId).find(call.player.id);
                player->tourRank = ranks.tourRank, player->battleRank = ranks.battleRank;
                refresh(call);
            }
            return Empty();
        });
    }
    static const CrestalCupEntry* testersCup(ServerCall& call) {
        return isTester(call) ? activeOf(call.player) : nullptr;
    }

    // --- groups

    const CupGroup& groupOf(const std::string& id) { return server.shared().get<CupGroup>(id); }
    static int numberOf(const std::string& crestalCupId) {  // in its series; below 0 for an id that is none
        const auto number =
            crestalCupId.starts_with(idBegins) ? readNumber<int>(crestalCupId.substr(idBegins.size())) : std::nullopt;
        return number.value_or(0) - 1;
    }
    const CupPlan* planOf(const std::string& crestalCupId) const {
        const auto run = cups.find(cupSeries, numberOf(crestalCupId));
        return run ? run->entry : nullptr;
    }
    CupGroup::Table table(const std::string& groupId) {
        const CupGroup& group = groupOf(groupId);
        const CupPlan* plan = planOf(group.crestalCupId);
        return plan ? tableOf(server, groupId, group, *plan, server.now()) : CupGroup::Table();
    }
    std::optional<Entry> rowOf(const CrestalCupPlayerParams& who) {
        for (Entry& entry : table(who.crestalCupInstanceId))
            if (entry.userId == who.userId) return std::move(entry);
        return std::nullopt;
    }

    // --- a player's cup

    static const CrestalCupEntry* activeOf(ServerPlayer& player) {
        const auto& cups = player.get<User>().crestalCupUserData;
        return cups && cups->activeEntry ? &*cups->activeEntry : nullptr;
    }
    static CrestalCupUserData& dataOf(ServerCall& call) { return changeRecord(call, &User::crestalCupUserData); }

    void attend(ServerCall& call) {
        const CrestalCupEntry* active = activeOf(call.player);
        if (active && cups.isCalledOff(cupSeries, numberOf(active->crestalCupId))) return leaveCalledOff(call);
        if (active && server.now() >= groupOf(active->crestalCupInstanceId).end + settledAfter) {
            server.tell(call, CupAboutToEnd());
            settle(call);
        }
        if (activeOf(call.player))
            refresh(call);
        else
            join(call);
    }

    void leaveCalledOff(ServerCall& call) {
        const CrestalCupEntry ended = *std::exchange(dataOf(call).activeEntry, std::nullopt);
        auto& players = server.shared().change<CupGroup>(ended.crestalCupInstanceId).players;
        std::erase_if(players, [&](auto& each) { return each.userId == call.player.id; });
        const auto cup = cups.findCalledOff(cupSeries, numberOf(ended.crestalCupId));
        cup ? tellCalledOff(call, cup->entry->logo) : tellCalledOff(call);
    }

    void join(ServerCall& call) {
        const User& user = call.player.get<User>();
        const auto bracket = user.leagueUserData ? bracketOf(user.leagueUserData->maxDivisionIdReached) : std::nullopt;
        const auto running = cups.on(server.now());
        if (!bracket || running.empty()) return;
        const Run& cup = running.back();
        const std::string cupId = cupIdOf(cup);
        const auto hasPlayed = [&](const CrestalCupEntry& entry) { return entry.crestalCupId == cupId; };
        if (server.now() >= cup.end() - lastChance) return;
        if (user.crestalCupUserData && std::ranges::any_of(user.crestalCupUserData->completedEntries, hasPlayed))
            return;

        const std::string groups = cup.id() + "." + std::string(enumText(*bracket));
        int& number = server.shared().change<CupGroupsBegun>().numbers[groups];
        if (number == 0 || !groupOf(groups + "." + std::to_string(number)).isOpen(server.now())) ++number;
        const std::string groupId = groups + "." + std::to_string(number);
        CupGroup& group = server.shared().change<CupGroup>(groupId);
        if (group.players.empty() && group.residents.empty()) {
            group.crestalCupId = cupId, group.bracket = *bracket;
            group.begin = server.now(), group.end = cup.end();
            group.residents = residentsOfCup(server, groupId, *bracket);
        }
        group.add(call.player.id);
        CrestalCupEntry& entry = dataOf(call).activeEntry.emplace();
        entry.crestalCupId = cupId, entry.crestalCupInstanceId = groupId, entry.bracket = *bracket;
        entry.startDate = cup.start(), entry.endTime = cup.end(), entry.dateJoined = server.now();
        entry.cohortSize = CupGroup::size;
        entry.logoImageUrl = pictureAddress(call, cup.entry->logo);
        entry.toasterImageUrl = pictureAddress(call, cup.entry->toaster);
        entry.afterRead();
    }

    // Updates the player's places: they change while the others play on.
    void refresh(ServerCall& call) {
        const CrestalCupEntry& active = *activeOf(call.player);
        const auto row = rowOf({active.crestalCupInstanceId, call.player.id});
        if (!row) return;
        CrestalCupEntry present = active;
        write(*row, present);
        if (figuresOf(present) != figuresOf(active)) dataOf(call).activeEntry = std::move(present);
    }

    // Counts a result that was over at `end`. `add` gives it to the player, and says how many points it has brought.
    template <class Add>
    std::optional<CrestalCupStats> count(ServerCall& call, Instant end, int CrestalCupEntry::*rankInMode,
                                         const Add& add) {
        const CrestalCupEntry* active = activeOf(call.player);
        if (!active || end <= active->dateJoined || end > groupOf(active->crestalCupInstanceId).end) return {};
        const CupPlan* plan = planOf(active->crestalCupId);
        if (!plan) return {};
        refresh(call);
        const CrestalCupEntry before = *activeOf(call.player);
        const auto place = [](int rank) { return rank ? std::optional(rank) : std::nullopt; };
        auto* player = server.shared().change<CupGroup>(before.crestalCupInstanceId).find(call.player.id);
        const CrestalCupStats stats{.score = player ? add(*plan, *player) : 0,
                                    .prevRankMode = place(before.*rankInMode),
                                    .prevRankCrestalCup = place(before.crestalCupRank)};
        refresh(call);
        return stats;
    }
    void count(ServerCall& call, const CupTournamentEnded& ended) {
        ended.stats = count(call, ended.end, &CrestalCupEntry::tournamentRank,
                            [&](const CupPlan& plan, CupGroup::Player& player) {
                                auto result = ended.result;
                                result.tournamentCrestalCupPoints = CupPlan::pointsOf(plan.points, result.rank);
                                player.add(result);
                                return result.tournamentCrestalCupPoints;
                            });
    }
    void count(ServerCall& call, const CupBattleEnded& ended) {
        ended.stats =
            count(call, server.now(), &CrestalCupEntry::battleRank, [&](const CupPlan& plan, CupGroup::Player& player) {
                const int points = CupPlan::pointsOf(plan.battlePoints, ended.rank);
                player.battles.add(ended.rank, ended.stages, ended.scored, points);
                return points;
            });
    }

    // Moves the player's entry to the cups that are over, with a grant for each part in which the player has a place.
    void settle(ServerCall& call) {
        CrestalCupUserData& data = dataOf(call);
        CrestalCupEntry ended = *std::exchange(data.activeEntry, std::nullopt);
        const std::string& groupId = ended.crestalCupInstanceId;
        const CupGroup::Table final = table(groupId);
        CupGroup& group = server.shared().change<CupGroup>(groupId);
        group.finalTable = final;
        ended.endTime = group.end;
        if (const auto row = std::ranges::find(final, call.player.id, &Entry::userId); row != final.end())
            write(*row, ended);
        const CupPlan* plan = planOf(ended.crestalCupId);
        const CupGroup::Player* player = group.find(call.player.id);
        if (plan && player) {
            if (ended.battleRank) {
                auto grant = std::make_shared<CrestalCupBattleRewardGrant>();
                grant->battleTrophyStats = trophiesOf(player->battles, group);
                reward(call, *plan, ended, CrestalCupType::BATTLE, grant);
            }
            if (ended.tournamentRank) {
                auto grant = std::make_shared<CrestalCupTournamentRewardGrant>();
                grant->tournamentTrophyStats = trophiesOf(*player);
                reward(call, *plan, ended, CrestalCupType::TOURNAMENT, grant);
            }
            if (ended.crestalCupRank)
                reward(call, *plan, ended, CrestalCupType::OVERALL, std::make_shared<CrestalCupRewardGrant>());
        }
        data.completedEntries.push_back(std::move(ended));
        if (data.completedEntries.size() > mostCupsKept) data.completedEntries.erase(data.completedEntries.begin());
    }

    static std::vector<BagRewardPreview::RewardDefn> prizes(const CupPlan& plan, CrestalCupType part,
                                                            CrestalCupBracket bracket) {
        const auto* rows = plan.prizes.get(part);
        return rows ? prizesFrom(plan.purses.get(bracket), *rows) : std::vector<BagRewardPreview::RewardDefn>();
    }

    static void reward(ServerCall& call, const CupPlan& plan, CrestalCupEntry& ended, CrestalCupType part,
                       const std::shared_ptr<CrestalCupRewardGrant>& grant) {
        const int rank = part == CrestalCupType::BATTLE       ? ended.battleRank
                         : part == CrestalCupType::TOURNAMENT ? ended.tournamentRank
                                                              : ended.crestalCupRank;
        const std::string table = ended.crestalCupInstanceId + std::string(enumText(part));
        CrestalCupRewardDefn& won = grant->crestalCupRewardDefn;
        won.id = std::int64_t(ContentHash().add(table).value() >> 12);  // exact in JSON
        won.crestalCupId = ended.crestalCupId, won.place = rank;
        ended.rewardDefnIds.push_back(won.id);
        grant->reason = GrantReason::crestalCupComplete;
        Reward pays;
        for (auto& prize : prizes(plan, part, ended.bracket)) {
            if (rank > prize.maxRank) continue;
            if (prize.clubDefn) won.clubBagType = prize.clubDefn->bagType;
            pays = Reward(prize);
            break;
        }
        addGrant(call, grant, pays);
    }

    // Renews the addresses of pictures: the server may have another address than last time.
    void giveAddresses(ServerCall& call) {
        const auto& known = call.player.get<User>().crestalCupUserData;
        if (!known) return;
        const auto isRight = [&](const CrestalCupEntry& entry) {
            const CupPlan* plan = planOf(entry.crestalCupId);
            return !plan || entry.logoImageUrl == pictureAddress(call, plan->logo);
        };
        if ((!known->activeEntry || isRight(*known->activeEntry)) &&
            std::ranges::all_of(known->completedEntries, isRight))
            return;
        CrestalCupUserData& data = dataOf(call);
        const auto give = [&](CrestalCupEntry& entry) {
            const CupPlan* plan = planOf(entry.crestalCupId);
            if (!plan) return;
            entry.logoImageUrl = pictureAddress(call, plan->logo);
            entry.toasterImageUrl = pictureAddress(call, plan->toaster);
        };
        if (data.activeEntry) give(*data.activeEntry);
        std::ranges::for_each(data.completedEntries, give);
    }

    void forget(ServerPlayer& player) {
        const auto cups = player.get<User>().crestalCupUserData;
        if (!cups) return;
        auto all = cups->completedEntries;
        if (cups->activeEntry) all.push_back(*cups->activeEntry);
        for (auto& entry : all) {
            CupGroup& group = server.shared().change<CupGroup>(entry.crestalCupInstanceId);
            std::erase_if(group.players, [&](auto& each) { return each.userId == player.id; });
            if (group.finalTable)
                std::erase_if(*group.finalTable, [&](auto& each) { return each.userId == player.id; });
        }
    }

    GameServer& server;
    Calendar<CupPlan> cups;
};
const ServerPageClass<CrestalCupPage> crestalCupPage;

}

}
