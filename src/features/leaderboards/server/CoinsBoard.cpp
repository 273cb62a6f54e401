/*
 * Adds up the coins that players win in tournaments and battles, and builds a ranked table in
 * which residents stand beside them. Players' coins are stored as the events are heard; a
 * resident's are not stored but worked out from skill, time and joining date when they are asked
 * for. Tables and summaries share coinsOf(), so they agree on a resident.
 */
#include "features/leaderboards/server/CoinsBoard.h"

#include "features/social/server/SocialPage.h"

namespace Game {

namespace {

constexpr int winnersShown = 100, neighboursShown = 10;            // above the player, and as many below
// The clock's epoch was a Thursday, so four days on is a Monday, and the week turns at 4:00.
constexpr Instant monday = Instant() + std::chrono::days(4) + 4h;  // a week ends with the leagues'
constexpr int leastForAWeek = 50,
              mostForAWeek = 400'000;  // a resident's coins, from the lowest division to the highest

constexpr const char* ofBattles = "battles";

struct TournamentCoins {  // of one player; those of battles are kept under `ofBattles`
    std::int64_t ever = 0, ofWeek = 0;
    std::int64_t week = 0;
    static void describe(Fields<TournamentCoins>& f) {
        f("ever", &TournamentCoins::ever), f("ofWeek", &TournamentCoins::ofWeek), f("week", &TournamentCoins::week);
    }
};

std::int64_t weekOf(Instant when) { return std::chrono::floor<std::chrono::weeks>(when - monday).count(); }

std::string_view nameOf(PlayedIn mode) { return mode == PlayedIn::Battle ? ofBattles : ""; }

class CoinsPage : public ServerPage {
public:
    explicit CoinsPage(GameServer& server) {
        server.hear<EventEnded>(
            [](ServerCall& call, const EventEnded& ended) { count(call, ended.on.mode, ended.coins); });
        server.hear<PinsPaid>([](ServerCall& call, const PinsPaid& paid) { count(call, paid.on.mode, paid.coins); });
        server.hear<SummaryAsked>([](ServerCall& call, const SummaryAsked& asked) {
            if (!asked.resident) return;
            for (const PlayedIn mode : {PlayedIn::Tournament, PlayedIn::Battle})
                asked.summary.coinsWon +=
                    CoinsBoard::coinsOf(*asked.resident, mode, call.server.now(), LeaderboardSpan::ALL_TIME);
        });
    }

private:
    static void count(ServerCall& call, PlayedIn mode, std::int64_t won) {
        // Needed because nameOf() would put any other mode with the tournaments.
        if (mode != PlayedIn::Tournament && mode != PlayedIn::Battle) return;
        auto& coins = call.player.change<TournamentCoins>(nameOf(mode));
        const std::int64_t week = weekOf(call.server.now());
        // The week's sum is emptied at the first win of a new week, not when the week turns. A
        // reader must therefore compare `week` first, as of() does.
        if (coins.week != week) coins.week = week, coins.ofWeek = 0;
        coins.ever += won, coins.ofWeek += won;
    }
};
const ServerPageClass<CoinsPage> coinsPage;

}

// A resident's coins. They grow during the week. The sum of all weeks grows with the time since the resident joined.
std::int64_t CoinsBoard::coinsOf(const Resident& resident, PlayedIn mode, Instant now, LeaderboardSpan span) {
    const Duration week = std::chrono::weeks(1);
    // Grows by factors, not by steps: a skill of 0 gives 50, 0.5 gives about 4,472 and 1 gives
    // 400,000.
    const double usual = leastForAWeek * std::pow(double(mostForAWeek) / leastForAWeek, double(resident.skill));
    const float share = float(toSeconds((now - monday) % week) / toSeconds(week));
    const std::string occasion = (mode == PlayedIn::Battle ? "battle coins of week " : "coins of week ");
    const float luck = resident.chance(occasion + std::to_string(weekOf(now))).between(0.2f, 1.8f);
    // With a usual 1,000, luck of 1.2 and half the week gone this is 600.
    if (span == LeaderboardSpan::WEEKLY) return std::int64_t(usual * double(luck * share));
    // All weeks count as usual ones, also the present one, so that nobody's place jumps when it ends.
    const auto weeks = std::max<std::int64_t>(weekOf(now) - weekOf(resident.joined), 0);
    // Three turns of the week after joining, and halfway through the present one, a usual 1,000
    // makes 3,500.
    return std::int64_t(usual * (double(weeks) + double(share)));
}

CoinsBoard CoinsBoard::of(ServerCall& call, PlayedIn mode, LeaderboardSpan span) {
    const Instant now = call.server.now();
    std::vector<Row> all;
    for (const Resident& resident : allResidents(call.server))
        all.push_back({resident.id, coinsOf(resident, mode, now, span)});
    for (auto& id : call.server.playerIds()) {
        const auto& coins = call.server.player(id).get<TournamentCoins>(nameOf(mode));
        const bool isOfThisWeek = coins.week == weekOf(now);
        all.push_back({id, span == LeaderboardSpan::ALL_TIME ? coins.ever : isOfThisWeek ? coins.ofWeek : 0});
    }
    // Equal coins are ordered by id, so that such places do not change from one call to the next.
    std::ranges::sort(all, [](auto& a, auto& b) {
        return std::tuple(-a.coins, std::string_view(a.userId)) < std::tuple(-b.coins, std::string_view(b.userId));
    });
    for (std::size_t i = 0; i < all.size(); ++i) all[i].rank = int(i) + 1;
    const auto place = std::ranges::find(all, call.player.id, &Row::userId) - all.begin();
    const auto from = std::max<std::ptrdiff_t>(place - neighboursShown, 0);
    // The end is exclusive, hence the 1. In a long table a player at index 3 gets the rows 0 to
    // 13: three above, ten below.
    const auto to = std::min<std::ptrdiff_t>(place + neighboursShown + 1, std::ssize(all));
    return {{all.begin(), all.begin() + std::min<std::ptrdiff_t>(winnersShown, std::ssize(all))},
            {all.begin() + from, all.begin() + to}};
}

}
