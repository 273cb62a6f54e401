#pragma once
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Button.h"
#include "engine/interface/TextField.h"
#include "features/clubs/ClubPicController.h"
#include "features/clubs/GuildRecords.h"
#include "models/GlobalGameData.h"
#include "ui/lists/ListViewController.h"
#include "ui/widgets/TextDropdown.h"

// What a player who looks for a club or founds one chooses from: places, logos, and what the club should be like.
namespace Game {

struct ClubsLocationRowItemData : ListViewItemData {
    ClubsLocationRowItemData() : ListViewItemData("LocationRowItem") {}
    int locationIndex = 0;  // in ClubLocations
    std::string translatedLocation;
    bool isSelected = false;
    std::function<void(int locationIndex)> select;
};
class ClubsLocationRowItem : public ListViewItem<ClubsLocationRowItemData> {
public:
    void UpdateImmediateData() override;
    void UpdateDirtyData() override { OnUpdateComplete(); }
    void onRowClicked();
    static void describe(Fields<ClubsLocationRowItem>& f);

private:
    Ref<Label> countryName;
    Ref<Picture> flagImage;
    Ref<Node> selectOutline;
};
using ClubLocationList = ListViewController<ClubsLocationRowItemData, ClubsLocationRowItem>;

class ClubLogoItem : public Component {
public:
    std::string logoId;
    Event<std::string> onClicked;  // with its id
    void show(const StockClubLogo& logo, const std::string& id);
    void setSelectedStatus(bool isSelected) { selected->setActive(isSelected); }
    void onLogoClicked() { onClicked(logoId); }
    static void describe(Fields<ClubLogoItem>& f);

private:
    Ref<ClubPicController> logoImage;
    Ref<Node> selected;
};
// The logos that the game has, in their order.
class ClubLogoDesignList : public Component {
public:
    Event<std::string> onChosen;
    void show(const Map<std::string, StockClubLogo>& logos, const std::string& selectedId);
    void select(const std::string& logoId);  // empty: the player has their own picture
    static void describe(Fields<ClubLogoDesignList>& f);

private:
    BlueprintRef item;
    std::vector<Ref<ClubLogoItem>> items;
};

// Writes each choice straight into the search terms that it was given.
class ClubCustomSearchController : public Component {
public:
    void setSearchParams(std::shared_ptr<GuildSearchParams> params, const std::string& translatedLocation);
    void setSearchName(const std::string& text) { searchParams->name = text; }
    void onMinDivisionDropdownChanged(int index) {
        searchParams->minimumLastSeasonDivision = GuildSeasonDivision(index);
    }
    void onFullClubToggle(bool isOn) { searchParams->includeFull = isOn; }
    void onInviteOnlyToggle(bool isOn) { searchParams->inviteOnly = isOn; }
    void onQualifyToggle(bool isOn) { searchParams->checkQualifications = isOn; }
    static void describe(Fields<ClubCustomSearchController>& f);

private:
    Ref<TextField> searchNameField;
    Ref<Label> searchingLocationText;
    Ref<TextDropdown> minDivisionDropdown;
    Ref<Toggle> fullClubToggle, inviteOnlyToggle, qualifyToggle;
    std::shared_ptr<GuildSearchParams> searchParams = std::make_shared<GuildSearchParams>();
};

}
