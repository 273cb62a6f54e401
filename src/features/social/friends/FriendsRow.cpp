#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/social/FriendServiceApi.h"
#include "features/social/UserInfoManager.h"
#include "features/social/friends/ChallengeFriend.h"
#include "features/social/friends/FriendsList.h"
#include "models/GameDataServiceApi.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<FriendsRow> friendsRowClass("FriendsRow");
static const ComponentClass<FriendsViewList> friendsListClass("FriendsViewList");

void FriendsRow::describe(Fields<FriendsRow>& f) {
    using Row = FriendsRow;
    f("userProfilePicController", &Row::userProfilePicController), f("userNameField", &Row::userNameField);
    f("statusText", &Row::statusText), f("trophyText", &Row::trophyText), f("winningsText", &Row::winningsText);
    f("statsText", &Row::statsText), f("newFriendTag", &Row::newFriendTag), f("onlineSign", &Row::onlineSign);
    f("trophiesContainer", &Row::trophiesContainer), f("figures", &Row::figures);
    f("friendRequesteeContainer", &Row::friendRequesteeContainer);
    f("friendRequesterContainer", &Row::friendRequesterContainer), f("challengeContainer", &Row::challengeContainer);
    f("acceptButton", &Row::acceptButton), f("declineButton", &Row::declineButton);
    f("cancelButton", &Row::cancelButton), f("challengeButton", &Row::challengeButton);
    f("removeButton", &Row::removeButton);
    f.method("onAcceptFriendPress", &Row::onAcceptFriendPress);
    f.method("onDeclineFriendPress", &Row::onDeclineFriendPress);
    f.method("onCancelFriendPress", &Row::onCancelFriendPress);
    f.method("onClickRemoveFriend", &Row::onClickRemoveFriend);
    f.method("onChallengeFriend", &Row::onChallengeFriend);
}

FriendsViewController* FriendsRow::screen() const { return node().findAbove<FriendsViewController>(); }

// --- what it shows

void FriendsRow::Setup(std::shared_ptr<ListViewItemData> data) {
    ListViewItem::Setup(std::move(data));
    updateStatus();
}
void FriendsRow::Cleanup() {
    ++lookup;
    userProfilePicController->reset();
    ListViewItem::Cleanup();
}

void FriendsRow::UpdateImmediateData() {
    const bool isFriend = data()->kind == Kind::Friend;
    ++lookup;
    friendsName.clear();
    isCelebrity = false;
    userNameField->setText(translate("common", "retrieving"));
    userProfilePicController->reset();
    trophyText->setText("…"), winningsText->setText("…");
    trophiesContainer->setActive(true), newFriendTag->setActive(false);
    figures->setActive(isFriend);
    const auto user = getService<UserServiceApi>().getUser();
    const auto* stats = user && user->friendChallenge ? user->friendChallenge->stats.get(data()->userId) : nullptr;
    statsText->setText(stats ? std::to_string(stats->wins) + " – " + std::to_string(stats->losses) : "0 – 0");
    friendRequesteeContainer->setActive(data()->kind == Kind::ReceivedRequest);
    friendRequesterContainer->setActive(data()->kind == Kind::SentRequest);
    challengeContainer->setActive(isFriend);
    showButtons();
    updateStatus();
}

void FriendsRow::UpdateDirtyData() {
    const std::string id = data()->userId;
    const int mine = ++lookup;
    auto isStillAsked = [this, mine] { return data() && lookup == mine; };
    if (data()->kind == Kind::Friend)
        if (auto* view = screen()) newFriendTag->setActive(view->isNewFriend(id));
    auto name =
        UserInfoManager::instance()->getSocialUserInfoData(id).then(this, [=, this](const SocialUserInfo& info) {
            if (isStillAsked()) showFriend(info);
        });
    auto summary = getService<UserServiceApi>().getUserSummary(id).then(this, [=, this](const UserSummary& found) {
        if (isStillAsked()) showSummary(found);
    });
    for (auto& each : {name, summary}) each.ifPossible().then(this, [this] { OnUpdateComplete(); });
}

void FriendsRow::showFriend(const SocialUserInfo& info) {
    friendsName = info.name;
    isCelebrity = info.celebrity;
    userNameField->setText(info.name);
    userProfilePicController->setUserAndImage(info).ifPossible();
    if (isCelebrity) trophiesContainer->setActive(false);
    showButtons();
}

void FriendsRow::showSummary(const UserSummary& summary) {
    trophyText->setText(toText(summary.totalTrophies(), NumberFormat::Thousands));
    winningsText->setText(summary.globalProgress ? formatCurrenyAmount(summary.globalProgress->virtualCoins) : "…");
}

void FriendsRow::showButtons() {
    const bool isFree = !data()->isAsking;
    for (auto* button : {&acceptButton, &declineButton, &cancelButton, &removeButton})
        (*button)->setInteractable(isFree);
    challengeButton->setInteractable(isFree && !isCelebrity);
}

// Where somebody is, only his friends know.
void FriendsRow::updateStatus() {
    if (!data()) return;
    const bool isFriend = data()->kind == Kind::Friend;
    const PresenceInfo* presence =
        isFriend ? getService<FriendServiceApi>().getCurrentPresenceInfos().get(data()->userId) : nullptr;
    const bool isOnline = presence && presence->connected;
    onlineSign->setActive(isOnline);
    if (!isFriend)
        statusText->setText(
            translate("friends", data()->kind == Kind::ReceivedRequest ? "status-requestee" : "status-requester"));
    else if (isOnline)
        statusText->setText(translate("common", "online"));
    else if (presence && presence->lastSeen != Instant())
        statusText->setText(translate(
            "friends", "last-seen",
            {{"value", TimeUtilFormatter::timeElapsedFormatFriends(TimeUtil::gameTimeNow() - presence->lastSeen)}}));
    else
        statusText->setText(translate("friends", "offline"));
}

// --- what can be done

void FriendsRow::ask(const Promise<>& answer, std::function<void()> then) {
    const auto record = sharedData();
    record->isAsking = true;
    showButtons();
    answer.then(this, [this, record, then] {
        record->isAsking = false;
        if (data() == record.get()) showButtons();
        if (then) then();
    });
}

void FriendsRow::onAcceptFriendPress() {
    auto& friends = getService<FriendServiceApi>();
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    if (gameData && gameData->friendConfig && int(friends.getFriends().size()) >= gameData->friendConfig->maxFriends) {
        UIManager::instance()->openGenericPopup(translate("common", "alert"), translate("friends", "max-friends"));
        return;
    }
    ask(friends.acceptFriendRequest(data()->userId));
}

// A question whose quiet second answer asks whether he is to be blocked.
static void askAbout(FriendsRow& row, const char* question, const std::string& name, const char* answer,
                     const std::string& answerText, std::function<void()> confirmed, std::function<void()> block) {
    auto modal =
        std::make_shared<GenericModalData>(translate("friends", std::string(question) + "-header", {{"user", name}}),
                                           translate("friends", std::string(question) + "-message", {{"user", name}}),
                                           true, SoundClipTypes::popupEnter, true);
    modal->addButton(answer, answerText);
    modal->addButton("BLOCK", translate("friends", "block-button"), ActionType::REJECT, std::move(block));
    UIManager::instance()->openGenericPopup(modal).then(
        &row, [answer = std::string(answer), confirmed](const std::optional<std::string>& given) {
            if (given == answer) confirmed();
        });
}

void FriendsRow::onDeclineFriendPress() {
    if (friendsName.empty()) return;
    const auto record = sharedData();
    askAbout(
        *this, "decline", friendsName, "DECLINE", translate("common", "decline"),
        [this, record] {
            if (data() == record.get()) ask(getService<FriendServiceApi>().declineFriendRequest(record->userId, false));
        },
        [this] { onBlockUser(); });
}

void FriendsRow::onCancelFriendPress() {
    const auto record = sharedData();
    auto question = std::make_shared<GenericModalData>(translate("friends", "cancel-header"),
                                                       translate("friends", "cancel-verification"), true);
    question->addButton("YES", translate("common", "yes"));
    question->addButton("NO", translate("common", "no"), ActionType::REJECT);
    UIManager::instance()->openGenericPopup(question).then(
        this, [this, record](const std::optional<std::string>& answer) {
            if (answer == "YES" && data() == record.get())
                ask(getService<FriendServiceApi>().cancelFriendRequest(record->userId));
        });
}

void FriendsRow::onClickRemoveFriend() {
    if (friendsName.empty()) return;
    const auto record = sharedData();
    auto* view = screen();
    askAbout(
        *this, "remove", friendsName, "REMOVE", translate("friends", "remove-button"),
        [this, record, view = Ref<FriendsViewController>(view)] {
            if (data() != record.get()) return;
            ask(getService<FriendServiceApi>().removeFriend(record->userId, false), [view, id = record->userId] {
                if (view) view->forgetFriend(id);
            });
        },
        [this] { onBlockUser(); });
}

void FriendsRow::onBlockUser() {
    const auto record = sharedData();
    auto question =
        std::make_shared<GenericModalData>(translate("friends", "block-header", {{"user", friendsName}}),
                                           translate("friends", "block-message", {{"user", friendsName}}), true);
    question->addButton("YES", translate("common", "yes"));
    question->addButton("NO", translate("common", "no"), ActionType::REJECT);
    UIManager::instance()->openGenericPopup(question).then(
        this, [this, record, view = Ref<FriendsViewController>(screen())](const std::optional<std::string>& answer) {
            if (answer != "YES" || data() != record.get()) return;
            auto& friends = getService<FriendServiceApi>();
            ask(record->kind == Kind::ReceivedRequest ? friends.declineFriendRequest(record->userId, true)
                                                      : friends.removeFriend(record->userId, true),
                [view, id = record->userId] {
                    if (view) view->forgetFriend(id);
                });
        });
}

void FriendsRow::onChallengeFriend() {
    if (friendsName.empty()) return;
    const std::string id = data()->userId, name = friendsName;
    const PresenceInfo* presence = getService<FriendServiceApi>().getCurrentPresenceInfos().get(id);
    if (presence && presence->connected) return void(challengeFriend(id, name, true));
    auto question = std::make_shared<GenericModalData>(
        translate("common", "areyousure"), translate("friends", "confirm-play.friend-not-online", {{"user", name}}),
        true);
    question->addButton("YES", translate("common", "yes"));
    question->addButton("NO", translate("common", "no"), ActionType::REJECT);
    UIManager::instance()->openGenericPopup(question).then(UIManager::instance(),
                                                           [id, name](const std::optional<std::string>& answer) {
                                                               if (answer == "YES") challengeFriend(id, name, false);
                                                           });
}

}
