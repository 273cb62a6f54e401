#pragma once
#include <memory>
#include <vector>

#include "engine/describe/TypeName.h"
#include "engine/log/Log.h"
#include "engine/world/World.h"

namespace Tarnwick {

using namespace engine;

// An implementation that wants to know when it is plugged in and out.
class IServiceImplementation {
public:
    virtual ~IServiceImplementation() = default;
    virtual void SetSelfAsImplementation() = 0;
    virtual void OnSetAsImplementation(const std::shared_ptr<void>& previousImplementation) = 0;
    virtual void OnRemovedAsImplementation() = 0;
};

// Keeps what serves as ServiceT in this game.
template <class ServiceT>
class ServiceImplementationHolder {
public:
    static const std::shared_ptr<ServiceT>& Implementation() { return World::current().part<Current>().implementation; }
    static void SetImplementation(std::shared_ptr<ServiceT> value) {  // none changes nothing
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

// The way to a service: the default one until another is plugged in.
template <class ServiceT, class DefaultImplT>
class ServiceProvider {
public:
    static const std::shared_ptr<ServiceT>& Implementation() {
        return DefaultImplementation(), Holder::Implementation();
    }
    static void SetImplementation(std::shared_ptr<ServiceT> value) {  // none plugs in the default
        auto& standard = DefaultImplementation();
        Holder::SetImplementation(value ? std::move(value) : standard);
    }
    static void ResetImplementation() { SetImplementation(nullptr); }
    // Made at first use; none when something was plugged in before.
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

// Plugs in a list at once.
struct ServiceImplementationsContainer {
    std::vector<std::shared_ptr<IServiceImplementation>> services;
    void RegisterServices() const {
        for (auto& service : services)
            if (service) service->SetSelfAsImplementation();
    }
};

}
