#pragma once
#include <functional>
#include <string_view>
#include <typeindex>
#include <vector>

#include "engine/object/OrderedMap.h"
#include "engine/world/World.h"

namespace Game {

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
