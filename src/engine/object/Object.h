#pragma once
#include <concepts>

namespace engine {

class Bond;
namespace detail {
struct RefSlot {
    std::uint32_t generation = 0;
};
[[noreturn]] void throwMissing(const char* reader);
}

// Base of everything that a Ref can point to and that can own callbacks: nodes, components, managers, services.
// Not copied, not moved. Belongs to the thread that steps its world.
class Object {
public:
    Object() = default;
    Object& operator=(Object&&) = delete;
    virtual ~Object() { endLife(); }

    bool isAlive() const { return alive; }

protected:
    // From here on every Ref reads none, and every callback that this object owns is dropped with its captures.
    void endLife();

private:
    friend class Bond;
    template <class>
    friend class Ref;
    detail::RefSlot* refSlot() const;

    mutable detail::RefSlot* slot = nullptr;  // only once somebody refers to it
    Bond* bonds = nullptr;
    bool alive = true;
};

// Points to an object and reads none as soon as that is destroyed. T may be an interface that does not derive from
// Object. The pointer that it gives is good for this call only.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) {
        const Object* object = objectOf(target);
        if (!object || !object->isAlive()) return;
        pointer = target;
        slot = object->refSlot();
        generation = slot->generation;
    }
    Ref(T& target) : Ref(&target) {}
    template <class U>
    requires(!std::same_as<U, T> && std::convertible_to<U*, T*>) Ref(const Ref<U>& other)
        : Ref(static_cast<T*>(other.get())) {}

    T* get() const { return slot && slot->generation == generation ? pointer : nullptr; }
    T& operator*() const { return *checked(); }
    T* operator->() const { return checked(); }
    explicit operator bool() const { return get() != nullptr; }
    friend bool operator==(const Ref& a, const Ref& b) { return a.get() == b.get(); }
    friend bool operator==(const Ref& a, const T* b) { return a.get() == b; }

private:
    static const Object* objectOf(T* target) {
        if constexpr (std::is_base_of_v<Object, T>)
            return target;
        else
            return dynamic_cast<const Object*>(target);
    }
    T* checked() const {
        T* target = get();
        assert(target && "a Ref to a destroyed or missing object was used");
        if (!target) detail::throwMissing(__PRETTY_FUNCTION__);
        return target;
    }

    T* pointer = nullptr;
    detail::RefSlot* slot = nullptr;
    std::uint32_t generation = 0;
};

// Something that ends with its owner: a promise's callback, a subscription.
class Bond {
public:
    explicit Bond(Object* owner);  // a destroyed owner binds nothing: see isBound
    Bond& operator=(Bond&&) = delete;
    virtual ~Bond() { unbind(); }

    bool isBound() const { return owner != nullptr; }
    Object* boundTo() const { return owner; }
    void unbind();

protected:
    virtual void ownerEnded() = 0;  // unbound already; may delete this

private:
    friend class Object;
    Object* owner = nullptr;
    Bond* previous = nullptr;
    Bond* next = nullptr;
};

// Counts what still waits for something in this process. Whatever has ended must leave no more than there was before
// it; tests compare the numbers.
int waitingCallbacks();  // listeners, tweens and what follows a promise, while their owners live
int waitingPromises();   // neither settled nor let go

}
