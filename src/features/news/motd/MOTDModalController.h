#pragma once
#include "features/news/MessagingServiceApi.h"
#include "features/news/motd/MOTDSlides.h"
#include "ui/scrolling/PageTurner.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIScreen.h"
#include "ui/views/Window.h"
#include "ui/widgets/UITabGroup.h"

namespace Game {

// Shows the messages of the day as pages, which turn by themselves until the player turns one. The server hears which
// ones were seen when the player closes the window, but not when the window goes together with its screen.
class MOTDModalController : public UIScreen {
public:
    struct LoadData {
        Promise<> dismissPromise{"messages of the day"};  // resolved when the window has hidden
        MessagingServiceApi::MotdMessages motds;
    };

    void dismiss() override;
    Promise<> onBackButton() override;

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    void didShow() override;
    void update() override;
    void closed() override;
    void afterUnload() override;
    static void describe(Fields<MOTDModalController>& f);

private:
    // Measures how long the player has looked at slides.
    struct Stopwatch {
        double total = 0;  // seconds
        std::optional<double> since;
        void start(double now) { since = since.value_or(now); }
        void stop(double now) { total += since ? now - *std::exchange(since, {}) : 0; }
    };

    Promise<> addSlideIfValid(const std::shared_ptr<MOTDMessageItem>& motd);
    void addSlide(const std::shared_ptr<MOTDMessageItem>& motd);
    void fitToTallestSlide();
    void handleOnItemSnapped(int index);
    void handleMOTDAction(const MOTDMessageItem& motd);
    void reportSeen();
    void sendMOTDAnalyticsData(const MOTDMessageItem& motd, const char* action);

    std::shared_ptr<LoadData> loadData;
    std::vector<Ref<MOTDSlide>> slides;  // in the order in which they became ready
    int currentIndex = 0;
    std::vector<std::string> viewedSlideIds, reportedIds;
    bool allowAutoScroll = false, wasAutomaticAction = true, hasBeenSelected = false;
    double lastAutoTime = 0;  // game time of the last change of slides
    Stopwatch stopwatch;
    InputLock lock;

    BlueprintRef motdImageSlideBlueprint, motdWebViewSlideBlueprint, tabItemBlueprint;
    Ref<ScrollView> scrollRect;
    Ref<PageTurner> pages;
    Ref<UITabGroup> motdTabs;
};
inline constexpr Window<MOTDModalController::LoadData> motdModal{"Blueprints/Modals/MOTD/MOTDModal"};

}
