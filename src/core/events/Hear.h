#pragma once
#include "core/events/EventBus.h"
#include "core/events/EventHub.h"

// The usual way for components to listen to events. It does nothing where there are no events, as in previews and
// layout tests.
//
//     hear<StageEvent>(this, [this](const StageEvent& event) { show(event.stage); });
namespace Game {

// Listens to the state of a service, like `EventHub::subscribe`. Ends with the listener.
template <std::derived_from<EventHubEvent> T>
void hear(Object* listener, std::type_identity_t<std::function<void(const T&)>> handler,
          std::type_identity_t<std::function<bool(const T&)>> filter = nullptr) {
    if (auto* hub = EventHub::instance()) hub->subscribe<T>(listener, std::move(handler), std::move(filter));
}

// Listens to things that happen, like `EventBus::Subscribe`. Ends with the listener, or earlier with the token.
template <std::derived_from<EventBase> T>
SubscriptionToken hear(Object* listener, std::type_identity_t<std::function<void(const T&)>> handler) {
    return EventBusRef::instance() ? eventBus().Subscribe<T>(listener, std::move(handler)) : SubscriptionToken();
}

}
