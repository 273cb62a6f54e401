#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "features/news/MessagingProcessor.h"
#include "features/news/MessagingServiceApi.h"
#include "models/Messages.h"
#include "models/User.h"
#include "ui/views/MenuScreen.h"
#include "ui/views/Window.h"

namespace Game {

// What all rows of the news show: a picture, two texts and how long ago it was.
class MessageRow : public Component {
public:
    void setImageUrl(const std::string& iconURL);
    void setDescription(const std::string& localizedText);
    static void describe(Fields<MessageRow>& f);

protected:
    void show(const std::string& title, const std::string& description, Instant when);

private:
    Ref<Label> titleField, timestampField, descriptionField;
    Ref<WebImage> iconImage;
};

// News, or a gift. A tap opens its window.
class NewsRow : public MessageRow {
public:
    void setData(std::shared_ptr<MessageItem> item);
    void handleRowPress();
    static void describe(Fields<NewsRow>& f);

private:
    std::shared_ptr<MessageItem> messageItem;
    Ref<Node> collectButton;
    Ref<Label> collectLabel;
};

// A letter to this player. A tap deletes it.
class UserMessageRow : public MessageRow {
public:
    void setData(const UserMessageItem& item);
    void handleRowPress();
    static void describe(Fields<UserMessageRow>& f);

private:
    std::string id;
    bool rowPressed = false;
};

// Why the server grants what lies among the gifts, in the order of their rows.
inline constexpr GrantReason giftReasons[] = {GrantReason::adminGrant, GrantReason::sentReferralBonus,
                                              GrantReason::acceptedReferralBonus, GrantReason::vipMatchResult};

// Whether a tap on the row opens a gift. Rewards for having accepted an invitation are claimed elsewhere.
bool isRewardLike(const MessageItem& item);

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

    Promise<> onBackButton() override {
        goHome();
        return Promise<>::resolved();
    }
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
