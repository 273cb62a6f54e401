#pragma once
#include "features/leaderboards/LeaderboardServiceApi.h"
#include "features/leaderboards/league/RankedList.h"
#include "ui/views/AwaitedScreen.h"
#include "ui/views/Window.h"

namespace Game {

struct FriendsListLoadData {
    int previousIndex = -1;  // the player's place before the last match, from 0; -1: it does not matter
    std::optional<std::vector<LeaderboardEntry>> entries{};  // without them they are asked for
};

// The player and friends, ranked by their trophies. Empty without friends.
class FriendsListController : public RankedList {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    int getNumEntries() const { return int(friendEntries.size()); }
    Promise<> follow();  // when the friends have changed; the list stays where it is
    static void describe(Fields<FriendsListController>& f) { f.inherit<RankedList>(); }

private:
    Promise<> ask();
    int previousIndex = -1;
    std::vector<std::string> friends;  // those asked for
    std::vector<LeaderboardEntry> friendEntries;
};

class FriendStandingsController : public UIView {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<FriendStandingsController>& f);

private:
    void showWay();  // how to find first friends, or more
    UserLeaderboardRecord userEntry;
    Ref<FriendsListController> friendsList;
    Ref<LeaderboardRow> userRow;
    Ref<Node> notConnected, inviteFriendsPrompt;
};

struct FriendsModalLoadData : AwaitedLoadData {
    int previousIndex = -1;
    std::vector<LeaderboardEntry> entries;
};
inline constexpr Window<FriendsModalLoadData> friendsModal{"Blueprints/Modals/Leaderboards/FriendsModal"};

// Opens after a match that has moved the player among friends.
class FriendsModalController : public AwaitedScreen {
public:
    static void describe(Fields<FriendsModalController>& f) { f.inherit<AwaitedScreen>(); }
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
};

}
