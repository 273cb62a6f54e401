/*
 * Plays friend challenges between two clients on one server, and compares coins and invitations
 * before and after. The host opens a lobby and joins it, the guest accepts the invitation and
 * joins the same lobby, and only then do both pay. Challenged holds these steps and notes what
 * became of each join; its tests decline, cancel, cross, cut or kill them at different points. The
 * tests after it restart a server on the same stored state with a tour, course or hole removed,
 * and look at what becomes of matches and lobbies begun before.
 */
#include <regex>

#include "../../HolesOnly.h"
#include "../../server/OwnContent.h"
#include "../../server/OwnServer.h"
#include "MatchClient.h"
#include "features/social/FriendServiceApi.h"
#include "features/social/SocialUserData.h"
#include "features/social/server/Friends.h"
#include "features/social/server/ResidentFriends.h"
#include "features/social/server/Residents.h"
#include "features/store/MysteryBoxUserData.h"
#include "net/commands/RequestException.h"

// Challenges between friends by commands alone: whatever goes wrong, both are free for the next one, and nobody has
// paid for what came to nothing.
using namespace Game;

namespace {

struct Challenged : testing::Test {
    // Bob is given a pointer to ada, and the ids and the fee below are read from the clients, so
    // the order of these members matters.
    MatchClient ada{"Ada"}, bob{"Bob", {.with = &ada}};
    std::string adas = ada.user().id, bobs = bob.user().id;
    // Each goes from "waits" to "plays" or to the error code of the refusal, so a test can compare
    // both at once, as in "plays plays".
    std::string lobby, ends = "waits", guestEnds = "waits";  // what each one's join has come to
    std::int64_t fee = ada.tour()->friendChallengeCoinCost;

    void SetUp() override {
        ada.asServer([&](ServerCall& call) { makeFriends(call, bobs, Friend::Source::ingame, call.server.now()); });
    }
    // Static, so that tests outside this fixture can use it too. The callbacks keep a reference to
    // ends, which therefore has to outlive the join.
    static void follow(MatchClient& player, const H2HServiceApi::JoinedMatch& joined, std::string& ends) {
        // Set before the callbacks are attached, so that an early result is not overwritten.
        ends = "waits";
        joined.then(&player.listener, [&ends](const std::shared_ptr<const MatchInfo>&) { ends = "plays"; })
            .catchError(&player.listener, [&ends](const Failure& failure) {
                // A refusal by the service gives its code, such as REJECTED_MATCH_REQUEST; other
                // failures give their message.
                const auto* refused = failure.as<ServiceApiException>();
                ends = refused ? refused->errorCode : failure.message();
            });
    }
    void initiate(MatchClient& host, MatchClient& guest) {
        // Emptied first, so that whoever waits for an id does not take that of the challenge
        // before.
        lobby.clear();
        host.speaks([&] {
            host.h2h()
                .initiateFriendMatch(*host.tour(), guest.user().id, {float(fee), CurrencyType::Virtual}, "online")
                .then(&host.listener, [this](const std::string& id) { lobby = id; });
        });
    }
    void enter(MatchClient& player, const std::string& id, std::string& how) {
        player.speaks([&] {
            follow(player, player.h2h().joinMatchByUserLobbyId(player.tour(), id, CurrencyType::Virtual, false), how);
        });
    }
    // Leaves the host waiting in her own lobby, with the invitation sent. A failed ASSERT in here
    // ends this helper alone, not the test that called it.
    void challenge() {
        initiate(ada, bob);
        ASSERT_TRUE(ada.runUntil([&] { return !lobby.empty(); }, 5));
        enter(ada, lobby, ends);
        ada.run(0.5);
    }
    // Gives null when nothing from that friend is open, so the tests use it as a yes or no as
    // well.
    std::shared_ptr<const UserLobby> invitation(MatchClient& guest, const std::string& from) {
        return guest.speaks([&] { return getService<MatchServiceApi>().getInviteFromFriend(from); });
    }
    void accept() {
        const auto invited = invitation(bob, adas);
        ASSERT_TRUE(invited);
        // Accepting and joining are two steps: the match starts when the guest has entered the
        // lobby too.
        bob.speaks([&] { getService<MatchServiceApi>().acceptMatchInvite(invited->id); });
        enter(bob, invited->id, guestEnds);
        ada.run(1);
    }
    bool playToTheEnd() {
        return playUntil(
            {&ada, &bob}, [&] { return ada.end() && bob.end(); }, 600);
    }
    // Coins passing from one to the other leave this sum as it is. It falls by two fees while a
    // match runs and must be back when it is over.
    std::int64_t coins() { return coinsWithGrants(ada) + coinsWithGrants(bob); }
    // Leaves a new match running, so it belongs at the end of a test.
    void expectTheNextOneWorks() {
        ada.run(1);
        EXPECT_FALSE(invitation(bob, adas) || invitation(ada, bobs)) << "what is over invites nobody";
        challenge();
        EXPECT_TRUE(invitation(bob, adas));
        accept();
        EXPECT_EQ(ends + " " + guestEnds, "plays plays") << ada.report();
        EXPECT_EQ(ada.failure() + bob.failure(), "");
    }
};

}

TEST_F(Challenged, TheWinnerTakesThePurseAndNothingElse) {
    const std::int64_t before = ada.coins(), together = coins();
    // Ada is in the cup at shot 2 and bob at shot 3, which makes ada the winner.
    ada.strokes = [](int, int shot) { return MatchClient::Stroke{.isHoled = shot == 2}; };
    bob.strokes = [](int, int shot) { return MatchClient::Stroke{.isHoled = shot == 3, .after = 3}; };
    challenge();
    EXPECT_EQ(ada.coins(), before) << "nobody pays alone";
    accept();
    EXPECT_EQ(ada.coins(), before - fee);
    EXPECT_TRUE(ada.session()->isFriendMatch());
    ASSERT_TRUE(playToTheEnd()) << ada.report();
    ada.run(1);
    // The purse is both fees. With a fee of 100 and 1000 coins, ada has 900 while they play and
    // 1100 at the end, and bob has lost 100.
    EXPECT_EQ(coinsWithGrants(ada), before + fee);
    EXPECT_EQ(coins(), together);
    const User& winner = ada.player().get<User>();
    // One sum for three counters: a game between friends gives no trophies, wins or pins.
    EXPECT_EQ(winner.h2hUserData->getTotalTrophies() + winner.h2hUserData->getTotalWins() + winner.numberOfPinsEarned,
              0);
    EXPECT_TRUE(winner.mysteryBoxUserData->entries.empty());
    EXPECT_EQ(ada.user().friendChallenge->stats.at(bobs).wins, 1);
    EXPECT_EQ(bob.user().friendChallenge->stats.at(adas).losses, 1);

    // Once more: it is one between friends, too.
    const std::string first = ada.session()->matchInfo->id;
    // Both ask with the id of the match just ended, which was copied before the new session takes
    // its place.
    for (MatchClient* each : {&ada, &bob})
        each->speaks([&] { each->h2h().rematch(each->tour(), first, CurrencyType::Virtual, false); });
    ASSERT_TRUE(ada.runUntil([&] { return ada.isPlaying() && bob.isPlaying(); }, 5));
    EXPECT_TRUE(ada.session()->isFriendMatch());
    // Both have paid again, and the new purse is not yet won.
    EXPECT_EQ(coins(), together - 2 * fee);
}

TEST_F(Challenged, EachWayEndsWithBothOfThemFree) {
    using Way = std::function<void()>;
    auto matches = [](MatchClient& player, auto call) { player.speaks([&] { call(getService<MatchServiceApi>()); }); };
    // An empty hostHears means that ends is not compared, because the game that would have heard
    // it was restarted. The wait of 605 seconds is the ten minutes and a little more.
    const struct {
        const char *what, *hostHears;
        Way happens;
    } ways[] = {
        {"declined", "REJECTED_MATCH_REQUEST",
         [&] { matches(bob, [&](auto& matches) { matches.rejectMatchInvite(lobby); }); }},
        {"called off", "CANCELLED_MATCH_REQUEST", [&] { ada.speaks([&] { ada.h2h().cancelMatch(); }); }},
        {"put off, and called off then", "CANCELLED_MATCH_REQUEST",
         [&] {
             // To defer is not to decline: the invitation stays open until the host calls it off.
             matches(bob, [&](auto& matches) { matches.deferMatchInvite(lobby, "in-tournament"); });
             ada.run(1);
             EXPECT_TRUE(invitation(bob, adas)->isNew) << "they may accept it later";
             ada.speaks([&] { ada.h2h().cancelMatch(); });
         }},
        {"no friend any more", "REJECTED_MATCH_REQUEST",
         [&] {
             bob.speaks([&] { getService<FriendServiceApi>().removeFriend(adas, true); });
             ada.run(1);
             // They become friends again here, for the ways after this one need to challenge too.
             ada.asServer(
                 [&](ServerCall& call) { makeFriends(call, bobs, Friend::Source::ingame, call.server.now()); });
         }},
        {"left alone for ten minutes", "CANCELLED_MATCH_REQUEST", [&] { ada.run(605); }},
        {"the host's game is killed", "", [&] { ada.startAnew(), ada.run(3); }},
    };
    const std::int64_t before = coins();
    for (auto& [what, hostHears, happens] : ways) {
        SCOPED_TRACE(what);
        challenge();
        ASSERT_TRUE(invitation(bob, adas)) << ada.report();
        happens();
        ada.run(1);
        if (*hostHears) EXPECT_EQ(ends, hostHears);
        EXPECT_FALSE(invitation(bob, adas));
        // Nobody has accepted in any of these ways, so no fee may have been taken.
        EXPECT_EQ(coins(), before);
        ada.run(61);  // sooner the same friend may not ask again
    }
    expectTheNextOneWorks();
}

// One challenge after the other would cover the friend's home.
TEST_F(Challenged, WhoWasDeclinedAsksAgainAfterAMinute) {
    challenge();
    ASSERT_TRUE(invitation(bob, adas));
    bob.speaks([&] { getService<MatchServiceApi>().rejectMatchInvite(lobby); });
    ada.run(2);
    // Five tries of about 2.5 seconds each stay well within the minute. The host is refused each
    // time, and bob sees none of it.
    for (int tries = 0; tries < 5; ++tries) {
        challenge();
        EXPECT_FALSE(invitation(bob, adas));
        EXPECT_EQ(ends, "REJECTED_MATCH_REQUEST");
        ada.run(2);
    }
    // Counted from the last try this is still more than a minute, so the test does not depend on
    // whether a refused try starts the wait again.
    ada.run(60);
    expectTheNextOneWorks();
}

TEST_F(Challenged, CanBeTakenUpLaterAlsoByANewRunOfTheGame) {
    challenge();
    bob.speaks([&] { getService<MatchServiceApi>().deferMatchInvite(lobby, "in-tournament"); });
    std::string goesOn;
    ada.speaks([&] {
        // The host learns from this event why the guest does not come yet; the states are kept by
        // the guest's id.
        EventHub::instance()->subscribe<MatchInvitesReceivedEvent>(
            &ada.listener, [&](const MatchInvitesReceivedEvent& event) {
                for (auto& each : event.matchInvites)
                    if (const auto* does = each->gameStates.get(bobs)) goesOn = *does;
            });
    });
    ada.run(1);
    EXPECT_EQ(goesOn, "in-tournament");
    bob.startAnew();
    // The new run has to be signed in before it is asked for the invitation, which only the server
    // has kept meanwhile.
    ada.runUntil([&] { return bob.isIn() && invitation(bob, adas); }, 10);
    accept();
    // The host has not joined again: the join made before bob's restart is the one that ends in
    // "plays".
    EXPECT_EQ(ends + " " + guestEnds, "plays plays") << ada.report();
}

TEST_F(Challenged, OfTwoThatCrossTheFirstOneCounts) {
    std::string adasLobby, bobsLobby, bobEnds;
    initiate(ada, bob);
    ada.runUntil([&] { return !lobby.empty(); }, 5);
    // Both challenges report their id in lobby, and the next initiate() empties it, so each id is
    // copied first.
    adasLobby = lobby;
    bob.speaks([&] { getService<MatchServiceApi>().acceptMatchInvite(adasLobby); });  // without a look at it
    initiate(bob, ada);
    ada.runUntil([&] { return !lobby.empty(); }, 5);
    bobsLobby = lobby;
    enter(ada, adasLobby, ends), enter(bob, bobsLobby, bobEnds);
    ada.run(1);
    // Ada's lobby came first and stays open, while bob's own is refused. He then gets into the
    // match through hers.
    EXPECT_EQ(ends + " " + bobEnds, "waits REJECTED_MATCH_REQUEST");
    enter(bob, adasLobby, guestEnds);
    ada.run(1);
    EXPECT_EQ(ends + " " + guestEnds, "plays plays") << ada.report();
}

// The way is cut at each of its messages, and the game killed there.
TEST_F(Challenged, SurvivesACutAndAKilledGameAtEachMessage) {
    // Two players, two kinds of trouble and six messages make 24 runs on the same server and
    // clients. Each therefore has to end with the coins it began with, and with both players free.
    for (MatchClient* troubled : {&ada, &bob})
        for (const bool isKilled : {false, true})
            for (int message = 1; message <= 6; ++message) {
                SCOPED_TRACE((troubled == &ada ? "host, " : "guest, ") + std::string(isKilled ? "killed" : "cut") +
                             " at message " + std::to_string(message));
                const std::int64_t before = coins();
                ends = guestEnds = "waits";
                // Set before the challenge begins, so its very first message counts. The count
                // reaching 0 is also the sign, further down, that the moment to kill the game has
                // come.
                troubled->link->weather().messagesUntilCut = message;
                initiate(ada, bob);
                bool hasAccepted = false, isAway = false;
                // The condition does the players' work as well: at each look it takes the next
                // step that has become possible. The flags keep a restart or an acceptance from
                // happening twice.
                ada.runUntil(
                    [&] {
                        if (!lobby.empty() && ends == "waits" && !isAway) {
                            // Taking the id out of lobby makes the host enter once for each id.
                            const std::string id = std::exchange(lobby, "");
                            enter(ada, id, ends);
                        }
                        if (isKilled && !isAway && troubled->link->weather().messagesUntilCut == 0) {
                            isAway = true;
                            troubled->startAnew();
                        }
                        if (!hasAccepted && bob.isIn())
                            if (const auto invited = invitation(bob, adas)) {
                                hasAccepted = true;
                                bob.speaks([&] { getService<MatchServiceApi>().acceptMatchInvite(invited->id); });
                                enter(bob, invited->id, guestEnds);
                            }
                        return ada.isIn() && bob.isIn() && ada.isPlaying() && bob.isPlaying();
                    },
                    45);
                // The count may not have run out yet, as a way can need fewer messages than that.
                // Left alone, it would cut what follows.
                troubled->link->weather() = {};
                ada.runUntil([&] { return ada.isIn() && bob.isIn(); });
                const bool isPlayed = ada.isPlaying() && bob.isPlaying();
                // After a mere cut the match has to come about. After a kill it may or may not,
                // and both branches below must lead back to the same coins.
                if (!isKilled) EXPECT_TRUE(isPlayed) << ends << " " << guestEnds << ada.report();
                if (isPlayed) {
                    EXPECT_EQ(coins(), before - 2 * fee);
                    // A forfeit ends the match quickly and pays the purse to one of the two, so
                    // the sum is whole again.
                    ada.speaks([&] { ada.h2h().sendForfeitMatchAction(); });
                    ASSERT_TRUE(ada.runUntil([&] { return ada.end() && bob.end(); }, 30));
                } else {  // they give up, and try again
                    for (MatchClient* each : {&ada, &bob}) each->speaks([&] { each->h2h().cancelMatch(); });
                    ada.run(61);  // sooner the same friend may not ask again
                }
                ada.run(2);
                EXPECT_EQ(coins(), before);
                // At most the match just ended may still be there; older ones must not pile up
                // over the runs.
                EXPECT_TRUE(ada.server.shared().names<H2HMatch>().size() <= 1);
                // The next run builds on what this one has left, so after a failure it would
                // report mere consequences.
                if (HasFailure()) return;
            }
    expectTheNextOneWorks();
}

TEST_F(Challenged, ResidentsTakeThemUpAndChallengeToo) {
    // Needs at least 21 residents on the server.
    const std::string resident = allResidents(ada.server)[20].id;
    ada.asServer([&](ServerCall& call) {
        makeFriends(call, resident, Friend::Source::ingame, call.server.now());
        // The resident is told to come online, so that there is somebody to take up the challenge.
        call.server.tell(call, ResidentComesOnline{resident});
    });
    ada.speaks([&] {
        ada.h2h()
            .initiateFriendMatch(*ada.tour(), resident, {float(fee), CurrencyType::Virtual}, "online")
            .then(&ada.listener, [this](const std::string& id) { lobby = id; });
    });
    ada.run(1);
    enter(ada, lobby, ends);
    // A resident may take a while to answer; what counts is that it does so within 175 seconds.
    EXPECT_TRUE(ada.runUntil([&] { return ends == "plays"; }, 175)) << ends;
    EXPECT_TRUE(ada.session()->isFriendMatch() && ada.session()->isOpponentABot);

    bob.asServer([&](ServerCall& call) {
        makeFriends(call, resident, Friend::Source::ingame, call.server.now());
        call.server.tell(call, ResidentChallenges{resident});
    });
    const auto invited = invitation(bob, resident);
    ASSERT_TRUE(invited);
    // Bob joins with the invitation's id directly, without accepting it first.
    enter(bob, invited->id, guestEnds);
    ada.run(1);
    EXPECT_EQ(guestEnds, "plays");
}

namespace {

// The server after the game was released with other tours. It remembers what was before.
struct TourTakenOut : testing::Test {
    static constexpr int tour = 2;
    // Holds the data folder for the whole test, so that the second server finds the state that the
    // first has left.
    World shelf;
    const Folder& disk = shelf.part<DataFolder>();
    static void unlock(MatchClient& player) {
        player.asServer([](ServerCall& call) {
            auto& standing = call.player.change<User>().h2hUserData;
            standing = std::make_shared<H2HUserData>();
            // Sixty trophies in tour 1 are there to open tour 2, the one taken out later. The
            // player's former standing is replaced as a whole.
            standing->getTourEntry(1).maxTrophies = 60;
            call.sideband().h2hUserData = standing;
        });
    }
    GameServer releasedWithoutIt() const {
        Json tours = readJson(*Folder("content").read("gamedata/tours.json"));
        // Erases the key "2" from the tours and leaves the rest of the content as it is. The state
        // folder is the old one, so matches of that tour are still known there.
        tours["h2hConfig"].as<Json::Object>()->erase(std::to_string(tour));
        return GameServer({.folder = disk.inside("state"),
                           .content = contentWith(disk, {{"gamedata/tours.json", writeJson(tours)}}),
                           .made = holesOnly(disk),
                           .bundles = disk.at("bundles").string()});
    }
};

}

TEST_F(TourTakenOut, EndsItsMatchesWithoutLoss) {
    std::int64_t coins = 0;
    {
        // The block ends this server and its client before the next server opens the same state
        // folder.
        GameServer server({.folder = disk.inside("state")});
        MatchClient ada("Ada", {.server = &server});
        unlock(ada);
        coins = ada.coins();
        ada.join(tour);
        ASSERT_TRUE(ada.runUntil([&] { return ada.isPlaying(); }, 30)) << ada.report();
        ada.run(5);
        // Shows that the fee was really paid; otherwise equal coins after the restart would prove
        // nothing.
        EXPECT_LT(ada.coins(), coins);
    }
    GameServer server = releasedWithoutIt();
    MatchClient ada("Ada", {.server = &server});
    ada.run(1);
    EXPECT_EQ(ada.coins(), coins);
    // With the old match gone from the user, the player can join another, as the next lines show.
    EXPECT_FALSE(ada.user().h2hUserData->activeMatch);
    ada.join();
    EXPECT_TRUE(ada.runUntil([&] { return ada.isPlaying(); }, 30)) << ada.report();
}

// The host has taken the course out of the game, or the hole alone, so that nobody can judge what is played there.
TEST(CourseTakenOut, EndsItsMatchesWithoutLoss) {
    const std::string tours = "gamedata/tours.json", courses = "gamedata/courses.json";
    std::string played = *Folder("content").read(tours);
    // Where the tours name whisper and a digit they now name dunes and 1, so that a match is sure
    // to be on the course that disappears.
    played = std::regex_replace(played, std::regex("\\[\"whisper\", \\d"), "[\"dunes\", 1");
    // Adds a course with a single hole, numbered as asked, just before heron, whose asset it
    // borrows. The text "heron": { has to be in the file, for it marks the place.
    const auto withDunes = [&](const std::string& hole) {
        std::string known = *Folder("content").read(courses);
        return known.insert(known.find("\"heron\": {"), R"("dunes": {"id": "dunes", "asset": "heron", "abbr": "DU",
            "dateAdded": "2025-03-01T00:00:00Z", "metadata": {"name": "Dunes"}, "holeInfo": [{"hole": )" +
                                                            hole + R"(, "par": 4}]}, )");
    };
    // The first release has no changed files, so dunes is unknown. The second still has dunes, but
    // with hole 2 alone, while the old match is on hole 1. Both go back to the usual tours.
    for (const OwnServer::Files& next : {OwnServer::Files{}, {{courses, withDunes("2")}}}) {
        SCOPED_TRACE(next.empty() ? "the course" : "the hole");
        World shelf;
        // The shelf is made anew for each case, so the second does not see the state of the first.
        const Folder state = shelf.part<DataFolder>().inside("state");
        std::int64_t coins = 0;
        {
            OwnServer own({{tours, played}, {courses, withDunes("1")}}, state);
            MatchClient ada("Ada", {.server = &*own});
            coins = ada.coins();
            ada.join();
            ASSERT_TRUE(ada.runUntil([&] { return ada.isPlaying(); }, 30)) << ada.report();
            ada.run(5);
            EXPECT_LT(ada.coins(), coins);
        }
        OwnServer own(next, state);
        MatchClient ada("Ada", {.server = &*own});
        ada.run(1);
        EXPECT_EQ(ada.coins(), coins);
        EXPECT_EQ(ada.user().userMessageData->messages.size(), 1u) << "a letter tells it";
        ada.join();
        EXPECT_TRUE(ada.runUntil([&] { return ada.isPlaying(); }, 30)) << ada.report();
    }
}

TEST_F(TourTakenOut, RefusesItsChallenges) {
    // Declared outside the block, because the lobby's id has to outlast the server that gave it.
    std::string lobby, ends;
    {
        GameServer server({.folder = disk.inside("state")});
        MatchClient ada("Ada", {.server = &server}), bob("Bob", {.with = &ada});
        const std::string bobs = bob.user().id;
        ada.asServer([&](ServerCall& call) { makeFriends(call, bobs, Friend::Source::ingame, call.server.now()); });
        unlock(ada);
        ada.speaks([&] {
            ada.h2h()
                .initiateFriendMatch(*ada.tour(tour), bobs, {100, CurrencyType::Virtual}, "online")
                .then(&ada.listener, [&](const std::string& id) { lobby = id; });
        });
        // The invitation is out and unanswered when this server ends.
        ASSERT_TRUE(ada.runUntil([&] { return !lobby.empty(); }, 5));
    }
    GameServer server = releasedWithoutIt();
    MatchClient bob("Bob", {.server = &server});
    bob.speaks([&] {
        // Bob comes with the id alone, and it belongs to a lobby of the erased tour. The join has
        // to come back with a refusal instead of waiting for a match that cannot start.
        Challenged::follow(bob, bob.h2h().joinMatchByUserLobbyId(bob.tour(), lobby, CurrencyType::Virtual, false),
                           ends);
    });
    bob.run(1);
    EXPECT_EQ(ends, "INVALID_DATA");
}
