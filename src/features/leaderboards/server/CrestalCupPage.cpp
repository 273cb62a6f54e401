/*
 * Runs a player's part in the cups on the server: joining a group, counting results, refreshing
 * places, and paying and filing the cup at its end. attend() drives this when a player comes and
 * once a minute while connected; results arrive in between as events and go to count(). The
 * player's document holds a copy of the own row, while the places come from the group in the
 * shared state, so a change to the group needs a refresh() after it. Several steps are there for a
 * server clock that was wrong for a time.
 */
#include "features/leaderboards/server/CrestalCupPage.h"

#include "account/server/AccountPage.h"
#include "features/leaderboards/CrestalCupUserData.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/leaderboards/SetStandings.h"
#include "features/leaderboards/server/Cups.h"
#include "features/news/server/Letters.h"
#include "features/social/server/SocialPage.h"
#include "server/ChangeRecord.h"
#include "server/OneByOne.h"
#include "server/Testers.h"

namespace Game {

namespace {

constexpr Duration looksAtCups = std::chrono::minutes(1);  // between two updates of a player's cup
constexpr Duration settledAfter = 10s;                 // the end: tournaments that end with the cup are closed by then
constexpr Duration lastChance = std::chrono::days(3);  // before the end; then nobody joins any more
constexpr std::size_t mostCupsKept = 52;               // cups that are over, in a player's document: two years

// The player's cup that is to come, because the server's clock was ahead or is behind. It waits until it begins.
struct CupToCome {
    std::optional<CrestalCupEntry> cup;
    static void describe(Fields<CupToCome>& f) { f("cup", &CupToCome::cup); }
};

// Writes a row of the table as the player's document has it.
void write(const Cups::Row& row, CrestalCupEntry& entry) {
    // A place that the table leaves open becomes 0; count() turns a rank of 0 back into none.
    entry.crestalCupRank = row.crestalCupRank.value_or(0), entry.crestalCupScore = row.crestalCupScore.value_or(0);
    entry.tournamentRank = row.tournamentRank.value_or(0), entry.tournamentScore = row.tournamentScore.value_or(0);
    entry.battleRank = row.battleRank.value_or(0), entry.battleScore = row.battleScore.value_or(0);
}
// Just the figures that write() sets, so that refresh() can tell whether one has changed.
std::array<int, 6> figuresOf(const CrestalCupEntry& entry) {
    return {entry.crestalCupRank,  entry.crestalCupScore, entry.tournamentRank,
            entry.tournamentScore, entry.battleRank,      entry.battleScore};
}

class CrestalCupPage : public ServerPage {
public:
    explicit CrestalCupPage(GameServer& gameServer) : server(gameServer), cups(server) {
        server.when(PlayerMoment::Came, [this](ServerPlayer& player) {
            if (!player.has<User>()) return;
            ServerCall& call = server.callOf(player);
            attend(call);
            giveAddresses(call);
        });
        server.when(PlayerMoment::Gone, [this](ServerPlayer& player) { forget(player); });
        // Players who are away are not looked at; their cup is settled when they come back.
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
        answerCupQuestions(server, cups);
        answerTesters();
    }

private:
    void answerTesters() {
        // Ends the cup for the whole group, as `end` belongs to the group. This player is settled
        // at once, without the wait of settledAfter; the others follow at an attend() of their own
        // after that wait.
        server.on<EndCrestalCupCommand>([this](ServerCall& call, const Empty&) {
            if (const CrestalCupEntry* active = testersCup(call)) {
                server.shared().change<CupGroup>(active->crestalCupInstanceId).end = server.now();
                settle(call);
            }
            return Empty();
        });
        server.on<SetCrestalCupRanksCommand>([this](ServerCall& call, const CrestalCupRanks& ranks) {
            if (const CrestalCupEntry* active = testersCup(call)) {
                // Set in the group, since refresh() takes the document's figures from there and
                // would overwrite ranks written to the entry alone.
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

    // --- a player's cup

    static const CrestalCupEntry* activeOf(ServerPlayer& player) {
        const auto& cups = player.get<User>().crestalCupUserData;
        return cups && cups->activeEntry ? &*cups->activeEntry : nullptr;
    }
    static CrestalCupUserData& dataOf(ServerCall& call) { return changeRecord(call, &User::crestalCupUserData); }

    // The order matters. A cup that was called off is left before it can be settled and paid; one
    // that is over is settled before goBack() looks for a cup that runs; and only then is it clear
    // whether there is a cup to refresh or room for a new one.
    void attend(ServerCall& call) {
        const CrestalCupEntry* active = activeOf(call.player);
        if (active && cups.isCalledOff(active->crestalCupId)) return leaveCalledOff(call);
        // For a group that ends at 12:00:00 this holds from 12:00:10 on.
        if (active && server.now() >= cups.groupOf(active->crestalCupInstanceId).end + settledAfter) {
            // Told while the entry is still active, since count() takes nothing without one:
            // results that ended in time can still come in.
            server.tell(call, CupAboutToEnd());
            settle(call);
        }
        goBack(call);
        if (activeOf(call.player))
            refresh(call);
        else
            join(call);
    }

    // The server may have had a wrong clock. A cup that is to come makes room for the one that runs, be it one that has
    // ended too early.
    void goBack(ServerCall& call) {
        // Suppose the clock ran ahead, cup A was settled and cup B joined, and then the clock was
        // put right. B now starts in the future, so it moves to CupToCome, and A comes back from
        // the completed ones. Once A is settled again and B's start has come, B is taken out of
        // CupToCome and becomes active.
        const Instant now = server.now();
        const CrestalCupEntry* active = activeOf(call.player);
        if (active && active->startDate <= now) {
            if (active->dateJoined > now) dataOf(call).activeEntry->dateJoined = now;  // results count from then on
            return;
        }
        auto present = call.player.get<CupToCome>().cup;
        if (present && present->startDate > now) present.reset();
        if (const auto& known = call.player.get<User>().crestalCupUserData)
            for (auto& ended : known->completedEntries)
                if (ended.startDate <= now && now < ended.endTime) present = ended;
        if (!active && !present) return;
        CrestalCupUserData& data = dataOf(call);
        call.player.change<CupToCome>().cup = std::exchange(data.activeEntry, present);
        // Out of the completed ones, or settle() would file the same cup a second time.
        if (present)
            std::erase_if(data.completedEntries,
                          [&](auto& each) { return each.crestalCupId == present->crestalCupId; });
    }

    void leaveCalledOff(ServerCall& call) {
        // attend() has seen that there is an entry, so it is taken out unasked. It is not filed
        // among the completed cups and brings no prize.
        const CrestalCupEntry ended = *std::exchange(dataOf(call).activeEntry, std::nullopt);
        auto& players = server.shared().change<CupGroup>(ended.crestalCupInstanceId).players;
        std::erase_if(players, [&](auto& each) { return each.userId == call.player.id; });
        const std::string logo = cups.logoOfCalledOff(ended.crestalCupId);
        logo.empty() ? tellCalledOff(call) : tellCalledOff(call, logo);
    }

    void join(ServerCall& call) {
        const User& user = call.player.get<User>();
        const auto bracket = user.leagueUserData ? bracketOf(user.leagueUserData->maxDivisionIdReached) : std::nullopt;
        const auto cup = cups.running();
        // A cup that ends on Sunday at noon takes nobody from Thursday noon on. One that the
        // player has completed, even if it was ended early, is not joined again.
        if (!bracket || !cup || server.now() >= cup->end() - lastChance || hasPlayed(user, Cups::idOf(*cup))) return;
        const std::string groupId = cups.openGroup(*cup, *bracket);
        server.shared().change<CupGroup>(groupId).add(call.player.id);
        CrestalCupEntry& entry = dataOf(call).activeEntry.emplace();
        entry.crestalCupId = Cups::idOf(*cup), entry.crestalCupInstanceId = groupId, entry.bracket = *bracket;
        entry.startDate = cup->start(), entry.endTime = cup->end(), entry.dateJoined = server.now();
        entry.cohortSize = CupGroup::size;
        entry.logoImageUrl = pictureAddress(call, cup->entry->logo);
        entry.toasterImageUrl = pictureAddress(call, cup->entry->toaster);
        entry.afterRead();
    }

    static bool hasPlayed(const User& user, const std::string& cupId) {
        const auto& cups = user.crestalCupUserData;
        return cups && std::ranges::count(cups->completedEntries, cupId, &CrestalCupEntry::crestalCupId) > 0;
    }

    // Updates the player's places: they change while the others play on.
    void refresh(ServerCall& call) {
        const CrestalCupEntry& active = *activeOf(call.player);
        const auto row = cups.rowOf(active.crestalCupInstanceId, call.player.id);
        if (!row) return;
        CrestalCupEntry present = active;
        write(*row, present);
        // Written only when a figure differs, so that the look each minute leaves an unchanged
        // document alone.
        if (figuresOf(present) != figuresOf(active)) dataOf(call).activeEntry = std::move(present);
    }

    // Counts a result that was over at `end`. `add` gives it to the player, and says how many points it has brought.
    template <class Add>
    std::optional<CrestalCupStats> count(ServerCall& call, Instant end, int CrestalCupEntry::*rankInMode,
                                         const Add& add) {
        const CrestalCupEntry* active = activeOf(call.player);
        // A result that was over before or just when the player joined does not count, nor one
        // that was over after the group's end. The very moment of the end still counts.
        if (!active || end <= active->dateJoined || end > cups.groupOf(active->crestalCupInstanceId).end) return {};
        const CupPlan* plan = cups.planOf(active->crestalCupId);
        if (!plan) return {};
        // The others may have played on since the last look, so the places before this result are
        // brought up to date first.
        refresh(call);
        const CrestalCupEntry before = *activeOf(call.player);
        const auto place = [](int rank) { return rank ? std::optional(rank) : std::nullopt; };
        CupGroup& group = server.shared().change<CupGroup>(before.crestalCupInstanceId);
        group.finalTable.reset();  // made by a clock that was ahead
        auto* player = group.find(call.player.id);
        const CrestalCupStats stats{.score = player ? add(*plan, *player) : 0,
                                    .prevRankMode = place(before.*rankInMode),
                                    .prevRankCrestalCup = place(before.crestalCupRank)};
        refresh(call);
        return stats;
    }
    void count(ServerCall& call, const CupTournamentEnded& ended) {
        // The answer travels back in the event itself: whoever told it can read `stats`, which is
        // empty if the result did not count.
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
        // Needs an active entry. It is taken out first and filed last, when the final places, the
        // true end and the prizes are settled.
        CrestalCupUserData& data = dataOf(call);
        CrestalCupEntry ended = *std::exchange(data.activeEntry, std::nullopt);
        // Refers into `ended`, so it must not be used once the entry has been moved away below.
        const std::string& groupId = ended.crestalCupInstanceId;
        const CupGroup::Table final = cups.table(groupId);
        CupGroup& group = server.shared().change<CupGroup>(groupId);
        group.finalTable = final;
        // A tester may have ended the group early. With the planned end still in the entry,
        // goBack() would take the cup for one that runs and bring it back.
        ended.endTime = group.end;
        if (const auto row = std::ranges::find(final, call.player.id, &Cups::Row::userId); row != final.end())
            write(*row, ended);
        const CupPlan* plan = cups.planOf(ended.crestalCupId);
        const CupGroup::Player* player = group.find(call.player.id);
        // An entry that goBack() brought back keeps the rewards it had, and settling it again must
        // not pay twice.
        const bool isPaid = !ended.rewardDefnIds.empty();  // when the clock was ahead
        if (plan && player && !isPaid) grantCupPrizes(call, *plan, group, *player, ended);
        data.completedEntries.push_back(std::move(ended));
        // One is added at a time, so dropping one is enough: the 53rd pushes out the first in the
        // list.
        if (data.completedEntries.size() > mostCupsKept) data.completedEntries.erase(data.completedEntries.begin());
    }

    // Renews the addresses of pictures: the server may have another address than last time.
    void giveAddresses(ServerCall& call) {
        const auto known = call.player.get<User>().crestalCupUserData;
        if (!known) return;
        // Worked on as a copy, and written back only if a logo's address has changed; otherwise
        // the document stays as it is.
        CrestalCupUserData renewed = *known;
        bool hasChanged = false;
        const auto renew = [&](CrestalCupEntry& entry) {
            const CupPlan* plan = cups.planOf(entry.crestalCupId);
            if (!plan) return;
            const std::string logo = pictureAddress(call, plan->logo);
            hasChanged |= entry.logoImageUrl != logo;
            entry.logoImageUrl = logo;
            entry.toasterImageUrl = pictureAddress(call, plan->toaster);
        };
        if (renewed.activeEntry) renew(*renewed.activeEntry);
        std::ranges::for_each(renewed.completedEntries, renew);
        if (hasChanged) dataOf(call) = std::move(renewed);
    }

    void forget(ServerPlayer& player) {
        const auto cups = player.get<User>().crestalCupUserData;
        if (!cups) return;
        // A copy, to gather the completed, active and waiting cups: the player may stand in the
        // group of each, and in its kept table as well.
        auto all = cups->completedEntries;
        if (cups->activeEntry) all.push_back(*cups->activeEntry);
        if (const auto& next = player.get<CupToCome>().cup) all.push_back(*next);
        for (auto& entry : all) {
            CupGroup& group = server.shared().change<CupGroup>(entry.crestalCupInstanceId);
            std::erase_if(group.players, [&](auto& each) { return each.userId == player.id; });
            if (group.finalTable)
                std::erase_if(*group.finalTable, [&](auto& each) { return each.userId == player.id; });
        }
    }

    // Must stand before `cups`, which is built from it: members are made in the order of their
    // declaration.
    GameServer& server;
    Cups cups;
};
const ServerPageClass<CrestalCupPage> crestalCupPage;

}

}
