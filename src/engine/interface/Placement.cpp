/*
 * Converts sizes and edges to and from comma-separated text, and turns a place into a fraction of
 * width and height. Reading cuts the text at its commas and parses each part; one bad part or a
 * wrong number of parts refuses the whole text.
 */
#include "engine/interface/Placement.h"

#include "engine/text/PlainText.h"

namespace engine {

namespace {

// Yields at least one part, so front() and back() are valid on the result: empty text gives one
// empty part, and "12," gives "12" and an empty one.
std::vector<std::string_view> partsOf(std::string_view text) {
    std::vector<std::string_view> parts;
    for (std::size_t begin = 0; begin <= text.size();) {
        std::size_t end = std::min(text.find(',', begin), text.size());
        parts.push_back(text.substr(begin, end - begin));
        begin = end + 1;
    }
    return parts;
}

std::optional<float> numberOf(std::string_view text) {
    auto value = readNumber<float>(text);
    return value && std::isfinite(*value) ? value : std::nullopt;
}

std::optional<Extent> extentOf(std::string_view text) {
    if (text == "fill") return Extent{Extent::Kind::Fill};
    if (text == "fit") return Extent{Extent::Kind::Fit};
    auto number = numberOf(text);
    return number && *number >= 0 ? std::optional(Extent::fixed(*number)) : std::nullopt;
}

std::string textOf(const Extent& extent) {
    switch (extent.kind) {
        case Extent::Kind::Fill: return "fill";
        case Extent::Kind::Fixed: return numberText(extent.value);
        // Auto has no word of its own: it is written as "fit" and comes back as Fit.
        default: return "fit";
    }
}

}

Vec2 fractionOf(Place place) {
    if (place == Place::fill) return Vec2(0.5f);
    // Relies on the order of the enum, three to a row from the top: topRight is 2 and gives 1,1;
    // bottomLeft is 6 and gives 0,0.
    int index = int(place);
    return {float(index % 3) / 2, 1 - float(index / 3) / 2};
}

std::string TextForm<Extents>::write(const Extents& extents) {
    return textOf(extents.width) + "," + textOf(extents.height);
}

std::optional<Extents> TextForm<Extents>::read(std::string_view text) {
    auto parts = partsOf(text);
    if (parts.size() > 2) return std::nullopt;
    // A single part is front and back at once, so "fill" sets both sides.
    auto width = extentOf(parts.front()), height = extentOf(parts.back());
    if (!width || !height) return std::nullopt;
    return Extents{*width, *height};
}

std::string TextForm<Edges>::write(const Edges& edges) {
    return numberText(edges.left) + "," + numberText(edges.top) + "," + numberText(edges.right) + "," +
           numberText(edges.bottom);
}

std::optional<Edges> TextForm<Edges>::read(std::string_view text) {
    std::vector<float> values;
    for (auto part : partsOf(text)) {
        auto value = numberOf(part);
        if (!value) return std::nullopt;
        values.push_back(*value);
    }
    if (values.size() == 1) return Edges{values[0], values[0], values[0], values[0]};
    if (values.size() == 2) return Edges{values[0], values[1], values[0], values[1]};
    if (values.size() == 4) return Edges{values[0], values[1], values[2], values[3]};
    return std::nullopt;
}

}
