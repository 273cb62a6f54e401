#pragma once
#include "engine/interface/TextField.h"
#include "features/clubs/ClubOverviewList.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/clubs/house/ClubPickers.h"
#include "features/social/ImagePicker.h"
#include "ui/views/UIView.h"

namespace Game {

class ClubHouseScreenController;
class ClubProfileController;
class CreateClubSettingsController;

// The pages for a player without a club, who can join or found one here. A club's place and logo are also chosen here,
// and any other club is shown here.
class ClubsScreenController : public UIView {
public:
    enum class ScreenState { welcome, join, customSearch, location, create, congrats, logoDesigner, clubProfile };

    // --- for the club house
    void setup(ClubHouseScreenController* clubHouse);
    void gotoWelcomeScreen();
    void gotoCongratsScreen(bool wasCreated, const GuildInfo& info);
    void gotoClubProfile(GuildInfoPointer info, ClubPointSortTypes sortType, const std::string& seasonId);
    void showScreen() { node().setActive(true); }
    void hideScreen() { node().setActive(false); }
    bool isFinding() const { return currentScreen == ScreenState::join; }
    bool isFounding() const { return isCreating; }  // the server has been asked

    // --- for the settings of a club: what was chosen goes to the clubs' menu
    void pickLocation(const std::string& code);
    void pickLogo(const std::string& stockLogoId, const Texture2D& ownPicture, const std::string& currentUrl);
    bool stopPicking() { return std::exchange(isChangingGuildSetting, false); }  // true when the player was choosing
    std::string selectedLocationCode() const;
    const std::string& selectedStockLogo() const { return selectedClubLogo; }  // empty for a club's own picture
    const Texture2D& customLogo() const { return customClubLogoTexture; }

    static void describe(Fields<ClubsScreenController>& f);

private:
    void onJoinAClubClicked();
    void onCreateAClubClicked();
    void onCustomSearchBtn() { gotoCustomSearch(); }
    void onRestartBtn() { searchClubs(); }
    void onSearchBtn();
    void onResetBtn();
    void onAcceptBtn();
    void onCreateBtn();
    void onSaveBtn();
    void onGetStartedBtn();
    void onSelectLocationBtn();
    void onLogoDesignBtn();
    void onCustomClubLogoBtn();
    void onLocationSearchChanged() { updateLocationRows(); }

    void changeScreenState(ScreenState state, const char* title, const char* header, std::function<void()> back);
    void gotoJoinClub();
    void gotoCustomSearch();
    void gotoCreateClub();
    void gotoLocationSelect(const std::string& confirmText, std::function<void()> back);
    void gotoClubLogoSelect(const std::string& currentUrl, std::function<void()> back);
    void searchClubs();
    void updateLocationRows();
    void updateLocationImage();
    void selectLogo(const std::string& logoId);
    void showLogoPreview(const std::string& currentUrl);
    void saveClubSetting();
    void createClub();
    void dealWithCreateFailed(const Failure& failure);

    Ref<ClubHouseScreenController> clubHouseController;
    std::vector<Ref<Node>> pages;  // one for each state
    Ref<Label> headerText, graClubName, graEstDate, acceptBtnText, createBtnText;
    Ref<Node> noClubsFoundText;
    Ref<Picture> searchingLocationImage;
    Ref<ClubPicController> graClubLogo, logoPreview;
    Ref<ClubOverviewList> openClubsList;
    Ref<Node> retrievingClubs;
    Ref<ClubLocationList> locationList;
    Ref<TextField> locationSearchInputField;
    Ref<ClubLogoDesignList> presetLogosList;
    Ref<ImagePicker> clubCustomImagePicker;
    Ref<Button> createBtn, clubProfileMainBtn;
    Ref<CreateClubSettingsController> createClubSettingsController;
    Ref<ClubCustomSearchController> clubCustomSearchController;
    Ref<ClubProfileController> clubProfileController;

    ScreenState currentScreen = ScreenState::welcome;
    // One and the same record until the player searches or resets; until then the form also counts for the list.
    std::shared_ptr<GuildSearchParams> currentSearchParams, customSearchParams;
    GuildSettings guildSettings;
    int selectedLocation = 0, tempSelectedLocation = 0;  // the second one during the choice
    std::string selectedClubLogo;
    Texture2D customClubLogoTexture;
    bool showFirstLocation = false, isChangingGuildSetting = false, isCreating = false;
    int search = 0;  // counts up; an answer to an older one is ignored
};

}
