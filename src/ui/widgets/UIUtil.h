#pragma once
#include <span>

#include "engine/interface/Element.h"
#include "engine/interface/Label.h"
#include "engine/tween/Tween.h"

namespace Game {

using namespace engine;

class ListViewItemData;

// Small helpers for screens. All tweens here run in real time and are owned by the object that they change.
namespace UIUtil {

void resetTransform(Node& node);                    // puts it at its parent's origin, at full scale
Vec3 getMeanVector(std::span<const Vec2> vectors);  // needs at least one vector

// Counts a number up or down on a label, as "9,999". A number with as many characters as the last argument, or more, is
// shortened to "10K".
Tween tweenBetweenValues(std::int64_t from, std::int64_t to, Seconds duration, Label& field, int bigAfterNumCharacters);
// The same within a sentence: {0} stands for the number.
Tween tweenBetweenValues(std::int64_t from, std::int64_t to, Seconds duration, Label& field, std::string format);
Tween tweenBetweenValuesOrdinal(int from, int to, Seconds duration, Label& field, std::string format);  // "2nd"

Tween tweenAnchoredSize(float from, float to, Seconds duration, Element& rect, Element::Axis axis);
Tween tweenListItemSize(Object* owner, float from, float to, Seconds duration,
                        std::shared_ptr<ListViewItemData> itemData);

constexpr bool isInBetween(auto value, auto min, auto max) { return min <= value && value <= max; }
inline bool isViewportPointVisible(const Vec3& point) {
    return isInBetween(point.x, 0.0f, 1.0f) && isInBetween(point.y, 0.0f, 1.0f) && point.z >= 0;
}

// Puts the values into a text such as "{0} / {1}".
std::string fill(std::string format, std::initializer_list<std::string> values);

}

// Shows one item in each place, as far as they go. Places without an item are hidden.
template <class Place, class Item, class Show>
void fillPlaces(const std::vector<Ref<Place>>& places, const std::vector<Item>& items, Show show) {
    for (std::size_t i = 0; i < places.size(); ++i) {
        places[i]->node().setActive(i < items.size());
        if (i < items.size()) show(*places[i], items[i]);
    }
}

}
