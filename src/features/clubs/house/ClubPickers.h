#pragma once
#include <array>
#include <string>

#include "core/text/Translation.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Button.h"
#include "engine/interface/TextField.h"
#include "engine/text/PlainText.h"
#include "features/clubs/ClubPicController.h"
#include "features/clubs/GuildRecords.h"
#include "models/GlobalGameData.h"
#include "ui/lists/ListViewController.h"
#include "ui/widgets/TextDropdown.h"

namespace Game::ClubLocations {

// The places where clubs can be at home. The first one means "no choice" in a search, the second is a new club's.
inline constexpr std::array<const char*, 39> codes = {
    "Any", "Global", "Asia", "North-America", "South-America", "Africa", "Europe", "Oceania", "Antarctica", "USA",
    "GBR", "CAN",    "AUS",  "IND",           "DEU",           "FRA",    "ESP",    "ITA",     "SWE",        "JPN",
    "BRA", "CHE",    "NLD",  "IRL",           "THA",           "RUS",    "PAK",    "ZAF",     "NZL",        "IDN",
    "MYS", "MEX",    "NOR",  "VNM",           "TUR",           "DNK",    "BEL",    "SAU",     "PHL"};
inline constexpr int any = 0, global = 1;

inline std::string nameOf(const std::string& code) {
    return code.empty() ? "" : translate("location", engine::inLowerCase(code));
}
// The place for the device's language: "de-CH" gives Switzerland. `otherwise` when its country is not in the list.
inline int indexOfLanguage(const std::string& language, int otherwise) {
    constexpr std::array<const char*, 30> regions = {"US", "GB", "CA", "AU", "IN", "DE", "FR", "ES", "IT", "SE",
                                                     "JP", "BR", "CH", "NL", "IE", "TH", "RU", "PK", "ZA", "NZ",
                                                     "ID", "MY", "MX", "NO", "VN", "TR", "DK", "BE", "SA", "PH"};
    for (std::size_t i = 0; i < regions.size(); ++i)
        if (language.ends_with(std::string("-") + regions[i])) return int(codes.size() - regions.size() + i);
    return otherwise;
}
inline int indexOf(const std::string& code, int otherwise) {
    for (int i = 0; i < int(codes.size()); ++i)
        if (code == codes[std::size_t(i)]) return i;
    return otherwise;
}

}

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
const Map<std::string, StockClubLogo>& stockClubLogos();  // those that the game has; none before the login
// Shows a club's own picture, or else the game's logo with this id, or else the picture at the address.
void showClubLogo(ClubPicController& shown, const Texture2D& own, const std::string& stockLogoId,
                  const std::string& address);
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
