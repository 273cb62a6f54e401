#pragma once
#include "features/store/rewards/MysteryRewardController.h"

namespace Game {

// All rewards of a bag side by side, each on a small card.
class RewardTiles : public Component {
public:
    void show(const std::vector<RevealedReward>& rewards);  // one after the other
    void finish();                                          // all are there at once
    bool areComing() const { return !arrivals.empty(); }
    void tellInBag(std::size_t place);  // the club on this card is in play from now on
    static void describe(Fields<RewardTiles>& f);

private:
    void centre();

    Ref<Node> tiles;
    BlueprintRef tile;
    std::vector<Tween> arrivals;  // of the cards that are still to appear
};

}
