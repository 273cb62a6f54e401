#pragma once
#include "engine/describe/Enumeration.h"
#include "engine/log/Log.h"
#include "engine/world/World.h"

namespace Tarnwick {

using namespace engine;

// For implementations that want to know when they are set and replaced.
class IServiceImplementation {
public:
    virtual ~IServiceImplementation() = default;
    virtual void SetSelfAsImplementation() = 0;
    virtual void OnSetAsImplementation(const std::shared_ptr<void>& previousImplementation) = 0;
    virtual void OnRemovedAsImplementation() = 0;
};

// Holds the current implementation of ServiceT in this game.
template <class ServiceT>
class ServiceImplementationHolder {
public:
    static const std::shared_ptr<ServiceT>& Implementation() { return World::current().part<Current>().implementation; }
    static void SetImplementation(std::shared_ptr<ServiceT> value) {  // null changes nothing
        auto& current = World::current().part<Current>().implementation;
        if (!value || value == current) return;
        auto previous = std::exchange(current, value);
        if (auto* old = dynamic_cast<IServiceImplementation*>(previous.get())) old->OnRemovedAsImplementation();
        if (auto* plugged = dynamic_cast<IServiceImplementation*>(value.get()))
            plugged->OnSetAsImplementation(previous);
    }

private:
    struct Current {
        std::shared_ptr<ServiceT> implementation;
    };
};

// Gives access to a service: to its default implementation, until another one is set.
template <class ServiceT, class DefaultImplT>
class ServiceProvider {
public:
    static const std::shared_ptr<ServiceT>& Implementation() {
        return DefaultImplementation(), Holder::Implementation();
    }
    static void SetImplementation(std::shared_ptr<ServiceT> value) {  // null sets the default
        auto& standard = DefaultImplementation();
        Holder::SetImplementation(value ? std::move(value) : standard);
    }
    static void ResetImplementation() { SetImplementation(nullptr); }
    // Made at first use. None if another implementation was set before.
    static const std::shared_ptr<DefaultImplT>& DefaultImplementation() {
        return World::current().part<Default>().implementation;
    }

private:
    using Holder = ServiceImplementationHolder<ServiceT>;
    struct Default {
        Default() {
            if (Holder::Implementation()) {
                logWarning("ServiceProvider - Duplicate initialization of the service " +
                           std::string(typeName<ServiceT>()) + "!");
                return;
            }
            implementation = std::make_shared<DefaultImplT>();
            Holder::SetImplementation(implementation);
        }
        std::shared_ptr<DefaultImplT> implementation;
    };
};

// Sets several implementations at once.
struct ServiceImplementationsContainer {
    std::vector<std::shared_ptr<IServiceImplementation>> services;
    void RegisterServices() const {
        for (auto& service : services)
            if (service) service->SetSelfAsImplementation();
    }
};

}
