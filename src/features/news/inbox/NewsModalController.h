/*
 * Declares the window for a single message, whose fields last from loading to unloading because
 * the closing report needs the message, the start time and the button state.
 */
#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "models/Messages.h"
#include "ui/views/UIScreen.h"
#include "ui/views/Window.h"

namespace Game {

// Shows one of the news in full. Opens with the MessageItem itself.
class NewsModalController : public UIScreen {
public:
    void onButtonPress();
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    void beginUnload(const ViewPromise& unloadPromise) override;
    static void describe(Fields<NewsModalController>& f);

private:
    void sendInterstitialAnalyticsData() const;

    std::shared_ptr<MessageItem> messageItem;
    // Set in afterLoad, so the time spent loading does not count.
    double shownSince = 0;  // real time
    // Decides between "Select" and "Dismiss" in the report.
    bool mainButtonPressed = false;

    Ref<Label> titleField, bodyField, buttonTextField;
    Ref<Node> buttonSceneNode, picture;
    Ref<WebImage> messageImage;
};

inline constexpr Window<MessageItem> newsModal{"Blueprints/Modals/News/NewsModal"};

}
