#pragma once
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "features/h2h/H2HServiceApi.h"
#include "features/matches/MatchServiceApi.h"
#include "features/social/FriendWindows.h"
#include "features/social/ProfilePicController.h"
#include "ui/views/UIScreen.h"

namespace Game {

// Shows one of the two players.
class FriendsLobbyPlayer final : public Component {
public:
    Ref<ProfilePicController> picture;
    Ref<Label> nameText, status, cost;

    void show(const SocialUserInfo& info, const std::string& where);
    static void describe(Fields<FriendsLobbyPlayer>& f);
};

// The lobby where two friends meet before their match. The one who has invited waits here for the other.
class FriendsLobbyController final : public UIScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    void didShow() override;
    Promise<> onBackButton() override;
    void onCancel();
    static void describe(Fields<FriendsLobbyController>& f);

private:
    // Only `Waiting` can be called off. The server's answer decides how it goes on.
    enum class State { Waiting, CallingOff, Accepted, Left };

    int costOf(const SocialUserInfo& info) const;
    void showNextCourses();
    void showWhatFriendDoes(const UserLobbies& lobbies);
    void follow(const std::string& matchId);
    void showAccepted();
    void checkMatchStartReady();
    void handleFailure(const Failure& failure);
    void transitionOut();
    void tellResult(const char* status) const;

    FriendsLobbyLoadData loadData;
    H2HServiceApi* h2hService = nullptr;
    SocialUserInfo socialUserInfo, opponentSocialUserInfo;
    std::vector<std::string> courseNames;
    std::size_t courseIndex = 0;
    Instant initialJoinTime{};
    State state = State::Waiting;
    bool matchStarted = false, animationsComplete = false, goesBack = false;

    Ref<FriendsLobbyPlayer> user, opponent;
    Ref<Label> statusLabel, prizeValue, tourLabel, coursesLabel, statsText;
    Ref<Node> prizePart;
    Ref<WebImage> tourLogo;
    Ref<Button> cancelButton;
};

}
