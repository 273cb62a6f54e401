#pragma once
#include "assets/WebImage.h"
#include "models/GameDataVocabulary.h"
#include "ui/modals/NotificationController.h"

namespace Game {

// The division that he has chosen lies too high for him: what it is called, its emblem, and how he gets there.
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

}
