#pragma once
#include "features/equipment/MasteryPinEntryController.h"
#include "features/store/PriceLabel.h"
#include "features/tournaments/TournamentInfo.h"
#include "models/DivisionOf.h"
#include "ui/views/UIScreen.h"

namespace Game {

// Before a round: what it costs, and whether mastery pins are spent on it. Who has no such pins to gain from is not asked:
// the fee is taken while the window opens, and it closes by itself.
class TournamentEnterModalController final : public UIScreen {
public:
    struct ModalResult {
        bool usingMasteryPin = false;
    };
    struct LoadData {
        DivisionOf<TournamentConfigItem> division;
        std::optional<CurrencyPrice> fee;      // none when nothing is paid
        Promise<ModalResult> onEnterPromise;   // settled when the window has gone; rejected by "Cancelled"
        bool askForMasteryPin = false;
        bool isCrestalCupEnabled = false;      // the round brings cup points
        std::string customTitle, customBody;   // in place of the usual ones
    };

    void onAskForMasteryPin();
    void onEnter(bool useMasteryPin);

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    void closed() override;
    static void describe(Fields<TournamentEnterModalController>& f);

private:
    void showFee();
    void showCup();

    LoadData loadData;
    ModalResult result;
    bool enterPressed = false, isPaying = false;

    Ref<Label> title, body;
    Ref<Node> freeButton;  // in place of the price
    Ref<PriceLabel> fee;
    Ref<MasteryPinEntryController> masteryPins;
    Ref<Node> cupSign;
    Ref<Label> cupText;
    Ref<WebImage> cupLogo;
};

}
