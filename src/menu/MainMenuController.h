#pragma once
#include "engine/blueprint/Blueprint.h"
#include "features/progression/BagLessons.h"
#include "menu/HomeArrival.h"
#include "ui/views/UIScreen.h"

namespace Game {

// The main menu, or home: the game opens here, and each round ends here. Features fill its places (MenuEntries). Once
// it is shown, it reports what has happened meanwhile, one thing after the other.
class MainMenuController : public UIScreen {
public:
    void onPlayGolf();
    void onSettingsPress();
    void localizeText();  // for texts that code has put together

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void didShow() override;
    void beginHide() override;
    static void describe(Fields<MainMenuController>& f);

private:
    void buildPlaces();
    void hasArrived();
    Routine followNews();
    void join(Node& place, MenuEntries::Place kind);

    Ref<Node> alert, card, buttons, settings, bags;
    BlueprintRef buttonColumn;
    Ref<HomeArrival> arrival;
    std::optional<BagLessons> lessons;
    RoutineId news = 0;
    bool isArriving = false;
};

}
