#pragma once
#include "engine/world/Component.h"

namespace Game {

using namespace engine;

// The way from home to the bag, with a dot until the player has been there.
class BagButton : public Component {
public:
    void open();
    void created() override;
    static void describe(Fields<BagButton>& f);

private:
    Ref<Node> badge;
};

}
