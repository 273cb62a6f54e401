#pragma once
#include "engine/object/Object.h"
#include "engine/world/Node.h"

namespace Game {

// Shows one item in each place, as far as they go. Places without an item are hidden.
template <class Place, class Item, class Show>
void fillPlaces(const std::vector<engine::Ref<Place>>& places, const std::vector<Item>& items, Show show) {
    for (std::size_t i = 0; i < places.size(); ++i) {
        places[i]->node().setActive(i < items.size());
        if (i < items.size()) show(*places[i], items[i]);
    }
}

}
