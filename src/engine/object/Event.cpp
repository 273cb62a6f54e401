/*
 * Keeps an event's listeners in a shared list that is copied only if it must change while a
 * running call holds it. Unsubscribing just unbinds; add and toCall sweep the unbound out later.
 * What a listener throws goes to the current world, or to the log without one.
 */
#include "engine/object/Event.h"

#include "engine/log/Log.h"
#include "engine/world/World.h"

namespace engine {

void detail::reportListener() {
    Failure failure = Failure::current();
    if (World* world = World::currentOrNone())
        world->report(failure, "a listener");
    else
        logError("exception in a listener: " + failure.message());
}

namespace detail {

constexpr auto isGone = [](const auto& listener) { return !listener->isBound(); };

void Listeners::add(std::unique_ptr<Listener> listener) {
    if (!listener->isBound()) return;
    List& own = ownList();
    if (own.size() == own.capacity()) std::erase_if(own, isGone);  // it may never be called
    own.push_back(std::move(listener));
}

void Listeners::unsubscribe(const Object* owner) {
    if (!list) return;
    for (auto& listener : *list)
        if (listener->boundTo() == owner) listener->unbind();
}

bool Listeners::hasListeners() const {
    return list && std::ranges::any_of(*list, [](auto& listener) { return listener->isBound(); });
}

std::shared_ptr<Listeners::List> Listeners::toCall() {
    // The list must exist here. Looking first avoids copying one that an outer call still walks
    // when nothing has gone.
    if (std::ranges::any_of(*list, isGone)) std::erase_if(ownList(), isGone);
    return list;
}

Listeners::List& Listeners::ownList() {
    if (!list)
        list = std::make_shared<List>();
    else if (list.use_count() > 1)
        list = std::make_shared<List>(*list);
    return *list;
}

}

}
