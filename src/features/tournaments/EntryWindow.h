#pragma once
#include "assets/WebImage.h"
#include "features/equipment/MasteryPinEntryController.h"
#include "features/leaderboards/CupSign.h"
#include "features/store/PriceLabel.h"
#include "models/GameDataVocabulary.h"
#include "ui/modals/NotificationController.h"
#include "ui/views/UIScreen.h"
#include "ui/views/Window.h"

namespace Game {

struct StoreItemDefn;

// Base of the windows in which the player confirms an entry. It shows what the entry costs, whether mastery pins are
// spent on it, and whether it counts in the present cup. The derived class says what is entered, and passes the answer
// on when the window has closed.
class EntryWindow : public UIScreen {
public:
    void onAskForMasteryPin();  // the button that enters
    void onEnter(bool useMasteryPin);

    static void describe(Fields<EntryWindow>& f);

protected:
    struct Entry {
        std::optional<CurrencyPrice> fee;  // none when nothing is paid
        // What real money buys to pay the fee.
        std::shared_ptr<const StoreItemDefn> token;
        std::string on;  // as analytics calls it: "tournament"
        bool asksForPins = false, isCrestalCupEnabled = false;
        Instant end{};  // when the player's place is known; later than the present cup, it counts for nothing there
    };
    void showEntry(Entry newEntry);
    // Asks whether to spend mastery pins, unless the player has nothing to gain from them, or has too few and was
    // offered more today.
    // Then `Enters` takes the fee at once, and the window closes by itself; `Waits` keeps the window open, for players
    // who have another choice in it.
    enum class NothingToGain { Enters, Waits };
    void offerPins(const MasteryPinEntryController::LoadData& pins, NothingToGain without = NothingToGain::Enters);

    bool hasEntered() const { return enterPressed; }
    bool usesMasteryPin() const { return usingMasteryPin; }

private:
    Entry entry;
    bool enterPressed = false, isPaying = false, usingMasteryPin = false, isOpening = false;

    Ref<Node> freeButton;  // in place of the price
    Ref<PriceLabel> fee;
    Ref<MasteryPinEntryController> masteryPins;
    Ref<CupSign> cupSign;
};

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
