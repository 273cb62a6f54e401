/*
 * Fills one row of the friends list, for a friend or for a received or sent request, and carries
 * out its buttons. Placeholders go in first; name and trophies then arrive from two separate
 * lookups, and a shared counter discards answers meant for a player the row no longer shows.
 * Button presses work on the record instead of the row: the record holds the flag that blocks the
 * buttons while the server is asked, and whichever row shows it at that moment is refreshed.
 */
#include "account/UserServiceApi.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/social/FriendLimits.h"
#include "features/social/UserInfoManager.h"
#include "features/social/friends/ChallengeFriend.h"
#include "features/social/friends/FriendsList.h"
#include "ui/modals/TellFailure.h"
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
    f("invitedText", &Row::invitedText);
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

// The result can be null when no such screen lies above the row, so callers test it before use.
FriendsViewController* FriendsRow::screen() const { return node().findAbove<FriendsViewController>(); }

// --- what it shows

void FriendsRow::Setup(std::shared_ptr<ListViewItemData> data) {
    ListViewItem::Setup(std::move(data));
    updateStatus();
}
// Raising the counter makes lookups still under way fail their check, so a late answer cannot
// write into an emptied row.
void FriendsRow::Cleanup() {
    ++lookup;
    userProfilePicController->reset();
    ListViewItem::Cleanup();
}

// Brings the row into a neutral state from the record alone, without waiting for the server. The
// previous player's name, celebrity flag and trophies must go, since the dialogs, the buttons and
// the invitation text read them.
void FriendsRow::UpdateImmediateData() {
    const bool isFriend = data()->kind == Kind::Friend;
    ++lookup;
    friendsName.clear();
    isCelebrity = false;
    trophies.reset();
    userNameField->setText(translate("common", "retrieving"));
    userProfilePicController->reset();
    trophyText->setText("…"), winningsText->setText("…");
    trophiesContainer->setActive(true), newFriendTag->setActive(false);
    // The trophies were reset above, so this hides the invitation text and shows the figures if
    // the record is a friend.
    showInvited();
    statsText->setText(winsAndLosses(data()->userId));
    friendRequesteeContainer->setActive(data()->kind == Kind::ReceivedRequest);
    friendRequesterContainer->setActive(data()->kind == Kind::SentRequest);
    challengeContainer->setActive(isFriend);
    showButtons();
    updateStatus();
}

void FriendsRow::UpdateDirtyData() {
    const std::string id = data()->userId;
    // Each pass takes its own number. If this one gets 7 and the row is then filled for another
    // player, the counter moves past 7 and the answers to this pass are dropped.
    const int mine = ++lookup;
    auto isStillAsked = [this, mine] { return data() && lookup == mine; };
    // noteSeen answers true once and remembers the friend, so the tag shows in this pass and stays
    // off the next time the row is filled.
    if (data()->kind == Kind::Friend)
        if (auto* view = screen()) newFriendTag->setActive(view->noteSeen(id));
    auto name =
        UserInfoManager::instance()->getSocialUserInfoData(id).then(this, [=, this](const SocialUserInfo& info) {
            if (isStillAsked()) showFriend(info);
        });
    auto summary = getService<UserServiceApi>().getUserSummary(id).then(this, [=, this](const UserSummary& found) {
        if (isStillAsked()) showSummary(found);
    });
    // The two lookups finish independently, and completion is reported for each of them
    // separately.
    for (auto& each : {name, summary}) each.ifPossible().then(this, [this] { OnUpdateComplete(); });
}

// Storing the name also unlocks declining, removing and challenging, which do nothing while it is
// empty.
void FriendsRow::showFriend(const SocialUserInfo& info) {
    friendsName = info.name;
    isCelebrity = info.celebrity;
    userNameField->setText(info.name);
    userProfilePicController->setUserAndImage(info).ifPossible();
    // Only hiding is needed here, because UpdateImmediateData switches the container on again for
    // the next player.
    if (isCelebrity) trophiesContainer->setActive(false);
    showButtons();
}

// The trophies must be stored before showInvited runs, as it treats missing trophies as "not
// invited".
void FriendsRow::showSummary(const UserSummary& summary) {
    trophies = summary.totalTrophies();
    trophyText->setText(toText(*trophies, NumberFormat::Thousands));
    showInvited();
    winningsText->setText(summary.globalProgress ? formatCurrenyAmount(summary.globalProgress->virtualCoins) : "…");
}

// Reads the flag from the record, so a row that takes over a record with an open server call shows
// blocked buttons as well. Celebrities can never be challenged, whatever the flag says.
void FriendsRow::showButtons() {
    const bool isFree = !data()->isAsking;
    for (auto* button : {&acceptButton, &declineButton, &cancelButton, &removeButton})
        (*button)->setInteractable(isFree);
    challengeButton->setInteractable(isFree && !isCelebrity);
}

// For who came by the player's code: how far they are on the way to the bag that the player gets for it.
void FriendsRow::showInvited() {
    if (!data()) return;
    // Until the summary has arrived the trophies are empty and the player does not count as
    // invited, even if the id is in the list.
    const bool hasCome = trophies && std::ranges::count(player().referralUserData->invitedUserIds, data()->userId) > 0;
    invitedText->node().setActive(hasCome);
    figures->setActive(!hasCome && data()->kind == Kind::Friend);
    if (!hasCome) return;
    const int needed = friendConfig().numTrophiesUntilReferrerReward;
    // If 100 trophies were needed, a player with 30 would get the progress text with 30 and 100,
    // and one with exactly 100 the final text.
    if (*trophies >= needed) return invitedText->setText(translate("friends", "came-by-code"));
    invitedText->setText(translate("friends", "came-by-code-progress",
                                   {{"value", std::to_string(*trophies)}, {"needed", std::to_string(needed)}}) +
                             " <sprite name=\"trophyIcon\" tint=1>",
                         Marks::Read);
}

// Only friends see whether somebody is online.
void FriendsRow::updateStatus() {
    if (!data()) return;
    const bool isFriend = data()->kind == Kind::Friend;
    // For requests the pointer stays null, which also turns the online sign off. A friend may have
    // no presence entry either and then ends up as "offline", as does one whose last visit is the
    // default time.
    const PresenceInfo* presence =
        isFriend ? getService<FriendServiceApi>().getCurrentPresenceInfos().get(data()->userId) : nullptr;
    const bool isOnline = presence && presence->connected;
    onlineSign->setActive(isOnline);
    if (!isFriend)
        statusText->setText(
            translate("friends", data()->kind == Kind::ReceivedRequest ? "status-requestee" : "status-requester"));
    else if (isOnline)
        statusText->setText(presence->mode.empty() ? translate("common", "online")
                                                   : translate("friends", "challenge-" + presence->mode));
    else if (presence && presence->lastSeen != Instant())
        statusText->setText(translate(
            "friends", "last-seen",
            {{"value", TimeUtilFormatter::timeElapsedFormatFriends(TimeUtil::gameTimeNow() - presence->lastSeen)}}));
    else
        statusText->setText(translate("friends", "offline"));
}

// --- what can be done

// While a question is open or the server is asked, the list may put other players into its rows. That is why an answer
// belongs to a record, not to a row.
static void ask(const std::shared_ptr<FriendsItemData>& record, const Promise<>& answer,
                std::function<void()> then = {}) {
    // The row is looked up anew on each change, since another one, or none, may show the record by
    // the time the answer comes.
    auto setAsking = [record](bool isAsking) {
        record->isAsking = isAsking;
        if (auto* row = static_cast<FriendsRow*>(record->item())) row->showButtons();
    };
    setAsking(true);
    // The buttons are released first, after success and failure alike. The follow-up runs only on
    // success, and the last step reports a failure of the request or of the follow-up.
    answer.finally(detached([setAsking] { setAsking(false); }))
        .then(detached([then] {
            if (then) then();
        }))
        .catchError(tellFailure);
}

static void tellWhyNot(const char* body) {
    UIManager::instance()->openGenericPopup(translate("common", "alert"), translate("friends", body));
}

void FriendsRow::onAcceptFriendPress() {
    auto& friends = getService<FriendServiceApi>();
    // With a limit of 50, the fiftieth friend can still be accepted; with 50 in the list the
    // player gets the message and no request is sent.
    if (int(friends.getFriends().size()) >= friendConfig().maxFriends) return tellWhyNot("max-friends");
    // The id is copied, because the row may show a different record when the answer arrives.
    ask(sharedData(), friends.acceptFriendRequest(data()->userId), [&friends, id = data()->userId] {
        // The server tells what has become of a request before it answers. It still waits if the other list is full.
        if (friends.hasReceivedFriendRequestFromUser(id)) tellWhyNot("accept-full-body");
    });
}

// Ends the friendship, or declines the request that the player has received.
static void part(const std::shared_ptr<FriendsItemData>& record, const Ref<FriendsViewController>& view, bool block) {
    auto& friends = getService<FriendServiceApi>();
    // The view is told only after the server has agreed. Forgetting the id lets the "new" tag
    // appear again if the two become friends later.
    ask(record,
        record->kind == FriendsItemData::Kind::Friend ? friends.removeFriend(record->userId, block)
                                                      : friends.declineFriendRequest(record->userId, block),
        [view, id = record->userId] {
            if (view) view->forgetFriend(id);
        });
}

// The flag, which marks the suggested answer, stands on the safe one here: "no".
static void askToBlock(const std::string& name, std::function<void()> block) {
    auto question = std::make_shared<GenericModalData>(translate("friends", "block-header", {{"user", name}}),
                                                       translate("friends", "block-message", {{"user", name}}), true);
    // Only this button runs the callback. With "no", nothing is sent, so the friendship or request
    // stays as it was as well.
    question->addButton(translate("common", "yes"), ActionType::REJECT, std::move(block));
    question->addButton(translate("common", "no"), ActionType::ACCEPT);
    UIManager::instance()->openGenericPopup(question);
}

// Asks whether to end it. The second, less prominent answer goes on to ask whether to block the other player, too.
void FriendsRow::askToPart(const std::string& question, const std::string& answerText, ActionType answerType) {
    // The name goes into the texts of the dialog, so the press is ignored until the lookup has
    // delivered it.
    if (friendsName.empty()) return;
    const Replacements name{{"user", friendsName}};
    auto modal = std::make_shared<GenericModalData>(translate("friends", question + "-header", name),
                                                    translate("friends", question + "-message", name), true,
                                                    SoundClipTypes::popupEnter, true);
    // Record and screen are captured now, as the row may belong to another player before the
    // dialog is answered.
    const auto end = [record = sharedData(), view = Ref<FriendsViewController>(screen())](bool block) {
        part(record, view, block);
    };
    modal->addButton(answerText, answerType, [end] { end(false); });
    // Ending with a block waits for the second dialog; this button alone sends nothing.
    modal->addButton(translate("friends", "block-button"), ActionType::REJECT,
                     [end, name = friendsName] { askToBlock(name, [end] { end(true); }); });
    UIManager::instance()->openGenericPopup(modal);
}
void FriendsRow::onDeclineFriendPress() { askToPart("decline", translate("common", "decline"), ActionType::ACCEPT); }
// The flag marks neither answer, because a friend could be lost.
void FriendsRow::onClickRemoveFriend() {
    askToPart("remove", translate("friends", "remove-button"), ActionType::REJECT);
}

void FriendsRow::onCancelFriendPress() {
    auto question = std::make_shared<GenericModalData>(translate("friends", "cancel-header"),
                                                       translate("friends", "cancel-verification"), true);
    // No name is needed here, so a sent request can be called off before the lookup is done. The
    // record is captured, not the row.
    question->addButton(translate("common", "yes"), ActionType::ACCEPT, [record = sharedData()] {
        ask(record, getService<FriendServiceApi>().cancelFriendRequest(record->userId));
    });
    question->addButton(translate("common", "no"), ActionType::REJECT);
    UIManager::instance()->openGenericPopup(question);
}

void FriendsRow::onChallengeFriend() {
    if (friendsName.empty()) return;
    const std::string id = data()->userId, name = friendsName;
    const PresenceInfo* presence = getService<FriendServiceApi>().getCurrentPresenceInfos().get(id);
    // The connection is judged at the moment of the press. A connected friend is challenged at
    // once, for others the player has to confirm, and the last argument passes on which case it
    // was.
    if (presence && presence->connected) return void(challengeFriend(id, name, true));
    auto question = std::make_shared<GenericModalData>(
        translate("common", "areyousure"), translate("friends", "confirm-play.friend-not-online", {{"user", name}}),
        true);
    question->addButton("YES", translate("common", "yes"));
    question->addButton("NO", translate("common", "no"), ActionType::REJECT);
    // The answer is the first argument given to addButton. An empty answer is not equal to "YES"
    // and therefore counts as a no. The callback holds copies of id and name and does not touch
    // the row.
    UIManager::instance()->openGenericPopup(question).then(UIManager::instance(),
                                                           [id, name](const std::optional<std::string>& answer) {
                                                               if (answer == "YES") challengeFriend(id, name, false);
                                                           });
}

}
