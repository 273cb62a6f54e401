/*
 * Measures the friends screen of a player with 200 friends: the time until its list shows, what
 * scrolling adds to a frame, and how many commands of two kinds reached the server. The ids come
 * from a server that is gone before the player's own game starts. Everything after that runs in
 * one game, so the counts at the end cover all the steps before them.
 */
#include "PlayerAtHome.h"
#include "features/social/FriendWindows.h"
#include "features/social/friends/FriendsList.h"
#include "features/social/server/Residents.h"
#include "models/User.h"
#include "ui/views/FlowManager.h"

using namespace Game;

namespace {

constexpr int friends = 200;

// Two hundred friends: their list opens within 300 ms, and scrolling through them costs less than 1 ms a frame.
Bench friendsBench("friends", [] {
    std::vector<std::string> ids;  // the same on every server
    {
        GameServer another;
        // The index is not checked, so there must be at least 200 residents.
        for (int i = 0; i < friends; ++i) ids.push_back(allResidents(another)[std::size_t(i)].id);
    }
    PlayerAtHome player(PlayerAtHome::Picture::None, [&ids](ServerPlayer& atServer) {
        FriendData& data = atServer.change<FriendData>();
        for (auto& id : ids) data.friends[id] = Friend{.source = Friend::Source::ingame, .friendId = id};
    });
    // Looks the list up anew at each call and gives null until one has data. The waiting loop
    // below therefore tests for null before it asks whether the screen is showing.
    const auto list = [&player]() -> FriendsViewList* {
        for (auto* each : player.world.findAll<FriendsViewList>())
            if (!each->getData().empty()) return each;
        return nullptr;
    };

    const int savedBefore = player.server.timesApplied("UpdateClientSettingsCommand");
    const double tapped = player.world.time.real;
    FlowManager::instance()->loadFrontEndScreen(friendsScreen);
    while (!list() || !list()->node().findAbove<UIScreen>()->isShowing) player.frame();
    report("friends.list_opens", (player.world.time.real - tapped) * 1000, "ms");

    player.frames(60);
    constexpr int frames = 240;
    const auto average = [&](const std::function<void(int)>& step) {
        double all = 0;
        // The step comes before the frame, so the frame has to deal with the new scroll position.
        for (int i = 0; i < frames; ++i) step(i), all += player.frame();
        return all / frames * 1000;
    };
    const double resting = average([](int) {});
    constexpr float unitsAFrame = 60;  // a quick finger
    const double scrolling =
        average([&](int i) { list()->verticalScrollTo(unitsAFrame * float(i), Scrolling::AtOnce); });
    // The difference is what scrolling alone adds: 2.4 ms against 1.9 ms at rest gives 0.5. Noise
    // can make it negative.
    report("friends.scrolling_takes", scrolling - resting, "ms a frame");

    player.frames(120);
    report("friends.asked_for_names", player.server.timesApplied("GetSocialUserInfoCommand"), "times");
    FlowManager::instance()->loadFrontEndScreen(mainMenuScreen);
    player.frames(60);
    report("friends.settings_saved", player.server.timesApplied("UpdateClientSettingsCommand") - savedBefore, "times");
});

}
