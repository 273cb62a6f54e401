#pragma once
#include <stdexcept>
#include <typeindex>

#include "core/services/SceneBehaviourSingleton.h"

namespace Game {

// Every service by its interface. Filled once at start-up; services live as long as it does.
class ServiceLocator : public SceneBehaviourSingleton<ServiceLocator> {
public:
    // A service that must let go of something before a soft restart. What it publishes and listens to needs no such
    // care: that ends with the service.
    struct IDestroy {
        virtual ~IDestroy() = default;
        virtual void destroy() = 0;
    };

    // Throws std::logic_error when the interface has a service already; the first one stays.
    template <class T>
    void registerService(std::shared_ptr<T> service) {
        static_assert(std::is_polymorphic_v<T>, "services are registered by their interface");
        IDestroy* release = dynamic_cast<IDestroy*>(service.get());
        add(typeid(T), {service, service.get(), release});
    }
    // Throws std::out_of_range when there is none: a service is registered before it is asked for.
    template <class T>
    T& getService() const {
        return *static_cast<T*>(find(typeid(T)));
    }
    template <class T>
    bool hasService() const {
        return services.contains(typeid(T));
    }

    // In the order of their registration.
    void destroyServices() const;
    std::size_t count() const { return services.size(); }

    // Ends at once; those of others may wait for it.
    Routine startupInitializer() { co_return; }
    void destroyed() override;

private:
    struct Entry {
        std::shared_ptr<void> owner;
        void* service = nullptr;  // as the interface that it is registered under
        IDestroy* release = nullptr;
    };
    void add(std::type_index type, Entry entry);
    void* find(std::type_index type) const;

    OrderedMap<std::type_index, Entry> services{};
};

// The one way to a service.
template <class T>
T& getService() {
    return ServiceLocator::instance()->getService<T>();
}

}
