#include "menu/SettingsScreenController.h"

#include "account/AccountManagementController.h"
#include "account/AuthServiceApi.h"
#include "account/UserNameController.h"
#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "core/text/Translation.h"

namespace Game {

static const ComponentClass<SettingsScreenController> settingsScreenClass("SettingsScreenController");

void SettingsScreenController::describe(Fields<SettingsScreenController>& f) {
    f.inherit<UIScreen>();
    f("userName", &SettingsScreenController::userName);
    f("securedLabel", &SettingsScreenController::securedLabel);
    f.method("onSecureAccount", &SettingsScreenController::onSecureAccount);
    f.method("onDeleteAccount", &SettingsScreenController::onDeleteAccount);
}

void SettingsScreenController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                         const ViewData& restoreState) {
    if (const auto user = getService<UserServiceApi>().getUser()) userName->create(user->username, true);
    hear<AuthCredentialsUpdatedEvent>(this, [this](const AuthCredentialsUpdatedEvent&) { showSecurity(); });
    showSecurity();
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void SettingsScreenController::showSecurity() {
    const bool isSecured = getService<AuthServiceApi>().isAccountSecured();
    securedLabel->setText(translate("settings", isSecured ? "secured" : "unsecured"));
}

void SettingsScreenController::onSecureAccount() {
    AnalyticsUtils::post("enter-menu", {{"MENU", "settings"}, {"WHAT", "ACCOUNT_SECURITY"}});
    AccountManagementController().doAccountManagement();
}
void SettingsScreenController::onDeleteAccount() { AccountManagementController().doDeleteAccount(); }

}
