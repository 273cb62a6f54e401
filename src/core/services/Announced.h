#pragma once
#include <functional>
#include <string_view>
#include <typeindex>
#include <vector>

#include "engine/object/OrderedMap.h"
#include "engine/world/World.h"

namespace Game {

// The managers and services that the start is going to make (`world.part<Announced>()`), each by the type that others
// ask for. They are made when everybody has announced his, managers first; a service that somebody asks for before its
// turn is made right then. So the order in which they are announced means nothing.
class Announced {
public:
    enum class Kind { Manager, Service };
    // Throws std::logic_error when the type has been announced already.
    void add(Kind kind, std::type_index type, std::string_view name, std::function<void()> make);
    // Nothing when it is not announced, or made already. Two that need each other to begin are a std::logic_error,
    // which names all in the circle.
    void make(std::type_index type);
    void makeAll();
    void clear() { waiting.clear(), inHand.clear(); }  // of a start that has failed

    // For tests, which show that any order gives the same game. Asked for the managers, then for the services.
    std::function<void(std::vector<std::type_index>& order)> arrange;

private:
    struct Entry {
        Kind kind;
        std::string_view name;
        std::function<void()> make;
    };
    engine::OrderedMap<std::type_index, Entry> waiting;
    std::vector<std::type_index> inHand;  // each has asked for the next one
};

// Another manager, for one that needs it in its own `created`: T::instance() may still be none by then.
template <class T>
T& earlyManager() {
    if (!T::instance()) engine::World::current().part<Announced>().make(typeid(T));
    return *T::instance();
}

}
