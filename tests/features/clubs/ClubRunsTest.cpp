/*
 * Plays seeded random histories against a GameServer and checks at each step that its stored clubs
 * agree with accounts the test keeps for itself. A run is a few visits on one state folder, with
 * the server restarted between some of them. In a visit three players share a server and a clock:
 * they ask for things, time passes, a connection may be disturbed, and look() compares. Gems given
 * and points earned are noted outside the server, so a restart can't change them.
 */
#include "../../Switches.h"
#include "ClubVisit.h"
#include "engine/log/Log.h"
#include "features/clubs/server/Clubs.h"
#include "features/clubs/server/ResidentClubs.h"

// Three players found, enter and leave clubs under every kind of trouble. CLUB_RUNS="4711 1" ./test ClubRuns plays run
// 4711 again, CLUB_RUNS="0 1000" the first thousand.
using namespace Game;

namespace {

// look() holds the server to these: with two clubs founded, the three players together must be 70
// gems short of their 1000 each, and three wins in a club must stand there as 24 points.
constexpr int gemsAtFirst = 1000, price = 35, pointsOfAWin = 8;
constexpr std::array<const char*, 3> names{"Ada", "Bob", "Cleo"};

// The choices come from one generator, in the order of the code, so an added or removed draw
// changes the rest of a run. For whole numbers between() leaves out its upper end, as the indexes
// show: between(0, 3) gives 0, 1 or 2.
class ClubRun {
public:
    // The product is taken in 64 bits, where it doesn't overflow as an int would. The 1 keeps run
    // 0 from seeding with 0.
    ClubRun(int seed, std::filesystem::path where) : random(std::uint64_t(seed) * 2654435761u + 1), folder(where) {}

    // Two or three visits. The first finds no server and starts one; before a later one it is
    // restarted in two cases of three, otherwise the same object lives on.
    void play() {
        for (int visits = random.between(2, 4); visits > 0 && !testing::Test::HasFailure(); --visits) {
            if (!server || random.between(0, 2)) start();
            visit(visits == 1);
            // At most 899 minutes, so three visits are over within two days and the season doesn't
            // change under them.
            now += std::chrono::minutes(random.between(1, 900));
        }
    }
    int founded() { return int(clubsOfPlayers().size()); }

private:
    void start() {  // as after a kill: what was on the disk is there
        server.reset();
        server.emplace(GameServer::Settings{.folder = Folder(folder / "state"),
                                            .made = (folder / "nothing").string(),
                                            .bundles = (folder / "bundles").string()});
    }

    std::vector<std::string> clubsOfPlayers() {
        std::vector<std::string> founded;
        for (auto& name : Clubs(*server).stored())
            if (!findResidentClub(*server, name)) founded.push_back(name);
        return founded;
    }
    std::string someClub() {
        const auto founded = clubsOfPlayers();
        if (!founded.empty() && random.between(0, 3))
            return founded[std::size_t(random.between(0, int(founded.size())))];
        const auto& others = residentClubs(*server);
        return others[std::size_t(random.between(0, int(others.size())))].id;
    }

    // Ids are drawn whether they fit or not: `other` may be the player themselves, and the club
    // one they are already in. No answer is checked, as look() judges what is stored. Of the 13
    // numbers, founding and joining have two each, and 11 and 12 ask for nothing.
    void act(ClubVisit& who, const std::string& other) {
        who.speaks([&]() -> Promise<> {
            auto& clubs = getService<GuildServiceApi>();
            const std::string club = someClub();
            static int number = 0;
            switch (random.between(0, 13)) {
                case 0:
                case 1:
                    return clubs
                        .createGuild({.name = "Club " + std::to_string(random.between(0, 5) ? ++number : number),
                                      .joinMode = GuildJoinMode(random.between(0, 2)),
                                      .minimumJoinDivisionId = 1})
                        .then([](const std::string&) {})
                        .ifPossible();
                case 2:
                case 3: return clubs.joinGuild(club).then([](const GuildInfoPointer&) {}).ifPossible();
                case 4: return clubs.submitGuildApplication(club).ifPossible();
                case 5: return clubs.resolveGuildApplication(other, random.between(0, 2)).ifPossible();
                case 6: return clubs.resolveGuildInvitation(club, random.between(0, 3)).ifPossible();
                case 7: return clubs.leaveGuild(who.data().activeGuild).ifPossible();
                case 8: return clubs.kickGuildMember(other).ifPossible();
                case 9: return clubs.updateGuildMemberRole(other, GuildRole(random.between(0, 4))).ifPossible();
                case 10: return clubs.sendGuildMessage("Sunday at nine").ifPossible();
                default: return Promise<>::resolved();
            }
        });
        if (!random.between(0, 3)) win(who.id());
    }
    // A win counts once, whatever happens to the player's connection and club.
    void win(const std::string& player) {
        const Failure failure = server->attempt("a match", [&] {
            ServerCall& call = server->callOf(server->player(player));
            Clubs clubs(*server);
            // What counts is the membership at the moment of the match. Leaving later takes
            // nothing away, since look() adds up a player's scores over all stored clubs, not just
            // the present one.
            if (!clubs.clubOf(player).empty()) earned[player] += pointsOfAWin;
            server->tell(call, MatchPlayed{.on = {.mode = PlayedIn::Match}, .tour = 1, .end = MatchPlayed::End::Won});
        });
        EXPECT_FALSE(failure) << failure.message();
    }
    // Half of the draws change nothing. A delay stays on the player's link until another draw or
    // the end of the visit replaces it.
    void trouble(ClubVisit& who) {
        auto& weather = who.link->weather();
        switch (random.between(0, 8)) {
            case 0: return who.link->cutSockets();
            case 1: weather.delay = engine::seconds(random.between(0.0f, 0.6f)); return;
            case 2: weather.messagesUntilCut = random.between(1, 10); return;
            case 3: return server->forgetSessions();
            default: return;
        }
    }

    void visit(bool isLast) {
        ClubVisit ada(names[0], now, &*server), bob(names[1], ada), cleo(names[2], ada);
        ClubVisit* const players[] = {&ada, &bob, &cleo};
        for (ClubVisit* player : players)
            if (gems.insert(player->id()).second)
                player->asServer([](ServerCall& call) {
                    // Fills up to 1000 instead of adding 1000: who has 200 gets 800. This happens
                    // on a player's first visit only, as a second filling would hide what was
                    // spent.
                    Reward money;
                    money.things.premium = gemsAtFirst - call.player.get<User>().globalProgress->premium;
                    giveReward(call, money);
                });
        for (int step = random.between(10, 30); step > 0 && !testing::Test::HasFailure(); --step) {
            for (ClubVisit* player : players)
                if (random.between(0, 2)) act(*player, players[random.between(0, 3)]->id());
            ada.run(random.between(0.0f, 1.0f));
            trouble(*players[random.between(0, 3)]);
            look();
        }
        if (!isLast && random.between(0, 2)) return;  // all three are killed
        // In bad weather an answer could still be missing after the 20 seconds, and a phone would
        // name another club than the server does.
        for (ClubVisit* player : players) player->link->weather() = {};
        ada.run(20);
        look();
        for (ClubVisit* player : players)
            if (player->failures.empty())
                EXPECT_EQ(player->data().activeGuild, Clubs(*server).clubOf(player->id())) << player->report();
        now = std::max(now, server->now());
    }

    void look() {
        const Failure failure = server->attempt("a look", [&] {
            Clubs clubs(*server);
            std::map<std::string, std::vector<std::string>> memberships;
            std::map<std::string, int> points;
            for (auto& name : clubs.stored()) {
                const StoredClub& club = *clubs.find(name);
                for (auto& member : club.members) memberships[member.userId].push_back(club.id);
                for (auto& window : club.scores)
                    for (auto& [userId, scores] : window)
                        for (auto& [category, sum] : scores)
                            if (category == GuildPointsCategory::H2H) points[userId] += sum;  // others: missions
                if (!club.members.empty()) EXPECT_TRUE(club.president()) << name;
            }
            for (auto& [userId, its] : memberships)
                EXPECT_EQ(its.size(), 1u) << userId << " is in " << its.front() << " and " << its.back();
            int spent = 0;
            for (auto& id : gems) {
                const std::string active = clubs.clubOf(id);
                // For a player in no club, [] makes an empty entry, which equals the empty vector
                // on the other side. The points below come out as 0 in the same way.
                EXPECT_EQ(memberships[id], active.empty() ? std::vector<std::string>() : std::vector{active});
                EXPECT_EQ(points[id], earned[id]) << id;
                spent += gemsAtFirst - int(server->player(id).get<User>().globalProgress->premium);
            }
            EXPECT_EQ(spent, price * founded()) << "each club is paid for once";
        });
        EXPECT_FALSE(failure) << failure.message();
    }

    Random random;
    std::filesystem::path folder;
    std::optional<GameServer> server;
    // A Monday, so that one season sees it all.
    Instant now = *readInstant("2026-06-01T09:00:00Z");
    std::set<std::string> gems;  // the players who have got theirs
    std::map<std::string, int> earned;
};

}

TEST(ClubRuns, EverybodyIsInOneClubAtMostAndNothingCountsTwice) {
    int first = 0, count = 6, founded = 0;
    switches::clubRuns.read(first, count);
    for (int seed = first; seed < first + count && !HasFailure(); ++seed) {
        SCOPED_TRACE("run " + std::to_string(seed));
        World shelf;
        engine::LogCapture quiet;
        ClubRun run(seed, shelf.part<DataFolder>().at(""));
        run.play();
        founded += run.founded();
    }
    // Guards against runs in which little happens: six runs need at least seven clubs.
    EXPECT_GT(founded, count) << "hardly any club was founded";
}
