#pragma once
#include <deque>

#include "core/services/SceneBehaviourSingleton.h"
#include "features/equipment/PinPropConclusionLoadData.h"

namespace Game {

// Tells the player what his pins have brought, one after the other, over whatever he does.
class PinNotices : public SceneBehaviourSingleton<PinNotices> {
public:
    void created() override;

private:
    void add(PinPropConclusionLoadData notice);
    void showNext();

    std::deque<PinPropConclusionLoadData> waiting;
    bool isShown = false;
};

}
