/*
 * Stores services by the type of their interface and fills gaps on demand: a lookup that finds
 * nothing has Announced make the type, then looks once more. Announced drops a maker when it has
 * succeeded. At the end the store is emptied from the back while the locator can still be reached.
 */
#include "core/services/ServiceLocator.h"

namespace Game {

static const ComponentClass<ServiceLocator> serviceLocatorClass("Game.Services.ServiceLocator");

void ServiceLocator::add(std::type_index type, Entry entry) {
    if (services.contains(type)) throw std::logic_error(std::string("registered twice: ") + type.name());
    services.insert(type, std::move(entry));
}

void* ServiceLocator::find(std::type_index type) const {
    auto* entry = services.get(type);
    if (!entry) {
        World::current().part<Announced>().make(type);
        entry = services.get(type);
    }
    if (!entry) throw std::out_of_range(std::string("no such service: ") + type.name());
    return entry->service;
}

void ServiceLocator::destroyServices() const {
    // Services without IDestroy have a null release and are passed over. All stay registered.
    for (auto& [type, entry] : services)
        if (entry.release) entry.release->destroy();
}

// The last services end first, because they use earlier ones.
void ServiceLocator::destroyed() {
    while (!services.empty()) {
        // Copies the key, so that erase gets no reference into the entry that it removes.
        std::type_index last = std::prev(services.end())->first;
        services.erase(last);
    }
    // Clears instance(), so it must wait until the destructors of the services have run.
    SceneBehaviourSingleton::destroyed();
}

void Announced::add(Kind kind, std::type_index type, std::string_view name, std::function<void()> make) {
    if (waiting.contains(type)) throw std::logic_error("announced twice: " + std::string(name));
    waiting.insert(type, {kind, name, std::move(make)});
}

void Announced::make(std::type_index type) {
    const Entry* found = waiting.get(type);
    if (!found) return;
    if (auto first = std::ranges::find(inHand, type); first != inHand.end()) {
        std::string circle;
        for (; first != inHand.end(); ++first) circle += std::string(waiting.at(*first).name) + " -> ";
        throw std::logic_error("each of these needs the next one to begin: " + circle + std::string(found->name));
    }
    struct Turn {
        std::vector<std::type_index>& inHand;
        ~Turn() { inHand.pop_back(); }
    };
    const auto make = found->make;
    inHand.push_back(type);
    {
        const Turn turn{inHand};
        make();
    }
    // Must follow the maker: a nested request for the same type has to find the entry to detect
    // the circle.
    waiting.erase(type);
}

void Announced::makeAll() {
    for (Kind kind : {Kind::Manager, Kind::Service}) {
        // Collected first, because make erases from the map. A type that an earlier maker has
        // asked for is gone by its turn, and make then returns at once.
        std::vector<std::type_index> order;
        for (auto& [type, entry] : waiting)
            if (entry.kind == kind) order.push_back(type);
        if (arrange) arrange(order);
        for (auto& type : order) make(type);
    }
}

}
