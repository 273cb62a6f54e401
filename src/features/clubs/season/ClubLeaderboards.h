/*
 * Declares two screens that rank clubs and the window constants that open them. Each screen gets
 * its input as a LoadData value through its window, and both inputs carry the action for a tap on
 * a club. The season screen also needs a guild, a season, a division and the season's config, so
 * its window takes plain LoadData. The other window wraps its LoadData in OrNone and can be opened
 * without any.
 */
#pragma once
#include "engine/interface/TextField.h"
#include "features/clubs/ClubOverviewList.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/clubs/widgets/PlacesBefore.h"
#include "ui/views/UIScreen.h"
#include "ui/views/Window.h"
#include "ui/widgets/TextDropdown.h"

namespace Game {

// Shows the clubs of a season, all or those of one division, around the player's own club or one that was searched for.
class ClubsDivisionLeaderboardController : public UIScreen {
public:
    struct LoadData {
        std::string guildId, seasonId;
        // The braces give a division that nobody sets the enum's zero value instead of an
        // indeterminate one.
        GuildSeasonDivision division{};
        // Shared and const: the screen keeps the config alive while it holds this pointer, but
        // cannot change it through here.
        std::shared_ptr<const GuildSeasonConfig> seasonConfig;
        ClubOverviewItemData::ClickAction openClub;
    };
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<ClubsDivisionLeaderboardController>& f);

private:
    void onSeasonPointsDropdown(int option);
    void onSearchInputBox();
    void onSearchCancel();
    void refresh();
    void showEntries(const GuildLeaderboardResult& result, bool isDivision);
    void showRanking(const GuildSummary& club);
    void showRows(ClubOverviewList::Data rows);

    Ref<ClubOverviewList> clubsList;
    Ref<TextDropdown> dropdown;
    Ref<TextField> searchInput;
    Ref<Node> emptyLeaderboard, cancelButton;
    LoadData loadData;
    std::string currentGuildId;
    GuildSeasonDivision currentSeasonDivision{};
    int dropdownOption = 0, request = 0;
    bool isOtherClub = false;
};
inline constexpr Window<ClubsDivisionLeaderboardController::LoadData> clubDivisionRankLeaderboard{
    "Blueprints/Screens/CountryClubs/ClubDivisionRankLeaderboard"};

// The best clubs of all time and of this week.
class ClubLeadersModalController : public UIScreen {
public:
    struct LoadData {
        ClubOverviewItemData::ClickAction openClub;  // none: a tap on a club does nothing
    };
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<ClubLeadersModalController>& f);

private:
    void loadTab(int tab);
    LoadData loadData;
    PlacesBefore placesBefore;
    Ref<ClubOverviewList> clubsList;
    Ref<Node> emptyLeaderboard, retrievingClubs;
    int request = 0;
};
// Opened without data, the screen has no openClub to call, which is the case described at that
// field.
inline constexpr Window<OrNone<ClubLeadersModalController::LoadData>> clubLeadersModal{
    "Blueprints/Modals/CountryClubs/ClubLeadersModal"};

}
