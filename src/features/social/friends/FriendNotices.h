#pragma once
#include <deque>

#include "core/services/SceneBehaviourSingleton.h"
#include "features/matches/MatchServiceApi.h"
#include "features/social/FriendServiceApi.h"
#include "models/UserSummary.h"
#include "ui/modals/NotificationController.h"
#include "ui/views/ViewData.h"
#include "ui/views/Window.h"

namespace Game {

using FriendLobbyPointer = std::shared_ptr<const FriendMatchLobby>;

// Tells the player, whatever they are doing, that a friend invites them to a match or has come online. The menu asks
// once a second whether the moment suits (MenuEntries::Notice).
class FriendNotices final : public SceneBehaviourSingleton<FriendNotices> {
public:
    // --- invitations to a match
    bool hasChallenge() const { return !challenges.empty(); }
    bool suitsChallenge() const;
    Promise<> showChallenge();
    static bool isValidMatch(const FriendLobbyPointer& lobby);  // not taken back or replaced
    static void tellThatItIsGone();
    void acceptChallengeRequest(const FriendLobbyPointer& lobby, CurrencyType currency);  // all others are declined
    void rejectChallengeRequest(const FriendLobbyPointer& lobby);
    void processChallengeLater(const FriendLobbyPointer& lobby);
    void processChallengeInvitesAgain();  // those that were put off

    // --- friends who come online
    bool hasLogin() const { return !logins.empty(); }
    bool suitsLogin() const;
    Promise<> showLogin();
    void loseLogin() { logins.pop_front(); }

    void startup();  // once the player is in the menus; friends who are online by then are no news

    void created() override;
    void destroyed() override;

private:
    std::deque<FriendLobbyPointer> challenges, putOff;
    std::deque<std::string> logins;
    std::shared_ptr<FriendLoginSubscription> friendSubscription;
};

// An invitation to a match.
struct FriendChallengeLoadData {
    FriendLobbyPointer friendMatchLobby;
    bool inGameMode = false;                // only then there is a button "later"
    std::optional<float> showForSeconds{};  // then it is put off by itself
};
inline constexpr Window<FriendChallengeLoadData> friendsChallengeModal{
    "Blueprints/Screens/Friends/FriendsChallengeModal"};

// A friend has come online.
struct FriendLoginLoadData : NotificationLoadData {
    SocialUserInfo socialUserInfo;
    UserSummary userSummary;
};
inline constexpr Window<FriendLoginLoadData> friendsNotificationModal{
    "Blueprints/Screens/Friends/FriendsNotificationModal", LayerType::Notification};

}
