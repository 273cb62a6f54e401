#pragma once
#include "engine/interface/Face.h"
#include "engine/interface/Label.h"
#include "features/equipment/InventoryServiceApi.h"

namespace Game {

const InventoryServiceApi& clubRules();

// What a column of the club windows shows.
struct ClubPreviewData {
    std::shared_ptr<ClubProgressionItem> club;  // any level: the player's own level is shown if there is one
    bool showRowLabels = false;
    std::function<void()> selectCallback{};  // none: there is nothing to choose
    std::string whereUpgraded{};
    std::shared_ptr<ClubProgressionItem> comparedToClub{};
    std::shared_ptr<Inventory> overrideInventory{};  // in place of the player's

    Inventory& inventory() const;
    OwnedClub ownedOf(const std::string& clubId) const;  // none if the player lacks it
    // At the player's present level. The one given here is as old as the window, and may have changed since.
    std::shared_ptr<ClubProgressionItem> atOwnLevel(const std::shared_ptr<ClubProgressionItem>& club) const;
};

// One figure of a club: its value, how far that is on the way to the best of its type, what the next level adds, and
// where its last level ends. The colour tells whether it is better than the club beside it, and so does a sign.
class ClubInfoRow : public Component {
public:
    static constexpr Seconds barFillAnimationLength = 0.5s;

    // `Growing` leads to the value of a new level; `Grown` then fades in what the next one would add.
    enum class Show { AtOnce, Growing, Grown };

    void load(const ClubPreviewData& data);
    void refreshUI(Show how);
    void refreshColors();          // after the other club has changed
    bool hasStatImproved() const;  // since it was shown last
    // What the club's next level has; 0 without one.
    float getUpgradeValue(const ClubProgressionItem& club) const;
    bool isShown() const { return highestClubAttribute > 0; }  // no club of this type has any of it otherwise
    ClubAttributes attribute() const { return clubAttribute; }

    static void describe(Fields<ClubInfoRow>& f);

private:
    void showNextLevel(const ClubProgressionItem& club, Show how);
    void setFillAmount(Element& bar, float percent) const;
    void growTo(float percent);

    ClubAttributes clubAttribute{};
    bool growsToLeft = false;
    Color evenStatColor, betterStatColor, worseStatColor;
    Ref<Label> valueLabel, labelField, upgradeDiff;
    Ref<Element> upgradePotential, upgradeFill;
    Ref<Face> currentFill;
    Ref<Node> betterSign;

    ClubPreviewData data;
    float highestClubAttribute = 0, currentFilled = 0;
    std::optional<float> currentValue;
    Tween growing;
};

}
