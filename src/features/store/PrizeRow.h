#pragma once
#include "engine/async/Promise.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Element.h"
#include "features/store/OpenMysteryRewards.h"

namespace Game {

using namespace engine;

// What a result has brought, as cards on the page that tells the result: no bag has to be opened after it. The page has
// a `Components/PrizeRow`. Without any prizes the row is hidden.
class PrizeRow : public Component {
public:
    void show(const OpenMysteryRewardsLoadData& won);  // things that the player has got already
    // The same for what is being collected. Touches are kept away until the server has answered: nobody closes the page
    // before they have seen what they have won. If they go on without waiting, home shows it.
    void collect(const std::string& lockKey, const Promise<OpenMysteryRewardsLoadData>& prizes);
    static void describe(Fields<PrizeRow>& f);

private:
    Ref<Element> tiles;
    BlueprintRef tile;
};

}
