#pragma once
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"

namespace Game {

// Takes the player from the menus into a game mode and back, and from one menu to the next, one change at a time. If
// something fails on the way, the player still ends up where they can go on: in the main menu, or at the fatal message.
// Stands beside the flow manager, which passes on the requests of features.
class ScreenFlow : public Component {
public:
    using GameMode = FlowManager::GameModeLaunchData;
    // Keys of input locks. The first one shows no visual, because a menu loads quickly.
    static constexpr const char *LOAD_MAIN_MENU_LOCK = "LOAD_MAIN_MENU_LOCK",
                                *LOAD_INITIAL_VIEW_LOCK = "LOAD_INITIAL_VIEW_LOCK";

    void loadGameMode(GameMode mode);
    Promise<> loadFrontEndScreen(GameMode screen);
    ViewPromise processInitialViewLoads(const Promise<std::vector<Ref<UIView>>>& views,
                                        const std::type_info* returnViewType, std::vector<Ref<UIView>> unloadedViews);

    bool isSomewhere() const;  // true in a menu or a game mode, or on the way there
    bool isOnTheWay() const { return isUnderWay; }
    static void noteEntering(const UIView& screen);  // for crash reports

    Event<> leavesGameMode;  // fired before the menu loads
    Event<> hasCovered;      // the loading screen hides everything behind it
    Event<> hasArrived;      // a menu or a game mode is there

private:
    struct Place {
        GameMode target;
        std::optional<Promise<>> arrival{};  // for a menu; a game mode has none
    };
    void go(Place wanted);
    Routine change();
    Routine enterGameMode();
    Routine enterMenu();
    Routine coverScreen();
    void rehearseOnce();
    Routine showTogether(Promise<std::vector<Ref<UIView>>> loads, const std::type_info* returnViewType,
                         std::vector<Ref<UIView>> replaced, ViewPromise shown);
    void goOnAfter(const Failure& failure);
    void showWhenReady();
    void uncover();
    void cleanUpAfterGame();

    std::optional<Place> next;  // the place that was asked for last
    Place place;                // where the current change leads
    Ref<UIView> cover;          // the loading screen
    bool isUnderWay = false;
};

}
