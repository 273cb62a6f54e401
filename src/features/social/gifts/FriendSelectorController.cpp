/*
 * Runs the screen on which the player picks friends and sends them a first gift. Loading waits for
 * the first gift event; then the friends' names are fetched, and from these come the eligible
 * cells, the filtered cells and the rows of two, in that order. Rows, filter and sending share the
 * same cell objects, so a choice made in a row is seen everywhere. A later gift event rebuilds the
 * lists, and the answer to a sending may open a popup about ended friendships.
 */
#include "features/social/gifts/FriendSelectorController.h"

#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "core/text/PlayerText.h"
#include "core/text/Translation.h"
#include "engine/blueprint/States.h"
#include "engine/text/Letters.h"
#include "features/social/FriendServiceApi.h"
#include "features/social/GiftServiceApi.h"
#include "features/social/SocialUserServiceApi.h"
#include "features/social/UserInfoManager.h"
#include "ui/modals/TellFailure.h"
#include "ui/theme/UISounds.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"

namespace Game {

namespace {
const ComponentClass<FriendSelectorCell> friendCellClass("FriendSelectorCell");
const ComponentClass<FriendSelectorRow> friendRowClass("FriendSelectorRow");
const ComponentClass<FriendSelectorList> friendSelectorListClass("FriendSelectorList");
const ComponentClass<FriendSelectorController> friendSelectorClass("FriendSelectorController");

constexpr int longestFriendName = 14;
}

// --- a friend

void FriendSelectorCell::describe(Fields<FriendSelectorCell>& f) {
    f("friendName", &FriendSelectorCell::friendName), f("profilePic", &FriendSelectorCell::profilePic);
    f.method("handleButtonClick", &FriendSelectorCell::handleButtonClick);
}
void FriendSelectorCell::setData(std::shared_ptr<FriendCellData> cellData, std::function<void()> onSelected) {
    // The cell holds the controller's own object, not a copy, so a click here changes what
    // handleSendRequest reads.
    data = std::move(cellData), onFriendSelected = std::move(onSelected);
    // The right half of a last, odd row gets null and is hidden. Showing the node again matters
    // too, in case the cell is later given a friend.
    node().setActive(data != nullptr);
    if (!data) return;
    friendName->setText(NameUtil::toAbbrLastNameFormat(data->socialUserInfo.name, longestFriendName));
    profilePic->setUserAndImage(data->socialUserInfo).ifPossible();
    show();
}
void FriendSelectorCell::show() { setState(node(), data->isSelected ? "selected" : ""); }
void FriendSelectorCell::handleButtonClick() {
    data->isSelected = !data->isSelected;
    UISounds::playSfx(data->isSelected ? "Golf_UI_Social_GiftsSelect" : "click");
    show();
    // The row passes refreshUI as this callback, so the send button follows the first choice and
    // the last one undone.
    onFriendSelected();
}

void FriendSelectorRow::describe(Fields<FriendSelectorRow>& f) {
    f("friendLeft", &FriendSelectorRow::friendLeft), f("friendRight", &FriendSelectorRow::friendRight);
}
void FriendSelectorRow::show(const FriendSelectorRowData& row) {
    friendLeft->setData(row.friendLeft, row.onFriendSelected);
    friendRight->setData(row.friendRight, row.onFriendSelected);
}

// --- the screen

void FriendSelectorController::describe(Fields<FriendSelectorController>& f) {
    using C = FriendSelectorController;
    f.inherit<UIScreen>();
    f("friendList", &C::friendList), f("selectAllButton", &C::selectAllButton);
    f("sendRequestButton", &C::sendRequestButton), f("inputField", &C::inputField), f("bodyText", &C::bodyText);
    f.method("onFriendFilter", &C::onFriendFilter), f.method("onSelectAllToggle", &C::onSelectAllToggle);
    f.method("handleSendRequest", &C::handleSendRequest);
}

void FriendSelectorController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                         const ViewData& restoreState) {
    // Holds up the load until the gifts are known, because eligibility is asked of the gift
    // service when the list is built.
    const Promise<> giftsAreKnown("gifts");
    addLoadDependency(giftsAreKnown);
    hear<UserGiftDataUpdatedEvent>(this, [this, giftsAreKnown](const UserGiftDataUpdatedEvent&) {
        // The event can come many times, but the promise can be settled only once.
        giftsAreKnown.resolveIfPending();
        // Before the names are there the list would come out empty; loadFriends fills it when they
        // have arrived.
        if (isLoaded) repopulateList();
    });
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void FriendSelectorController::afterLoad() {
    UIScreen::afterLoad();
    AnalyticsUtils::post("enter-menu", {{"MENU", "SOCIAL"}, {"WHAT", "SEND-REQUEST-COINS"}});
    loadFriends();
}

void FriendSelectorController::loadFriends() {
    std::vector<Promise<>> names;
    for (auto& [id, each] : getService<FriendServiceApi>().getFriends())
        names.push_back(getService<SocialUserServiceApi>()
                            .getSocialUserInfo(id)
                            .then(this, [this, id = std::string(id)](
                                            const SocialUserInfo& info) { allFriendsSocialUserInfo[id] = info; })
                            .ifPossible());
    // The list is built in the final step, whatever the outcome, and isLoaded is set first so that
    // later gift events may rebuild it.
    lockedWhile("LOADING_FRIENDS", allOf(names)).finally(this, [this] {
        isLoaded = true;
        repopulateList();
    });
}

void FriendSelectorController::repopulateList() {
    const auto& gifts = getService<GiftServiceApi>();
    // New cells start unselected, so a rebuild also clears what had been chosen.
    allFriendsCellData.clear();
    for (auto& [id, each] : getService<FriendServiceApi>().getFriends())
        if (const auto* info = allFriendsSocialUserInfo.get(id); info && gifts.isEligibleForInitialGift(id))
            allFriendsCellData.push_back(std::make_shared<FriendCellData>(FriendCellData{*info}));
    inputField->setInteractable(!allFriendsCellData.empty());
    filterFriends();
}

void FriendSelectorController::onFriendFilter(const std::string& input) {
    // Filter and names both go through plainLetters, so they are compared in the same form. An
    // empty filter is found in any name and lets all cells through.
    currentFriendFilter = plainLetters(input);
    filterFriends();
}

void FriendSelectorController::filterFriends() {
    filteredFriends.clear();
    for (auto& cell : allFriendsCellData)
        if (plainLetters(cell->socialUserInfo.name).find(currentFriendFilter) != std::string::npos)
            filteredFriends.push_back(cell);
    std::vector<FriendSelectorRowData> rows;
    // Steps by two and fills a missing right half with null: five friends give the rows 0 and 1, 2
    // and 3, 4 and null.
    for (std::size_t i = 0; i < filteredFriends.size(); i += 2)
        rows.push_back({filteredFriends[i], i + 1 < filteredFriends.size() ? filteredFriends[i + 1] : nullptr,
                        [this] { refreshUI(); }});
    friendList->showAll(rows);
    const bool hasFriends = !getService<FriendServiceApi>().getFriends().empty();
    bodyText->node().setActive(rows.empty());
    // The label is seen only when there are no rows. The order of the cases matters: no friends at
    // all comes first, then friends of whom none is eligible, and last a filter that matches
    // nobody.
    bodyText->setText(!hasFriends                  ? translate("common", "gifting-couldnotload")
                      : allFriendsCellData.empty() ? translate("social", "friends-empty")
                                                   : translate("social", "friends-no-match"));
    refreshUI();
}

void FriendSelectorController::refreshUI() {
    selectAllButton->setInteractable(!filteredFriends.empty());
    // Looks at all cells, not just the filtered ones: a friend chosen earlier can still be sent a
    // gift while the filter hides them.
    sendRequestButton->setInteractable(
        std::ranges::any_of(allFriendsCellData, [](auto& cell) { return cell->isSelected; }));
}

void FriendSelectorController::onSelectAllToggle() {
    // This selects and never deselects, and touches only friends who pass the filter. The list is
    // then shown again so that the cells draw their new state.
    for (auto& cell : filteredFriends) cell->isSelected = true;
    filterFriends();
}

void FriendSelectorController::handleSendRequest() {
    std::vector<std::string> ids;
    // Takes the chosen friends in list order up to the limit: of 60 chosen, the first 50 go into
    // the request.
    for (auto& cell : allFriendsCellData)
        if (cell->isSelected && ids.size() < MAX_FRIENDS) ids.push_back(cell->socialUserInfo.userId);
    if (ids.empty()) return;
    lockedWhile("PENDING_SEND_GIFTS", getService<GiftServiceApi>().sendInitialGifts(ids))
        .then([](const GiftResults& results) {
            // One gift that was really sent is enough for the sound; the results are kept per
            // friend and can differ.
            if (std::ranges::any_of(results, [](auto& each) { return each.second.sentGift.has_value(); }))
                UISounds::playSfx("Golf_UI_Social_GiftsSend");
            tellWhoIsNoFriend(results);
        })
        .catchError(tellFailure);
    // Posted right after the request starts, so the count is of gifts asked for, not of gifts
    // confirmed.
    AnalyticsUtils::post("social-flow", {{"CONTEXT", "gift"}, {"FLOW_DIRECTION", "sent"}, {"ITEM_COUNT", ids.size()}});
}

void tellWhoIsNoFriend(const GiftResults& results) {
    // The text is shared because the callbacks run after this function has returned; each name
    // that arrives is added to it.
    const auto names = std::make_shared<std::string>();
    const auto add = detached([names](const SocialUserInfo& info) { addToList(*names, info.name); });
    std::vector<Promise<>> known;
    for (auto& [id, result] : results)
        if (result.exception && result.exception->errorCode == "NOT_A_FRIEND")
            known.push_back(UserInfoManager::instance()->getSocialUserInfoData(id).then(add).ifPossible());
    if (known.empty()) return;
    allOf(known).then(detached([names] {
        UIManager::instance()->openGenericPopup(translate("common", "alert"),
                                                translate("social", "not-friends", {{"names", *names}}));
    }));
}

}
