#pragma once
#include "assets/WebImage.h"
#include "models/GameDataVocabulary.h"
#include "ui/modals/NotificationController.h"
#include "ui/views/Window.h"

namespace Game {

// Tells the player that the chosen division is too high for them: its name, its emblem, and how to get there.
class TournamentAlertModalController final : public NotificationController {
public:
    struct LoadData : NotificationLoadData {
        explicit LoadData(const IDivisionConfig& division);
        DivisionType division;
    };

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<TournamentAlertModalController>& f);

private:
    Ref<WebImage> divisionImage;
};
inline constexpr Window<TournamentAlertModalController::LoadData> tournamentAlertModal{
    "Blueprints/Modals/Tournaments/TournamentAlertModal", LayerType::Notification};

}
