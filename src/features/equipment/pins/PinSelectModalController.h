#pragma once
#include "assets/WebImage.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "features/equipment/PinWindows.h"
#include "ui/views/UIScreen.h"

namespace Game {

// A row that says what a prop pin pays for, and how much.
class PinPropRewardInfoRow : public Component {
public:
    void setRowData(const std::string& newTitle, const std::string& newValue);  // the value with marks
    static void describe(Fields<PinPropRewardInfoRow>& f);

private:
    Ref<Label> rowTitle, rowValueLabel;
};

// The window about a stat pin or a prop pin: what it does and how many there are. Its button puts the pin on the bag or
// takes it off.
class PinSelectModalController : public UIScreen {
public:
    using LoadData = PinSelectLoadData;

    void onSelectBtn();
    void onExpandStat();  // what its figure means
    void onStoreBtn();    // to where more of them are sold

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void dismiss() override;
    void closed() override;
    static void describe(Fields<PinSelectModalController>& f);

private:
    void show(const InventoryPin& pin);
    void showButtons();

    LoadData pinData;
    bool isSelecting = false;

    Ref<Label> titleText, quantityText, statLabel, statDescription, applicableGear, propDescription, note;
    Ref<WebImage> pinImage;
    Ref<Node> statPart, propPart, propRewardRowContainer;
    BlueprintRef propRewardRowBlueprint;
    Ref<Button> equipButton, unequipButton, storeButton;
};

}
