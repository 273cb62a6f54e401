#pragma once
#include "engine/interface/Group.h"
#include "engine/interface/Label.h"
#include "models/GearAttributes.h"
#include "models/Inventory.h"
#include "ui/widgets/TextDropdown.h"

namespace Game {

using Balls = std::vector<std::shared_ptr<BallProgressionItem>>;

int amountOf(const BallProgressionItem& ball, const Inventory& inventory);
Balls offeredBalls(const Inventory& inventory);  // those that the player has, and those that can be had at any time

// Sorts lists of balls as the player has chosen, and says how many balls there are. The player can choose the balls
// played last, the newest ones, or one of the attributes that the blueprint offers.
class BallInventorySortController : public Component {
public:
    enum class AdditionalDropdownOption { recent, release_date };

    std::vector<BallAttributes> displayableAttributes;
    Event<> onFilterDropdownChanged, onBallSortOrderChanged;  // by the player, not by a replay

    void setup();  // once the player has signed in; later calls do nothing
    // "12/40": so many of all that are out.
    void updateBallsOwnedText(int shownBallCount);
    Balls getSortedBalls(Balls balls, const Inventory& inventory) const;

    void onFilterDropdownValueChanged(int newValue);
    void toggleBallSortOrder();
    void handleBallSort(bool ascending, int sortFilterIndex);  // in a replay

    int getSortType() const { return currentSortType; }  // the place of the option
    bool getSortAscending() const { return sortAscending; }
    std::optional<BallAttributes> sortedBy() const;  // none for the first two options
    bool checkIsMostRecent() const { return currentSortType == 0; }

    void created() override;
    static void describe(Fields<BallInventorySortController>& f);

private:
    void updateSortAscendingDisplay();

    Ref<Label> ballsOwnedText;
    Ref<TextDropdown> ballSortDropdown;  // without one there are only the attributes
    Ref<CanvasGroup> sortUpArrow, sortDownArrow;
    bool hasSetup = false, sortAscending = true;
    int totalReleasedBalls = 0, currentSortType = 0, additionalOptions = 0;
};

}
