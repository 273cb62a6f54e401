#pragma once
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "engine/interface/ScrollView.h"
#include "features/news/MessagingServiceApi.h"
#include "models/Messages.h"
#include "ui/scrolling/MarqueText.h"
#include "ui/views/UIScreen.h"
#include "ui/views/UIView.h"
#include "ui/views/Window.h"

namespace Game {

// The base of all strips on which alerts cross the screen. A tap opens a window with all alerts, at the one in view.
class AlertTicker : public UIView {
public:
    void handleMessageTapped();
    static void describe(Fields<AlertTicker>& f);

protected:
    using Alerts = std::vector<std::shared_ptr<AlertMessageItem>>;

    void follow();  // the server's messages; loading ends with the first list, or after 3 s
    void showAlerts(Alerts shown);
    virtual Alerts choose(const MessagingUpdatedEvent& event) const = 0;
    virtual void wereOpened() {}

    MessagingUpdatedEvent lastMessages;
    Alerts alerts;  // on the strip now
    Ref<MarqueText> marquee;
};

// The strip on the home screen: alerts for its channel that the player has not opened yet. An alert that was opened
// stays away until its time is over. The player's settings on the server remember it.
class QorAlertsController : public AlertTicker {
public:
    void setCurrentChannel(const std::string& channel);  // empty: shows nothing
    void filterMessages();
    void hideAlert() { node().setActive(false); }

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<QorAlertsController>& f);

    // Those alerts among the messages that the player should see on this channel.
    static Alerts unseen(const MessagingUpdatedEvent& event, const std::string& channel);

private:
    Alerts choose(const MessagingUpdatedEvent& event) const override { return unseen(event, setChannel); }
    void wereOpened() override { markAlertsSeen(); }
    void markAlertsSeen();
    std::string setChannel;
};

// Stands where players chat, in place of a chat that is switched off. Shows all alerts, each time.
class QorMessageController : public AlertTicker {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<QorMessageController>& f);

private:
    Alerts choose(const MessagingUpdatedEvent& event) const override { return event.all<AlertMessageItem>(); }
    Ref<Label> header;
};

// Shows alerts in full, one below the other, each with its link.
class QorMessageDetailsController : public UIScreen {
public:
    struct LoadData {
        std::vector<std::shared_ptr<MessageItem>> messages;
        int currentIndex = 0;                  // the one to begin with
        Promise<> dismissPromise{"messages"};  // resolved when the window has hidden
    };

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void didShow() override;
    void closed() override;
    static void describe(Fields<QorMessageDetailsController>& f);

private:
    std::shared_ptr<LoadData> loadData;
    std::vector<Ref<Node>> messageRows;
    Ref<ScrollView> scrollRect;
    BlueprintRef messageRowBlueprint;
};
inline constexpr Window<QorMessageDetailsController::LoadData> qorMessageDetails{
    "Blueprints/Modals/QorMessageDetails/QorMessageDetails"};

class QorMessageRow : public Component {
public:
    void setup(std::shared_ptr<MessageItem> message);
    void handleButtonClick();  // opens the message's link
    static void describe(Fields<QorMessageRow>& f);

private:
    std::shared_ptr<MessageItem> message;
    Ref<Label> header, body, buttonText;
    Ref<Node> button;
};

}
