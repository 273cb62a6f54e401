/*
 * Opens the profile window for the user whose id stands in the button, either from a tap on its
 * own node or from a blueprint that calls openProfile. While a window is open, allowOpenProfile is
 * false and further calls return early; a promise handed to the window sets it back.
 */
#include "features/social/ProfilePicController.h"

#include "core/AnalyticsServiceApi.h"
#include "engine/interface/Button.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/social/FriendWindows.h"
#include "features/social/UserInfoManager.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<ProfileButton> profileButtonClass("ProfileButton");

void ProfileButton::describe(Fields<ProfileButton>& f) {
    f.optional("allowOpenProfile", &ProfileButton::allowOpenProfile);
    f.optional("takesTaps", &ProfileButton::takesTaps);
    f.optional("onMainMenu", &ProfileButton::onMainMenu);
    f.method("openProfile", &ProfileButton::openProfile);
}

// A picture that opens no profile leaves touches to what it stands on.
void ProfileButton::created() {
    // Both flags are read once, here; changing takesTaps later neither adds nor removes the
    // subscription.
    if (allowOpenProfile && takesTaps) node().getOrAdd<Button>().onClick.subscribe(this, [this] { openProfile(); });
}

// Opens one profile at a time, however quickly somebody taps. Golfers of the tutorial have none.
void ProfileButton::openProfile() {
    auto* users = UserInfoManager::instance();
    const bool hasProfile = !userId.empty() && users && !users->getBotInfoIfIsBot(userId);
    if (!allowOpenProfile || !hasProfile || !passesSchool(QSchoolUnlock::UserProfiles)) return;
    AnalyticsUtils::post("enter-menu", {{"MENU", "PROFILE"}});
    allowOpenProfile = false;
    const Promise<> closed("a profile");
    closed.then(this, [this] { allowOpenProfile = true; }).ifPossible();
    loadWindow(userProfileModal, {.userId = userId, .launchedFromMainMenu = onMainMenu, .closePromise = closed})
        .catchError(this, [closed](const Failure& failure) {
            // A window that failed to load cannot report its closing, so the promise is resolved
            // here; otherwise the button would stay locked.
            closed.resolveIfPending();
            tellFailure(failure);
        });
}

}
