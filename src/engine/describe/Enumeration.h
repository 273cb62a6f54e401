#pragma once

namespace engine {

namespace detail {
template <class T>
constexpr std::string_view typeSignature() {
    return __PRETTY_FUNCTION__;
}
}

// The name of a class without its namespace and arguments: typeName<Game::LoginManager>() == "LoginManager".
template <class T>
constexpr std::string_view typeName() {
    std::string_view name = detail::typeSignature<T>();  // "... [with T = Game::LoginManager; ...]"
    name.remove_prefix(name.find("T = ") + 4);
    name = name.substr(0, name.find_first_of("<;]"));
    return name.substr(name.rfind(':') + 1);
}

// Names of enumerations, read from the compiler: nothing has to be listed twice.
//     enumText(SwingType::Full) == "Full",  enumValue<SwingType>("Full") == SwingType::Full
// Values from -1 to 125 are seen; specialise EnumRange for others.
template <class E>
struct EnumRange {
    static constexpr int first = -1, count = 127;
};

struct EnumEntry {
    std::string_view name;
    std::int64_t value;
};

// Sorted by value.
using EnumTable = std::vector<EnumEntry>;

namespace detail {

template <class E, E... values>
constexpr std::string_view enumSignature() {
    return __PRETTY_FUNCTION__;
}

template <class E, std::size_t... i>
constexpr std::string_view enumSignature(std::index_sequence<i...>) {
    return enumSignature<E, static_cast<E>(EnumRange<E>::first + int(i))...>();
}

EnumTable parseEnumNames(std::string_view signature, int first);
const EnumEntry* findEnumName(const EnumTable& table, std::string_view name);
const EnumEntry* findEnumValue(const EnumTable& table, std::int64_t value);

template <class E, int value>
consteval bool hasEnumName() {  // other values are written as a cast: {(Game::SwingType)2}
    constexpr std::string_view before = "values = ", signature = enumSignature<E, static_cast<E>(value)>();
    return signature[signature.find(before) + before.size() + 1] != '(';
}

}

template <class E>
const EnumTable& enumTable() {
    static const EnumTable table = detail::parseEnumNames(
        detail::enumSignature<E>(std::make_index_sequence<EnumRange<E>::count>()), EnumRange<E>::first);
    return table;
}

template <class E>
std::string_view enumText(E value) {  // empty for a value without a name
    auto* entry = detail::findEnumValue(enumTable<E>(), std::int64_t(value));
    return entry ? entry->name : std::string_view();
}

template <class E>
std::optional<E> enumValue(std::string_view name) {
    auto* entry = detail::findEnumName(enumTable<E>(), name);
    return entry ? std::optional(static_cast<E>(entry->value)) : std::nullopt;
}

// Of a table with an entry for each value of an enumeration, in its order. A new value doesn't compile without its own.
template <class E, class T, std::size_t count>
constexpr const T& entryFor(E value, const T (&entries)[count]) {
    static_assert(detail::hasEnumName<E, int(count) - 1>() && !detail::hasEnumName<E, int(count)>(),
                  "this table needs an entry for each value of the enumeration, in its order");
    return entries[std::size_t(value)];
}

}
