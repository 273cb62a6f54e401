#pragma once
#include "features/clubs/ClubPicController.h"
#include "features/clubs/GuildRecords.h"
#include "features/clubs/widgets/CountryClubsPopupModal.h"
#include "ui/widgets/TextDropdown.h"

namespace Game {

// The form with a club's settings, for a new club or for the president's own.
class CreateClubSettingsController : public Component {
public:
    // `originalSettings`: the saved ones; none for a new club.
    void setCreateParams(const GuildSettings& newParams, Button* newMainButton,
                         std::optional<GuildSettings> newOriginalSettings, bool newCanComplete,
                         const std::string& translatedLocation, const Texture2D& customClubImage,
                         const std::string& customClubLogoUrl);
    const GuildSettings& settings() const { return guildSettings; }  // as they are filled in now
    void updateMainButton(bool active);
    // Calls the action when nothing is missing and the player has confirmed the warnings about unusual choices.
    using Action = std::function<void()>;
    void checkIfClubSettingsValid(const Action& onValidAction);

    void onClubNameSelected();
    void onClubDescriptionSelected();
    void onTypeDropDownIndexChanged(int index);
    void onLevelRequirementDropDownIndexChanged(int index);
    static void describe(Fields<CreateClubSettingsController>& f);

private:
    void ask(CountryClubsPopupModal::LoadData question,
             void (CreateClubSettingsController::*answer)(const CountryClubsPopupModal::Result&));
    void checkClubName(const CountryClubsPopupModal::Result& result);
    void tellName(const std::string& name, bool isFree);
    void onNameAvailable(const CountryClubsPopupModal::Result& result);
    void onNameFailed(const CountryClubsPopupModal::Result& result);
    void onClubDescription(const CountryClubsPopupModal::Result& result);
    void completeWarningPopup(const CountryClubsPopupModal::Result& result);
    void showMinLevelWarning(const Action& onValidAction);
    void warn(const char* body, const Action& onValidAction);

    Ref<Label> nameField, descriptionField, locationText;
    Ref<Picture> locationImage;
    Ref<TextDropdown> typeField, levelRequirementField;
    Ref<ClubPicController> clubPicController;
    Ref<Button> mainButton;
    std::optional<GuildSettings> originalSettings;
    GuildSettings guildSettings;
    bool showMinJoinDivisionWarning = false, canComplete = true;
};

}
