/*
 * Takes one tournament off the player's list once they confirm. The tournament arrives with the
 * window's data in beginLoad; onConfirmHide then adds its id to the hidden ids in the player's
 * client settings, sends those settings on, refreshes the hub if that is the current screen, and
 * closes the modal.
 */
#include "features/tournaments/hub/TournamentHideRowModalController.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "features/tournaments/hub/TournamentHubScreenController.h"
#include "models/User.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<TournamentHideRowModalController> tournamentHideRowClass(
    "TournamentHideRowModalController");

void TournamentHideRowModalController::describe(Fields<TournamentHideRowModalController>& f) {
    f.inherit<UIScreen>();
    f.method("onConfirmHide", &TournamentHideRowModalController::onConfirmHide);
}

void TournamentHideRowModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                                 const ViewData& restoreState) {
    if (const auto* given = data.as<LoadData>()) loadData = *given;
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

// If the server cannot be told, the tournament still stays hidden here until the next start.
void TournamentHideRowModalController::onConfirmHide() {
    auto& users = getService<UserServiceApi>();
    const User& user = player();
    // insert reports true only for an id that was not hidden yet, so confirming again neither
    // sends the settings nor redraws the hub, but still closes the modal.
    if (loadData.tournamentInfo &&
        user.clientSettings->hiddenTournamentIds.insert(loadData.tournamentInfo->id).second) {
        users.updateClientSettings(user.clientSettings).ifPossible();
        const UIView* screen = UIManager::instance()->getUILayer(LayerType::Screen)->getCurrentView();
        if (auto* hub = screen ? screen->node().get<TournamentHubScreenController>() : nullptr) hub->manuallyUpdateUI();
    }
    dismiss();
}

}
