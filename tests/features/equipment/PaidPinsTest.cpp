/*
 * Plays whole rounds, matches and battles with simulated players and keeps two accounts in Gains.
 * One adds up what the player is told: pin results, grants as they are claimed, and missions. The
 * other is the difference between two calls of recordOf, which reads the server's state. The tests
 * with tables prepare a player, enter, take the first record, play to the end, claim everything
 * and only then take the second record, because claiming is what pays much of it.
 */
#include "../../net/AnswerTo.h"
#include "../battles/BattleByTouches.h"
#include "../battles/BattleClient.h"
#include "../h2h/MatchClient.h"
#include "PassTime.h"
#include "core/text/Translation.h"
#include "features/clubs/GuildInfo.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/clubs/server/Club.h"
#include "features/equipment/CourseMasteryUserData.h"
#include "features/equipment/PinServiceApi.h"
#include "features/equipment/server/GearPage.h"
#include "features/h2h/results/MatchGains.h"
#include "features/leaderboards/CrestalCupServiceApi.h"
#include "features/leaderboards/LeagueServiceApi.h"
#include "features/leaderboards/server/CoinsBoard.h"
#include "features/progression/AchievementServiceApi.h"
#include "features/progression/server/CareerPage.h"
#include "features/progression/server/MissionDeeds.h"
#include "features/progression/server/SeasonTrack.h"
#include "features/store/RewardServiceApi.h"
#include "play/ui/GolfTextUtil.h"
#include "server/GameDataPage.h"

// What the game tells its player after a play, and what has come into the player's record: the two agree, whatever pins
// were worn, and however it ended.
using namespace Game;

namespace {

// A cup runs then, too.
const Instant amidSeasons = *readInstant("2026-05-14T07:00:00Z");
// More than any play here uses up, nine at most, so what is left always tells how many were used.
constexpr int worn = 20;  // of each pin

// Comparing covers all five sums, so a play that pays something unexpected of another kind fails
// as well as one that pays too little.
struct Gains {
    std::int64_t coins = 0, trophies = 0, season = 0, club = 0, cup = 0;
    friend bool operator==(const Gains&, const Gains&) = default;
    friend Gains operator+(const Gains& a, const Gains& b) {
        return {a.coins + b.coins, a.trophies + b.trophies, a.season + b.season, a.club + b.club, a.cup + b.cup};
    }
    friend Gains operator-(const Gains& a, const Gains& b) {
        return {a.coins - b.coins, a.trophies - b.trophies, a.season - b.season, a.club - b.club, a.cup - b.cup};
    }
    friend std::ostream& operator<<(std::ostream& out, const Gains& gains) {
        return out << gains.coins << " coins, " << gains.trophies << " trophies, points: " << gains.season
                   << " season, " << gains.club << " club, " << gains.cup << " cup";
    }
};

// Points spent on unlocked ranks are added back, so the total doesn't fall when a rank is unlocked
// between two records. If a rank needs 10 points and a player with 8 gets 5, then 3 are left, and
// 3 + 10 - 8 is the 5 that were gained.
int pointsOnTrack(GameServer& server, const RewardSeasonUserData& season) {
    int points = season.points;
    const auto ranks = writtenTrack(server).ranks;
    for (auto& rank : season.activeEntry->stages)
        if (rank.unlocked) points += ranks.at(std::size_t(rank.stage)).pointsRequired;
    return points;
}

// Reads the stored user at the server, not the client's copy. Parts the player has never had count
// as zero, but the club is taken for granted: prepare must have founded one before.
Gains recordOf(LocalGame& game) {
    const User& user = game.player().get<User>();
    Gains all{.coins = user.globalProgress->virtualCoins};
    if (user.h2hUserData)
        for (auto& [tour, entry] : user.h2hUserData->entries) all.trophies += entry.trophies;
    if (user.rewardSeason && user.rewardSeason->activeEntry)
        all.season = pointsOnTrack(game.server, *user.rewardSeason);
    // The club keeps its scores in several windows, and each member's by category. Only the
    // player's own points are summed, over all of them.
    for (auto& window : game.server.shared().get<StoredClub>(user.guildUserData->activeGuild).scores)
        if (const auto* scored = window.get(user.id))
            for (auto& [category, points] : *scored) all.club += points;
    if (user.crestalCupUserData && user.crestalCupUserData->activeEntry)
        all.cup = user.crestalCupUserData->activeEntry->crestalCupScore;
    return all;
}

// What the pages that add up winnings have counted.
struct CoinsWon {
    std::int64_t profile = 0, league = 0, tournaments = 0;
    std::string leagueId;
};
// Collects three separate counters of coins: the career page, the board of tournaments of all
// time, and the league's table as the client receives it. A player who isn't in the board or the
// table yet counts as zero there.
CoinsWon coinsWon(LocalGame& game) {
    CoinsWon all{.profile = game.player().get<Career>().coinsWon};
    game.asServer([&](ServerCall& call) {
        for (auto& row : CoinsBoard::of(call, PlayedIn::Tournament, LeaderboardSpan::ALL_TIME).around)
            if (row.userId == call.player.id) all.tournaments = row.coins;
    });
    all.leagueId = game.player().get<User>().leagueUserData->currentLeague->leagueId;
    const auto table =
        answerTo(game, game.speaks([&] { return getService<LeagueServiceApi>().getLeagueLeaderboard(all.leagueId); }));
    if (const auto own = table.indexOf(game.player().id)) all.league = table.entries[std::size_t(*own)].coins;
    return all;
}
// Coins from tournaments have to show up in all three counters, coins from other plays in the
// career and the league only. Coins from missions belong in neither argument, so callers pass sums
// taken before missions are added.
void expectCounted(LocalGame& game, const CoinsWon& before, std::int64_t toldInTournament, std::int64_t toldElsewhere) {
    const CoinsWon now = coinsWon(game);
    EXPECT_EQ(now.profile - before.profile, toldInTournament + toldElsewhere);
    EXPECT_EQ(now.tournaments - before.tournaments, toldInTournament);
    // The tables of two leagues can't be subtracted from each other, so a change of league ends
    // the check here.
    ASSERT_EQ(now.leagueId, before.leagueId);
    EXPECT_EQ(now.league - before.league, toldInTournament + toldElsewhere);
}

struct Play {
    const char* name;
    std::vector<std::string> pins;
    bool usesCoursePin = false;
    // What a course pin adds is not among these: it is part of the grants, so rows with only a
    // course pin expect nothing here.
    Gains pinsTold{};  // by the notices of pins with a task
    int pinsUsed = 0;  // of each
};

// In a club and a cup, rich, with everything open. A gold course pin raises coins and club points.
template <class Client>
void prepare(Client& game, const Play& play) {
    game.usesCoursePin = play.usesCoursePin;
    // The clock moves first, so that everything below is set up in the season and the cup in which
    // the play will happen.
    passTimeUntil(*game.clock, amidSeasons), game.run(5);
    game.asServer([&](ServerCall& call) {
        User& user = call.player.change<User>();
        user.leagueUserData->maxDivisionIdReached = 2;  // has cups
        user.globalProgress->virtualCoins = 100'000, user.globalProgress->premium = 1000;
        // Each pin is both owned and worn. The order of the list is the order of the places.
        for (auto& id : play.pins)
            user.inventory->pins[id] = std::make_shared<InventoryPin>(InventoryPin{.pinId = id, .quantity = worn});
        user.inventory->selectedBag().selectedPinIds = play.pins;
        giveMasteryPins(call, 20);
        user.courseMastery->masteryPinTier = CourseMasteryTier::GOLD;
    });
    game.run(61);
    // Founding the club gives the player the active guild that recordOf and seasonOf read without
    // a check, so the answer is awaited before prepare returns.
    const auto founded = game.speaks([] {
        return getService<GuildServiceApi>().createGuild(
            {.name = "Quiet Nine", .joinMode = GuildJoinMode::PUBLIC, .minimumJoinDivisionId = 1});
    });
    answerTo(game, founded);
}

// Somebody who is prepared for a play, on a server of their own.
template <class Client>
class Prepared {
    // Declared before the player, who is built with a pointer to it. It is also destroyed after
    // the player for the same reason.
    GameServer server;

public:
    explicit Prepared(const Play& play) : player("Ada", options()) { prepare(player, play); }
    Client player;

private:
    // Runs while the player is being built, so it may touch the server only. The tutorial is
    // skipped here because it has to be done before the client starts.
    LocalGame::Options options() {
        skipTutorial(server);
        return {.server = &server, .frameTime = 0.1f};
    }
};

void addToldByPins(LocalGame& game, Gains& told, const std::string& match, int stage, int hole) {
    // The service takes the hole before the stage, the other way round from this function. Rounds
    // and matches ask with stage 0 and a changing hole, battles with hole 0 and a changing stage.
    const auto asked = game.speaks([&] { return getService<PinServiceApi>().getPropPinResults(match, hole, stage); });
    for (auto& result : answerTo(game, asked)) {
        // A pin can be used and still bring nothing; such a result has no boost.
        if (!result.rewardBoost) continue;
        using enum RewardBoost::RewardTypes;
        // Only flat amounts can be added to the sums. A percentage would need the figure that it
        // applies to.
        EXPECT_EQ(result.rewardBoost->increaseType, RewardBoost::IncreaseType::Flat) << "the amount that was paid";
        switch (result.rewardBoost->rewardType) {
            case Virtual: told.coins += result.rewardBoost->amount; break;
            case Trophies: told.trophies += result.rewardBoost->amount; break;
            case SeasonPoints: told.season += result.rewardBoost->amount; break;
            case GuildPoints: told.club += result.rewardBoost->amount; break;
        }
    }
}

// Claims what the event has brought, as its last page does, and adds what the player hears.
void collect(LocalGame& game, Gains& told, GrantReason reason) {
    const auto user = game.speaks([] { return getService<UserServiceApi>().getUser(); });
    // Goes through a copy, because each claim may change the list of rewards that are still
    // waiting.
    for (auto& grant : std::vector(user->rewards->rewardsToClaim)) {
        if (grant->reason != reason) continue;
        told.coins += grant->rewardItem.virtualCoins;
        // There are two ways to have no cup score: the pointer stays null for a grant that is
        // neither of a tournament nor of a battle, and the optional is empty for one without cup
        // stats. Both are checked before the score is read.
        const std::optional<CrestalCupStats>* cup = nullptr;
        if (auto* tournament = dynamic_cast<const TournamentRewardGrant*>(grant.get()))
            cup = &tournament->crestalCupStats;
        if (auto* battle = dynamic_cast<const BattleRewardGrant*>(grant.get())) cup = &battle->crestalCupStats;
        if (cup && *cup) told.cup += (*cup)->score;
        const auto claimed = answerTo(game, game.speaks([&] {
            return getService<RewardServiceApi>().claimGlobalRewardGrants({grant->grantId}, reason);
        }));
        // This leaves collect only, not the test that called it. The test has failed by then, and
        // its later comparisons may fail in consequence.
        ASSERT_EQ(claimed.size(), 1u);
        EXPECT_EQ(claimed[0].rewardedItem.virtualCoins, grant->rewardItem.virtualCoins) << "told before the claim";
        // Season and club points are counted from the answer to the claim, whereas the coins above
        // come from the grant as the player saw it before.
        told.season += claimed[0].rewardedItem.rewardSeasonPoints;
        told.club += claimed[0].rewardedItem.clubSeasonPoints;
    }
}

GuildServiceApi::SeasonConfig seasonOf(LocalGame& game) {
    return answerTo(game, game.speaks([] {
        const auto user = getService<UserServiceApi>().getUser();
        return getService<GuildServiceApi>().getGuildSeasonConfigWithGuildId(user->guildUserData->activeGuild);
    }));
}

// Missions that the play has fulfilled: their row names the points that the club has got, and the claim all else.
void collectMissions(LocalGame& game, Gains& told) {
    const auto user = game.speaks([] { return getService<UserServiceApi>().getUser(); });
    ASSERT_TRUE(user->achievements);
    // A copy again, since claiming changes the achievements. Tasks without a waiting reward are
    // passed over, so a second call adds only what has been fulfilled since the first.
    for (auto& [id, group] : Map(user->achievements->activeAchievements))
        for (auto& task : group.items) {
            if (!task.hasRewardsToClaim()) continue;
            told.club += task.clubPoints;
            const AchievementReward reward = answerTo(game, game.speaks([&, id = id] {
                return getService<AchievementServiceApi>().claimAchievementItemReward(id, task.itemIndex);
            }));
            // Either part of the reward may be missing.
            for (auto* things : {&reward.rewardedItem, &reward.rewardedBagItem})
                if (*things) {
                    told.coins += (*things)->virtualCoins;
                    told.season += (*things)->rewardSeasonPoints, told.club += (*things)->clubSeasonPoints;
                }
        }
}

constexpr int tour = 6;

// Whisper 3 is its hole: a par 3, where two strokes are a birdie.
void openTour(MatchClient& player) {
    player.asServer([](ServerCall& call) {
        // A player who has never played a match has no such data yet.
        auto& standing = call.player.change<User>().h2hUserData;
        if (!standing) standing = std::make_shared<H2HUserData>();
        TourEntry& entry = standing->getTourEntry(tour);
        entry.trophies = entry.maxTrophies = 1000;
    });
    const auto& tours = gameDataOf(player.server).h2hConfig;
    // The tour gets a single hole, the first one of tour 1. Any hole index above 0 is therefore a
    // tie-breaker, which holedIn and the check of the last hole build on.
    const_cast<H2HConfigItem&>(*tours.at(tour)).matchConfig.regulationCourseInfo = {
        tours.at(1)->matchConfig.regulationCourseInfo.front()};
}

// And in a tie-breaker, one shot that ends so many feet from the cup.
auto holedIn(int strokes, float feet) {
    // Captures by value, as the function is called long after holedIn has returned. With 2
    // strokes, shot 0 is an ordinary one and shot 1 is the putt that drops.
    return [=](int hole, int shot) {
        if (hole > 0) return Stroke{.feet = feet};
        const bool isLast = shot + 1 == strokes;
        return Stroke{.isHoled = isLast, .isPutt = isLast};
    };
}

void expectUsed(LocalGame& game, const Play& play) {
    for (auto& id : play.pins)
        EXPECT_EQ(worn - game.player().get<User>().inventory->pins.at(id)->quantity, play.pinsUsed) << id;
}

}

TEST(PaidPins, RoundsPayWithEachHole) {
    // A pin is used up with each hole even if it brings nothing, hence nine of "songbird_1" in a
    // round of ten strokes a hole. "lantern_1" brings 5 for each of nine putts, 45 in all.
    // "laurel_1" pays in trophies, which a round doesn't give, so none of it is used.
    const struct {
        Play play;
        int strokes;  // on each hole; the first one is a drive, the last one a putt
        bool isChallenge = false;
    } rounds[] = {
        {{.name = "no pin"}, 3},
        {{.name = "birdies and eagles", .pins = {"songbird_1"}, .pinsTold = {.coins = 550}, .pinsUsed = 9}, 3},
        {{.name = "a place without a prize", .pins = {"songbird_1"}, .pinsUsed = 9}, 10},
        {{.name = "drives", .pins = {"long_road_1"}, .pinsTold = {.season = 39}, .pinsUsed = 9}, 3},
        {{.name = "putts", .pins = {"lantern_1"}, .pinsTold = {.club = 45}, .pinsUsed = 9}, 3},
        {{.name = "where it cannot pay", .pins = {"laurel_1"}}, 3},
        {{.name = "a course pin", .usesCoursePin = true}, 3},
        {{.name = "a course pin and a place without a prize", .usesCoursePin = true}, 10},
        {{.name = "a challenge", .pins = {"songbird_1"}, .pinsTold = {.coins = 400}, .pinsUsed = 4}, 2, true},
        {{.name = "a challenge's drives", .pins = {"long_road_1"}, .pinsTold = {.season = 12}, .pinsUsed = 4}, 2, true},
    };
    for (auto& [play, strokes, isChallenge] : rounds) {
        SCOPED_TRACE(play.name);
        Prepared<RoundClient> prepared(play);
        RoundClient& ada = prepared.player;
        const auto tournament = ada.running();
        ASSERT_EQ(isChallenge ? ada.playChallenge("whisper_full_loop") : ada.play(tournament->id), "");
        // Both records are taken after entering, so whatever the entry itself changes stays out of
        // the difference.
        const Gains before = recordOf(ada);
        const CoinsWon wonBefore = coinsWon(ada);
        // With 3 strokes: a drive, a plain shot, a putt that drops. With 2, the drive is followed
        // directly by the putt.
        ada.strokes = [strokes](int, int shot) {
            const bool isLast = shot + 1 == strokes;
            return Stroke{.isHoled = isLast, .isPutt = isLast, .isDrive = shot == 0};
        };
        const std::string match = ada.session()->matchInfo->id;
        ASSERT_TRUE(ada.playUntil([&] { return ada.end().has_value(); }, 600));
        ada.run(1);
        // Kept apart because missions may bring coins that the counters of winnings don't count.
        // They are put together only for the comparison with the record.
        Gains told, missions;
        for (int hole = 0; hole < int(ada.session()->matchInfo->matchCourseInfo.holes.size()); ++hole)
            addToldByPins(ada, told, match, 0, hole);
        // Has to come before collect, which adds the grants to the same sum.
        EXPECT_EQ(told, play.pinsTold);
        collectMissions(ada, missions);
        // A tournament pays when it ends for everybody, so the clock is moved past its end. A
        // challenge has its reward ready as soon as the player is through.
        if (!isChallenge) passTimeUntil(*ada.clock, tournament->config->getEndTime()), ada.run(70);
        collect(ada, told, isChallenge ? GrantReason::challengeComplete : GrantReason::tournamentComplete);
        // The end of the event may have fulfilled further missions since the call above.
        collectMissions(ada, missions);
        EXPECT_EQ(told + missions, recordOf(ada) - before);
        // The coins of a challenge are expected in none of the counters, those of a tournament in
        // all three.
        expectCounted(ada, wonBefore, isChallenge ? 0 : told.coins, 0);
        expectUsed(ada, play);
    }
}

// A drive that reads "270 yards" counts as one, in all tasks; the next one reads "269 yards".
TEST(PaidPins, ADriveIsWorthWhatOneReads) {
    Prepared<RoundClient> prepared({.name = "drives", .pins = {"long_road_1"}});
    RoundClient& ada = prepared.player;
    // The lengths as the game writes them for the player, and the lengths that the server reports
    // to missions.
    std::vector<int> read, missions;
    hearMissionDeeds(ada.server, [&](ServerCall&, const MissionProgress& done) {
        if (done.action == "DriveDistanceBall") missions.push_back(done.amount);
    });
    ASSERT_EQ(ada.play(ada.running()->id), "");
    const auto& match = *ada.session()->matchInfo;
    ada.strokes = [&](int index, int shot) {
        if (shot > 0) return Stroke{.isHoled = true, .isPutt = true};
        const auto& played = match.matchCourseInfo.holes.at(std::size_t(index));
        const HoleInPlay hole("build/content", played.course, played.hole, played.tee, played.pin);
        const Vec3 way = hole.cup - hole.tee;
        // 269.7 yards are 809.1 feet and 269.4 are 808.2. The two differ by less than a yard, but
        // lie on either side of the point where the text turns from 269 to 270.
        const float feet = 3 * (index == 0 ? 269.7f : 269.4f);
        read.push_back(std::stoi(ada.speaks([&] { return GolfTextUtil::getFormattedDistance(feet, false); })));
        // A stroke is given by how far from the cup it ends, so the drive's length is taken off
        // the way from tee to cup, both along the ground. The length includes the rise: a drive of
        // 5 with a rise of 3 covers 4 on the ground, and with the cup 10 away it ends 6 from it.
        return Stroke{.feet = glm::length(Vec2(way.x, way.z)) - std::sqrt(feet * feet - way.y * way.y),
                      .isDrive = true};
    };
    ASSERT_TRUE(ada.playUntil([&] { return ada.card().size() > 2; }));
    // Just two drives have been asked for when play stops, so the lists can be compared whole.
    EXPECT_EQ(read, (std::vector{270, 269}));
    EXPECT_EQ(missions, read);
    const auto& drives = ada.user().courseMastery->courseProgress.at("heron").challengeProgress.at("drives");
    // Gold counts the drive of 270 and leaves out the one of 269.
    EXPECT_EQ(drives.at(CourseMasteryTier::GOLD), 1);
    for (const int hole : {0, 1}) {
        Gains told;
        addToldByPins(ada, told, match.id, 0, hole);
        // The pin, too, draws its line at the length that is read, and pays double for the first
        // drive.
        EXPECT_EQ(told.season, hole == 0 ? 6 : 3);
    }
}

TEST(PaidPins, MatchesPayAtTheirEnd) {
    enum class End { Won, Lost, WonTieBreaker, LostTieBreaker, GivenUp };
    // In contrast to rounds, a match uses up one of each pin, however many holes it takes.
    // "laurel_1" brings 2 trophies for a win and twice that in a tie-breaker; a lost or abandoned
    // match uses it for nothing. The last row expects the sum of what the three pins bring alone.
    const struct {
        Play play;
        End end;
    } matches[] = {
        {{.name = "no pin"}, End::Won},
        {{.name = "birdie", .pins = {"songbird_1"}, .pinsTold = {.coins = 50}, .pinsUsed = 1}, End::Won},
        {{.name = "birdie, lost", .pins = {"songbird_1"}, .pinsTold = {.coins = 50}, .pinsUsed = 1},
         End::LostTieBreaker},
        {{.name = "birdie before a tie-breaker", .pins = {"songbird_1"}, .pinsTold = {.coins = 50}, .pinsUsed = 1},
         End::WonTieBreaker},
        {{.name = "putt", .pins = {"lantern_1"}, .pinsTold = {.club = 5}, .pinsUsed = 1}, End::WonTieBreaker},
        {{.name = "laurel", .pins = {"laurel_1"}, .pinsTold = {.trophies = 2}, .pinsUsed = 1}, End::Won},
        {{.name = "laurel, tie-breaker", .pins = {"laurel_1"}, .pinsTold = {.trophies = 4}, .pinsUsed = 1},
         End::WonTieBreaker},
        {{.name = "laurel, lost", .pins = {"laurel_1"}, .pinsUsed = 1}, End::Lost},
        {{.name = "laurel, given up", .pins = {"laurel_1"}, .pinsUsed = 1}, End::GivenUp},
        {{.name = "course pin", .usesCoursePin = true}, End::Won},
        {{.name = "course pin, lost", .usesCoursePin = true}, End::Lost},
        {{.name = "course pin, given up", .usesCoursePin = true}, End::GivenUp},
        {{.name = "all of them",
          .pins = {"songbird_1", "lantern_1", "laurel_1"},
          .usesCoursePin = true,
          .pinsTold = {.coins = 50, .trophies = 4, .club = 5},
          .pinsUsed = 1},
         End::WonTieBreaker},
    };
    for (auto& [play, end] : matches) {
        SCOPED_TRACE(play.name);
        // Bob's options refer to Ada, so she has to be built first.
        MatchClient ada("Ada", {.frameTime = 0.1f}), bob("Bob", {.frameTime = 0.1f, .with = &ada});
        prepare(ada, play);
        // Bob gets coins but no club, pins or cup, as only Ada's record is compared.
        bob.asServer([](ServerCall& call) { call.player.change<User>().globalProgress->virtualCoins = 100'000; });
        openTour(ada), openTour(bob);
        const bool isTie = end == End::WonTieBreaker || end == End::LostTieBreaker;
        const bool hasWon = end == End::Won || end == End::WonTieBreaker;
        // Bob takes 3 strokes, or 2 if there is to be a tie. Ada wins with 2 against 3 and loses
        // with 4 against 3. After 2 against 2 the tie-breaker decides: 3 feet from the cup beat
        // Bob's 10, and 30 don't.
        ada.strokes = holedIn(hasWon || isTie ? 2 : 4, hasWon ? 3.0f : 30.0f);
        bob.strokes = holedIn(isTie ? 2 : 3, 10);
        const auto first = ada.join(tour), second = bob.join(tour);
        ASSERT_TRUE(playUntil(
            {&ada, &bob}, [&] { return first.isResolved() && second.isResolved(); }, 20))
            << ada.report();
        const Gains before = recordOf(ada);
        const CoinsWon wonBefore = coinsWon(ada);
        // Giving up waits until Ada has seen something of the match, so that there is a running
        // one to leave.
        if (end == End::GivenUp) {
            playUntil(
                {&ada, &bob}, [&] { return !ada.seen.empty(); }, 60);
            ada.speaks([&] { ada.h2h().sendForfeitMatchAction(); });
        }
        ASSERT_TRUE(playUntil(
            {&ada, &bob}, [&] { return ada.end() && bob.end(); }, 300))
            << ada.report();
        ada.run(1);
        ASSERT_EQ(ada.end()->winner == ada.user().id, hasWon);
        // The pins' results are asked for with the last hole that was completed. After a
        // tie-breaker that is a later one than the hole of the birdie, and the birdie's coins are
        // still expected there.
        const int lastHole = ada.session()->log.lastHoleCompleteEvent()->holeIndex;
        ASSERT_EQ(lastHole > 0, isTie);
        Gains byPins;
        addToldByPins(ada, byPins, ada.session()->matchInfo->id, 0, lastHole);
        EXPECT_EQ(byPins, play.pinsTold);
        // The results show the sums: coins and trophies have those of the pins in them.
        Gains told{.season = byPins.season, .club = byPins.club};
        const auto& grants = ada.user().rewards->rewardsToClaim;
        // The newest grant is the one of this match. The shared pointer keeps it alive after
        // collect has claimed it.
        const auto won = std::dynamic_pointer_cast<H2HMatchRewardGrant>(grants.back());
        ASSERT_TRUE(won);
        // Trophies are taken from the sum on the results page, as collect adds none. Coins do come
        // with collect, which is why those of the pins are left out of the starting sum.
        told.trophies = ada.speaks([&] { return MatchGains(*ada.session(), *won).trophies; });
        collect(ada, told, GrantReason::h2hMatch);
        Gains missions;
        collectMissions(ada, missions);
        EXPECT_EQ(told + missions, recordOf(ada) - before);
        expectCounted(ada, wonBefore, 0, told.coins);
        // Coins that a loser's pins have brought are told and counted, but they are not reported
        // here.
        EXPECT_EQ(ada.speaks([&] { return ada.h2h().getAndResetLBTrackingInfo(); }).coins, hasWon ? told.coins : 0)
            << "from where the player climbs in the league's table";
        expectUsed(ada, play);
    }
}

// Pins with a task that nobody can do there stay what they are.
TEST(PaidPins, BattlesPayForABallThatDrops) {
    // The four pins of the first row are worn and must come back unused, while "falcon_1" is used
    // three times and brings 900 coins in all.
    for (auto& play : {Play{.name = "four pins", .pins = {"songbird_1", "long_road_1", "lantern_1", "laurel_1"}},
                       Play{.name = "once a round", .pins = {"falcon_1"}, .pinsTold = {.coins = 900}, .pinsUsed = 3},
                       Play{.name = "a course pin", .usesCoursePin = true}}) {
        SCOPED_TRACE(play.name);
        Prepared<BattleClient> prepared(play);
        BattleClient& ada = prepared.player;
        const auto info = ada.open();
        // Whatever the stage or shot, the ball drops, so the player always has something to be
        // paid for.
        ada.battleShots.strokes = [](int, int) { return Stroke{.isHoled = true, .after = 6, .flight = 6}; };
        ASSERT_EQ(ada.join(info->id), "");
        ASSERT_EQ(ada.enterMatch(info->id), "");
        const Gains before = recordOf(ada);
        const CoinsWon wonBefore = coinsWon(ada);
        const auto battle = ada.battle();
        ASSERT_TRUE(ada.playBattleUntil([&] { return battle->getBattleMatchCompletedEvent() != nullptr; }, 900));
        ada.run(1);
        Gains told;
        // A battle goes by stages instead of holes, so the hole stays 0.
        for (int stage = 0; stage < battle->numStages(); ++stage)
            addToldByPins(ada, told, battle->matchInfo->id, stage, 0);
        EXPECT_EQ(told, play.pinsTold);
        collect(ada, told, GrantReason::battleComplete);
        // Comes after the grants are in the sum and before the missions are, whose coins are not
        // winnings.
        expectCounted(ada, wonBefore, 0, told.coins);
        // No grant names the bonus that the club gets for its place in the battle. It is worked
        // out here from the club's rank in the table of the last stage and the season's points,
        // and added to what was told.
        const auto clubs = answerTo(
            ada, ada.speaks([&] { return ada.battles().getGuildLeaderboard(info->id, battle->numStages() - 1); }));
        for (auto& club : clubs.userLocalEntries)
            if (club.guildId == ada.user().guildUserData->activeGuild)
                told.club += battleBonusOf(seasonOf(ada)->pointsConfig, club.rank);
        collectMissions(ada, told);
        EXPECT_EQ(told, recordOf(ada) - before);
        expectUsed(ada, play);
    }
}

// The prize waits at home. With it, the player hears of the course pin that has raised it.
TEST(PaidPins, ABattleThatEndedWhileThePlayerWasAwayTellsOfItsCoursePin) {
    GameServer server;  // with the recorded golf, which a phone's own one lacks
    Phone ada(server);
    BattleByTouches battle(ada);
    ada.asServer([](ServerCall& call) {
        giveMasteryPins(call, worn);
        call.player.change<User>().courseMastery->masteryPinTier = CourseMasteryTier::GOLD;
    });
    battle.id = battle.open()->id;
    {
        // The services are looked up without naming a world, so the phone's own is made the
        // current one for this block.
        World::Scope inHand(ada.world);
        getService<BattleServiceApi>()
            .joinEvent(battle.id, DivisionType::Amateur, CurrencyType::Virtual, true)
            .ifPossible();
    }
    ada.rest();
    ASSERT_TRUE(battle.play() && battle.waitForTurn()) << ada.whatIsThere();
    battle.hit(), battle.score(3000);
    // Leaving is put off until the server is past the first stage, so the player's score there is
    // settled.
    ASSERT_TRUE(ada.runUntil([&] { return battle.atServer().stage > 0; }, 90));
    battle.goAway(10min);
    // Built from the same translations as the notice, with the tier's name filled in, so the test
    // doesn't depend on the wording.
    const std::string title =
        translate("pins", "mastery.consume-title", {{"tier", translate("pins", "mastery.tier.gold")}});
    int told = 0;
    // The pages may come in any order and number: each turn taps whichever of the buttons can be
    // tapped and gives the next page time to appear.
    for (int i = 0; i < 20; ++i) {
        for (const char* next : {"continueButton", "goOn", "closeButton"})
            if (ada.canTap(next)) ada.tap(next, 0.2);
        // Adds one if the notice is there, then waits until it has gone. Without the wait, one
        // notice that stays for several turns would be counted more than once.
        told += ada.findsText(title);
        while (ada.findsText(title)) ada.rest(0.5);
        ada.rest(0.5);
    }
    EXPECT_EQ(told, 1) << ada.whatIsThere();
}
