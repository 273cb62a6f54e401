#pragma once
#include "engine/interface/Label.h"
#include "features/battles/home/BattleFacts.h"
#include "features/battles/home/FeaturedPlayers.h"
#include "features/leaderboards/CupSign.h"
#include "ui/lists/ListViewController.h"

namespace Game {

struct BattleEventItemData final : ListViewItemData {
    // The battle that is next for the player is large, and has the flag.
    enum class Size { Large, Small };
    BattleEventItemData(BattleDivision division, Size size)
        : ListViewItemData(size == Size::Large ? "BattleNextItem" : "BattleEventItem"), division(std::move(division)) {}
    BattleDivision division;
};

// A battle in one of its divisions: what is played there, when it begins, and what a tap does. The row changes with the
// clock and with the player's entries.
class BattleEventItem final : public ListViewItem<BattleEventItemData> {
public:
    void onEnter();

    void created() override;
    static void describe(Fields<BattleEventItem>& f);

private:
    void UpdateImmediateData() override;
    void UpdateDirtyData() override;
    void updateUI();
    std::string whenItIs() const;
    std::string whatATapDoes(BattleEventState now) const;

    BattleEventState state = BattleEventState::NONE;
    Ref<Label> timeField, eventTitle, eventDetails, windField, needleField, gameInfoItem, feeField, enterField;
    Ref<Node> lockSign, feePart;
    Ref<FeaturedPlayers> featured;
    Ref<CupSign> cupSign;
};
using BattleEventList = ListViewController<BattleEventItemData, BattleEventItem>;

}
