#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Element.h"
#include "engine/interface/Label.h"
#include "features/store/OpenMysteryRewards.h"
#include "features/store/rewards/MysteryRewardController.h"

namespace Game {

// A bag that the player is about to open, and the things that look out of it.
class ClosedBag : public Component {
public:
    void show(const OpenMysteryRewardsLoadData& opened, int rewards);  // so many are in it
    void open();                                                       // the things fly up, and the bag sinks
    void remove();                                                     // at once
    static void describe(Fields<ClosedBag>& f);

private:
    Ref<Element> bagPicture, bagContent;
    Ref<WebImage> bagImage, contentImage;
    Ref<Label> bagTitle, insideLabel;
    Sequence opens;
};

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
