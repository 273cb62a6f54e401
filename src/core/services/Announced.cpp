/*
 * Keeps the makers that have yet to run and runs them on request or all in turn, with inHand as
 * the stack of nested requests that reveals a circle.
 */
#include "core/services/Announced.h"

#include <algorithm>
#include <stdexcept>

namespace Game {

void Announced::add(Kind kind, std::type_index type, std::string_view name, std::function<void()> make) {
    if (waiting.contains(type)) throw std::logic_error("announced twice: " + std::string(name));
    waiting.insert(type, {kind, name, std::move(make)});
}

void Announced::make(std::type_index type) {
    const Entry* found = waiting.get(type);
    if (!found) return;
    // If A asks for B and B for A, inHand holds A and B when A comes again, and the text ends in
    // "A -> B -> A".
    if (auto first = std::ranges::find(inHand, type); first != inHand.end()) {
        std::string circle;
        for (; first != inHand.end(); ++first) circle += std::string(waiting.at(*first).name) + " -> ";
        throw std::logic_error("each of these needs the next one to begin: " + circle + std::string(found->name));
    }
    struct Turn {
        std::vector<std::type_index>& inHand;
        ~Turn() { inHand.pop_back(); }
    };
    // A copy, because nested calls erase other entries while this maker runs.
    const auto make = found->make;
    inHand.push_back(type);
    {
        // Pops the type even if the maker throws; its entry then stays in the list.
        const Turn turn{inHand};
        make();
    }
    waiting.erase(type);
}

void Announced::makeAll() {
    for (Kind kind : {Kind::Manager, Kind::Service}) {
        std::vector<std::type_index> order;
        for (auto& [type, entry] : waiting)
            if (entry.kind == kind) order.push_back(type);
        if (arrange) arrange(order);
        for (auto& type : order) make(type);
    }
}

}
