/*
 * Shows a notification about a division: LoadData prepares the texts when it is built, and
 * beginLoad adds the division's image once the window loads.
 */
#include "features/tournaments/TournamentAlertModalController.h"

#include "core/text/Translation.h"

namespace Game {

static const ComponentClass<TournamentAlertModalController> tournamentAlertModalClass("TournamentAlertModalController");

// Both texts are translated here, with the division's name filled in. Only the division's type is
// kept, so the config isn't needed after construction.
TournamentAlertModalController::LoadData::LoadData(const IDivisionConfig& division)
    : NotificationLoadData(translate("tournaments", "division-alert-title", {{"division", division.getName()}}),
                           translate("tournaments", "division-alert-body", {{"division", division.getName()}}), 0.f,
                           2.f),
      division(division.getDivisionType()) {}

void TournamentAlertModalController::describe(Fields<TournamentAlertModalController>& f) {
    f.inherit<NotificationController>();
    f("divisionImage", &TournamentAlertModalController::divisionImage);
}

void TournamentAlertModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                               const ViewData& restoreState) {
    // The base class goes first, and modalData is read only after it has run.
    NotificationController::beginLoad(loadPromise, data, restoreState);
    // The cast gives null for missing data or data of another type, and the image is then left
    // alone. Otherwise the name of the enum value completes the image's path.
    if (const auto* alert = dynamic_cast<const LoadData*>(modalData.get()))
        divisionImage->setResourceImageDefaultOnFail("Images/divisions/type_" + std::string(enumText(alert->division)))
            .ifPossible();
}

}
