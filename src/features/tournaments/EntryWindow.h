#pragma once
#include "assets/WebImage.h"
#include "features/equipment/MasteryPinEntryController.h"
#include "features/store/PriceLabel.h"
#include "ui/views/UIScreen.h"

namespace Game {

struct StoreItemDefn;

// The window in which an entry is confirmed: what it costs, whether mastery pins are spent on it, and whether it counts in
// the cup that runs. The class below it says what is entered, and hands on the answer when the window has closed.
class EntryWindow : public UIScreen {
public:
    void onAskForMasteryPin();  // he enters
    void onEnter(bool useMasteryPin);

    static void describe(Fields<EntryWindow>& f);

protected:
    struct Entry {
        std::optional<CurrencyPrice> fee;            // none when nothing is paid
        std::shared_ptr<const StoreItemDefn> token;  // that real money buys
        std::string on;                              // as analytics calls it: "tournament"
        bool asksForPins = false, isCrestalCupEnabled = false;
    };
    void showEntry(Entry newEntry);
    // Who has too few such pins, or nothing to gain from them, is not asked: the fee is taken at once, and the window
    // closes by itself. For who has another choice in it, it waits.
    enum class NothingToGain { Enters, Waits };
    void offerPins(const MasteryPinEntryController::LoadData& pins, NothingToGain without = NothingToGain::Enters);

    bool hasEntered() const { return enterPressed; }
    bool usesMasteryPin() const { return usingMasteryPin; }

private:
    void showCup();

    Entry entry;
    bool enterPressed = false, isPaying = false, usingMasteryPin = false, isOpening = false;

    Ref<Node> freeButton;  // in place of the price
    Ref<PriceLabel> fee;
    Ref<MasteryPinEntryController> masteryPins;
    Ref<Node> cupSign;
    Ref<Label> cupText;
    Ref<WebImage> cupLogo;
};

}
