#pragma once
#include "engine/describe/Fields.h"

namespace Game {

using namespace engine;

// Two values that belong together. Pairs are compared and hashed by both.
template <class T1, class T2>
struct Pair {
    T1 first{};
    T2 second{};
    friend bool operator==(const Pair&, const Pair&) = default;
};
template <class T1, class T2>
Pair(T1, T2) -> Pair<T1, T2>;

// An object that always exists, around a value that may be missing.
template <class T>
struct Holder {
    T value{};
};

// Two bounds from the configuration. The first is not always the smaller one.
template <class T>
struct ValueRange {
    T min{}, max{};
    static void describe(auto& f) { f("min", &ValueRange::min), f("max", &ValueRange::max); }
};

}

template <class T1, class T2>
struct std::hash<Game::Pair<T1, T2>> {
    std::size_t operator()(const Game::Pair<T1, T2>& pair) const {
        return std::hash<T1>()(pair.first) * 397 ^ std::hash<T2>()(pair.second);
    }
};
