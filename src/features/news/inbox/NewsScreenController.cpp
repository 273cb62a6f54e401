/*
 * Builds the news screen from three sources: messages, letters and the grants in the player's
 * data. The handlers set up in beginLoad store what an event brings and then call displayMessages,
 * which throws away all rows and makes them again. News and letters are merged into one section,
 * gifts go into the other. Loading waits until the rows have been displayed for the first time.
 * The rows open the windows for news and gifts or clear a letter, and two buttons bring back the
 * announcements and open the promo code screen.
 */
#include "features/news/inbox/NewsScreenController.h"

#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/tasks/TaskManager.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/news/MessagingServiceApi.h"
#include "features/news/inbox/NewsWindows.h"
#include "features/news/motd/ShownMessages.h"
#include "features/social/SocialUserServiceApi.h"
#include "features/store/PromoCodeServiceApi.h"
#include "models/GameDataServiceApi.h"
#include "ui/localization/LocManager.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<NewsRow> newsRowClass("NewsRow");
static const ComponentClass<UserMessageRow> userMessageRowClass("UserMessageRow");
static const ComponentClass<NewsSection> newsSectionClass("NewsSection");
static const ComponentClass<NewsScreenController> newsScreenClass("NewsScreenController");

// NewsRow relies on this twice, for showing the collect button and for opening the gift window, so
// the two cannot disagree.
bool isRewardLike(const MessageItem& item) {
    return dynamic_cast<const RewardMessageItem*>(&item) || dynamic_cast<const AdminRewardMessageItem*>(&item) ||
           dynamic_cast<const SentReferralRewardMessageItem*>(&item) ||
           dynamic_cast<const AcceptedReferralRewardMessageItem*>(&item) ||
           dynamic_cast<const VipRewardMessageItem*>(&item);
}

void MessageRow::describe(Fields<MessageRow>& f) {
    f("titleField", &MessageRow::titleField), f("timestampField", &MessageRow::timestampField);
    f("descriptionField", &MessageRow::descriptionField), f("iconImage", &MessageRow::iconImage);
}

void MessageRow::setImageUrl(const std::string& iconURL) {
    // Also called by showSender after the row is filled, where a sender without a picture must not
    // wipe out the icon.
    if (!iconURL.empty()) iconImage->setImageUrl(iconURL).ifPossible();
}
void MessageRow::setDescription(const std::string& localizedText) { descriptionField->setText(localizedText); }

void MessageRow::show(const std::string& title, const std::string& description, Instant when) {
    titleField->setText(title);
    setDescription(description);
    // Measured in game time against the start of the message or the time of the letter; rebuilding
    // the rows brings it up to date.
    timestampField->setText(TimeUtilFormatter::timeElapsedFormat(TimeUtil::gameTimeNow() - when));
}

// --- news and gifts

void NewsRow::describe(Fields<NewsRow>& f) {
    f.inherit<MessageRow>();
    f("collectButton", &NewsRow::collectButton), f("collectLabel", &NewsRow::collectLabel);
    f.method("handleRowPress", &NewsRow::handleRowPress);
}

void NewsRow::setData(std::shared_ptr<MessageItem> item) {
    messageItem = std::move(item);
    show(messageItem->localizedHeader(), messageItem->localizedDescription(), messageItem->startDate);
    setImageUrl(messageItem->iconURL);
    collectButton->setActive(isRewardLike(*messageItem));
    // A message may bring its own button text; "collect" stands in when it has none.
    collectLabel->setText(messageItem->modalButtonText.empty() ? translate("common", "collect")
                                                               : messageItem->localizedModalButtonText());
}

void NewsRow::handleRowPress() {
    // The news window takes the message itself, the gift window takes it wrapped in its load data.
    if (std::dynamic_pointer_cast<NewsMessageItem>(messageItem))
        openWindow(newsModal, messageItem);
    else if (isRewardLike(*messageItem))
        openWindow(newsRewardModal, {messageItem});
}

// --- letters

void UserMessageRow::describe(Fields<UserMessageRow>& f) {
    f.inherit<MessageRow>();
    f.method("handleRowPress", &UserMessageRow::handleRowPress);
}

void UserMessageRow::setData(const UserMessageItem& item) {
    id = item.id;
    auto text = [&item](const std::string& written) {
        // Translated on each call, so rebuilding the rows after a change of language gives letters
        // with keys their new text.
        return item.isPlainText ? written : translate("userMessage", written);
    };
    show(text(item.header), text(item.description), item.timestamp);
    setImageUrl(item.iconURL);
}

void UserMessageRow::handleRowPress() {
    // Further taps are ignored while the request is under way. A rebuilt row starts with a fresh
    // flag.
    if (std::exchange(rowPressed, true)) return;
    getService<UserMessageServiceApi>().clearUserMessage(id).ifPossible();
}

// --- a section

void NewsSection::describe(Fields<NewsSection>& f) {
    f("emptyMessageField", &NewsSection::emptyMessageField), f("grid", &NewsSection::grid);
    f("newsRowBlueprint", &NewsSection::newsRowBlueprint);
    // Optional, because displayMessages puts letters into the news section only; the section for
    // gifts can do without this blueprint.
    f.optional("userMessageRowBlueprint", &NewsSection::userMessageRowBlueprint);
}

// Makes the row under the grid and records its node, then returns the component so that the caller
// can fill it. Row must be a component that the blueprint carries.
template <class Row>
Row* NewsSection::addRow(const BlueprintRef& row) {
    Node& made = row.instantiate(grid.get());
    newsRows.push_back(&made);
    updateUI();
    return made.get<Row>();
}

NewsRow* NewsSection::addNewsRow(std::shared_ptr<MessageItem> messageItem) {
    auto* row = addRow<NewsRow>(newsRowBlueprint);
    row->setData(std::move(messageItem));
    return row;
}
UserMessageRow* NewsSection::addUserMessageRow(const UserMessageItem& messageItem) {
    auto* row = addRow<UserMessageRow>(userMessageRowBlueprint);
    row->setData(messageItem);
    return row;
}
void NewsSection::clearRows() {
    // The list is emptied before the rows are destroyed, so updateUI below already finds it empty.
    // A reference whose node has gone is skipped.
    for (auto& row : std::exchange(newsRows, {}))
        if (row) row->destroy();
    updateUI();
}
// Must follow each change of newsRows, or the text for an empty section would stand among the rows
// or be missing.
void NewsSection::updateUI() { emptyMessageField->setActive(newsRows.empty()); }

// --- the screen

void NewsScreenController::describe(Fields<NewsScreenController>& f) {
    using S = NewsScreenController;
    f.inherit<MenuScreen>();
    f("newsSection", &S::newsSection), f("rewardsSection", &S::rewardsSection);
    f("announcements", &S::announcements);
    f.method("OnOpenAnnouncements", &S::OnOpenAnnouncements);
    f.method("OnEnterPromoCodeClicked", &S::OnEnterPromoCodeClicked);
}

void NewsScreenController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                     const ViewData& restoreState) {
    // Made before the first handler is set up, since displayMessages reaches it through
    // canShowAnyMotd.
    messagingProcessor.emplace(this);
    // Holds back the end of loading until displayMessages resolves it, so the screen does not
    // appear before its rows.
    addLoadDependency(firstDisplay.emplace("news"));
    hear<MessagingUpdatedEvent>(this, [this](const MessagingUpdatedEvent& event) {
        messages = event.messages;
        displayMessages();
    });
    hear<UserMessagingUpdatedEvent>(this, [this](const UserMessagingUpdatedEvent& event) {
        userMessages = event.messages;
        // The newest first, which the merge in displayMessages depends on. Letters of the same
        // time keep the order in which they came.
        std::ranges::stable_sort(userMessages, std::greater(), &UserMessageItem::timestamp);
        displayMessages();
    });
    // These events are only a signal: the grants are read from the player's data when the rows are
    // built.
    hear<ClaimedRewardGrantsEvent>(this, [this](const ClaimedRewardGrantsEvent&) { displayMessages(); });
    hear<GlobalRewardsToClaimUpdatedEvent>(this,
                                           [this](const GlobalRewardsToClaimUpdatedEvent&) { displayMessages(); });
    // Texts are translated when a row is filled, so a new language needs new rows.
    if (auto* texts = LocManager::instance())
        texts->onLocalizationUpdated.subscribe(this, [this] { displayMessages(); });
    AnalyticsUtils::post("enter-menu", {{"MENU", "NEWS"}, {"WHAT", "NEWS"}});
    MenuScreen::beginLoad(loadPromise, data, restoreState);
}

void NewsScreenController::displayMessages() {
    // Both sections start empty, as each run adds everything again and would otherwise double the
    // rows.
    newsSection->clearRows();
    rewardsSection->clearRows();
    // Moves through the letters just once, across all the news. With letters of the times 30 and
    // 10 and news of the time 20, the order is 30, 20, 10. At equal times the news come first. The
    // news are not sorted here, so the list runs from new to old only if they arrive that way.
    auto letter = userMessages.begin();  // from the newest on, each above the news that are older
    for (auto& message : messages) {
        if (!std::dynamic_pointer_cast<NewsMessageItem>(message)) continue;
        for (; letter != userMessages.end() && letter->timestamp > message->startDate; ++letter)
            newsSection->addUserMessageRow(*letter);
        newsSection->addNewsRow(message);
    }
    // The letters older than the last of the news, or all of them when there are no news.
    for (; letter != userMessages.end(); ++letter) newsSection->addUserMessageRow(*letter);
    for (auto& message : messages)
        if (std::dynamic_pointer_cast<RewardMessageItem>(message)) rewardsSection->addNewsRow(message);
    const User& user = player();
    // The outer loop runs over the reasons, so the gifts are grouped by reason in the order of
    // giftReasons, and within a group they keep the order of the player's data. Grants for other
    // reasons get no row.
    for (GrantReason reason : giftReasons)
        for (auto& grant : user.rewards->rewardsToClaim)
            if (grant->reason == reason) addGrant(grant);
    announcements->setActive(canShowAnyMotd());
    // Taken out before it is resolved, so the first display ends the loading and later ones find
    // nothing to resolve.
    if (const auto first = std::exchange(firstDisplay, {})) first->resolve();
}

// A grant that cannot be shown, such as one without a time, is left out.
void NewsScreenController::addGrant(const std::shared_ptr<RewardGrant>& grant) {
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    // The messages are built from the game data, so without it no grant gets a row in this run.
    if (!gameData || !grant->grantTime) return;
    // The type of the grant decides which message wraps it; a grant of another type adds no row.
    if (auto admin = std::dynamic_pointer_cast<AdminRewardGrant>(grant)) {
        rewardsSection->addNewsRow(std::make_shared<AdminRewardMessageItem>(admin, *gameData));
    } else if (auto sent = std::dynamic_pointer_cast<SentReferralRewardGrant>(grant)) {
        auto* row = rewardsSection->addNewsRow(std::make_shared<SentReferralRewardMessageItem>(sent, *gameData));
        // Here the row's description is replaced by one with the other player's name; for an
        // accepted invitation only the picture changes.
        showSender(row, sent->userId, true);
    } else if (auto accepted = std::dynamic_pointer_cast<AcceptedReferralRewardGrant>(grant)) {
        auto* row =
            rewardsSection->addNewsRow(std::make_shared<AcceptedReferralRewardMessageItem>(accepted, *gameData));
        showSender(row, accepted->referrerUserId, false);
    } else if (auto vip = std::dynamic_pointer_cast<VipRewardGrant>(grant)) {
        rewardsSection->addNewsRow(std::make_shared<VipRewardMessageItem>(vip, *gameData));
    }
}

// Shows the player with whom the gift has to do, once that player's data is there.
void NewsScreenController::showSender(NewsRow* row, const std::string& userId, bool isNamed) {
    if (userId.empty()) return;
    // The answer may come after displayMessages has destroyed the row, so the row, and not the
    // screen, is handed to then along with the callback. Until then the row shows the texts and
    // icon of its own message.
    getService<SocialUserServiceApi>()
        .getSocialUserInfo(userId)
        .then(row,
              [row, isNamed](const SocialUserInfo& sender) {
                  row->setImageUrl(sender.imageUrl);
                  if (isNamed) row->setDescription(translate("friends", "reward-description", {{"user", sender.name}}));
              })
        .ifPossible();
}

// --- messages of the day, once more

bool NewsScreenController::canShowAnyMotd() const {
    // While the unlock is missing, the messages are not looked at. Otherwise one that may be shown
    // is enough. Due::Always is the same setting that OnOpenAnnouncements uses to process them.
    return isUnlockedBySchool(QSchoolUnlock::MOTDs) &&
           std::ranges::any_of(getService<MessagingServiceApi>().getMotds(), [this](auto& motd) {
               return messagingProcessor->canShowMotd(*motd, {}, MessagingProcessor::Due::Always);
           });
}

void NewsScreenController::OnOpenAnnouncements() {
    using Due = MessagingProcessor::Due;
    // Waits for the messaging service, then handles the messages of the day and after them the
    // offers. A failure on the way skips what follows and is told to the player.
    AutoPromiseTimer::instance()
        ->WaitUntil([](auto&) { return getService<MessagingServiceApi>().isInitialized(); })
        .then(this, [this] { return messagingProcessor->processMOTDs({}, Due::Always); })
        .then(this, [this] { return messagingProcessor->processContextualOffers({}, Due::Always); })
        .catchError(tellFailure);
    // Asked at once, without waiting for the steps above, and with the same test that decides
    // whether the announcements node is active.
    if (!canShowAnyMotd())
        UIManager::instance()->openGenericPopup(translate("menu", "news.title"),
                                                translate("menu", "news.no-announcements"));
}

void NewsScreenController::OnEnterPromoCodeClicked() { openWindow(promoCodeScreen); }

}
