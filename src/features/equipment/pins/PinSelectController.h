#pragma once
#include "features/equipment/bag/InventoryList.h"
#include "features/equipment/pins/PinSlotItem.h"
#include "ui/views/UIView.h"
#include "ui/widgets/TextDropdown.h"

namespace Game {

// Here the player chooses the pins on the bag, in the bag's own screen and before a shot. It shows the places for pins,
// and below them one kind of the player's pins at a time. A choice counts at once, unless the gear is locked.
class PinSelectController : public Component {
public:
    enum class SubTab { StatsList, PropsList };
    using GameModeRequired = PropPinProgressionItem::GameModeRequired;

    Event<> onPinsTab, onPropsTab;

    // Shows an inventory, which has to outlive this, or the player's own one when none is given. `updateAction` is
    // called with each change of the list. `gameMode` leaves out prop pins that pay nothing there. The division opens the
    // places; without one, the player's own counts.
    void show(const Inventory* usingInventory = nullptr, std::function<void()> updateAction = {},
              std::optional<GameModeRequired> gameMode = {}, std::optional<int> maxDivisionUnlocked = {});
    // Shows the pins that a running mode plays with, by place; without any, those on the bag.
    void updateEquippedPins(std::optional<std::vector<std::string>> selectedPinIds = {});
    void updateActiveList();
    void setGearLockedStatus(bool isLocked);
    void updateActiveInventory(const Inventory* inventory) { activeInventory = inventory; }

    // --- what is chosen from. Replays set it.
    void setTabSelected(int index);
    void setSortFilter(int sortIndex);
    SubTab getCurrentSubTab() const { return currentSubTab; }
    std::vector<OwnedPin> getPinsFromCurrentSettings() const;  // as they are listed
    static std::vector<std::string> idsOf(const std::vector<OwnedPin>& pins);
    void fillCard(InventoryItemController& card, const std::string& pinId);  // of any list of these pins

    ViewPromise showExpandedInfoPopup(const OwnedPin& pin);  // the window about it
    void setEmptyPinsText(bool show, const std::string& text);

    void OnSortFilterDropdownChanged(int index);
    void created() override;
    static void describe(Fields<PinSelectController>& f);

private:
    const Inventory& inventory() const;
    OwnedPin pinOf(const std::string& pinId) const;
    int& sortOption() { return currentSubTab == SubTab::PropsList ? propOption : statOption; }
    void handleTabSelected(int index);
    void updateActiveTab();
    void populate();
    void updateSlot(PinSlotItem& slot, const std::string& pinId);
    std::string lockingDivision(int place) const;  // empty when it is open

    ViewPromise openPinWindow(const OwnedPin& pin, std::optional<int> place);
    PinSlotItem* getOpenPinSlot() const;
    void onTapPinSlot(int index);
    void equipPin(const OwnedPin& pin);
    void selectPin(const std::string& pinId, int index);

    Ref<ToggleGroup> pinsPropsTabGroup;
    Ref<InventoryList> bagInventoryPinList;  // may be missing: then the view around this lists the pins
    Ref<Node> emptyPins;
    Ref<Label> noPinsText;
    Ref<TextDropdown> sortFilterDropdown;
    std::vector<Ref<PinSlotItem>> pinSlotControllers;  // by place

    const Inventory* activeInventory = nullptr;
    std::optional<GameModeRequired> gameModeRequired;
    int userMaxDivisionReached = 0;
    std::function<void()> onUpdateList;
    SubTab currentSubTab = SubTab::StatsList;
    int statOption = 0, propOption = 0;
    bool isGearLocked = false;
    std::vector<std::string> shownPinIds;  // on the places
};

}
