#pragma once
#include <functional>

#include "engine/interface/TextField.h"
#include "features/social/FriendEvents.h"
#include "features/social/GiftServiceApi.h"
#include "features/social/ProfilePicController.h"
#include "ui/lists/ListViewController.h"
#include "ui/views/UIScreen.h"
#include "ui/views/Window.h"

namespace Game {

struct FriendCellData {
    SocialUserInfo socialUserInfo;
    bool isSelected = false;
};
struct FriendSelectorRowData {  // two to a row; the last one may stand alone
    std::shared_ptr<FriendCellData> friendLeft, friendRight;
    std::function<void()> onFriendSelected;
};

class FriendSelectorCell : public Component {
public:
    void setData(std::shared_ptr<FriendCellData> cellData, std::function<void()> onSelected);
    void handleButtonClick();
    static void describe(Fields<FriendSelectorCell>& f);

private:
    void show();
    std::shared_ptr<FriendCellData> data;
    std::function<void()> onFriendSelected;
    Ref<Label> friendName;
    Ref<ProfilePicController> profilePic;
};

class FriendSelectorRow : public ListRow<FriendSelectorRowData> {
public:
    static void describe(Fields<FriendSelectorRow>& f);

private:
    void show(const FriendSelectorRowData& row) override;
    Ref<FriendSelectorCell> friendLeft, friendRight;
};
using FriendSelectorList = ListOf<FriendSelectorRow>;

// Lets the player choose friends for a first gift: all with whom they have never exchanged one.
class FriendSelectorController : public UIScreen {
public:
    static constexpr std::size_t MAX_FRIENDS = 50;  // at once
    void onFriendFilter(const std::string& input);
    void onSelectAllToggle();
    void handleSendRequest();
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<FriendSelectorController>& f);

private:
    void loadFriends();
    void repopulateList();
    void filterFriends();
    void refreshUI();

    Map<std::string, SocialUserInfo> allFriendsSocialUserInfo;
    std::vector<std::shared_ptr<FriendCellData>> allFriendsCellData, filteredFriends;
    std::string currentFriendFilter;
    bool isLoaded = false;  // all names that can be fetched are there

    Ref<FriendSelectorList> friendList;
    Ref<Button> selectAllButton, sendRequestButton;
    Ref<TextField> inputField;
    Ref<Label> bodyText;
};
inline constexpr Window<> friendSelectorModal{"Blueprints/Modals/FriendSelector/FriendSelectorModal"};

// Says who got no gift because the friendship has ended meanwhile; nothing when all are friends.
void tellWhoIsNoFriend(const GiftResults& results);

}
