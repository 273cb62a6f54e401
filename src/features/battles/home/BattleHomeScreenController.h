#pragma once
#include "features/battles/home/BattleEventItem.h"
#include "features/battles/home/BattleRoad.h"
#include "features/news/EventBanners.h"
#include "ui/views/MenuScreen.h"
#include "ui/widgets/LabelWidgets.h"
#include "ui/widgets/TextDropdown.h"

namespace Game {

// The battles that run and those that come, in one division at a time. The list is worked out once a second, and
// rebuilt only when other battles are in it.
class BattleHomeScreenController final : public MenuScreen {
public:
    void enter(const BattleDivision& division) { road.enter(division); }  // a row was tapped
    void onRulesRewards();
    void onLeaders();
    void onWallOfFame();

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<BattleHomeScreenController>& f);

private:
    void handleSchedule(const BattleScheduleUpdatedEvent& event);
    void chooseDivision();
    void handleDivisionSelected(int index);
    void askForFirstPrize();
    void showHeaderInfo(const std::vector<BattleDivision>& battles);
    void updateUI();
    std::vector<BattleDivision> battlesToShow() const;  // of the chosen division
    void fillRowsAgain();
    void openAnnounced(const EventMessageItem& message);

    std::vector<BattleInfoPointer> scheduledBattles;
    std::optional<DivisionType> selectedDivision;   // none before the first battle is known
    std::vector<std::string> shownTemplates;        // of the rows
    std::string firstPrize;                         // of that division, in words; empty until it is known
    std::optional<Promise<>> getBattleInfoPromise;  // until the first schedule has come
    BattleRoad road;

    Ref<Node> divisionPart, headerInfoPart, noBattles, downloadPart;
    Ref<WebImage> headerDivisionIcon;
    Ref<TextDropdown> divisionTabs;
    Ref<TurningText> headerInfoField;
    Ref<EventBanners> banners;
    Ref<BattleEventList> events;
    Ref<DownloadBarController> downloadBar;
};

}
