/*
 * Helpers for screens: tweens that count on a label or change a size, a filler for places in a
 * text, and small transform and vector functions. The counting tweens share `countTo`, which works
 * out the number for each step and leaves its wording to the function passed in. Two of them word
 * it with `fill`.
 */
#include "ui/widgets/UIUtil.h"

#include <algorithm>

#include "core/text/NumberExtensions.h"
#include "ui/lists/ListViewController.h"

namespace Game::UIUtil {

namespace {

// Counts in whole numbers, because floats cannot count exactly beyond 16 million.
template <class Show>
Tween countTo(Label& field, std::int64_t from, std::int64_t to, Seconds duration, Show show) {
    return startTween(&field, duration, nullptr,
                      [&field, from, to, show = std::move(show)](float share) {
                          // The end is taken as it is, since a double cannot hold every large
                          // whole number. Before that the change is cut towards zero: from 10 to
                          // 0, a share of 0.25 gives 10 + int(-2.5) = 8.
                          std::int64_t number =
                              share >= 1 ? to : from + std::int64_t(double(to - from) * double(share));
                          field.setText(show(number));
                      })
        .onRealTime();
}

}

void resetTransform(Node& node) {
    if (Element* element = Element::of(node))
        element->setAnchoredPosition(Vec2(0));
    else
        node.setLocalPosition(Vec3(0));
    node.setLocalScale(Vec3(1));
}

Vec3 getMeanVector(std::span<const Vec2> vectors) {
    Vec2 sum(0);
    for (const Vec2& each : vectors) sum += each;
    // (0, 0) and (4, 2) give (2, 1, 0).
    return {sum / float(vectors.size()), 0};
}

Tween tweenBetweenValues(std::int64_t from, std::int64_t to, Seconds duration, Label& field,
                         int bigAfterNumCharacters) {
    return countTo(field, from, to, duration, [bigAfterNumCharacters](std::int64_t number) {
        std::string whole = toText(number, NumberFormat::Thousands);
        // Counts characters, not bytes: in UTF-8 the further bytes of a character look like
        // 10xxxxxx and are left out. With a limit of 6, "9,999" has 5 and stays whole, while
        // "10,000" has 6 and is shortened.
        auto characters = std::ranges::count_if(whole, [](char byte) { return (byte & 0xC0) != 0x80; });
        return characters < bigAfterNumCharacters ? whole : toBigRounded(number, NumberFormat::Thousands);
    });
}
Tween tweenBetweenValues(std::int64_t from, std::int64_t to, Seconds duration, Label& field, std::string format) {
    // The function owns the format, because it is still called after this one has returned.
    return countTo(field, from, to, duration, [format = std::move(format)](std::int64_t number) {
        return fill(format, {toText(number, NumberFormat::Thousands)});
    });
}
Tween tweenBetweenValuesOrdinal(int from, int to, Seconds duration, Label& field, std::string format) {
    return countTo(field, from, to, duration, [format = std::move(format)](std::int64_t number) {
        // The number stays between two ints, so the cast back loses nothing.
        return fill(format, {toOrdinal(int(number), NumberFormat::Thousands)});
    });
}

Tween tweenAnchoredSize(float from, float to, Seconds duration, Element& rect, Element::Axis axis) {
    return tween(&rect, from, to, duration, [&rect, axis](float size) { rect.setSizeAlong(axis, size); }).onRealTime();
}
Tween tweenListItemSize(Object* owner, float from, float to, Seconds duration,
                        std::shared_ptr<ListViewItemData> itemData) {
    // The tween shares ownership of the item data, which therefore lives at least as long as the
    // function that changes it.
    return tween(owner, from, to, duration, [itemData = std::move(itemData)](float size) { itemData->setSize(size); })
        .onRealTime();
}

std::string fill(std::string format, std::initializer_list<std::string> values) {
    std::string filled;
    for (std::size_t i = 0; i < format.size(); ++i) {
        // A place is a brace, one digit and a brace, so "{10}" is plain text. The length check
        // comes first and keeps the look ahead inside the text.
        bool isPlace = i + 2 < format.size() && format[i] == '{' && format[i + 2] == '}' && format[i + 1] >= '0' &&
                       format[i + 1] <= '9';
        std::size_t index = isPlace ? std::size_t(format[i + 1] - '0') : values.size();
        // A place without a value stays as written: one value turns "{0}/{1}" into "5/{1}" for
        // "5". Values are not searched for places themselves. The step of 2 and the loop's own
        // step pass the three characters.
        if (index < values.size())
            filled += values.begin()[index], i += 2;
        else
            filled += format[i];
    }
    return filled;
}

}
