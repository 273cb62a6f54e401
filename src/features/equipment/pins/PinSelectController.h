#pragma once
#include "features/equipment/bag/InventoryList.h"
#include "features/equipment/pins/PinSlotItem.h"
#include "ui/views/UIView.h"
#include "ui/widgets/TextDropdown.h"

namespace Game {

// Chooses the pins on the bag, in the bag's own screen and before a shot: the places for them, and the pins that the
// player has, of which it shows one kind at a time. What he chooses is his at once, unless the gear is locked.
class PinSelectController : public Component {
public:
    enum class SubTab { StatsList, PropsList };
    using GameModeRequired = PropPinProgressionItem::GameModeRequired;

    Event<> onPinsTab, onPropsTab;

    // Shows an inventory, or the player's own one when there is none; it outlives this. `updateAction` is called with
    // each change of the list. `gameMode` leaves out prop pins that pay nothing there. Without a division, which nobody
    // has before there are leagues, all places are open.
    void show(const Inventory* usingInventory = nullptr, std::function<void()> updateAction = {},
              std::optional<GameModeRequired> gameMode = {}, std::optional<int> maxDivisionUnlocked = {});
    // Those that a running mode plays with, by place; without any, those on the bag.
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
    const Inventory* inventory() const;
    OwnedPin pinOf(const std::string& pinId) const;
    int sortOption() const { return currentSubTab == SubTab::PropsList ? propOption : statOption; }
    bool hasSpecialPins() const;
    void handleTabSelected(int index);
    void updateActiveTab();
    void populate();
    void updateSlot(PinSlotItem& slot, const std::string& pinId);
    std::string divisionThatOpens(int place) const;  // empty when it is open

    ViewPromise openPinWindow(const OwnedPin& pin, std::optional<int> place);
    PinSlotItem* getOpenPinSlot() const;
    void onTapPinSlot(int index);
    void equipPin(const OwnedPin& pin);
    void selectPin(const std::string& pinId, int index);

    Ref<ToggleGroup> pinsPropsTabGroup;
    Ref<InventoryList> bagInventoryPinList;  // may be missing: then whoever shows it lists the pins
    Ref<Node> emptyPins;
    Ref<Label> noPinsText;
    Ref<TextDropdown> sortFilterDropdown;
    std::vector<Ref<PinSlotItem>> pinSlotControllers;  // by place

    const Inventory* activeInventory = nullptr;
    std::optional<GameModeRequired> gameModeRequired;
    std::optional<int> userMaxDivisionReached;
    std::function<void()> onUpdateList;
    SubTab currentSubTab = SubTab::StatsList;
    int statOption = 0, propOption = 0;
    bool isGearLocked = false;
    std::vector<std::string> shownPinIds;  // on the places
};

}
