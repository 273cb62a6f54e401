#pragma once
#include <span>

#include "engine/interface/Element.h"
#include "engine/interface/Label.h"
#include "engine/tween/Tween.h"

namespace Game {

using namespace engine;

class ListViewItemData;

// Small helpers of screens. All tweens here run on real time and belong to what they change.
namespace UIUtil {

void resetTransform(Node& node);                    // at its parent's origin, as large as it is
Vec3 getMeanVector(std::span<const Vec2> vectors);  // of at least one

// A number counts up or down on a label: "9,999". One that would take as many characters as the last argument or more
// is written short: "10K".
Tween tweenBetweenValues(std::int64_t from, std::int64_t to, Seconds duration, Label& field, int bigAfterNumCharacters);
// The same in a sentence: {0} stands for the number.
Tween tweenBetweenValues(std::int64_t from, std::int64_t to, Seconds duration, Label& field, std::string format);
Tween tweenBetweenValuesOrdinal(int from, int to, Seconds duration, Label& field, std::string format);  // "2nd"

Tween tweenAnchoredSize(float from, float to, Seconds duration, Element& rect, Element::Axis axis);
Tween tweenListItemSize(Object* owner, float from, float to, Seconds duration,
                        std::shared_ptr<ListViewItemData> itemData);

constexpr bool isInBetween(auto value, auto min, auto max) { return min <= value && value <= max; }
inline bool isViewportPointVisible(const Vec3& point) {
    return isInBetween(point.x, 0.0f, 1.0f) && isInBetween(point.y, 0.0f, 1.0f) && point.z >= 0;
}

// "{0} / {1}" with its values.
std::string fill(std::string format, std::initializer_list<std::string> values);

}

}
