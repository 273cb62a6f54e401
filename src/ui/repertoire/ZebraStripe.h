#pragma once
#include "engine/world/World.h"

namespace Game {

using namespace engine;

// Shows another ground on every second row. The others keep what the file says.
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
