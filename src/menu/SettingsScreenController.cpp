/*
 * Fills the settings screen and leads from it to the account, the help, the tutorial and the legal
 * pages. `beginLoad` shows what is known at once; the security of the account, its planned
 * deletion and the build versions can follow later, and each then redraws its own part.
 * `localizeText` runs at load, when the versions arrive and after each change of language, so
 * whatever it calls must bear being repeated.
 */
#include "menu/SettingsScreenController.h"

#include "account/AccountManagementController.h"
#include "account/AuthServiceApi.h"
#include "account/DeletionServiceApi.h"
#include "account/UserNameController.h"
#include "account/UserServiceApi.h"
#include "assets/AssetManager.h"
#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "core/text/Translation.h"
#include "engine/blueprint/States.h"
#include "engine/describe/Enumeration.h"
#include "engine/files/Content.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/news/WebPages.h"
#include "features/social/FriendWindows.h"
#include "menu/HelpScreenController.h"
#include "menu/SettingsSwitches.h"
#include "models/GameDataServiceApi.h"
#include "presentation/rendering/GolfRenderQualityManager.h"
#include "ui/localization/GameLocManager.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<SettingsScreenController> settingsScreenClass("SettingsScreenController");

void SettingsScreenController::describe(Fields<SettingsScreenController>& f) {
    using S = SettingsScreenController;
    f.inherit<UIScreen>();
    f("userName", &S::userName), f("picture", &S::picture), f("settingsSwitches", &S::settingsSwitches);
    f("deletion", &S::deletion), f("deletionDate", &S::deletionDate);
    f("security", &S::security), f("languages", &S::languages), f("pictures", &S::pictures);
    f("choiceRow", &S::choiceRow), f("schoolRow", &S::schoolRow);
    f("clientVersion", &S::clientVersion), f("serverVersion", &S::serverVersion), f("userId", &S::userId);
    f.method("onChangePicture", &S::onChangePicture);
    f.method("onSecureAccount", &S::onSecureAccount), f.method("onRecoverAccount", &S::onRecoverAccount);
    f.method("onDeleteAccount", &S::onDeleteAccount), f.method("onKeepAccount", &S::onKeepAccount);
    f.method("onPlayTutorial", &S::onPlayTutorial);
    f.method("onViewHelp", &S::onViewHelp), f.method("onViewQSchool", &S::onViewQSchool);
    f.method("onViewPrivacy", &S::onViewPrivacy), f.method("onViewTermsConditions", &S::onViewTermsConditions);
}

void SettingsScreenController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                         const ViewData& restoreState) {
    const User& user = player();
    userName->create(user.username, true);
    picture->setUserAndImage({user.id, user.username, user.profilePicURL}).ifPossible();
    settingsSwitches->create();
    // The event only tells of later changes, so the present state is also shown right away.
    hear<AuthCredentialsUpdatedEvent>(this, [this](const AuthCredentialsUpdatedEvent&) { showSecurity(); });
    showSecurity();
    // The listener has to be there before the status is asked for: the result of the promise is
    // not used here, and the status reaches the screen only through this event.
    hear<AccountDeletionEvent>(this, [this](const AccountDeletionEvent& event) { showDeletion(event.status); });
    getService<DeletionServiceApi>().getUserDeletionStatus().ifPossible();
    // Called once per load and not from `localizeText`, because each call adds new rows.
    showLanguages();
    // Without the school's service the row would lead nowhere, so it is hidden.
    schoolRow->setActive(ServiceLocator::instance()->hasService<QSchoolServiceApi>());
    // The screen does not wait for the versions. Until they arrive, `localizeText` leaves out the
    // two version lines; then it runs again and fills them in.
    getService<BuildVersionsServiceApi>()
        .getBuildVersions()
        .then(this,
              [this](const BuildVersions& versions) {
                  buildVersions = versions;
                  localizeText();
              })
        .ifPossible();
    localizeText();
    if (auto* texts = LocManager::instance()) texts->onLocalizationUpdated.subscribe(this, [this] { localizeText(); });
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

// Asks the service rather than taking anything from the event, so that it serves both the first
// showing and every update.
void SettingsScreenController::showSecurity() {
    setState(*security, getService<AuthServiceApi>().isAccountSecured() ? "secured" : "");
}

void SettingsScreenController::showDeletion(const UserDeletionStatus& status) {
    setState(*deletion, status.scheduledTime ? "planned" : "");
    // Only a planned deletion has a time, and the optional may not be read without one.
    if (status.scheduledTime)
        deletionDate->setText(translate("auth", "delete-account.date", {{"date", shortDate(*status.scheduledTime)}}));
}

// --- texts

void SettingsScreenController::showLanguages() {
    auto* texts = GameLocManager::instance();
    if (!texts) return;
    for (const auto& [system, code] : texts->supportedLanguages()) {
        // A language can be supported without its texts being in the content. For the code "de"
        // the file "Data/Localization/de.lang" must be readable, or the language gets no row.
        if (!world().part<Content>().read("Data/Localization/" + code + ".lang")) continue;  // no texts for it
        auto& row = *choiceRow.instantiate(languages.get()).get<GeneralSelectionToggleController>();
        // The code serves as the identifier of the row. It is what the callback reads back and
        // what `updateUI` is later given to compare with.
        row.setData(translate("settings", "language." + code), code, code == texts->currentLanguage(),
                    [](GeneralSelectionToggleController& chosen) {
                        const std::string language = chosen.identifier();
                        // Nothing needs to update the other rows here: the change of language
                        // leads to `localizeText`, which passes the new code to each of them.
                        GameLocManager::instance()->setLanguage(language);  // all texts change at once
                        AnalyticsUtils::post("language-select", {{"LANGUAGE_SELECTED", language}});
                    });
        languageRows.emplace_back(&row);
    }
}

// How finely the course is drawn.
void SettingsScreenController::showPictureChoices() {
    using Choice = GolfRenderQualityManager::Choice;
    auto* quality = GolfRenderQualityManager::instance();
    if (!quality) return;
    // The value of each choice is also its index in `pictureRows`, so the values must be 0, 1 and
    // 2 and the list must keep that order. Otherwise a row would be missing when it is used below.
    for (const Choice choice : {Choice::automatic, Choice::finest, Choice::lightest}) {
        const auto at = std::size_t(choice);
        // Rows are made only on the first call. Then the sizes 0, 1 and 2 match the choices in
        // turn; on a later call the size is 3, nothing matches, and the existing rows just get new
        // texts.
        if (at == pictureRows.size())
            pictureRows.emplace_back(choiceRow.instantiate(pictures.get()).get<GeneralSelectionToggleController>());
        // The name of the choice is both the end of the translation key and the identifier of the
        // row.
        const std::string name(enumText(choice));
        pictureRows[at]->setData(translate("settings", "picture." + name), name, choice == quality->choice(),
                                 [this, quality, choice](GeneralSelectionToggleController& chosen) {
                                     quality->choose(choice);
                                     // Choosing a quality does not lead to `localizeText`, so all
                                     // rows are told here which one is chosen now, including the
                                     // one that was chosen before.
                                     for (auto& row : pictureRows) row->updateUI(chosen.identifier());
                                 });
    }
}

void SettingsScreenController::localizeText() {
    showPictureChoices();
    const auto* texts = LocManager::instance();
    // A row may have gone in the meantime, so each reference is tested.
    for (auto& row : languageRows)
        if (row) row->updateUI(texts->currentLanguage());
    userId->setText(translate("settings", "userID", {{"id", getService<UserServiceApi>().getUserId().value_or("")}}));
    // Everything below needs the versions. Texts that do not depend on them belong above this
    // line, or they would stay empty until the server answers.
    if (!buildVersions) return;
    const BuildVersions& all = *buildVersions;
    const auto* assets = AssetManager::instance();
    // The part after " D:" is the same in every language. It is the id of the asset manifest, such
    // as " D:42", or " D:-1" if there is no asset manager.
    clientVersion->setText(translate("settings", "clientVersion",
                                     {{"major", all.clientMajorVersion},
                                      {"minor", all.clientMinorVersion},
                                      {"patch", all.clientPatchVersion},
                                      {"build", all.clientBuildNumber}}) +
                           " D:" + std::to_string(assets ? assets->getManifestId() : -1));
    serverVersion->setText(translate(
        "settings", "serverVersion",
        {{"major", all.serverMajorVersion}, {"minor", all.serverMinorVersion}, {"build", all.serverBuildNumber}}));
}

// --- the account

void SettingsScreenController::onChangePicture() { openWindow(setProfilePicModal); }
void SettingsScreenController::onSecureAccount() {
    AnalyticsUtils::post("enter-menu", {{"MENU", "settings"}, {"WHAT", "ACCOUNT_SECURITY"}});
    AccountManagementController().doAccountManagement();
}
void SettingsScreenController::onRecoverAccount() { AccountManagementController().findAnotherAccount(); }
void SettingsScreenController::onDeleteAccount() { AccountManagementController().doDeleteAccount(); }
void SettingsScreenController::onKeepAccount() { AccountManagementController::keepAccount(); }

// --- other places to go to

static void tell(const char* action, const char* setting) {
    AnalyticsUtils::post("change-settings", {{"SETTING", setting}, {"ACTION", action}});
}

void SettingsScreenController::onPlayTutorial() {
    tell("replayed_tutorial", "tutorial");
    FlowManager::instance()->loadGameMode(tutorialGameMode);
}

void SettingsScreenController::onViewHelp() {
    tell("viewed_help", "help");
    // The help takes the place of this screen, as the school does below. The legal pages are
    // opened without `dismiss`, so the settings stay beneath them.
    openWindow(helpScreen);
    dismiss();
}
void SettingsScreenController::onViewQSchool() {
    openWindow(qSchoolScreen);
    dismiss();
}

void SettingsScreenController::onViewPrivacy() {
    // Reported here and not in `goToPrivacy`, because the window that asks for acceptance of the
    // terms calls that function too, and a tap there is no visit from the settings. The same holds
    // for the terms.
    tell("viewed_privacy_policy", "privacy_policy");
    goToPrivacy();
}
void SettingsScreenController::onViewTermsConditions() {
    tell("viewed_terms_conditions", "terms_conditions");
    goToTerms();
}

// The game data names the legal pages, as paths on the game's own server.
static std::string legalPage(const char* setting, const char* usualPath) {
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    // The usual path is taken in two cases: when no game data is cached yet, and when the data
    // lacks this setting. So the pages can also be opened before the game data has been loaded.
    return (gameData ? gameData->getSetting(setting) : std::nullopt).value_or(usualPath);
}
void SettingsScreenController::goToPrivacy() {
    openWindow(webViewModal, {.rulesURL = legalPage("privacyURL", "/golf/privacy_policy.html"), .isPrivacy = true});
}
void SettingsScreenController::goToTerms() {
    openWindow(webViewModal, {.rulesURL = legalPage("termsURL", "/golf/termsofservice.html")});
}

}
