#pragma once
#include "engine/object/Event.h"
#include "engine/world/Component.h"
#include "net/services/RuntimeConfigService.h"

namespace Game {

// The start of the game, also after a soft restart. It asks where the server is, and then starts everything else on its
// own node. Without a network it keeps trying, and the splash says so.
class BootFlowManager : public Component {
public:
    static void loadBootScene(World& world);

    Ref<Node> tempCanvas;  // holds the splash
    Event<> onFoundWifi;

    void created() override;
    void applicationPaused(bool isPaused) override;

private:
    void fetchConfig();
    void handleFailure(const Failure& failure);
    void allGood();

    std::shared_ptr<RuntimeConfigService> config;
    int retries = 0;
};

}
