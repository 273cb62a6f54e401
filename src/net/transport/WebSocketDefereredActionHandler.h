#pragma once
#include <mutex>

#include "core/services/SceneBehaviourSingleton.h"

namespace Game {

// Brings what sockets tell on their own threads into the frame, in the order told. The connection lives only beside it.
class WebSocketDefereredActionHandler : public SceneBehaviourSingleton<WebSocketDefereredActionHandler> {
public:
    // From any thread; outlives the handler, and then drops what it gets.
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

    void update() override;  // runs all, those added meanwhile too
    void destroyed() override;

private:
    std::shared_ptr<Queue> pendingWebSocketActions = std::make_shared<Queue>();
};

}
