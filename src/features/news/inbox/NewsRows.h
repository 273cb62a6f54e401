#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "models/Messages.h"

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

}
