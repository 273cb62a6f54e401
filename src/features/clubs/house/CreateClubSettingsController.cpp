/*
 * Holds the form for a club's settings, used both for a club being founded and for one that
 * exists, in which case the saved settings come along for comparison. setCreateParams fills the
 * form and must come first, since it supplies the button that later edits update. The drop-downs
 * change guildSettings directly, while name and description are edited in pop-ups whose answers
 * come back through ask. Before saving, checkIfClubSettingsValid either refuses, or leads through
 * up to two warnings to the caller's action.
 */
#include "features/clubs/house/CreateClubSettingsController.h"

#include "core/services/ServiceLocator.h"
#include "core/text/PlayerText.h"
#include "core/text/Translation.h"
#include "engine/text/PlainText.h"
#include "features/clubs/ClubOverviewList.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/clubs/house/ClubPickers.h"
#include "features/leaderboards/LeagueServiceApi.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"

namespace Game {

using Popup = CountryClubsPopupModal;

static const ComponentClass<CreateClubSettingsController> clubSettingsClass("CreateClubSettingsController");
static std::string aboutForm(const char* key) { return translate("guilds", key); }

void CreateClubSettingsController::describe(Fields<CreateClubSettingsController>& f) {
    using C = CreateClubSettingsController;
    f("nameField", &C::nameField), f("descriptionField", &C::descriptionField), f("locationText", &C::locationText);
    f("locationImage", &C::locationImage);
    f("typeField", &C::typeField), f("levelRequirementField", &C::levelRequirementField);
    f("clubPicController", &C::clubPicController);
    f.method("onClubNameSelected", &C::onClubNameSelected);
    f.method("onClubDescriptionSelected", &C::onClubDescriptionSelected);
    f.method("onTypeDropDownIndexChanged", &C::onTypeDropDownIndexChanged);
    f.method("onLevelRequirementDropDownIndexChanged", &C::onLevelRequirementDropDownIndexChanged);
}

// Replaces the whole state of the form, including edits not yet taken over by the caller. Without
// original settings the club counts as new, and the warnings before saving then look at the chosen
// values alone.
void CreateClubSettingsController::setCreateParams(const GuildSettings& newParams, Button* newMainButton,
                                                   std::optional<GuildSettings> newOriginalSettings,
                                                   bool newCanComplete, const std::string& translatedLocation,
                                                   const Texture2D& customClubImage,
                                                   const std::string& customClubLogoUrl) {
    guildSettings = newParams, originalSettings = std::move(newOriginalSettings);
    mainButton = newMainButton, canComplete = newCanComplete;
    auto shown = [](const Ref<Label>& label, const std::string& text, const char* otherwise) {
        label->setText(text.empty() ? aboutForm(otherwise) : text);
    };
    shown(nameField, guildSettings.name, "enter-description-placeholder");
    shown(descriptionField, guildSettings.description, "enter-description-placeholder");
    locationText->setText(translatedLocation);
    showClubFlag(*locationImage, guildSettings.location);
    showClubLogo(*clubPicController, customClubImage, guildSettings.stockLogoId, customClubLogoUrl);

    std::vector<std::string> types, levels;
    // The position in this list is used as the number of the mode, here and in
    // onTypeDropDownIndexChanged, so the order must match the values of GuildJoinMode.
    for (auto mode : {GuildJoinMode::PUBLIC, GuildJoinMode::PRIVATE, GuildJoinMode::CLOSED})
        types.push_back(translate("guilds", "type-" + inLowerCase(enumText(mode))));
    typeField->setOptions(types, int(guildSettings.joinMode));
    int level = 0;
    const auto& divisions = getService<LeagueServiceApi>().getLeagueDivisions();
    for (int i = 0; i < int(divisions.size()); ++i) {
        levels.push_back(divisions[std::size_t(i)].getDivisionName());
        // The field wants a position, while the settings hold an id. With ids 5, 7 and 9 and a
        // minimum of 7, level becomes 1; an id that no division has leaves the first entry
        // selected.
        if (divisions[std::size_t(i)].id == guildSettings.minimumJoinDivisionId) level = i;
    }
    levelRequirementField->setOptions(levels, level);
    updateMainButton(true);
}

void CreateClubSettingsController::updateMainButton(bool active) {
    using enum GuildSettings::ValidationResult;
    mainButton->setInteractable(active || (guildSettings.checkIfSettingsValid() == Passed && canComplete));
}

void CreateClubSettingsController::onTypeDropDownIndexChanged(int index) {
    guildSettings.joinMode = GuildJoinMode(index);
    updateMainButton(true);
}
void CreateClubSettingsController::onLevelRequirementDropDownIndexChanged(int index) {
    // Turns the position back into an id, which relies on the divisions having the same order as
    // when the options were filled. at() throws if the index is out of range.
    guildSettings.minimumJoinDivisionId = getService<LeagueServiceApi>().getLeagueDivisions().at(std::size_t(index)).id;
    updateMainButton(true);
}

// Ties a pop-up to the member function that deals with its answer. The window can outlive the
// form, so the form is tested before the call and the answer is dropped if it is gone.
void CreateClubSettingsController::ask(Popup::LoadData question,
                                       void (CreateClubSettingsController::*answer)(const Popup::Result&)) {
    question.resolutionAction = [self = Ref(this), answer](const Popup::Result& result) {
        if (self) (self.get()->*answer)(result);
    };
    openWindow(clubsPopupModal, std::move(question));
}

// --- the name

void CreateClubSettingsController::onClubNameSelected() {
    ask({.titleText = aboutForm("create.name-pop-title"),
         .bodyText = aboutForm("create.name-pop-body"),
         .positiveButtonText = aboutForm("create.accept"),
         .showNameInput = true,
         .nameInputText = guildSettings.name},
        &CreateClubSettingsController::checkClubName);
}
// Cancelling, an empty name or the unchanged name ends the matter without asking the server.
// Otherwise the name is captured by value, as the result is only a reference, and either outcome
// goes on to tellName.
void CreateClubSettingsController::checkClubName(const Popup::Result& result) {
    if (result.resolution != Popup::Resolution::Positive || result.name.empty() || result.name == guildSettings.name)
        return;
    lockedWhile("CHECK_NAME_AVAILABLE", getService<GuildServiceApi>().checkGuildName(result.name))
        .then(this, [this, name = result.name] { tellName(name, true); })
        .catchError(this, [this, name = result.name] { tellName(name, false); });
}
// Any failure of the request is shown as a name that can't be had, not only a name already taken.
// The input is locked, so that the name the player confirms is the one that was checked.
void CreateClubSettingsController::tellName(const std::string& name, bool isFree) {
    ask({.titleText = aboutForm("create.name-pop-title"),
         .bodyText = aboutForm(isFree ? "create.name-pop-body-clear" : "create.name-pop-body-fail"),
         .positiveButtonText = isFree ? translate("common", "ok") : aboutForm("create.re-enter"),
         .showNameInput = true,
         .nameInputInteractable = false,
         .nameInputText = name},
        isFree ? &CreateClubSettingsController::onNameAvailable : &CreateClubSettingsController::onNameFailed);
}
// The name enters the settings only here, after the check and a second confirmation; closing the
// pop-up leaves the old name in place.
void CreateClubSettingsController::onNameAvailable(const Popup::Result& result) {
    if (result.resolution != Popup::Resolution::Positive) return;
    guildSettings.name = result.name;
    nameField->setText(result.name);
    updateMainButton(true);
}
void CreateClubSettingsController::onNameFailed(const Popup::Result& result) {
    // Starts over with the name from the settings, not with the one that was refused.
    if (result.resolution == Popup::Resolution::Positive) onClubNameSelected();
}

void CreateClubSettingsController::onClubDescriptionSelected() {
    ask({.titleText = aboutForm("create.desc-pop-title"),
         .bodyText = aboutForm("create.desc-pop-body"),
         .positiveButtonText = aboutForm("create.accept"),
         .showDescriptionInput = true,
         .descriptionInputText = guildSettings.description},
        &CreateClubSettingsController::onClubDescription);
}
void CreateClubSettingsController::onClubDescription(const Popup::Result& result) {
    if (result.resolution != Popup::Resolution::Positive) return;
    // The text is normalised before it is stored, so the form shows the same text that the
    // settings hold.
    guildSettings.description = oneLine(result.description, lengthOf(result.description));  // as the club will keep it
    descriptionField->setText(guildSettings.description);
    updateMainButton(true);
}

// --- checks before saving

void CreateClubSettingsController::checkIfClubSettingsValid(const Action& onValidAction) {
    if (guildSettings.checkIfSettingsValid() != GuildSettings::ValidationResult::Passed) {
        openWindow(clubsPopupModal, {.titleText = aboutForm("create-invalid-name-title"),
                                     .bodyText = aboutForm("create-invalid-name-body"),
                                     .positiveButtonText = aboutForm("make-changes")});
        return;
    }
    const auto& divisions = getService<LeagueServiceApi>().getLeagueDivisions();
    const auto firstPro = std::ranges::find(divisions, DivisionType::Pro, &LeagueDivisionDefn::divisionType);
    // Warns only about a new or changed minimum at or above the first Pro division. If that has id
    // 10, raising the minimum from 8 to 12 warns, while a club already saved with 12 isn't warned
    // again. Without a Pro division there is no warning.
    showMinJoinDivisionWarning =
        firstPro != divisions.end() && guildSettings.minimumJoinDivisionId >= firstPro->id &&
        (!originalSettings || originalSettings->minimumJoinDivisionId != guildSettings.minimumJoinDivisionId);
    const bool closes = guildSettings.joinMode == GuildJoinMode::CLOSED &&
                        (!originalSettings || originalSettings->joinMode != GuildJoinMode::CLOSED);
    // When both warnings apply, the one about closing comes first and the member flag stays set,
    // which is how completeWarningPopup knows that the second is still due.
    if (closes)
        warn("create-warning-type-body", onValidAction);
    else if (showMinJoinDivisionWarning)
        showMinLevelWarning(onValidAction);
    else
        onValidAction();
}
void CreateClubSettingsController::showMinLevelWarning(const Action& onValidAction) {
    // Cleared before the pop-up opens; otherwise ignoring this warning would bring it up again
    // without end and the action would never run.
    showMinJoinDivisionWarning = false;
    warn("create-warning-level-body", onValidAction);
}
// The action travels inside the pop-up's data and comes back with the result, so the form needn't
// keep it between the two warnings.
void CreateClubSettingsController::warn(const char* body, const Action& onValidAction) {
    ask({.titleText = aboutForm("create-warning-title"),
         .bodyText = aboutForm(body),
         .positiveButtonText = aboutForm("make-changes"),
         .neutralButtonText = aboutForm("create-warning-ignore-button"),
         .passingObject = onValidAction},
        &CreateClubSettingsController::completeWarningPopup);
}
void CreateClubSettingsController::completeWarningPopup(const Popup::Result& result) {
    // Neutral is the button for ignoring the warning. Any other answer, such as the one to make
    // changes, drops the action and leaves the player on the form.
    if (result.resolution != Popup::Resolution::Neutral) return;
    // The type must be exactly the one stored by warn, or any_cast throws.
    const auto action = std::any_cast<Action>(result.passingObject);
    // For a club newly closed with a Pro minimum, the first pass finds the flag set and shows the
    // level warning; the second finds it cleared and runs the action.
    showMinJoinDivisionWarning ? showMinLevelWarning(action) : action();
}

}
