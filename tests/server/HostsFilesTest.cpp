/*
 * Tests that what a host writes into the content files reaches running games, and that mistakes in
 * those files are named and do no further harm. Most tests write a file through the HostsFiles
 * fixture, which waits out the server's minute, and then look at what Ada's and Bob's screens
 * show. Game data are read at the start of a server, so tests that change them build an OwnServer
 * and a phone for it. Where a test must watch the change arrive, or save several files at once, it
 * writes to content directly and does the waiting itself.
 */
#include "HostsFiles.h"

#include <regex>

#include "OwnServer.h"
#include "app/GameStart.h"
#include "app/ReloadManager.h"
#include "assets/AssetManager.h"
#include "engine/device/Device.h"
#include "engine/log/Log.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/equipment/ClubWindows.h"
#include "features/minigames/screens/MiniGamesScreenController.h"
#include "features/store/OpenMysteryRewards.h"
#include "features/store/PromoCodeServiceApi.h"
#include "models/User.h"
#include "net/services/server/RemoteConfiguration.h"
#include "play/input/Golfer.h"
#include "ui/views/FlowManager.h"

using namespace Game;

TEST_F(HostsFiles, AnEventIsOnTheStrip) {
    write(messages,
          fromNowOn("windy",
                    R"({"type": "EventMessageItem", "channels": ["Main Menu"], "link": "bag", "showPurgeTime": true,
        "toasterImage": "/images/news/rings.png", "header": {"en": "Windy evening"}, "description": {"en": "Hold on"}})"));
    EXPECT_TRUE(bothSee("Windy evening")) << ada->whatIsThere();
    EXPECT_FALSE(ada->textOf("timer").empty());
    ada->tap("Windy evening", 2);
    EXPECT_TRUE(ada->shows(bagInventoryScreen)) << ada->whatIsThere();
    // The event keeps its name "windy" and gets another header, so this alters an event that
    // players already have.
    write(messages, fromNowOn("windy", R"({"type": "EventMessageItem", "channels": ["Main Menu"], "link": "bag",
        "toasterImage": "/images/news/rings.png", "header": {"en": "Calm evening"}})"));
    ada->tap("home", 2);
    EXPECT_TRUE(bothSee("Calm evening")) << "a text can be mended: " << ada->textOf("titleLabel");
}

TEST_F(HostsFiles, AnOfferHasWordsOfItsOwn) {
    write(offers,
          fromNowOn("big-bag", R"({"goods": ["store.clubPack.tier-*.diamond"], "saves": 20, "tag": {"en": "Our tip"},
        "image": "/images/offers/noon.png"})"));
    ada->tap("store", 3);
    EXPECT_TRUE(ada->findsText("Our tip")) << ada->whatIsThere();
}

// The game data are read when the server starts.
TEST_F(HostsFiles, AChallengeHasAVideo) {
    // Keeps the link instead of opening it. The test shares ownership with the phone, so it can
    // read afterwards what the game asked for.
    struct Browser final : Device {
        void open(const std::string& link) override { opened = link; }
        std::string opened;
    };
    const std::string challenges = "gamedata/challenges.json", before = "\"difficultyImage\"";
    std::string text = *Folder("content").read(challenges);
    // Goes in front of the first "difficultyImage" of the file, and so into the first challenge
    // that has one. The comma at the end keeps the JSON valid.
    text.insert(text.find(before), R"("attachedVideo": "https://golf.example/sprint", )");
    OwnServer withVideo(OwnServer::Files{{challenges, text}});
    const auto browser = std::make_shared<Browser>();
    Phone phone{{.server = &*withVideo, .device = browser}};
    FlowManager::instance()->loadHyperlink("tournaments/challenge/whisper_sprint").ifPossible();
    phone.rest(3);
    phone.tap("filmButton");
    EXPECT_EQ(browser->opened, "https://golf.example/sprint") << phone.whatIsThere();
}

TEST_F(HostsFiles, ABallThatFliesLessFarSaysSo) {
    const std::string balls = replaced("gamedata/balls.json", R"("refillType": "unlimited", "powerMult": 1,)",
                                       R"("refillType": "unlimited", "powerMult": 0.97,)");
    OwnServer withSlowBall(OwnServer::Files{{"gamedata/balls.json", balls}});
    Phone phone{*withSlowBall};
    phone.play("headToHeadButton");
    phone.tap("playFlag");
    // A multiplier of 0.97 is 0.03 below 1, which is shown as -3%.
    EXPECT_TRUE(phone.runUntil([&] { return phone.findsText("-3% Power"); }, 40)) << phone.whatIsThere();
}

// What multiplies a shot is 1 where nothing is written.
TEST_F(HostsFiles, ABallFliesWithoutMultipliers) {
    // Takes out each matching pair together with the comma before it: "a": 2, "powerMult": 1, "b":
    // 3 becomes "a": 2, "b": 3. The lookahead demands the end of the number, so a 1.05 stays. For
    // the physics it also accepts white space, as the pair may be the last of its object.
    const auto without = [](const char* file, const char* multipliers) {
        return std::pair(file, std::regex_replace(*Folder("content").read(file), std::regex(multipliers), ""));
    };
    OwnServer plain(OwnServer::Files{without("gamedata/balls.json", R"(,\s*"(power|accuracyDrift)Mult": 1(?=,))"),
                                     without("gamedata/physics.json", R"(,\s*"(angle|spin)Mod": 1(?=[,\s]))")});
    Phone phone{*plain};
    phone.play("headToHeadButton");
    phone.tap("playFlag");
    ASSERT_TRUE(phone.runUntil([&] { return phone.canTap("shootButton"); }, 40)) << phone.whatIsThere();
    // This would be the text if a missing multiplier were read as 0 instead of 1.
    EXPECT_FALSE(phone.findsText("-100% Power"));
    World::Scope inHand(phone.world);
    const Golfer& golfer = *phone.world.find<Golfer>();
    EXPECT_EQ(golfer.getBallStat(BallStatType::AccuracyDriftMult), 1);
    EXPECT_EQ(golfer.shotSetupData->shotParameters.angleMod, 1);
}

// The wallet tells of coins and gems; all else is opened before the player's eyes.
TEST_F(HostsFiles, AGiftShowsWhatItIs) {
    World::Scope inHand(ada->world);
    const std::pair<const char*, std::string> gifts[] = {
        {"balls_dewdrop", "Dewdrop"}, {"pins_compass", "Compass"}, {"tickets_tournament", "Tournament tickets"}};
    for (auto& [reward, shown] : gifts) {
        SCOPED_TRACE(reward);
        // Each turn replaces the letter of the turn before and gives it a new name, so that Ada
        // gets three separate letters. The list of players holds her id alone.
        write(letters, fromNowOn(reward, R"({"players": [")" + ada->user()->id +
                                             R"("], "header": {"en": "Thank you"}, "rewardId": ")" + reward + "\"}"));
        FlowManager::instance()->loadHyperlink("news").ifPossible();
        ada->tapText("news", "adminGrant-header");
        ada->tapText("common", "collect");
        ASSERT_TRUE(ada->shows(openMysteryRewardsModal)) << ada->whatIsThere();
        ada->tap("next", 3);
        EXPECT_EQ(ada->textOf("title"), shown);
        while (ada->canTap("next")) ada->tap("next", 2);
        // The loop above has tapped through whatever was left to open. A collected letter must not
        // be offered again.
        EXPECT_FALSE(ada->shows("news", "adminGrant-header"));
    }
}

TEST_F(HostsFiles, NothingAnnouncesATournamentThatWasCalledOff) {
    write(messages, fromNowOn("hub", R"({"type": "EventMessageItem", "channels": ["Tournament Hub"], "linkedId": "cup",
        "imageURL": "/images/tournaments/cup.png", "header": {"en": "The cup has begun"}})"));
    ada->play("TournamentWidget");
    EXPECT_TRUE(ada->findsText("The cup has begun")) << ada->whatIsThere();
    const std::string cup = "\"cup\": {";
    // The pair goes right behind the opening brace of the cup. The message file stays as it was,
    // so the announcement can vanish only because of the tournament it is linked to.
    write(tournaments, replaced(tournaments, cup, cup + R"("calledOff": ["2026-04-27T06:00:00Z"], )"));
    EXPECT_FALSE(ada->findsText("The cup has begun"));
}

TEST_F(HostsFiles, AChatIsClosedAndOpened) {
    // The gems are set on the server's side, so Ada's game starts anew before she founds the club.
    ada->asServer([](ServerCall& call) { call.player.change<User>().globalProgress->premium = 100; });
    ada->startAnew();
    std::string club;
    // runUntil asks this again and again, but exchange lets the request out on the first pass
    // alone. The later passes wait until the answer has filled in the id, which Bob needs for
    // joining.
    ada->runUntil([&, asked = false]() mutable {
        if (!std::exchange(asked, true))
            getService<GuildServiceApi>()
                .createGuild({.name = "Quiet Nine", .joinMode = GuildJoinMode::PUBLIC, .minimumJoinDivisionId = 1})
                .then(detached([&club](const std::string& id) { club = id; }))
                .ifPossible();
        return !club.empty();
    });
    bob->runUntil([&, asked = false]() mutable {
        if (!std::exchange(asked, true)) getService<GuildServiceApi>().joinGuild(club).ifPossible();
        return bob->user()->guildUserData && bob->user()->guildUserData->activeGuild == club;
    });
    for (Phone* phone : both()) {
        phone->tap("clubs", 2);
        // The welcome page and the dialog may or may not come up, so each is tapped only if it is
        // there.
        if (phone->shows("guilds", "get-started")) phone->tapText("guilds", "get-started");
        phone->tapText("guilds", "tab-chat");
        if (phone->canTap("positiveButton")) phone->tap("positiveButton");
    }
    const auto say = [](Phone& phone, const std::string& text) {
        phone.write("inputField", text);
        phone.press(Key::Enter);
    };
    say(*ada, "Hello Bob");
    EXPECT_TRUE(bothSee("Hello Bob", 5)) << bob->whatIsThere();

    // The setting is a string that itself holds a JSON list, hence the escaped quotes.
    write(remote, R"({"chatChannelsDisabled": {"stringVal": "[\"guilds\"]"}})");
    EXPECT_TRUE(bothSee("chat", "message.unavailable", 5)) << bob->whatIsThere();
    // Bob writes while the chat is closed. Ada must see neither his new line nor the older one of
    // her own.
    say(*bob, "Hello Ada");
    EXPECT_FALSE(ada->findsText("Hello Bob") || ada->findsText("Hello Ada"));

    write(remote, "{}");
    // The line from before the closing comes back, so closing a chat hides what was said and does
    // not delete it.
    EXPECT_TRUE(bothSee("Hello Bob", 5)) << "it is open again: " << bob->whatIsThere();
    write(remote, R"({"chatAlphaNumericOnly": {"boolVal": true}})");
    // With words beside it, an emoji does not stop the message. The next one consists of nothing
    // else and is refused with a notice to Bob.
    say(*bob, "Hello again \U0001F600");
    EXPECT_TRUE(bothSee("Hello again", 5)) << ada->whatIsThere();
    say(*bob, "\U0001F600");
    EXPECT_TRUE(bob->shows("chat", "message.no-emojis")) << bob->whatIsThere();
}

TEST_F(HostsFiles, AMiniGameRests) {
    const std::string days = *Folder("content").read(miniGolf);
    const auto rests = [&](const char* game) { return ada->textOf(game).find("Open again in") != std::string::npos; };
    ada->play("MiniGamesCard");
    EXPECT_FALSE(rests("miniGolf")) << ada->textOf("miniGolf");
    const std::string pause = fromNowOn("pause", "{}");
    // Joins two JSON objects by text: the pause without its last brace, a comma, and the real days
    // without their first brace. {"pause": {...}} and {"x": 1} become {"pause": {...},"x": 1}. The
    // days must hold at least one entry, or the comma would be left hanging.
    write(miniGolf, pause.substr(0, pause.size() - 1) + "," + days.substr(days.find('{') + 1));
    EXPECT_TRUE(rests("miniGolf")) << ada->textOf("miniGolf");
    EXPECT_FALSE(rests("luckyShot"));
    ada->tap("playButton", 5);
    EXPECT_TRUE(ada->shows(miniGamesScreen)) << "nobody can play it: " << ada->whatIsThere();
    write(miniGolf, days);
    EXPECT_FALSE(rests("miniGolf")) << ada->textOf("miniGolf");
}

TEST_F(HostsFiles, AMiniGameIsClosedToOnePlayer) {
    const std::string days = *Folder("content").read(miniGolf);
    for (Phone* phone : both()) phone->play("MiniGamesCard");
    const auto isClosed = [](Phone& phone) {
        return phone.textOf("miniGolf").find("Closed to you") != std::string::npos;
    };
    // The same pause as for everybody, but its entry lists Ada's id. Bob's phone shows that the
    // others can go on playing.
    const std::string pause = fromNowOn("pause-ada", R"({"players": [")" + ada->user()->id + R"("]})");
    write(miniGolf, pause.substr(0, pause.size() - 1) + "," + days.substr(days.find('{') + 1));
    EXPECT_TRUE(isClosed(*ada)) << ada->textOf("miniGolf");
    EXPECT_FALSE(isClosed(*bob)) << bob->textOf("miniGolf");
    write(miniGolf, days);
    EXPECT_FALSE(isClosed(*ada)) << ada->textOf("miniGolf");
}

// It is open to those who have used the code, and nobody else hears of its end.
TEST_F(HostsFiles, WhoseCodeHasOpenedATournamentHearsThatItCloses) {
    std::string byCode = replaced(tournaments, R"("vale-four": {)", R"("first-light": {)");
    const std::string config = R"("config": {)";
    // Searches for "config" from the renamed tournament onwards, since the first one in the file
    // may belong to another. The rule goes in right behind the brace, with a comma for what
    // follows.
    byCode.insert(byCode.find(config, byCode.find("first-light")) + config.size(),
                  R"("entryRequirements": [{"type": "PromoCodeRule"}],)");
    // The fixture starts without codes. The real ones have to be in place before Ada redeems hers.
    write(codes, *Folder("content").read(codes));
    write(tournaments, byCode);
    {
        World::Scope inHand(ada->world);
        getService<PromoCodeServiceApi>().redeemPromoCode("FIRSTLIGHT").ifPossible();
    }
    ada->rest(2);
    // Not the fixture's write, which would let its 62 seconds pass unobserved. Here both phones
    // are watched from the moment of saving, and 70 seconds cover the server's minute.
    content.write(tournaments, *Folder("content").read(tournaments));
    bool isBobTold = false;
    EXPECT_TRUE(ada->runUntil(
        [&] {
            // Remembers a notice that Bob may have seen on any pass, even if it is gone by the
            // end. He is asked before Ada, so the last pass counts as well.
            isBobTold |= bob->shows("tournaments", "complete");
            return ada->shows("tournaments", "complete");
        },
        70))
        << ada->whatIsThere();
    EXPECT_FALSE(isBobTold);
}

// On a host's own server nearly all are newcomers.
TEST_F(HostsFiles, AWindowForAllReachesNewcomersToo) {
    Phone eve{{.with = &*ada, .player = Phone::Player::HasLearned}};
    write(messages, fromNowOn("party", R"({"type": "MOTDMessageItem", "channels": ["Main Menu"], "cooldownInMin": 60,
        "header": {"en": "We meet on Sunday"}, "body": {"en": "All of us."}})"));
    const auto comesHomeTo = [](Phone& phone, const char* text) {
        phone.startAnew();
        return phone.runUntil([&] { return phone.findsText(text); }, 8);
    };
    EXPECT_TRUE(comesHomeTo(eve, "We meet on Sunday")) << eve.whatIsThere();
    // Replaces the party, so Eve now has a message of another type. This one is held back from a
    // newcomer, while the window before it was not.
    write(messages, fromNowOn("tip", R"({"type": "TipMessageItem", "channels": ["Main Menu"], "cooldownInMin": 60,
        "header": {"en": "Mind the wind"}, "body": {"en": "It turns."}})"));
    EXPECT_FALSE(comesHomeTo(eve, "Mind the wind")) << "she has something else to learn first";
}

TEST_F(HostsFiles, OldVersionsAreRefused) {
    for (auto& [setting, title] :
         {std::pair{"leastVersion", "forcedupdate-title"}, {"leastVersionServed", "versionNoLongerSupported"}}) {
        // Each turn overwrites the file, so the second title cannot come from the first setting.
        write(remote, std::string("{\"") + setting + R"(": {"stringVal": "4.8"}})");
        {
            World::Scope inHand(ada->world);
            // This only asks for the reload. It happens in the frames that the rest below lets
            // pass.
            ReloadManager::reloadNextFrame("a test");
        }
        ada->rest(5);
        EXPECT_TRUE(ada->shows("system", title)) << ada->whatIsThere();
    }
}

TEST_F(HostsFiles, AChangedTextReachesWhoIsPlaying) {
    write(texts, withOtherPlayButton());
    EXPECT_TRUE(bothSee("Tee off", 5)) << ada->whatIsThere();
}

// The files are saved while Bob's phone lies in his pocket. His game goes on afterwards, without a new login.
TEST_F(HostsFiles, WhatIsNewReachesWhoWasAwayForAMoment) {
    const auto release = [&] {
        World::Scope inHand(bob->world);
        return AssetManager::instance()->getManifestId();
    };
    const int releaseBefore = release();
    putAside(*bob, true);
    ada->rest(5);
    // Three files are saved without a wait; the fourth goes through write, whose wait serves them
    // all. Bob's game is paused throughout and has to catch up when it goes on.
    content.write("pictures/Blueprints/GolfBalls/evening_1/Images/ball.png", "a ball");
    content.write(tournaments, replaced(tournaments, "The Heron Nine", "Nine by moonlight"));
    content.write(texts, withOtherPlayButton());
    write(offers, fromNowOn("big-bag", R"({"goods": ["store.clubPack.tier-*.diamond"], "tag": {"en": "Our tip"},
        "image": "/images/offers/noon.png"})"));
    ada->rest(62);  // what is packed has to be left alone for a minute
    putAside(*bob, false);
    ada->rest(5);
    EXPECT_TRUE(bob->findsText("Tee off")) << bob->whatIsThere();
    // Another manifest id means that the new picture has reached Bob's game as well.
    EXPECT_NE(release(), releaseBefore);
    bob->tap("store", 3);
    EXPECT_TRUE(bob->findsText("Our tip")) << bob->whatIsThere();
    bob->tap("backButton", 2);
    bob->play("TournamentWidget");
    EXPECT_TRUE(bob->findsText("The Heron Nine")) << "it has begun, and keeps its name: " << bob->whatIsThere();
}

TEST_F(HostsFiles, AMistakeIsNamedAndTakesNothingElseAway) {
    LogCapture log;
    content.write(
        remote,
        "{\n\"chatChannelsDisabled\": {\"stringVal\": \"guilds\"},\n\"allowBackQiut\": {\"boolVal\": false},\n"
        "\"allowBackQuit\": {\"boolVal\": false}}");
    ada->startAnew();  // before the server looks at its files by itself
    ada->rest(62);
    // The file is read for Ada's start and again in the minute after it, yet the mistake is to be
    // logged once.
    EXPECT_EQ(log.count("remote.json:2: "), 1);
    EXPECT_EQ(log.count("remote.json:3: there is no setting allowBackQiut"), 1);
    EXPECT_EQ(remoteConfiguration(*server).size(), 1u);
    write(messages, fromNowOn("gift", R"({"type": "RewardMessageItem", "rewardId": "coin"})"));
    EXPECT_EQ(log.count("there is no reward coin"), 1) << "two pages read this file";
}

TEST_F(HostsFiles, ASlipLetsNobodyGoWhoIsHeld) {
    const auto loaded = [&] {
        World::Scope inHand(ada->world);
        return AssetManager::instance()->getManifestId();
    };
    const int before = loaded();
    write(release, R"({"isHeld": true})");
    // Something new has to be waiting, or an unchanged id would prove nothing about the hold.
    write("pictures/Blueprints/GolfBalls/evening_1/Images/ball.png", "a ball");
    ada->rest(62);
    // A value that is no JSON, one of the wrong type, a misspelt name and a file cut short: after
    // each, the last valid word, "held", has to go on counting. Ada starts anew each time, so that
    // her game asks afresh.
    for (const char* slip : {R"({"isHeld": ture})", R"({"isHeld": "no"})", R"({"isHled": false})", "{"}) {
        write(release, slip);
        ada->startAnew();
        EXPECT_EQ(loaded(), before) << slip;
    }
    write(release, R"({"isHeld": false})");
    // No picture has been written since the hold, so the higher id comes from the one that was
    // kept back.
    EXPECT_GT(loaded(), before);
}

TEST(NewContent, ReachesAGameThatRuns) {
    StartServer server;
    GameStart start(server, server.disk.part<DataFolder>().at("player"));
    start.begin();
    ASSERT_TRUE(start.reachesTheMenu());
    // Taken once the menu is there, so that the loading at the start does not count as the change.
    // The 200 seconds leave room for the server to notice the new hole and to pack it.
    const int before = AssetManager::instance()->getManifestId();
    server.addHole("heron", 5);
    EXPECT_TRUE(start.runUntil([&] { return AssetManager::instance()->getManifestId() != before; }, 200));
}
