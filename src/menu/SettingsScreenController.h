#pragma once
#include "features/social/ProfilePicController.h"
#include "net/services/BuildVersionsService.h"
#include "ui/views/UIScreen.h"
#include "ui/widgets/ToggleControllers.h"

namespace Game {

class SettingsSwitches;
class UserNameController;

// The settings: who the player is, how they want the game to be, and where they find help. It opens with what is
// already known; the server's versions are added when they arrive.
class SettingsScreenController : public UIScreen {
public:
    static void goToPrivacy();
    static void goToTerms();

    void onChangePicture();
    void onSecureAccount();
    void onRecoverAccount();
    void onDeleteAccount();
    void onKeepAccount();
    void onPlayTutorial();
    void onViewHelp();
    void onViewQSchool();
    void onViewPrivacy();
    void onViewTermsConditions();

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<SettingsScreenController>& f);

private:
    void showSecurity();
    void showDeletion(const struct UserDeletionStatus& status);
    void showLanguages();
    void showPictureChoices();
    void localizeText();  // for texts that code has put together

    Ref<UserNameController> userName;
    Ref<ProfilePicController> picture;
    Ref<SettingsSwitches> settingsSwitches;
    Ref<Node> deletion, security, languages, pictures, schoolRow;
    BlueprintRef choiceRow;
    Ref<Label> deletionDate, clientVersion, serverVersion, userId;
    std::vector<Ref<GeneralSelectionToggleController>> languageRows, pictureRows;
    std::optional<BuildVersions> buildVersions;
};

}
