#pragma once
#include "features/clubs/GuildServiceApi.h"
#include "features/clubs/house/ClubMessagesList.h"
#include "features/clubs/widgets/CountryClubsPopupModal.h"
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
    void onSendClubMessageBtn();
    void onSaveBtn();
    void onChangeLocationBtn();
    void onChangeLogoBtn();

    void go(ScreenState state);
    void gotoSettingsState(bool keepsChanges);
    void fillSettings();
    void show();
    void updateTabs();
    const GuildInfo::GuildMember* ownEntry() const;

    using Message = ClubMessagesListItemData;
    void openMessage(const Message& message);
    void dismissClubMessage(const Message& message);
    void joinRequestMessageResolution(const CountryClubsPopupModal::Result& result);
    void inviteMessageResolution(const CountryClubsPopupModal::Result& result);
    void removeClubMessage(const std::string& messageId, const std::string& guildId);
    void tellRefusal(const Failure& failure);
    void updateMessagesVisuals();
    void saveClubSettings();

    Ref<ClubHouseScreenController> clubHouseController;
    Ref<Node> menu, tools, profilePage, messagesPage, settingsPage, noMessagesLabel, footer;
    Ref<ToggleGroup> tabs;
    Ref<Node> menuBadge;
    Ref<Label> menuBadgeLabel;
    Ref<ClubMessagesList> clubMessagesList;
    Ref<ClubProfileController> clubProfileController;
    Ref<CreateClubSettingsController> clubSettingsController;
    Ref<Button> sendClubMessageBtn, saveBtn, clubProfileBtn;

    ScreenState currentScreen = ScreenState::menu_closed, lastScreen = ScreenState::menu_closed;
    bool screenHidden = false, showFooter = true, hasChangedSettings = false;
    std::string titleBeforeOpening;  // empty while it is closed
    GuildInfoPointer userGuildInfo;
    ClubMessagesList::Data clubMessages;
    GuildSettings guildSettings, savedSettings;
    Texture2D customClubLogoTexture;
};

}
