#pragma once
#include "features/clubs/GuildServiceApi.h"
#include "features/clubs/house/ClubMessagesPage.h"
#include "ui/views/UIView.h"

namespace Game {

class ClubHouseScreenController;
class ClubProfileController;
class CreateClubSettingsController;

// The menu over the clubs' pages: the player's own club, the player's messages, and the settings, which only a
// president has. Beside the button that opens it are those for the rules and for the best clubs.
class ClubsMenuController : public UIView {
public:
    enum class ScreenState { menu_closed, menu_profile, menu_messages, menu_settings };

    void setup(ClubHouseScreenController* clubHouse);
    void gotoClosedState();
    void showScreen();
    void hideScreen();
    void setShowFooter(bool isShown);
    void onGuildInfoUpdated(GuildInfoPointer guild);  // none without a club
    void updateClubMessages();
    std::function<void()> footerRulesButtonAction, footerLeaderboardButtonAction;  // in place of the usual ones

    // Called by the pickers, which lie on the clubs' screen.
    void onClubScreenLocationSave();
    void onClubScreenLogoSave();
    void onClubScreenCancelSetting();

    static void describe(Fields<ClubsMenuController>& f);

private:
    void onOpenMenuClicked();
    void onCloseMenuClicked();
    void onTab(int tab);
    void onRulesButtonClicked();
    void onLeadersButtonClicked();
    void onSaveBtn();
    void onChangeLocationBtn();
    void onChangeLogoBtn();

    void go(ScreenState state);
    void gotoSettingsState();  // with the settings as they are saved
    void showSettings();       // with the changes so far
    void fillSettings();
    void show();
    void updateTabs();
    bool canEdit() const;  // the player, the club's settings
    void saveClubSettings();

    Ref<ClubHouseScreenController> clubHouseController;
    Ref<Node> menu, tools, profilePage, settingsPage, footer;
    Ref<ClubMessagesPage> messagesPage;
    Ref<ToggleGroup> tabs;
    Ref<ClubProfileController> clubProfileController;
    Ref<CreateClubSettingsController> clubSettingsController;
    Ref<Button> saveBtn, clubProfileBtn;

    ScreenState currentScreen = ScreenState::menu_closed, lastScreen = ScreenState::menu_closed;
    bool screenHidden = false, showFooter = true, hasChangedSettings = false;
    std::string titleBeforeOpening;  // empty while it is closed
    GuildInfoPointer userGuildInfo;
    GuildSettings guildSettings, savedSettings;
    Texture2D customClubLogoTexture;
};

}
