/*
 * Starts servers with prizes of the host's own making and lets a player collect them by touch,
 * checking both the words on the screen and what was really added. The first test earns a bag
 * through a task, the second sends letters with tickets. Each letter there starts from the balance
 * and the limit that the one before left behind, so their order matters.
 */
#include "../features/progression/MissionVisit.h"
#include "HostsFiles.h"
#include "OwnEvents.h"
#include "features/news/inbox/NewsWindows.h"
#include "ui/views/FlowManager.h"

// What a host can write into prizes, and what players get of it.
using namespace Game;

// The first task of the day pays a bag.
TEST(HostsPrizes, ABagTellsItsCardsAndPracticePinsComeOnTop) {
    // A single series with a single task, so the first active task on the phone is this one. Its
    // reward joins two practice tickets with a silver bag.
    OwnEvents host("missions.json", R"({"daily-missions": {"first": "2025-12-08T00:00:00Z", "interval": "P1D",
        "length": "P1D", "entries": [{"evenings": 1, "tasks": [{"kind": "Other", "fees": 0, "skipGems": 15,
        "reward": {"practiceTickets": 2, "attributes": {"bagType": "silver"}}}]}]}})");
    Phone ada(*host);
    const auto pins = [&] { return ada.onServer().get<User>().inventory->specialPins[SpecialPin::PRACTICE_PIN]; };
    const int before = pins();
    // A copy, so that the task stays as it was while the progress made below changes the player's
    // achievements.
    const auto task = *ada.user()->achievements->activeAchievements.begin()->second.items[0].config;
    ada.asServer([&](ServerCall& call) {
        // Does the action as often as the task asks for, which makes it ready to be claimed.
        for (int i = 0; i < task.maxProgress(); ++i) does(call, task.action);
    });
    ada.tap("missionsCard", 2);
    ada.tap("claimNext", 2);
    EXPECT_TRUE(ada.findsText("Cards: 10")) << ada.whatIsThere();
    EXPECT_EQ(pins(), before + 2);
}

// Each gift has four tickets, and the second one has room for three more.
TEST(HostsPrizes, TicketsHaveRoomUpToTheHostsLimitAndPrizesAddToIt) {
    // Puts more text right behind the first place where begin is found. Other members follow
    // there, so what is added has to end with a comma.
    const auto with = [](const char* file, std::string_view begin, const std::string& more) {
        std::string text = *Folder("content").read(file);
        return text.insert(text.find(begin) + begin.size(), more);
    };
    const char *settings = "gamedata/settings.json", *rewards = "gamedata/rewards.json",
               *letters = "events/letters.json";
    OwnServer server({{letters, "{}"},
                      {settings, with(settings, "\"settings\": {", "\"ticketCapacity\": 3,")},
                      {rewards, with(rewards, "\"rewards\": {", R"("four": {"id": "four", "sponsorshipTicketsH2H": 4},
        "room": {"id": "room", "ticketCapacity": 3, "sponsorshipTicketsH2H": 4},)")}});
    Phone ada(*server);
    // Sends one reward by letter, collects it by touch and gives back the tickets she then has.
    // The letter replaces the one before. "four" is sent twice, and its later beginning makes the
    // second one a new letter.
    const auto collects = [&](const std::string& reward, const std::string& reads) {
        server.content.write(letters, "{\"" + reward + "\": {\"first\": \"" + toText(server->now()) +
                                          "\", \"length\": \"PT2H\", \"entries\": [{\"players\": [\"" + ada.user()->id +
                                          "\"], \"header\": {\"en\": \"A gift\"}, \"rewardId\": \"" + reward +
                                          "\"}]}}");
        // Just over a minute, for the server to read the file and the letter to arrive.
        ada.rest(62);
        FlowManager::instance()->loadHyperlink("news").ifPossible();
        ada.rest(2);
        ada.drag("NewsCard", {0, -700});  // gifts lie below
        ada.tapText("news", "adminGrant-header");
        ada.tapText("common", "collect");
        while (ada.canTap("next")) ada.tap("next", 2);
        EXPECT_TRUE(ada.runUntil([&] { return ada.findsText("Match tickets: " + reads); }, 5)) << reads;
        ada.press(Key::Back), ada.rest();
        return ada.user()->globalProgress->sponsorshipTicketsH2H;
    };
    // With room for 3, one of the four tickets is lost. "room" then raises the limit to 6 before
    // its own tickets are counted: 3 and 4 make 7, so 3 are added. The last letter finds 6 of 6
    // and adds none.
    EXPECT_EQ(collects("four", "3 of 4 added. The most you can keep is 3."), 3) << ada.whatIsThere();
    EXPECT_EQ(collects("room", "3 of 4 added. The most you can keep is 6."), 6) << ada.whatIsThere();
    EXPECT_EQ(collects("four", "0 of 4 added. The most you can keep is 6."), 6) << ada.whatIsThere();
}
