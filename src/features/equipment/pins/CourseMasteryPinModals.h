#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Label.h"
#include "features/equipment/CourseMasteryEntryLoadData.h"
#include "features/equipment/CourseMasteryPinInfoLoadData.h"
#include "ui/views/UIScreen.h"
#include "ui/widgets/ProgressBars.h"

namespace Game {

// The window about a mastery pin, and how many the player has. It always says what the player's own pin adds, even when
// it shows another player's.
class CourseMasteryPinInfoModalController : public UIScreen {
public:
    using LoadData = CourseMasteryPinInfoLoadData;

    void onAddChargeBtn();
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<CourseMasteryPinInfoModalController>& f);

private:
    void updatePinCount();
    void updateAttributeRows();

    std::optional<int> masteryPinCount;
    Ref<Label> masteryPinDivisionText, bodyText, countText, clubPoints, coins;
    Ref<WebImage> masteryPinImage;
    Ref<RadialProgressBar> masteryPinProgressBar;
    Ref<Node> chargesRow, clubPointsRow, coinsRow;
};

// Asks before a match whether mastery pins are to be used.
class CourseMasteryEntryModalController : public UIScreen {
public:
    using LoadData = CourseMasteryEntryLoadData;

    void onPlay() { pinEntryController->askForMasteryPin(); }
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    void dismiss() override;
    void closed() override;
    static void describe(Fields<CourseMasteryEntryModalController>& f);

private:
    void onEnter(bool result);

    Promise<bool> onEnterPromise;
    bool usingMasteryPin = false, isAnswered = false;
    Ref<MasteryPinEntryController> pinEntryController;
    Ref<Label> titleLabel;
};

}
