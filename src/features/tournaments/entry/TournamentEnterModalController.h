#pragma once
#include "features/tournaments/EntryWindow.h"
#include "features/tournaments/TournamentInfo.h"
#include "models/DivisionOf.h"
#include "ui/views/Window.h"

namespace Game {

// The window before a round: what it costs, and whether mastery pins are spent on it.
class TournamentEnterModalController final : public EntryWindow {
public:
    struct ModalResult {
        bool usingMasteryPin = false;
    };
    struct LoadData {
        DivisionOf<TournamentConfigItem> division;
        std::optional<CurrencyPrice> fee;     // none when nothing is paid
        Promise<ModalResult> onEnterPromise;  // settled when the window has gone; rejected by "Cancelled"
        bool askForMasteryPin = false;
        bool isCrestalCupEnabled = false;  // the round brings cup points, unless it ends after the cup
        Instant stageEnd{};
        std::string customTitle, customBody;  // in place of the usual ones
    };

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    void closed() override;
    static void describe(Fields<TournamentEnterModalController>& f);

private:
    LoadData loadData;
    bool hasAnyClubPoints = false;  // the round may bring points for the player's club
    Ref<Label> title, body;
};
inline constexpr Window<TournamentEnterModalController::LoadData> tournamentEnterModal{
    "Blueprints/Modals/Tournaments/TournamentEnterModal"};

}
