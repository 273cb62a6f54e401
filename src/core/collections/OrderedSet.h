/*
 * Builds a set on the keys of an `OrderedMap`, which does the lookup and keeps the order; the char
 * beside each key carries no meaning. `Iterator` wraps the map's iterator and gives out only the
 * keys, as const, so that a loop cannot change an item in place.
 */
#pragma once
#include <initializer_list>

#include "engine/object/OrderedMap.h"

namespace Game {

using namespace engine;

// A list in which each item stands only once, in the order of adding. An item that is added again keeps its place.
template <class T>
class OrderedSet {
public:
    OrderedSet() = default;
    OrderedSet(std::initializer_list<T> items) {
        for (auto& item : items) Add(item);
    }

    bool Add(const T& item) {
        int before = Count();
        // Indexing makes an entry for a new key and leaves a known one alone, so a higher count
        // means that the item was new.
        items[item];
        return Count() > before;
    }
    bool Remove(const T& item) { return items.erase(item); }
    bool Contains(const T& item) const { return items.contains(item); }
    void Clear() { items.clear(); }
    int Count() const { return int(items.size()); }

    class Iterator {
    public:
        using Base = typename OrderedMap<T, char>::const_iterator;
        using value_type = T;
        using difference_type = std::ptrdiff_t;
        Iterator() = default;
        explicit Iterator(Base at) : at(at) {}
        const T& operator*() const { return at->first; }
        Iterator& operator++() { return ++at, *this; }
        Iterator operator++(int) { return Iterator(at++); }
        bool operator==(const Iterator&) const = default;

    private:
        Base at;
    };
    Iterator begin() const { return Iterator(items.begin()); }
    Iterator end() const { return Iterator(items.end()); }

private:
    OrderedMap<T, char> items;
};

}
