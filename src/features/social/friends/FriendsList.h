#pragma once
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "features/social/FriendEvents.h"
#include "features/social/ProfilePicController.h"
#include "ui/lists/ListViewController.h"
#include "ui/modals/GenericModalData.h"
#include "ui/views/UIScreen.h"

namespace Game {

class FriendsViewController;

// A friend, or somebody with whom there is an open request.
struct FriendsItemData : ListViewItemData {
    enum class Kind { ReceivedRequest, SentRequest, Friend };
    FriendsItemData(std::string userId, Kind kind) : userId(std::move(userId)), kind(kind) {}
    std::string userId;
    Kind kind{};
    bool isAsking = false;  // the server is answering a button of this row
};

class FriendsRow final : public ListViewItem<FriendsItemData> {
public:
    void Setup(std::shared_ptr<ListViewItemData> data) override;
    void UpdateImmediateData() override;
    void UpdateDirtyData() override;
    void Cleanup() override;
    void updateStatus();
    void showInvited();
    void showButtons();  // disabled while the server is asked

    void onAcceptFriendPress();
    void onDeclineFriendPress();
    void onCancelFriendPress();
    void onClickRemoveFriend();
    void onChallengeFriend();
    static void describe(Fields<FriendsRow>& f);

private:
    using Kind = FriendsItemData::Kind;
    void showFriend(const SocialUserInfo& info);
    void showSummary(const UserSummary& summary);
    void askToPart(const std::string& question, const std::string& answerText, ActionType answerType);
    FriendsViewController* screen() const;

    Ref<ProfilePicController> userProfilePicController;
    Ref<Label> userNameField, statusText, trophyText, winningsText, statsText, invitedText;
    Ref<Node> newFriendTag, onlineSign, trophiesContainer, figures;
    Ref<Node> friendRequesteeContainer, friendRequesterContainer, challengeContainer;
    Ref<Button> acceptButton, declineButton, cancelButton, challengeButton, removeButton;
    std::string friendsName;  // once it is known
    bool isCelebrity = false;
    std::optional<int> trophies;  // once they are known
    int lookup = 0;               // counts up; the answer to an older one is ignored
};
using FriendsViewList = ListViewController<FriendsItemData, FriendsRow>;

// All friends, and above them the requests that wait for an answer.
class FriendsViewController final : public UIScreen {
public:
    enum class SortType { ONLINE, DATE_ADDED };

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void beginUnload(const ViewPromise& unloadPromise) override;
    void destroyed() override;
    void onChangeSortType();
    void onChangeSortOrder();
    void onInvitePressed();
    static void describe(Fields<FriendsViewController>& f);

    // New friends stand out until the player has seen them once. Who has been seen is saved when the player leaves.
    bool noteSeen(const std::string& userId);      // true the first time
    void forgetFriend(const std::string& userId);  // so that they are new if they become friends again

private:
    void updateList();
    std::vector<std::string> sortList() const;
    void saveSeenFriends();

    Ref<FriendsViewList> list;
    Ref<Node> connectedContainer, notConnectedContainer, sortOrderUpArrow, sortOrderDownArrow, sortBar;
    Ref<Label> sortTypeLabel, countLabel, ownCode;
    SortType currentSort = SortType::ONLINE;
    bool isAscending = true, hasUnsavedSettings = false;
    std::shared_ptr<const FriendData> friendData;
};

}
