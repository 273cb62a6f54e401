/*
 * Declares the window for rules and rewards, and the view that fills three reward texts. The
 * window's data is optional and only picks the first page. The reward view takes no config from
 * the window but loads it by itself.
 */
#pragma once
#include "engine/interface/Label.h"
#include "features/clubs/GuildServiceApi.h"
#include "ui/views/TabPages.h"
#include "ui/views/UIScreen.h"
#include "ui/views/Window.h"

namespace Game {

// How a season goes, and what it brings in each division.
class ClubRulesRewardsModalController : public UIScreen {
public:
    struct LoadData {
        int initialScreen = 0;  // 1: the rewards
    };
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<ClubRulesRewardsModalController>& f);

private:
    Ref<TabPages> pages;
    // Copied from the data in beginLoad and read in afterLoad.
    int initialScreen = 0;
};
inline constexpr Window<OrNone<ClubRulesRewardsModalController::LoadData>> clubRulesRewardsModal{
    "Blueprints/Modals/CountryClubs/ClubRulesRewardsModal"};

class ClubRewardsTabController : public UIView {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<ClubRewardsTabController>& f);

private:
    // Null is allowed and puts the same "missing" text on all three pages.
    void show(const GuildSeasonConfig* config);
    Ref<Label> page1Body, page2Body, page3Body;
};

}
