#pragma once
#include "features/news/MessagingProcessor.h"
#include "features/news/UserMessageServiceApi.h"
#include "features/news/inbox/NewsRows.h"
#include "models/User.h"
#include "ui/views/MenuScreen.h"
#include "ui/views/Window.h"

namespace Game {

// Rows below a title, or a text that says why there are none.
class NewsSection : public Component {
public:
    NewsRow* addNewsRow(std::shared_ptr<MessageItem> messageItem);
    UserMessageRow* addUserMessageRow(const UserMessageItem& messageItem);
    void clearRows();
    static void describe(Fields<NewsSection>& f);

private:
    template <class Row>
    Row* addRow(const BlueprintRef& row);
    void updateUI();
    Ref<Node> emptyMessageField, grid;
    BlueprintRef newsRowBlueprint, userMessageRowBlueprint;
    std::vector<Ref<Node>> newsRows;
};

// The player's letter box: news, letters and gifts, the messages of the day once more, and links to places where others
// talk about the game.
class NewsScreenController : public MenuScreen {
public:
    void OnOpenAnnouncements();
    void OnEnterPromoCodeClicked();

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<NewsScreenController>& f);

private:
    void displayMessages();
    void addGrant(const std::shared_ptr<RewardGrant>& grant);
    void showSender(NewsRow* row, const std::string& userId, bool isNamed);
    bool canShowAnyMotd() const;

    MessagingUpdatedEvent::Messages messages;
    std::vector<UserMessageItem> userMessages;  // the newest first
    std::optional<MessagingProcessor> messagingProcessor;
    std::optional<Promise<>> firstDisplay;  // while it loads

    Ref<NewsSection> newsSection, rewardsSection;
    Ref<Node> announcements;
};

inline constexpr Window<> newsScreen{"Blueprints/Screens/News/NewsScreen", LayerType::Screen};

}
