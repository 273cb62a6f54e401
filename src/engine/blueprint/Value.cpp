/*
 * Turns the text of a blueprint into objects of described types. readValue picks the way by
 * type.kind, gives records and lists to helpers, and is entered again for a list's elements and an
 * optional's value. The words in expected may be set before parsing, so they count only after a
 * false return. A failed read can leave the target partly written.
 */
#include "engine/blueprint/Plan.h"

#include "engine/blueprint/Syntax.h"
#include "engine/math/Curve.h"
#include "engine/math/Palette.h"
#include "engine/text/PlainText.h"
#include "engine/world/Layer.h"

namespace engine::blueprint {

namespace {

template <class N>
bool readInto(N& value, std::string_view text) {
    // The test gives 0 or 1, so one leading plus is skipped: "+5" is read as "5". When no number
    // is read, value keeps what it had.
    auto number = readNumber<N>(text.substr(text.starts_with('+')));
    if (number) value = *number;
    return number.has_value();
}

// Narrows the number to the type's own width, stores it, then compares it with the original: 300
// for an unsigned 8-bit field becomes 44, so the answer is false although 44 has been written.
bool storeInteger(const Type& type, void* value, std::int64_t number) {
    bool isSigned = type.kind == Type::Kind::Enumeration || static_cast<const IntegerType&>(type).isSigned;
    return withInteger(type, isSigned, [&]<class N>(N fitting) {
        fitting = N(number);
        std::memcpy(value, &fitting, sizeof fitting);
        return std::int64_t(fitting) == number;
    });
}

// "0,18,0", or one number for all.
bool readNumbers(std::string_view text, float* numbers, std::size_t count) {
    auto parts = splitOutside(text, ',');
    // With a count of 3, "2" fills 2, 2, 2 and "1,2,3" fills the places in order, while "1,2" is
    // refused before anything is written.
    if (parts.size() != count && parts.size() != 1) return false;
    for (std::size_t i = 0; i < count; ++i)
        if (!readInto(numbers[i], parts[parts.size() == 1 ? 0 : i])) return false;
    return true;
}

// "0:0,0.6:1.12,1:1"
template <class F>
bool readPoints(std::string_view text, F add) {
    for (const std::string& point : splitOutside(text, ',')) {
        // Only the first colon splits: "0.6:1.12" gives the time 0.6 and hands "1.12" to add,
        // which may still refuse it.
        std::size_t colon = point.find(':');
        float time = 0;
        if (colon == point.npos || !readInto(time, std::string_view(point).substr(0, colon)) ||
            !add(time, std::string_view(point).substr(colon + 1)))
            return false;
    }
    return true;
}

template <class T>
bool is(const Type& type) {
    return *type.info == typeid(T);
}

bool readRecord(const Type& type, void* value, std::string_view text, std::string& expected) {
    if (is<Color>(type)) {
        expected = "a colour";
        auto color = readColor(text);
        if (color) *static_cast<Color*>(value) = *color;
        return color.has_value();
    }
    if (is<Quat>(type)) {
        expected = "three angles";
        Vec3 angles;
        // Writes through the address of x, so y and z must follow it directly in memory. A single
        // "90" sets all three angles.
        if (!readNumbers(text, &angles.x, 3)) return false;
        *static_cast<Quat*>(value) = eulerRotation(angles);
        return true;
    }
    // For a record without a short form count stays 0, which makes the result false and picks the
    // advice about its fields.
    std::size_t count = is<Vec2>(type) ? 2 : is<Vec3>(type) ? 3 : is<Vec4>(type) ? 4 : 0;
    expected = count ? std::to_string(count) + " numbers" : "fields of its own: write them as name.field=value";
    return count && readNumbers(text, static_cast<float*>(value), count);
}

// "Terrain,Water"
bool readLayers(const Type& type, void* value, std::string_view text) {
    if (type.size != sizeof(LayerMask) || static_cast<const IntegerType&>(type).isSigned || text.empty()) return false;
    LayerMask mask = 0;
    for (const std::string& name : splitOutside(text, ',')) mask |= maskOf(layerNamed(name));
    std::memcpy(value, &mask, sizeof mask);
    return true;
}

bool readList(const ListType& type, void* value, std::string_view text, std::string& expected) {
    const Type& element = type.element();
    // The written list replaces what was there. After a failure the elements read before the bad
    // one stay.
    type.clear(value);
    std::size_t index = 0;
    for (const std::string& part : splitOutside(text, ',')) {
        // The element is finished in an object of its own before it enters the container, because
        // insert takes a whole value. Without insert, place gives the slot for an index, or null
        // when it has none to give.
        Value one(element);
        if (!readValue(element, one.place.get(), part, expected)) return false;
        if (type.insert)
            type.insert(value, one.place.get());
        else if (void* place = type.place(value, index++))
            element.copy(place, one.place.get());
        else
            return expected = "fewer values", false;
    }
    return true;
}

}

std::optional<TextKey> readTextKey(std::string_view text) {
    // The first dot ends the file name, so "stage.hole.title" is the key "hole.title" of "stage".
    std::size_t dot = text.find('.');
    if (dot == 0 || dot == text.npos || dot + 1 == text.size() || text.starts_with('"')) return {};
    auto isKeyLetter = [](unsigned char c) { return std::isalnum(c) || c == '.' || c == '-' || c == '_'; };
    // The first character must be a letter, which keeps numbers such as 1.5 from being taken for
    // keys.
    if (!std::isalpha(static_cast<unsigned char>(text[0])) || !std::ranges::all_of(text, isKeyLetter)) return {};
    return TextKey{std::string(text.substr(0, dot)), std::string(text.substr(dot + 1))};
}

std::string readQuoted(std::string_view text) {
    // The size test keeps a lone quote, which both starts and ends the text, from passing as a
    // quoted one.
    if (text.size() < 2 || !text.starts_with('"') || !text.ends_with('"')) return std::string(text);
    std::string plain;
    for (std::size_t i = 1; i + 1 < text.size(); ++i) {
        if (text[i] == '"') return std::string(text);  // a list of several, for its reader
        // A backslash right before the closing quote has nothing to escape and is kept. Elsewhere
        // \n becomes a line break, and another escaped character stands for itself.
        if (text[i] == '\\' && i + 2 < text.size())
            plain += text[++i] == 'n' ? '\n' : text[i];
        else
            plain += text[i];
    }
    return plain;
}

bool readValue(const Type& type, void* value, std::string_view text, std::string& expected) {
    switch (type.kind) {
        case Type::Kind::Boolean:
            expected = "true or false";
            *static_cast<bool*>(value) = text == "true";
            return text == "true" || text == "false";
        case Type::Kind::Integer: {
            std::int64_t number = 0;
            expected = "a whole number";
            // Text that reads as a number is not tried as layer names, even when it does not fit
            // the field. Neither is text that begins with a digit.
            if (readInto(number, text)) return storeInteger(type, value, number);
            return text.find_first_of("0123456789") != 0 && readLayers(type, value, text);
        }
        case Type::Kind::Real: {
            double number = 0;
            expected = "a number";
            if (!readInto(number, text)) return false;
            if (type.size == sizeof(float))
                *static_cast<float*>(value) = float(number);
            else
                *static_cast<double*>(value) = number;
            return true;
        }
        case Type::Kind::Text: return *static_cast<std::string*>(value) = readQuoted(text), true;
        case Type::Kind::Enumeration: {
            auto& names = static_cast<const EnumerationType&>(type).names();
            if (auto* entry = detail::findEnumName(names, text)) return storeInteger(type, value, entry->value);
            std::vector<std::string> words;
            expected = "one of";
            for (auto& entry : names)
                words.emplace_back(entry.name), expected += (words.size() == 1 ? " " : ", ") + words.back();
            expected += suggestion(text, words);
            return false;
        }
        case Type::Kind::TextForm:
            expected = "another text";
            return static_cast<const TextFormType&>(type).read(value, readQuoted(text));
        case Type::Kind::Record: return readRecord(type, value, text, expected);
        case Type::Kind::List: return readList(static_cast<const ListType&>(type), value, text, expected);
        case Type::Kind::Optional: {
            auto& optional = static_cast<const OptionalType&>(type);
            // The inner value is made first and then read in place, so a failure leaves the
            // optional filled.
            return readValue(optional.value(), optional.emplace(value), text, expected);
        }
        default: break;
    }
    if (is<Curve>(type)) {
        expected = "a curve such as 0:0,1:1";
        std::vector<std::pair<float, float>> points;
        bool isGood = readPoints(text, [&](float time, std::string_view written) {
            // The point is added with 0, then its number is read straight into it. The curve below
            // is built from the points so far even when one fails.
            points.emplace_back(time, 0.0f);
            return readInto(points.back().second, written);
        });
        *static_cast<Curve*>(value) = Curve::through(std::move(points));
        return isGood;
    }
    if (is<Gradient>(type)) {
        expected = "a gradient such as 0:brass,1:sand";
        std::vector<Gradient::Key> keys;
        bool isGood = readPoints(text, [&](float time, std::string_view written) {
            auto color = readColor(written);
            if (color) keys.push_back({time, *color});
            return color.has_value();
        });
        *static_cast<Gradient*>(value) = Gradient(std::move(keys));
        return isGood;
    }
    expected = "nothing: it cannot be written";
    return false;
}

}

std::string engine::TextSource::textOf(const blueprint::TextKey& key) const {
    // Calling an empty std::function throws, so it is tested first. Without a text, "stage" and
    // "title" are joined again to "stage.title".
    auto text = find ? find(key.file, key.key) : std::nullopt;
    return text ? *text : key.file + "." + key.key;
}
