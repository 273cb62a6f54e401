/*
 * Sends commands straight to a server, as clients without a game would, and checks that no call
 * takes longer than longestWait, that memory stays within bounds, and that real players keep their
 * place, their coins and their text messages. Two clocks are at work: the server's own time only
 * moves when a test calls step with a later now, so minutes pass at once, while Stopwatch takes
 * the processor time really spent by this thread. A client is known by its token, which idOf turns
 * into the id of its player.
 */
#include "HostileClients.h"

#include <malloc.h>

#include "../Switches.h"
#include "engine/world/World.h"
#include "features/battles/service/BattleCommands.h"
#include "features/replay/GameModeEvents.h"
#include "features/replay/ReplayShotData.h"
#include "features/social/FriendData.h"
#include "physics/shots/ShotDefault.h"
#include "play/ui/PreShotMessage.h"
#include "server/CommandAsked.h"

using namespace Game;

// QUESTIONS=1 prints how long each one takes at its largest, the longest first.
TEST_F(HostileClients, NoQuestionStopsTheServer) {
    Stopwatch took;
    OddQuestions questions(words());
    std::optional<HostileClient> eve;
    for (auto& command : OddQuestions::commands()) {
        // Each command is tried four times with new parameters, and the stopwatch keeps the
        // slowest. A client that was closed on the way is replaced first, or the remaining
        // commands would reach nobody.
        for (int tries = 0; tries < 4; ++tries) {
            if (!eve || !eve->isOpen) eve.emplace(server, "eve");
            const std::string parameters = questions.parameters(command, mostBytesOf(command));
            // This and the step stay outside the measurement, so that the time of the server's own
            // work is not put down to the command.
            eve->acknowledge();
            server.step(now += 1s);
            took.measure(command, [&] { eve->run(command, parameters); });
        }
    }
    if (switches::questions) took.print(OddQuestions::commands().size());
    took.expectShort();
}

// A shot that a page takes, with as much beside it as fits.
static std::string largeShot(const std::string& userId, std::size_t bytes) {
    World world;  // shots belong to one
    const World::Scope scope(world);
    ReplayShotData shot(userId, 0, 10);
    shot.startingBallId = "basic";
    shot.gameModeData = std::make_shared<H2HReplayGameModeData>();
    shot.courseConfig = ReplayCourseConfig{.courseAssetName = "heron",
                                           .courseDisplayName = "",
                                           .holeIndex = 3,
                                           .par = 3,
                                           .pin = 0,
                                           .tee = 0,
                                           .manifestId = 1};
    shot.shotSetupData = std::make_shared<ShotSetupDataModel>();
    shot.shotSetupData->shot = std::make_shared<ShotDefault>(engine::forward);
    shot.shotReplayData = std::make_shared<ShotReplayDataModel>();
    for (auto type : {SnapshotType::Live, SnapshotType::End}) {
        auto moment = std::make_shared<SnapshotData>();
        moment->type = type, moment->time = type == SnapshotType::End ? 5 : 0;
        shot.shotReplayData->snapshotAdd(moment);
    }
    shot.userActions = {std::make_shared<ShotStartedEvent>(), std::make_shared<PreShotMessageEvent>(),
                        std::make_shared<TookShotEvent>(), std::make_shared<ShotCompleteEvent>()};
    // The parts above are there to meet these two conditions. A shot that fails them could be
    // turned away, and the memory test would then have nothing to measure.
    EXPECT_TRUE(shot.isDataValid() && shot.isWhole());
    std::string text = writeJson(shot);
    // The filler goes in behind the opening brace as one more member. The 100 bytes held back are
    // for its name and for what the caller puts around the shot: with 10000 bytes allowed and 2000
    // of text, the filler has 7900 and the whole command 9931. The difference is unsigned, so
    // bytes must be at least 100 more than the text.
    text.insert(1, R"("beside":")" + std::string(bytes - text.size() - 100, 'W') + "\",");
    return text;
}

TEST_F(HostileClients, WhatGuestsKeepLeavesTheMemory) {
    constexpr int guests = 40, shots = 30;
    // Bytes in use on the heap before the first guest, so that only the growth is judged.
    const std::size_t before = mallinfo2().uordblks;
    Stopwatch took;
    std::size_t kept = 0;
    for (int guest = 0; guest < guests; ++guest) {
        const std::string token = "guest " + std::to_string(guest);
        HostileClient eve(server, token);
        letPlayAHole(token);
        const std::string shot =
            R"({"replayShotData":)" + largeShot(idOf(token), mostBytesOf("SaveReplayShotCommand")) + "}";
        const std::string round = R"({"replayGameData":{"userId":")" + idOf(token) +
                                  R"(","replayShotsData":[{}],"a":")" +
                                  std::string(mostBytesOf("SaveReplayGameToVaultCommand") - 200, 'W') + "\"}}";
        for (int i = 1; i <= shots; ++i) {
            took.measure("keeps a shot", [&] { eve.run("SaveReplayShotCommand", shot); });
            // The replays of each guest are numbered from 1, so the shot just saved in round i has
            // this id.
            const std::string id = R"({"replayId":"replay-)" + std::to_string(i) + "\"}";
            took.measure("for ever", [&] { eve.run("SaveReplayShotToVaultCommand", id); });
            eve.acknowledge();
            // An answer with an empty vaultReplayId means that the shot was not kept for ever. Of
            // the 1200 shots offered some must have been kept, or the limit on memory would be met
            // by refusing everything.
            kept += eve.last.find("vaultReplayId\":\"\"") == eve.last.npos;
        }
        for (int i = 0; i < 3; ++i)
            took.measure("keeps a round", [&] { eve.run("SaveReplayGameToVaultCommand", round); });
        eve.acknowledge();
        took.measure("the server's own work", [&] { server.step(now += 1s); });
        // The captured lines would otherwise grow with each guest and be taken for memory of the
        // server.
        log.lines.clear();
    }
    const double grown = (double(mallinfo2().uordblks) - double(before)) / (1 << 20);
    std::printf("%zu shots: %.0f MB\n", kept, grown);
    if (switches::questions) took.print(10);
    EXPECT_GT(kept, 0u);
    EXPECT_LT(grown, 400);
    took.expectShort();
}

// Each of them stays below what one client may leave unread.
TEST_F(HostileClients, ManyWhoReadNothingLeaveTheMemoryToOthers) {
    HostileClient ada(server, "ada");
    BattleUpdateLobbyMessage news;
    // Each guest is sent 6 MB and acknowledges nothing. The first 40 hold 240 MB together, which
    // is below the limit of 256 MB, so none of them may be closed. A 43rd would bring it to 258
    // MB, so fewer than 43 may be open at the end.
    news.battleId.assign(6 << 20, 'W');
    std::vector<std::unique_ptr<HostileClient>> guests;
    for (int i = 0; i < 60; ++i) {
        const std::string token = "guest " + std::to_string(i);
        guests.push_back(std::make_unique<HostileClient>(server, token));
        EXPECT_FALSE(server.attempt("news", [&] { server.player(idOf(token)).push<BattleTopic>(news); }));
        server.step(now += 50ms);
        if (i < 40) EXPECT_TRUE(guests.back()->isOpen);
    }
    const auto open = std::ranges::count_if(guests, [](auto& guest) { return guest->isOpen; });
    EXPECT_LT(open, 43) << "they hold more than 256 MB";
    EXPECT_TRUE(ada.isOpen);
}

TEST_F(HostileClients, AThousandGuestsKeepNobodyOut) {
    HostileClient ada(server, "ada");
    // Ada has played a hole and stays connected. The thousand guests do neither, and this is what
    // must keep her from being cleared away with them.
    letPlayAHole("ada");
    Stopwatch took;
    for (int i = 0; i < 1000; ++i) {
        std::optional<HostileClient> guest;
        took.measure("a guest comes", [&] { guest.emplace(server, "guest " + std::to_string(i)); });
        server.step(now += 50ms);
    }
    HostileClient bob(server, "bob");
    EXPECT_TRUE(bob.isOpen);
    EXPECT_NE(server.findPlayer(idOf("bob")), nullptr);
    EXPECT_NE(server.findPlayer(idOf("ada")), nullptr);
    // Of more than a thousand who came, fewer than 600 may be left, so the server has to forget
    // guests while others still arrive.
    EXPECT_LT(server.playerIds().size(), 600u);
    if (switches::questions) took.print(2);
    took.expectShort();
}

// She has had her first lesson, and plays her first match. All of them are there, and came later.
TEST_F(HostileClients, SixHundredGuestsLeaveANewcomerHerLesson) {
    HostileClient ada(server, "ada");
    ada.run("UpdateStageCommand", R"({"stage":"tutorialComplete"})");
    const std::string id = idOf("ada");
    std::vector<std::unique_ptr<HostileClient>> guests;
    for (int i = 0; i < 600; ++i) {
        guests.push_back(std::make_unique<HostileClient>(server, "guest " + std::to_string(i)));
        // Only 60 steps of 50 ms are made, so all guests arrive within 3 seconds. Whoever is let
        // go has to go because of the crowd and not for having been idle.
        if (i % 10 == 0) server.step(now += 50ms);
    }
    EXPECT_TRUE(ada.isOpen);
    EXPECT_EQ(idOf("ada"), id);
    EXPECT_TRUE(guests.back()->isOpen);
    // With Ada 601 have come, so at least 101 of them must have been let go, and neither she nor
    // the newest guest may be among them.
    EXPECT_LE(server.playerIds().size(), 500u);
}

// All of them have begun and are there. Who comes now finds no room, and none of them is sent away for it.
TEST_F(HostileClients, NobodyLosesABegunLessonToTheNextGuest) {
    std::vector<std::unique_ptr<HostileClient>> guests;
    std::set<std::string> begun;
    for (int i = 0; i < 500; ++i) {
        const std::string token = "guest " + std::to_string(i);
        guests.push_back(std::make_unique<HostileClient>(server, token));
        guests.back()->run("UpdateStageCommand", R"({"stage":"tutorialComplete"})");
        begun.insert(idOf(token));
    }
    // Counts by the ids noted when each guest began. A total alone would not show that somebody
    // was replaced by a newcomer.
    const auto there = [&] { return std::ranges::count_if(begun, [&](auto& id) { return server.findPlayer(id); }); };
    ASSERT_EQ(there(), 500);
    EXPECT_FALSE(HostileClient(server, "one too many").isOpen);
    EXPECT_EQ(there(), 500);
    // The last guest hangs up, and two minutes of the server's time pass in steps of a second, so
    // that his place can be given to the next one.
    guests.pop_back();
    for (int i = 0; i < 120; ++i) server.step(now += 1s);
    EXPECT_TRUE(HostileClient(server, "the next one").isOpen) << "somebody has gone meanwhile";
}

TEST_F(HostileClients, TheirTextMessagesAreNotThoseOfPlayers) {
    HostileClient ada(server, "ada");
    letPlayAHole("ada");
    // True if the latest answer reports success, which here stands for a text message that was
    // sent.
    const auto ask = [](HostileClient& who, const char* what, const std::string& number) {
        who.run(what, R"({"phoneNumber":")" + number + "\"}");
        return who.last.find(R"("success":true)") != std::string::npos;
    };
    constexpr const char *secures = "StartAccountVerificationCommand", *recovers = "StartAccountRecoveryCommand";
    // Twenty guests ask three times each, and the result says how many of these 60 were granted.
    // An empty number gives each guest a different one, where adding 10 keeps the ending at two
    // digits. The command is part of the token, so the second round is asked by other guests than
    // the first.
    const auto askAll = [&](const char* what, const std::string& number) {
        int sent = 0;
        for (int i = 0; i < 20; ++i) {
            HostileClient guest(server, what + std::to_string(i));
            for (int message = 0; message < 3; ++message)
                sent += ask(guest, what, number.empty() ? "+4930123456" + std::to_string(10 + i) : number);
        }
        return sent;
    };
    EXPECT_EQ(askAll(secures, ""), 20);
    // The guests have just reached their limit of 20, and a player who has finished a hole must
    // still get her message.
    EXPECT_TRUE(ask(ada, secures, "+492012345678"));
    // No message arrives anywhere in a test, so the code is taken from the server's data. Only
    // once this is done does the number belong to Ada and can lead back to her account.
    ada.run("CompleteAccountVerificationCommand",
            R"({"code":")" + server.player(idOf("ada")).get<PhoneCode>().code + "\"}");
    server.shared().change<PhoneNumber>("+4911111111").playerId = idOf("guest");  // one of their own
    HostileClient guest(server, "guest");
    server.shared().change<PhoneNumber>("+4911111111").playerId = idOf("guest");
    EXPECT_EQ(askAll(recovers, "+4911111111"), 20);
    // This phone is a guest like those before it, whose share is used up by now. It must be heard
    // nevertheless, because the number it names belongs to Ada.
    HostileClient newPhone(server, "ada's new phone");
    EXPECT_TRUE(ask(newPhone, recovers, "+492012345678")) << newPhone.last;
}

TEST_F(HostileClients, GuestsBringNoCoinsAtOnce) {
    HostileClient ada(server, "ada");
    letPlayAHole("ada");
    const std::int64_t before = coinsOf("ada");
    for (int i = 0; i < 3; ++i) {
        const std::string token = "guest " + std::to_string(i);
        HostileClient guest(server, token);
        // The order matters: the two have to be friends before a gift can be sent, and it has to
        // be sent before Ada can accept it.
        ada.run("SendFriendRequestCommand", R"({"friendId":")" + idOf(token) + "\"}");
        guest.run("AcceptFriendRequestCommand", R"({"friendId":")" + idOf("ada") + "\"}");
        guest.run("AcceptAndSendGiftsCommand", R"({"initialSend":true,"friendUserIds":[")" + idOf("ada") + "\"]}");
        // Shows that a gift really was on its way. Otherwise Ada's coins would also stay the same
        // if the sending had failed.
        EXPECT_NE(guest.last.find("sentGift"), std::string::npos) << guest.last;
        ada.run("AcceptAndSendGiftsCommand", R"({"initialSend":false,"friendUserIds":[")" + idOf(token) + "\"]}");
        ada.acknowledge();
    }
    EXPECT_EQ(coinsOf("ada"), before);
}

// Much about clubs is only worked out once a player is there.
TEST_F(HostileClients, AServerThatHasJustBegunIsAsQuick) {
    const std::pair<const char*, const char*> questions[] = {
        {"GetGuildLeaderboardCommand", R"({"scope":"ALL_TIME"})"},
        {"GetGuildLeaderboardEntryCommand", R"({"scope":"ALL_TIME","guildIds":["club-01"]})"},
        {"GetOpenGuildsCommand", R"({"terms":{"includeFull":true,"minimumLastSeasonDivision":"GOLD"}})"},
        {"GetGuildSummariesCommand", R"({"guildIds":["club-01","club-02","club-03","club-04","club-05"]})"},
        {"GetGuildInfoCommand", R"({"guildId":"club-01"})"}};
    Stopwatch took;
    HostileClient eve(server, "eve");
    // The first ten seconds are measured under a name for each second, so that a slow start is not
    // hidden behind the later calls and the printed list tells when it happened.
    for (int second = 0; second < 10; ++second) {
        for (auto& [command, parameters] : questions)
            took.measure(command + (" after " + std::to_string(second) + " s"), [&] { eve.run(command, parameters); });
        eve.acknowledge();
        took.measure("the server's own work", [&] { server.step(now += 1s); });
    }
    if (switches::questions) took.print(10);
    took.expectShort();
}

// A player's requests are sent whole with each change.
TEST_F(HostileClients, AHundredWhoWantToBeFriendsLeaveOneInPeace) {
    HostileClient ada(server, "ada");
    // Nobody but Ada has come so far, so the first id is hers.
    const std::string id = server.playerIds().front();
    for (int i = 0; i < 100; ++i) {
        HostileClient other(server, "other " + std::to_string(i));
        other.run("SendFriendRequestCommand", R"({"friendId":")" + id + "\"}");
    }
    // Half of the hundred requests are kept, which limits what has to be sent to her with each
    // change.
    EXPECT_EQ(server.player(id).get<FriendData>().receivedFriendRequestMessages().size(), 50u);
}

// FLOOD=3600 lets them do so for an hour of the server's clock; without it, two minutes.
TEST_F(HostileClients, AFloodLeavesTheServerAsItWas) {
    // Together they ask 50 questions a second, so the two minutes make 6000, of which the first
    // 1000 come before the memory is noted.
    constexpr int clients = 10, questionsASecond = 5;
    const char* wanted = switches::flood.text();
    const int seconds = wanted ? std::atoi(wanted) : 120;
    OddQuestions questions(words());
    const auto commands = OddQuestions::commands();
    // A fixed seed makes each run choose the same clients, commands and lengths again.
    Random random(7);
    std::vector<std::unique_ptr<HostileClient>> flood(clients);
    Stopwatch took;
    const auto ask = [&](int second) {
        took.measure("the server's own work", [&] { server.step(now += 1s); });
        for (int client = 0; client < clients; ++client) {
            auto& hostile = flood[std::size_t(client)];
            // Besides those that were closed, about one client in a hundred is replaced each
            // second. The old one is set to null first, because make_unique would otherwise open
            // the new connection while the old one is still there. The name changes every 100
            // seconds: client 3 is "hostile 3 2" from second 200 to 299, so whoever returns within
            // that time is the same guest.
            if (!hostile || !hostile->isOpen || random.unit() < 0.01f)
                hostile = nullptr,
                hostile = std::make_unique<HostileClient>(
                    server, "hostile " + std::to_string(client) + " " + std::to_string(second / 100));
            for (int i = 0; i < questionsASecond; ++i) {
                const auto& command = commands[std::size_t(random.between(0, int(commands.size())))];
                const std::string parameters = questions.parameters(command, std::size_t(random.between(100, 30'000)));
                took.measure(command, [&] { hostile->run(command, parameters); });
            }
            // In about half of the seconds a client leaves its answers unread, so that the server
            // also has to hold some back.
            if (random.unit() < 0.5f) hostile->acknowledge();
        }
    };
    for (int second = 0; second < 20; ++second) ask(second);  // what any use of the server brings along
    const std::size_t before = mallinfo2().uordblks;
    log.lines.clear();
    for (int second = 20; second < seconds; ++second) {
        ask(second);
        log.lines.clear();
    }
    // The growth is shared out among the ten clients, so the limit of 20 MB for each allows 200 MB
    // in all, however long the flood lasts.
    const double grown = (double(mallinfo2().uordblks) - double(before)) / clients / (1 << 20);
    std::printf("%d s: %.1f MB a client, and the longest calls:\n", seconds, grown);
    took.print(10);
    EXPECT_LT(grown, 20);
    took.expectShort();
}
