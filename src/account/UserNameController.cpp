/*
 * Runs the text field in which players change their name. While the player types, each text is
 * checked and a forbidden one is replaced by lastValidText. When editing ends, the name goes
 * through confirmAndSaveName, which checks its length and asks the server, and then either accept
 * or reject opens the field again. originalName is the name that counts until the server has
 * agreed to another.
 */
#include "account/UserNameController.h"

#include "account/PlayerName.h"
#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/PlayerText.h"
#include "core/text/Translation.h"
#include "features/social/SocialUserServiceApi.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"

namespace Game {

namespace {
const ComponentClass<UserNameController> userNameControllerClass("UserNameController");
constexpr int longestShown = 14;
}

void UserNameController::describe(Fields<UserNameController>& f) {
    f("userNameInputField", &UserNameController::userNameInputField);
    f.optional("tapToEditHint", &UserNameController::tapToEditHint);
}

void UserNameController::created() {
    userNameInputField->onValueChanged.subscribe(this, [this](const std::string& text) { handleValueChanged(text); });
    userNameInputField->onEndEdit.subscribe(this, [this](const std::string& text) { handleEndEdit(text); });
}

void UserNameController::create(const std::string& defaultName, bool allowEdit) {
    // An editable name stays whole, because it is compared with what the player types. Only a name
    // for display is cut to longestShown.
    originalName = lastValidText = allowEdit ? defaultName : NameUtil::trimToLength(defaultName, longestShown);
    userNameInputField->setTextSilently(originalName);
    setEditEnabled(allowEdit);
}
void UserNameController::setEditEnabled(bool isEnabled) {
    userNameInputField->setInteractable(isEnabled);
    showHint(isEnabled);
}
void UserNameController::updateValue(const std::string& name) {
    userNameInputField->setText(withoutBlanksAround(name));
}
void UserNameController::showHint(bool isShown) {
    if (tapToEditHint) tapToEditHint->node().setActive(isShown);
}

void UserNameController::handleValueChanged(const std::string& text) {
    // The current name is let through even if it breaks the rules, so that the player can always
    // return to it. For other texts, typing "Anna!" after "Anna" puts "Anna" back.
    if (text != originalName && !PlayerName::hasOnlyAllowedCharacters(text))
        return userNameInputField->setTextSilently(lastValidText);
    lastValidText = text;
    if (text != originalName) showHint(false);
}

void UserNameController::handleEndEdit(const std::string& text) {
    // Capitals are ignored: turning "anna" into "Anna" counts as no change, so the old spelling
    // returns and nothing is sent.
    if (inCapitals(text) == inCapitals(originalName)) {  // the name is unchanged: shows the current one
        lastValidText = originalName;
        userNameInputField->setTextSilently(originalName);
        return showHint(true);
    }
    // Closed until the answer is there, so that no second change can start. Both functions below
    // open it again.
    userNameInputField->setInteractable(false);
    // The answer may come after this element has gone, so both functions hold a Ref and check it
    // first.
    auto reject = [self = Ref<UserNameController>(this)] {
        if (!self) return;
        self->lastValidText = self->originalName;
        self->userNameInputField->setTextSilently(self->originalName);
        self->setEditEnabled(true);
    };
    auto accept = [self = Ref<UserNameController>(this), text] {
        if (!self) return;
        // Must come before originalName is overwritten, as it reports the old name.
        AnalyticsUtils::post("change-settings",
                             {{"SETTING", "user_name"}, {"ACTION", "changed_name"}, {"OLD_NAME", self->originalName}});
        self->originalName = text;
        self->setEditEnabled(true);
    };
    confirmAndSaveName(text, reject, accept);
}

static void showNameError(const char* key, std::function<void()> onReject) {
    UIManager::instance()
        ->openGenericPopup(translate("settings", "invalid-name.title"), translate("settings", key), true,
                           SoundClipTypes::popupEnterNegative)
        .then(detached([onReject] {  // however the player closed it
            if (onReject) onReject();
        }));
}

void UserNameController::confirmAndSaveName(const std::string& name, std::function<void()> onReject,
                                            std::function<void()> onAccept) {
    // Blanks at the ends do not count: " Al " has a length of 2, which is below 3, and is refused
    // without asking the server.
    if (lengthOf(withoutBlanksAround(name)) < PlayerName::shortest)
        return showNameError("invalid-name.short", std::move(onReject));
    lockedWhile(lockKey, getService<SocialUserServiceApi>().updateUserName(name))
        .then(detached([onAccept](const SocialUserInfo&) {
            // Drops the stored social info, which still has the old name, before onAccept runs and
            // may cause it to be read again.
            if (auto id = getService<UserServiceApi>().getUserId())
                getService<SocialUserServiceApi>().invalidateSocialUserInfo(*id);
            if (onAccept) onAccept();
        }))
        .catchError(detached([onReject](const Failure& failure) {
            // The server's reason arrives as the failure's message. Any other failure, such as a
            // lost connection, gets the general text.
            const std::string code = failure.message();
            showNameError(code == "INVALID_PROFANE"             ? "invalid-name.profane"
                          : code == "INVALID_MAX_SIZE_EXCEEDED" ? "invalid-name.long"
                                                                : "invalid-name.other",
                          onReject);
        }));
}

void UserNameController::keepToAllowedCharacters(TextField& field, Object* owner) {
    // Shared, because the handler lives on after this function returns. It starts empty, so a
    // forbidden first text empties the field.
    auto lastValid = std::make_shared<std::string>();
    field.onValueChanged.subscribe(owner, [field = Ref<TextField>(&field), lastValid](const std::string& text) {
        if (PlayerName::hasOnlyAllowedCharacters(text))
            *lastValid = text;
        else
            field->setTextSilently(*lastValid);
    });
}

}
