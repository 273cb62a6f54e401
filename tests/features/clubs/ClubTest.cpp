#include "../../server/OwnContent.h"
#include "ClubVisit.h"

#include "features/clubs/season/ClubSeasonsList.h"
#include "features/clubs/server/Clubs.h"
#include "features/clubs/server/ResidentClubs.h"
#include "features/progression/server/TaskAchieved.h"
#include "ui/localization/server/PlayerLanguage.h"

using namespace Game;

namespace {

const Instant monday = *readInstant("2026-06-01T09:00:00Z");
constexpr Duration day = std::chrono::days(1);

std::string rolesOf(const GuildInfo& club) {
    std::string text;
    for (auto& member : club.members) text += std::string(enumText(member.role)) + " ";
    return text;
}
const StoredClub& residentsOf(GameServer& server, GuildJoinMode joinMode, std::size_t mostMembers = 15) {
    for (const StoredClub& club : residentClubs(server))
        if (club.joinMode == joinMode && club.members.size() <= mostMembers && club.minimumDivisionId <= 1 &&
            club.language == "en")
            return club;
    throw std::runtime_error("no such club of residents");
}
// Lets the server live on without anybody, as on a machine that stays on.
void letLive(GameServer& server, Instant until) {
    for (Instant when = server.now() + 10min; when < until; when += 10min) server.step(when);
}

}

// After each step both see the same members, and the one who is out sees nothing.
TEST(Clubs, FoundAskAcceptWriteRiseAndGo) {
    ClubVisit ada("Ada", monday), bob("Bob", ada);
    const std::int64_t before = ada.gems();
    const std::string id = ada.found("Quiet Nine", GuildJoinMode::PRIVATE);
    ASSERT_FALSE(id.empty()) << ada.refusal;
    EXPECT_EQ(ada.gems(), before + 100 - 35);
    EXPECT_EQ(rolesOf(ada.club()), "PRESIDENT ");

    const auto found = bob.ask([](GuildServiceApi& clubs) { return clubs.getOpenGuilds({.name = "quiet n"}); });
    ASSERT_EQ(found.size(), 1u);
    EXPECT_EQ(found[0].id, id);
    EXPECT_EQ(bob.refusalOf([&](GuildServiceApi& clubs) { return clubs.joinGuild(id); }),
              "CANNOT_JOIN_GUILD_NOT_PUBLIC");
    EXPECT_TRUE(bob.ask([&](GuildServiceApi& clubs) { return clubs.submitGuildApplication(id); }));
    EXPECT_TRUE(ada.club().isUserMembershipPending(bob.id()));
    EXPECT_EQ(bob.data().applications.size(), 1u);
    EXPECT_TRUE(ada.ask([&](GuildServiceApi& clubs) { return clubs.resolveGuildApplication(bob.id(), true); }));
    bob.run(0.5);
    EXPECT_EQ(bob.data().activeGuild, id) << "they hear of it at once";
    EXPECT_EQ(rolesOf(bob.club()), "PRESIDENT MEMBER ");
    EXPECT_EQ(rolesOf(ada.club()), rolesOf(bob.club()));
    EXPECT_TRUE(ada.club().messages.empty()) << "their request is done";

    const auto adas = ada.enterChat(ada.club().chatChannelId), bobs = bob.enterChat(bob.club().chatChannelId);
    ada.run(0.5);
    bob.say(bobs, "line\nbreaks");
    EXPECT_NE(ada.heard().find("line breaks"), std::string::npos) << ada.heard();

    EXPECT_EQ(bob.refusalOf([&](GuildServiceApi& clubs) { return clubs.kickGuildMember(ada.id()); }),
              "PERMISSION_DENIED");
    EXPECT_TRUE(
        ada.ask([&](GuildServiceApi& clubs) { return clubs.updateGuildMemberRole(bob.id(), GuildRole::CAPTAIN); }));
    EXPECT_EQ(rolesOf(bob.club()), "PRESIDENT CAPTAIN ");
    EXPECT_TRUE(ada.ask([&](GuildServiceApi& clubs) { return clubs.kickGuildMember(bob.id()); }));
    bob.run(0.5);
    EXPECT_EQ(bob.data().activeGuild, "");
    ASSERT_EQ(bob.data().messages.size(), 1u) << "they are told who has sent them away";
    EXPECT_EQ(rolesOf(ada.club()), "PRESIDENT ");
    const std::string last = bob.heard();
    ada.say(adas, "among ourselves");
    EXPECT_EQ(bob.heard(), last) << "who is out hears no further word";
    bob.say(bobs, "let me in");
    EXPECT_EQ(ada.heard().find("let me in"), std::string::npos);
    EXPECT_EQ(bob.refusalOf([&](GuildServiceApi& clubs) { return clubs.submitGuildApplication(id); }),
              "CANNOT_JOIN_GUILD_KICKED");
}

// If nobody answers for two weeks, the player may ask again, there and elsewhere.
TEST(Clubs, WhatNobodyAnswersEnds) {
    ClubVisit ada("Ada", monday), bob("Bob", ada);
    const std::string id = ada.found("Quiet Nine", GuildJoinMode::PRIVATE);
    const auto asks = [&](GuildServiceApi& clubs) { return clubs.submitGuildApplication(id); };
    ASSERT_TRUE(bob.ask(asks)) << bob.refusal;
    letLive(ada.server, monday + 15 * day);
    passTimeUntil(*ada.clock, monday + 15 * day);
    ada.startAnew(), bob.startAnew();
    ada.run(3);
    EXPECT_TRUE(bob.data().applications.empty());
    EXPECT_TRUE(bob.ask(asks)) << bob.refusal;
    EXPECT_EQ(bob.data().applications.size(), 1u);
    EXPECT_TRUE(ada.club().isUserMembershipPending(bob.id())) << "she can let them in";
}

TEST(Clubs, WhatIsRefusedCostsNothing) {
    ClubVisit ada("Ada", monday), bob("Bob", ada);
    const auto create = [&](ClubVisit& who, GuildSettings settings) {
        settings.minimumJoinDivisionId = 1;
        return who.refusalOf([&](GuildServiceApi& clubs) { return clubs.createGuild(settings); });
    };
    bob.asServer([](ServerCall& call) { (void)pay(call, {20, CurrencyType::Premium}); });
    EXPECT_EQ(create(bob, {.name = "Too Dear"}), "NOT_ENOUGH_CURRENCY");
    const std::string id = ada.found("Quiet Nine");
    bob.asServer([](ServerCall& call) {
        Reward gems;
        gems.things.premium = 100;
        giveReward(call, gems);
    });
    const std::int64_t rich = bob.gems();
    EXPECT_EQ(create(ada, {.name = "Another One"}), "USER_ALREADY_IN_GUILD");
    EXPECT_EQ(create(bob, {.name = "QUIET nine "}), "GUILD_NAME_TAKEN");
    EXPECT_EQ(create(bob, {.name = residentClubs(bob.server).front().name}), "GUILD_NAME_TAKEN");
    EXPECT_EQ(create(bob, {.name = "<b>"}), "INVALID_CHARACTERS");
    EXPECT_EQ(create(bob, {.name = "Fine Name", .logoBytes = "no picture"}), "INVALID_IMAGE");
    EXPECT_EQ(bob.gems(), rich);
    EXPECT_EQ(bob.refusalOf([&](GuildServiceApi& clubs) { return clubs.sendGuildMessage("hello"); }),
              "USER_NOT_IN_GUILD");
    for (const StoredClub& full : residentClubs(bob.server))
        if (full.members.size() >= 25 && full.minimumDivisionId <= 1) {
            EXPECT_EQ(bob.refusalOf([&](GuildServiceApi& clubs) { return clubs.joinGuild(full.id); }), "GUILD_FULL");
            break;
        }
}

TEST(Clubs, WhatCouldNotBeReadIsAskedForAgain) {
    ClubVisit ada("Ada", monday), bob("Bob", ada);
    const auto read = [](GuildServiceApi& clubs) { return clubs.getGuildInfo("club-1"); };
    EXPECT_EQ(bob.ask(read), nullptr);
    ASSERT_EQ(ada.found("Quiet Nine"), "club-1");
    EXPECT_TRUE(bob.ask(read)) << bob.refusal;
}

// Residents come to a player's club, and one of them greets the player who joins theirs.
TEST(Clubs, NobodyStaysAlone) {
    ClubVisit ada("Ada", monday);
    ada.found("Quiet Nine");
    ada.run(130);
    EXPECT_EQ(ada.club().members.size(), 2u) << "the first one comes within two minutes";
    letLive(ada.server, monday + 3 * day);
    passTimeUntil(*ada.clock, monday + 3 * day);
    ada.startAnew();
    ada.run(3);
    EXPECT_GE(ada.club().members.size(), 10u);
    EXPECT_LE(ada.club().members.size(), 12u);

    ClubVisit bob("Bob", ada);
    const StoredClub& open = residentsOf(bob.server, GuildJoinMode::PUBLIC);
    const auto joined = bob.ask([&](GuildServiceApi& clubs) { return clubs.joinGuild(open.id); });
    ASSERT_TRUE(joined) << bob.refusal;
    bob.enterChat(joined->chatChannelId);
    bob.run(25);
    EXPECT_NE(bob.heard().find(bob.player().get<User>().username), std::string::npos) << bob.heard();
    EXPECT_NE(bob.heard().find(":"), std::string::npos) << "somebody has spoken: " << bob.heard();
}

// Residents have no French names, but French words.
TEST(Clubs, AFrenchPlayerReadsFrench) {
    ClubVisit ada("Ada", monday);
    ada.player().change<PlayerLanguage>().language = "fr";
    const StoredClub& open = residentsOf(ada.server, GuildJoinMode::PUBLIC);
    const std::string itsOwn = open.description;
    const auto joined = ada.ask([&](GuildServiceApi& clubs) { return clubs.joinGuild(open.id); });
    ASSERT_TRUE(joined) << ada.refusal;
    EXPECT_NE(joined->description, itsOwn);
    letLive(ada.server, monday + 3 * day);
    passTimeUntil(*ada.clock, monday + 3 * day);
    ada.startAnew();
    ada.enterChat(joined->chatChannelId);
    ada.run(3);
    const std::string heard = ada.heard();
    EXPECT_GE(std::ranges::count(heard, ':'), 4) << heard;
    for (const char* english : {" the ", " to ", " we ", " is "}) EXPECT_EQ(heard.find(english), heard.npos) << heard;
}

TEST(Clubs, APrivateClubOfResidentsAnswersWithinTwoMinutes) {
    ClubVisit ada("Ada", monday);
    const StoredClub& club = residentsOf(ada.server, GuildJoinMode::PRIVATE);
    EXPECT_TRUE(ada.ask([&](GuildServiceApi& clubs) { return clubs.submitGuildApplication(club.id); })) << ada.refusal;
    EXPECT_EQ(ada.data().activeGuild, "");
    ada.run(125);
    EXPECT_EQ(ada.data().activeGuild, club.id);
}

// Points, ranks, titles, records and rewards after two weeks, word by word, are the same when the server has slept.
TEST(Clubs, TwoSeasonsAreTheSameOnAServerThatSlept) {
    auto live = [](bool isAwake) {
        GameServer server;
        std::string told;
        std::int64_t grants = 0;
        for (int visit = 0; visit < 4; ++visit) {
            const Instant when = monday + visit * 4 * day;
            if (isAwake && visit) letLive(server, when);
            ClubVisit ada("Ada", when, &server);
            if (!visit) {
                ada.ask([&](GuildServiceApi& clubs) {
                    return clubs.joinGuild(residentsOf(server, GuildJoinMode::PUBLIC).id);
                });
                EXPECT_FALSE(ada.data().activeGuild.empty()) << ada.refusal;
            }
            ada.asServer([](ServerCall& call) {
                for (int i = 0; i < 5; ++i)
                    call.server.tell(
                        call, MatchPlayed{.on = {.mode = PlayedIn::Match}, .tour = 1, .end = MatchPlayed::End::Won});
            });
            ada.run(64);  // points are told once a minute
            const GuildInfo club = ada.club();
            EXPECT_GE(club.getActiveSeasonPointsForUser(ada.id()), 5 * 8);
            const auto& season = *club.activeSeason;
            const auto board = ada.ask([&](GuildServiceApi& clubs) {
                return clubs.getGuildLeaderboard(LeaderboardScope::SEASON, season.guildSeasonId, club.id);
            });
            const auto own = std::ranges::find(board.userLocalEntries, club.id, &GuildLeaderboardEntry::guildId);
            EXPECT_TRUE(own != board.userLocalEntries.end() && own->rowData.clubPoints == season.getTotalClubPoints())
                << "hub and board agree";
            told += writeJson(season) + writeJson(club.completedSeasons) + writeJson(board.topEntries);
            told += writeJson(ada.data().guildRecords);
            grants = 0;
            for (auto& grant :
                 ada.speaks([] { return getService<UserServiceApi>().getUser()->rewards; })->rewardsToClaim)
                if (auto won = std::dynamic_pointer_cast<GuildSeasonRewardGrant>(grant)) {
                    ++grants;
                    told += writeJson(won->guildSeasonRewardDefn);
                }
        }
        EXPECT_EQ(grants, 1) << "one season has ended, and its reward waits once";
        return told;
    };
    EXPECT_EQ(live(false), live(true));
}

TEST(Clubs, TheHostSaysFromWhichPointsOnTheLastingBonusIsPaid) {
    const std::string rules = *Folder("content").read("clubs/season.json");
    for (bool isOutOfReach : {false, true}) {
        World shelf;
        std::string written = rules;
        for (const char* points : {" 2, 1500", " 2, 2200", " 2, 2800", " 2, 3300"})
            if (const auto at = written.find(points); isOutOfReach && at != written.npos)
                written.replace(at, 8, " 2, 999999");
        GameServer server(
            GameServer::Settings{.content = contentWith(shelf.part<DataFolder>(), {{"clubs/season.json", written}})});
        {
            ClubVisit ada("Ada", monday, &server);
            Clubs clubs(server);
            const auto& all = clubs.standings(*clubs.seasons.at(server.now()), server.now());
            const auto open = std::ranges::find_if(all, [&](auto& row) {
                const StoredClub& club = *clubs.find(row.clubId);
                return club.joinMode == GuildJoinMode::PUBLIC && club.members.size() < 25 &&
                       club.minimumDivisionId <= 1;
            });
            ada.ask([&](GuildServiceApi& clubs) { return clubs.joinGuild(open->clubId); });
        }
        ClubVisit ada("Ada", monday + 8 * day, &server);
        const auto user = ada.speaks([] { return getService<UserServiceApi>().getUser(); });
        EXPECT_EQ(user->rewards->passiveBonuses.empty(), isOutOfReach);
    }
}

TEST(Clubs, OfResidentsAreAsStrongInPlayoffsAndFinalsAsTheRulesSay) {
    GameServer server;
    Clubs clubs(server);
    const ClubSeason* season = clubs.seasons.at(monday);
    const auto& brackets = season->config->bracketConfigs;
    int inDivisions = 0;
    for (auto& club : clubs.standings(*season, season->end())) {
        const auto* rules = brackets.brackets.get(brackets.getDivisionForPoints(club.points[0]));
        if (!rules) continue;
        ++inDivisions;
        EXPECT_TRUE(club.points[1] >= rules->botPlayoffMin && club.points[1] <= rules->botPlayoffMax) << club.points[1];
        EXPECT_TRUE(club.points[2] >= rules->botFinalsMin && club.points[2] <= rules->botFinalsMax) << club.points[2];
    }
    EXPECT_GT(inDivisions, 40);
}

// Each deed once, by the rules of the season; what brings nothing to a club brings nothing.
TEST(Clubs, DeedsBringPoints) {
    ClubVisit ada("Ada", monday);
    ada.found("Quiet Nine");
    const auto wins = MatchPlayed{.on = {.mode = PlayedIn::Match}, .tour = 1, .end = MatchPlayed::End::Won};
    auto givenUp = wins;
    givenUp.end = MatchPlayed::End::Lost, givenUp.isPlayedToTheEnd = false;
    auto raised = wins;
    raised.boosts = {{50, RewardBoost::IncreaseType::Percentage, RewardBoost::RewardTypes::GuildPoints}};
    const EventEnded cup{.on = {.mode = PlayedIn::Tournament},
                         .division = DivisionType::Amateur,
                         .rank = 2,
                         .competitors = 100,
                         .holes = 18,
                         .bringsClubPoints = true};
    auto friendly = cup;
    friendly.bringsClubPoints = false;
    int before = 0;
    auto brings = [&](const auto& deed) {
        ada.asServer([&](ServerCall& call) { call.server.tell(call, deed); });
        ada.run(64);  // points are told once a minute
        const int now = ada.club().getActiveSeasonPointsForUser(ada.id());
        return now - std::exchange(before, now);
    };
    EXPECT_EQ(brings(wins), 8);
    EXPECT_EQ(brings(raised), 12);
    EXPECT_EQ(brings(givenUp), 0);
    EXPECT_EQ(brings(cup), 2 * 32) << "once for nine holes";
    EXPECT_EQ(brings(friendly), 0);
    EXPECT_EQ(brings(TaskAchieved{.kind = "daily"}), 5);
    EXPECT_EQ(brings(TaskAchieved{.kind = "unknown"}), 0);
}

TEST(Clubs, RulesOfASeason) {
    GuildSeasonConfig config;
    EXPECT_EQ(config.getRequiredPointsForTitle(GuildSeasonTitle::FIRST_H2H), -1);
    GuildInfo::GuildSeasonInstance season;
    auto& scores = season.seasonScores[GuildSeasonStage::REGULAR_SEASON].emplace_back().userScores;
    using enum GuildPointsCategory;
    scores["match"] = {{H2H, 50}, {TOURNAMENT, 50}};
    scores["all"] = {{H2H, 40}, {TOURNAMENT, 30}, {BATTLE, 30}};
    scores["bench"] = {{H2H, 50}, {MISSION, 500}};
    using enum GuildInfo::PointsSpecialization;
    EXPECT_EQ(season.getPointsSpecializationForUser("match", 50), H2HSpecialist);
    EXPECT_EQ(season.getPointsSpecializationForUser("all", 50), TripleThreat);
    EXPECT_EQ(season.getPointsSpecializationForUser("bench", 50), BenchWarmer);
    EXPECT_EQ(season.getTitleLeader(GuildSeasonTitle::HIGHEST_H2H), "bench") << "of two who are level, the later one";
    EXPECT_EQ(season.getTitleLeader(GuildSeasonTitle::FIRST_BATTLE), "all");
    EXPECT_EQ(guildSeasonBase("dawn_***_1_***_2"), "dawn");
    for (const int rank : {3, 4}) {  // the third one still wins a trophy, wherever one looks
        season.cohortData = GuildInfo::CohortData{.division = GuildSeasonDivision::GOLD,
                                                  .stageRanks = {{GuildSeasonStage::FINALS, rank}},
                                                  .maxTrophyRank = 3};
        GuildSeasonRecord record{.rank = rank, .maxTrophyRank = 3};
        record.completedSeasonWithGuild = true, record.playoffsDivision = GuildSeasonDivision::GOLD;
        EXPECT_EQ(ClubSeasonsListItemData(season, false).hasTrophy, rank == 3);
        EXPECT_EQ(record.isInTrophyRanks(), rank == 3);
    }
}
