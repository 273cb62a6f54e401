#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "engine/object/Object.h"

namespace engine {

// What a component tells whoever listens, such as a button's onClick. Listeners are called in the order in which they
// came; they may come and go during a call: a new one is not called in it, a gone one never again.
template <class... Args>
class Event {
public:
    using Handler = std::function<void(Args...)>;

    void subscribe(Object* owner, Handler handler) {
        auto listener = std::make_shared<Listener>(owner, std::move(handler));
        if (listener->isBound()) listeners.push_back(std::move(listener));
    }
    void unsubscribe(const Object* owner) {
        for (auto& listener : listeners)
            if (listener->boundTo() == owner) listener->unbind();
    }
    void clear() { listeners.clear(); }

    bool hasListeners() const {
        for (auto& listener : listeners)
            if (listener->isBound()) return true;
        return false;
    }

    void operator()(Args... args) {
        std::erase_if(listeners, [](auto& listener) { return !listener->isBound(); });
        auto called = listeners;  // keeps handlers alive that remove themselves
        for (auto& listener : called) {
            if (!listener->isBound()) continue;
            ++listener->running;
            listener->handler(args...);
            --listener->running;
        }
    }

private:
    struct Listener : Bond {
        Listener(Object* owner, Handler handler) : Bond(owner), handler(std::move(handler)) {}
        void ownerEnded() override {
            if (!running) handler = nullptr;
        }
        Handler handler;
        int running = 0;
    };
    std::vector<std::shared_ptr<Listener>> listeners;
};

}
