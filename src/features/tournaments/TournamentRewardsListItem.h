#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Label.h"
#include "models/Rewards.h"
#include "ui/lists/ListViewController.h"
#include "ui/widgets/UIToolTipItem.h"

namespace Game {

struct RankReward {
    int rank = 0;  // from 1
    BagRewardPreview::RewardDefn reward;
    int clubPoints = 0;  // for the player's club
};
// One entry for each place that wins something. Where the number of players is known, there are no more than that.
std::vector<RankReward> rewardsByRank(const std::vector<BagRewardPreview::RewardDefn>& tiers, int maxParticipants);

// A row with what one place wins. A tap on the bag shows what is in it, in the tool tip of the screen around the row.
class TournamentRewardsListItem final : public ListRow<RankReward> {
public:
    void onBagPress();
    static void describe(auto& f) {
        using Row = TournamentRewardsListItem;
        f("rankField", &Row::rankField), f("coinLabel", &Row::coinLabel), f("coinPart", &Row::coinPart);
        f("bagMultiplierLabel", &Row::bagMultiplierLabel), f("prizeImage", &Row::prizeImage);
        f("prizePart", &Row::prizePart), f("things", &Row::things);
        f("clubPart", &Row::clubPart), f("clubLabel", &Row::clubLabel);
        f.method("onBagPress", &Row::onBagPress);
    }

private:
    // A thing and how many of it.
    struct Slot {
        Ref<WebImage> image;
        Ref<Label> amount;
        static void describe(auto& f) {
            f("image", &Slot::image);
            f("amount", &Slot::amount);
        }
    };
    void show(const RankReward& place) override;
    void showThings(const BagRewardPreview::RewardDefn& reward);

    Ref<Label> rankField, coinLabel, bagMultiplierLabel, clubLabel;
    Ref<WebImage> prizeImage;
    Ref<Node> prizePart, coinPart, clubPart;
    std::vector<Slot> things;  // balls first, then pins
};
using TournamentRewardsList = ListOf<TournamentRewardsListItem>;

}
