#include "core/services/ServiceLocator.h"

#include "core/services/Announced.h"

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
    for (auto& [type, entry] : services)
        if (entry.release) entry.release->destroy();
}

// The last services end first, because they use earlier ones.
void ServiceLocator::destroyed() {
    while (!services.empty()) {
        std::type_index last = std::prev(services.end())->first;
        services.erase(last);
    }
    SceneBehaviourSingleton::destroyed();
}

}
