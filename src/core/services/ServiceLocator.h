#pragma once
#include "core/services/SceneBehaviourSingleton.h"
#include "engine/object/OrderedMap.h"
#include "engine/world/World.h"

namespace Game {

// Holds every service by its interface. It is filled once at start-up, and services live as long as it does.
class ServiceLocator : public SceneBehaviourSingleton<ServiceLocator> {
public:
    // For services that must release something before a soft restart. Events that they publish or listen to need no
    // such care, because these end with the service.
    struct IDestroy {
        virtual ~IDestroy() = default;
        virtual void destroy() = 0;
    };

    // Throws std::logic_error if the interface already has a service, which then stays.
    template <class T>
    void registerService(std::shared_ptr<T> service) {
        static_assert(std::is_polymorphic_v<T>, "services are registered by their interface");
        IDestroy* release = dynamic_cast<IDestroy*>(service.get());
        add(typeid(T), {service, service.get(), release});
    }
    // Throws std::out_of_range if there is none: a service must be registered before it is asked for.
    template <class T>
    T& getService() const {
        return *static_cast<T*>(find(typeid(T)));
    }
    template <class T>
    T* getServiceIfAny() const {  // only one that is registered
        const auto* entry = services.get(typeid(T));
        return entry ? static_cast<T*>(entry->service) : nullptr;
    }
    template <class T>
    bool hasService() const {
        return getServiceIfAny<T>();
    }

    // In the order in which they were registered.
    void destroyServices() const;
    std::size_t count() const { return services.size(); }

    // Has nothing to do. It only exists so that other initializers can wait for it.
    Routine startupInitializer() { co_return; }
    void destroyed() override;

private:
    struct Entry {
        std::shared_ptr<void> owner;
        void* service = nullptr;  // a pointer to the interface under which it is registered
        IDestroy* release = nullptr;
    };
    void add(std::type_index type, Entry entry);
    void* find(std::type_index type) const;

    OrderedMap<std::type_index, Entry> services{};
};

// The usual way to get a service.
template <class T>
T& getService() {
    return ServiceLocator::instance()->getService<T>();
}

// A service for code that also runs in previews, and while the game starts or closes: none then.
template <class T>
T* serviceIfAny() {
    const auto* services = ServiceLocator::instance();
    return services ? services->getServiceIfAny<T>() : nullptr;
}

// Lists the managers and services that the start will make (`world.part<Announced>()`), by the type that others ask
// for. They are made once all have been added, managers first. If one is asked for before its turn, it is made at once,
// so the order of adding does not matter.
class Announced {
public:
    enum class Kind { Manager, Service };
    // Throws std::logic_error if the type has already been added.
    void add(Kind kind, std::type_index type, std::string_view name, std::function<void()> make);
    // Does nothing if the type was not added, or is made already. Throws std::logic_error if types need each other to
    // begin, and names all types in the circle.
    void make(std::type_index type);
    void makeAll();
    void clear() { waiting.clear(), inHand.clear(); }  // after a start that has failed

    // For tests, which check that any order gives the same game. Called for the managers, then for the services.
    std::function<void(std::vector<std::type_index>& order)> arrange;

private:
    struct Entry {
        Kind kind;
        std::string_view name;
        std::function<void()> make;
    };
    engine::OrderedMap<std::type_index, Entry> waiting;
    std::vector<std::type_index> inHand;  // being made now; each has asked for the next one
};

// Gives another manager to a manager that needs it in its own `created`, when T::instance() may still be none.
template <class T>
T& earlyManager() {
    if (!T::instance()) engine::World::current().part<Announced>().make(typeid(T));
    return *T::instance();
}

}
