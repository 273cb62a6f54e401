/*
 * Declares the modal that confirms the hiding of a tournament, together with the typed window
 * through which callers open it and pass the tournament along.
 */
#pragma once
#include "features/tournaments/TournamentInfo.h"
#include "ui/views/UIScreen.h"
#include "ui/views/Window.h"

namespace Game {

// Takes a tournament off the player's list, until it is over.
class TournamentHideRowModalController final : public UIScreen {
public:
    struct LoadData {
        // May be none; confirming then only closes the modal.
        TournamentInfoPointer tournamentInfo;
    };
    void onConfirmHide();

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<TournamentHideRowModalController>& f);

private:
    LoadData loadData;
};
inline constexpr Window<TournamentHideRowModalController::LoadData> tournamentHideRowModal{
    "Blueprints/Modals/Tournaments/TournamentHideRowModal"};

}
