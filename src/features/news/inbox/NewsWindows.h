#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "features/store/BagOpening.h"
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
    double shownSince = 0;  // real time
    bool mainButtonPressed = false;

    Ref<Label> titleField, bodyField, buttonTextField;
    Ref<Node> buttonSceneNode, picture;
    Ref<WebImage> messageImage;
};

inline constexpr Window<MessageItem> newsModal{"Blueprints/Modals/News/NewsModal"};

// Shows a gift among the news, with the button that claims it. What came is told at once: by the wallet, or by the
// window of opened bags.
class NewsRewardModalController : public UIScreen {
public:
    struct LoadData {
        std::shared_ptr<MessageItem> messageItem;
    };

    void onButtonPress();
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<NewsRewardModalController>& f);

private:
    void showBag(const std::string& bag);
    void openBag(BagType type, const char* location, const char* source,
                 const std::function<Promise<GrantRewardsResponse>()>& claim);

    std::shared_ptr<MessageItem> messageItem;
    BagOpening opening;
    bool isClaimed = false;

    Ref<Label> titleField, buttonTextField;
    Ref<Node> rewardContainer, bagContainer;
    Ref<Picture> rewardImage;
    Ref<WebImage> bagImage;
    PictureName coinsSprite, premiumSprite;
};
inline constexpr Window<NewsRewardModalController::LoadData> newsRewardModal{"Blueprints/Modals/News/NewsRewardModal"};

}
