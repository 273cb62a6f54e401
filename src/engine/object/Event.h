#pragma once
#include "engine/object/Object.h"

namespace engine {

namespace detail {

void reportListener();  // inside a catch block: to the world, or the log

// The part of an event that does not depend on its arguments. Hundreds of files compile what is a template.
class Listeners {
public:
    void unsubscribe(const Object* owner);
    void clear() { list = nullptr; }
    bool hasListeners() const;

protected:
    struct Listener : Bond {
        using Bond::Bond;
        int running = 0;
    };
    using List = std::vector<std::shared_ptr<Listener>>;

    void add(std::unique_ptr<Listener> listener);
    bool isEmpty() const { return !list; }
    std::shared_ptr<List> toCall();  // without those that are gone

private:
    List& ownList();  // the list to change: a running call keeps its own

    std::shared_ptr<List> list;  // a call costs no allocation: some events come hundreds of times a frame
};

}

// What a component tells its listeners, such as a button's onClick. Listeners are called in the order in which they
// came; they may come and go during a call: a new one is not called in it, a gone one never again. One that throws is
// reported, and keeps nothing from the others.
template <class... Args>
class Event : public detail::Listeners {
public:
    using Handler = std::function<void(Args...)>;

    void subscribe(Object* owner, Handler handler) {
        add(std::unique_ptr<Listener>(new Handling(owner, std::move(handler))));
    }

    void operator()(Args... args) {
        if (isEmpty()) return;
        auto called = toCall();  // keeps handlers alive that remove themselves, and this call apart from later changes
        for (auto& listener : *called) {
            if (!listener->isBound()) continue;
            ++listener->running;
            try {
                static_cast<Handling&>(*listener).handler(args...);
            } catch (...) {
                detail::reportListener();
            }
            --listener->running;
        }
    }

private:
    struct Handling final : Listener {
        Handling(Object* owner, Handler handler) : Listener(owner), handler(std::move(handler)) {}
        ~Handling() override { unbind(); }  // the handler may hold the owner, which ends with it
        void ownerEnded() override {
            if (!running) handler = nullptr;
        }
        Handler handler;
    };
};

}
