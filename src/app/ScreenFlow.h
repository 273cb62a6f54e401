#pragma once
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"

namespace Game {

// Takes the player from the menus into a game mode, from there back, and from one menu to the next: one change at a
// time. Whatever fails on the way, he ends where he can go on: in the main menu, or before the fatal message. Stands
// beside the flow manager, which hands over what features ask for.
class ScreenFlow : public Component {
public:
    using GameMode = FlowManager::GameModeLaunchData;
    // Input locks. The first one has no visual: a menu comes quickly.
    static constexpr const char *LOAD_MAIN_MENU_LOCK = "LOAD_MAIN_MENU_LOCK",
                                *LOAD_INITIAL_VIEW_LOCK = "LOAD_INITIAL_VIEW_LOCK";

    void loadGameMode(GameMode mode);
    Promise<> loadFrontEndScreen(GameMode screen);
    ViewPromise processInitialViewLoads(const Promise<std::vector<Ref<UIView>>>& views,
                                        const std::type_info* returnViewType, std::vector<Ref<UIView>> unloadedViews);

    bool isSomewhere() const;  // in a menu or a game mode, or on the way there
    bool isOnTheWay() const { return isUnderWay; }

    Event<> leavesGameMode;  // before the menu loads
    Event<> hasCovered;      // the loading screen hides all that lies behind it
    Event<> hasArrived;      // a menu or a game mode is there

private:
    struct Place {
        GameMode target;
        std::optional<Promise<>> arrival{};  // of a menu; none is a game mode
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

    std::optional<Place> next;  // the last one that was asked for
    Place place;                // of the change under way
    Ref<UIView> cover;          // the loading screen
    bool isUnderWay = false;
};

}
