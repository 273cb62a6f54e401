#pragma once
#include "engine/world/World.h"

namespace Game {

using namespace engine;

// Gives every second row another background. The other rows keep the one from the file.
class ZebraStripe : public Component {
public:
    Ref<Node> bgAlternating;
    void setIndex(int index);

    void created() override { isShownAnyway = bgAlternating && bgAlternating->isActive(); }
    void started() override;
    static void describe(Fields<ZebraStripe>& f);

private:
    bool indexSet = false, isShownAnyway = false;
};

}
