#pragma once
#include <algorithm>
#include <functional>
#include <memory>
#include <vector>

#include "engine/object/Object.h"

namespace engine {

namespace detail {
void reportListener();
}  // inside a catch block: to the world, or the log

// What a component tells its listeners, such as a button's onClick. Listeners are called in the order in which they
// came; they may come and go during a call: a new one is not called in it, a gone one never again. One that throws is
// reported, and keeps nothing from the others.
template <class... Args>
class Event {
public:
    using Handler = std::function<void(Args...)>;

    void subscribe(Object* owner, Handler handler) {
        auto listener = std::make_shared<Listener>(owner, std::move(handler));
        if (!listener->isBound()) return;
        List& list = ownList();
        if (list.size() == list.capacity()) std::erase_if(list, isGone);  // it may never be called
        list.push_back(std::move(listener));
    }
    void unsubscribe(const Object* owner) {
        if (!listeners) return;
        for (auto& listener : *listeners)
            if (listener->boundTo() == owner) listener->unbind();
    }
    void clear() { listeners = nullptr; }

    bool hasListeners() const {
        if (!listeners) return false;
        for (auto& listener : *listeners)
            if (listener->isBound()) return true;
        return false;
    }

    void operator()(Args... args) {
        if (!listeners) return;
        if (std::any_of(listeners->begin(), listeners->end(), isGone)) std::erase_if(ownList(), isGone);
        auto called = listeners;  // keeps handlers alive that remove themselves, and this call apart from later changes
        for (auto& listener : *called) {
            if (!listener->isBound()) continue;
            ++listener->running;
            try {
                listener->handler(args...);
            } catch (...) {
                detail::reportListener();
            }
            --listener->running;
        }
    }

private:
    struct Listener : Bond {
        Listener(Object* owner, Handler handler) : Bond(owner), handler(std::move(handler)) {}
        ~Listener() override { unbind(); }  // the handler may hold the owner, which ends with it
        void ownerEnded() override {
            if (!running) handler = nullptr;
        }
        Handler handler;
        int running = 0;
    };
    using List = std::vector<std::shared_ptr<Listener>>;
    static bool isGone(const std::shared_ptr<Listener>& listener) { return !listener->isBound(); }

    // The list to change: a running call keeps its own.
    List& ownList() {
        if (!listeners)
            listeners = std::make_shared<List>();
        else if (listeners.use_count() > 1)
            listeners = std::make_shared<List>(*listeners);
        return *listeners;
    }

    std::shared_ptr<List> listeners;  // a call costs no allocation: some events come hundreds of times a frame
};

}
