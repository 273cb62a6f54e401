#pragma once
#include <mutex>

#include "core/services/SceneBehaviourSingleton.h"

namespace Game {

// Brings the events of sockets from their own threads into the frame, in their order. The connection only works while
// this component exists.
class WebSocketDefereredActionHandler : public SceneBehaviourSingleton<WebSocketDefereredActionHandler> {
public:
    // May be used from any thread. It outlives the handler; actions that are added after that are dropped.
    class Queue {
    public:
        void add(std::function<void()> action);

    private:
        friend class WebSocketDefereredActionHandler;
        std::vector<std::function<void()>> take();
        void close();
        std::mutex mutex;
        std::vector<std::function<void()>> actions;
        bool isClosed = false;
    };
    const std::shared_ptr<Queue>& queue() const { return pendingWebSocketActions; }

    void update() override;  // runs all actions, including those that are added meanwhile
    void destroyed() override;

private:
    std::shared_ptr<Queue> pendingWebSocketActions = std::make_shared<Queue>();
};

}
