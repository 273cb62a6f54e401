/*
 * Turns a C++ type into a table that code without templates can use: its kind, its size and plain
 * functions that build, read and change a value behind a void pointer. typeOf keeps one such table
 * per type and has makeType choose the kind, which a helper such as listType or pointerType then
 * fills in. Other types are referred to by the address of their typeOf, and a record's members by
 * that of describeInto; neither is called here, so a type may contain itself. The functions cast
 * without a check: a pointer handed to them must fit the type described.
 */
#pragma once
#include "engine/describe/Type.h"
#include "engine/object/Event.h"
#include "engine/object/OrderedMap.h"
#include "engine/time/Time.h"

// The description of a type is built from the type alone, once, at first use.
namespace engine {

class Json;

template <class T>
const Type& typeOf();
template <class T>
class Fields;

namespace detail {

template <class T>
concept HasTextForm = requires(const T& value) {
    TextForm<T>::write(value);
};
template <class T>
concept Described = requires(Fields<T>& fields) {
    T::describe(fields);
};
template <class T>
struct DescriptionOf;  // describes types that cannot have a `describe` of their own
template <class T>
concept DescribedOutside = requires(Fields<T>& fields) {
    DescriptionOf<T>::describe(fields);
};

// Matches the template itself with type arguments alone. A class derived from std::vector is not
// made from it, and std::array, which has a number among its arguments, needs isFixedList below.
template <template <class...> class Template, class T>
inline constexpr bool isMadeFrom = false;
template <template <class...> class Template, class... A>
inline constexpr bool isMadeFrom<Template, Template<A...>> = true;

template <class T>
inline constexpr bool isFixedList = false;
template <class T, std::size_t n>
inline constexpr bool isFixedList<std::array<T, n>> = true;
template <class T>
inline constexpr bool isList =
    isFixedList<T> || isMadeFrom<std::vector, T> || isMadeFrom<std::set, T> || isMadeFrom<std::unordered_set, T>;
template <class T>
inline constexpr bool isMap = isMadeFrom<std::map, T> || isMadeFrom<std::unordered_map, T> || isMadeFrom<OrderedMap, T>;
template <class T>
inline constexpr bool isPointer = isMadeFrom<std::shared_ptr, T> || isMadeFrom<std::unique_ptr, T>;

template <class T>
struct ReferenceTarget;
template <class T>
struct ReferenceTarget<Ref<T>> {
    using type = T;
};

// A class derived from Object is converted at compile time. Any other target is searched at run
// time, which needs virtual functions and gives null if the object is no Object.
Object* asObject(auto* target) {
    if constexpr (std::is_base_of_v<Object, std::remove_pointer_t<decltype(target)>>)
        return target;
    else
        return dynamic_cast<Object*>(target);
}

template <class T>
Type basic(Type::Kind kind) {
    // The functions start as null and are set only where the type allows them, so a class that
    // cannot be made without arguments keeps a null construct.
    Type type{kind, std::uint32_t(sizeof(T)), &typeid(T), nullptr, nullptr, nullptr};
    if constexpr (std::is_default_constructible_v<T>) type.construct = [](void* at) { new (at) T(); };
    type.destroy = [](void* value) { static_cast<T*>(value)->~T(); };
    if constexpr (std::is_copy_assignable_v<T> && !isMadeFrom<Event, T>)
        type.copy = [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); };
    return type;
}

template <class Base>
Family* familyOf() {
    // One Family for each Base, made at the first call, so all callers with that Base share the
    // same one.
    static Family family = [] {
        Family made;
        if constexpr (requires { Base::unknownType; }) made.unknownType = Base::unknownType;
        return made;
    }();
    return &family;
}

template <class T>
ListType listType() {
    using Element = typename T::value_type;
    static_assert(!std::is_same_v<T, std::vector<bool>>,
                  "a list of bool has no elements to point to: use std::uint8_t");
    ListType type{basic<T>(Type::Kind::List)};
    type.element = &typeOf<Element>;
    type.count = [](const void* list) { return static_cast<const T*>(list)->size(); };
    type.each = [](const void* list, void* context, void (*visit)(void*, const void*)) {
        for (const Element& element : *static_cast<const T*>(list)) visit(context, &element);
    };
    // The length cannot change: clear puts default values in place, and place gives null past the
    // end, so the fourth value for an array of three finds no room.
    if constexpr (isFixedList<T>) {
        type.clear = [](void* list) { *static_cast<T*>(list) = T(); };
        type.place = [](void* list, std::size_t index) -> void* {
            T& all = *static_cast<T*>(list);
            return index < all.size() ? &all[index] : nullptr;
        };
    } else if constexpr (requires(T & all) { all.emplace_back(); }) {
        type.clear = [](void* list) { static_cast<T*>(list)->clear(); };
        // An index past the end adds one element, however far past it is: index 7 in a list of 2
        // gives element 2. Adding may move the others, so earlier addresses are not to be kept.
        type.place = [](void* list, std::size_t index) -> void* {
            T& all = *static_cast<T*>(list);
            return index < all.size() ? &all[index] : &all.emplace_back();
        };
        type.removeLast = [](void* list) { static_cast<T*>(list)->pop_back(); };
    } else {
        type.clear = [](void* list) { static_cast<T*>(list)->clear(); };
        // A set has no places to write to, so the caller builds the element apart and gives it
        // away here. An equal one already in the set stays as it is.
        type.insert = [](void* list, void* element) {
            static_cast<T*>(list)->insert(std::move(*static_cast<Element*>(element)));
        };
    }
    return type;
}

template <class T>
MapType mapType() {
    using Key = typename T::key_type;
    MapType type{basic<T>(Type::Kind::Map)};
    type.key = &typeOf<Key>;
    type.value = &typeOf<typename T::mapped_type>;
    type.clear = [](void* map) { static_cast<T*>(map)->clear(); };
    type.count = [](const void* map) { return static_cast<const T*>(map)->size(); };
    type.each = [](const void* map, void* context, void (*visit)(void*, const void*, const void*)) {
        for (auto& [key, value] : *static_cast<const T*>(map)) visit(context, &key, &value);
    };
    // Takes the key's content and returns where the value belongs. In a std::map, a key already
    // there gives its present value.
    type.insert = [](void* map, void* key) -> void* {
        return &(*static_cast<T*>(map))[std::move(*static_cast<Key*>(key))];
    };
    return type;
}

template <class T>
OptionalType optionalType() {
    OptionalType type{basic<T>(Type::Kind::Optional)};
    type.value = &typeOf<typename T::value_type>;
    type.get = [](const void* optional) -> const void* {
        auto& value = *static_cast<const T*>(optional);
        return value ? &*value : nullptr;
    };
    type.emplace = [](void* optional) -> void* {  // made here: clang thinks that nested records cannot be default-made
        return &static_cast<T*>(optional)->emplace(typename T::value_type());
    };
    type.reset = [](void* optional) { static_cast<T*>(optional)->reset(); };
    return type;
}

template <class T>
PointerType pointerType() {
    using Pointee = typename T::element_type;
    PointerType type{basic<T>(Type::Kind::Pointer)};
    type.pointee = &typeOf<Pointee>;
    type.family = [] { return std::is_polymorphic_v<Pointee> ? familyOf<Pointee>() : nullptr; };
    // The dynamic_cast to void gives the start of the whole object, which under multiple
    // inheritance can differ from the address of its Pointee part.
    type.get = [](const void* pointer) -> const void* {
        Pointee* target = static_cast<const T*>(pointer)->get();
        if constexpr (std::is_polymorphic_v<Pointee>)
            return target ? dynamic_cast<const void*>(target) : nullptr;
        else
            return target;
    };
    // Looks into the object, so the pointer must not be empty. Without virtual functions in
    // Pointee, the answer is Pointee itself.
    type.actual = [](const void* pointer) -> const std::type_info& {
        const Pointee& target = **static_cast<const T*>(pointer);
        return typeid(target);
    };
    // What the pointer held before is released. If Pointee is abstract or needs arguments, the
    // pointer stays as it was and null comes back.
    type.make = [](void* pointer) -> void* {
        if constexpr (std::is_default_constructible_v<Pointee> && !std::is_abstract_v<Pointee>) {
            auto made = std::make_unique<Pointee>();
            void* target = made.get();
            *static_cast<T*>(pointer) = std::move(made);
            return target;
        } else {
            (void)pointer;
            return nullptr;
        }
    };
    // Takes over ownership. The cast from void adjusts nothing, so base must be the address of the
    // Pointee part, not that of a derived object around it.
    type.adopt = [](void* pointer, void* base) { static_cast<T*>(pointer)->reset(static_cast<Pointee*>(base)); };
    type.reset = [](void* pointer) { static_cast<T*>(pointer)->reset(); };
    return type;
}

template <class T>
ReferenceType referenceType() {
    using Target = typename ReferenceTarget<T>::type;
    ReferenceType type{basic<T>(Type::Kind::Reference)};
    type.target = []() -> const std::type_info& { return typeid(Target); };
    // An object of another class, or null, is refused with false and leaves the reference as it
    // was, so this cannot be used to empty one.
    type.assign = [](void* reference, Object* object) {
        Target* target = dynamic_cast<Target*>(object);
        if (target) *static_cast<T*>(reference) = target;
        return target != nullptr;
    };
    type.get = [](const void* reference) -> Object* {
        Target* target = static_cast<const T*>(reference)->get();
        return target ? asObject(target) : nullptr;
    };
    return type;
}

template <class T>
struct EventTypeOf;
template <class... A>
struct EventTypeOf<Event<A...>> {
    static EventType make() {
        EventType type{basic<Event<A...>>(Type::Kind::Event)};
        if constexpr (sizeof...(A) > 0)
            type.argument = &typeOf<std::remove_cvref_t<std::tuple_element_t<0, std::tuple<A...>>>>;
        // The handler gets the address of the first argument alone, valid during the call, or null
        // for an event without arguments. Of the arguments 5 and true it sees only the 5.
        type.subscribe = [](void* event, Object* owner, std::function<void(const void*)> handler) {
            static_cast<Event<A...>*>(event)->subscribe(owner, [handler = std::move(handler)](const A&... arguments) {
                const void* first = nullptr;
                [[maybe_unused]] auto take = [&first](const auto& argument, const auto&...) { first = &argument; };
                if constexpr (sizeof...(A) > 0) take(arguments...);
                handler(first);
            });
        };
        type.hasListeners = [](const void* event) { return static_cast<const Event<A...>*>(event)->hasListeners(); };
        return type;
    }
};

template <class T>
void describeInto(RecordType::Members& members);

template <class T>
RecordType recordType() {
    // One set of members for each T, outside the returned value, so copies of the RecordType share
    // it. Nothing is described yet, so a field may be of the record's own type.
    static RecordType::Members members;
    RecordType type{basic<T>(Type::Kind::Record)};
    type.members = &members;
    type.describe = &describeInto<T>;
    if constexpr (requires(T & object) { object.afterRead(); })
        type.afterRead = [](void* object) { static_cast<T*>(object)->afterRead(); };
    return type;
}

// The first match wins, so the order matters. bool is also integral and must come before the
// integers; an enum with a TextForm is written by that form, not by its names; a class derived
// from Json does not get as far as the lists or records. Branches not taken do not count for the
// return type, so each T gets the table of its own kind.
template <class T>
auto makeType() {
    using Kind = Type::Kind;
    if constexpr (std::is_same_v<T, bool>)
        return basic<T>(Kind::Boolean);
    else if constexpr (std::is_integral_v<T>)
        return IntegerType{basic<T>(Kind::Integer), std::is_signed_v<T>};
    else if constexpr (std::is_floating_point_v<T>)
        return basic<T>(Kind::Real);
    else if constexpr (std::is_base_of_v<std::string, T>)
        return basic<T>(Kind::Text);  // also under a name of its own
    else if constexpr (HasTextForm<T>)
        return TextFormType{
            basic<T>(Kind::TextForm),
            [](const void* value) { return std::string(TextForm<T>::write(*static_cast<const T*>(value))); },
            [](void* value, std::string_view text) {
                std::optional<T> read = TextForm<T>::read(text);
                if (read) *static_cast<T*>(value) = *std::move(read);
                return read.has_value();
            }};
    else if constexpr (std::is_enum_v<T>)
        return EnumerationType{basic<T>(Kind::Enumeration), &enumTable<T>};
    else if constexpr (std::is_same_v<T, Json>)
        return basic<T>(Kind::Json);
    else if constexpr (std::is_same_v<T, JsonText>)
        return basic<T>(Kind::JsonText);
    else if constexpr (std::is_class_v<T> && std::is_base_of_v<Json, T>)
        return basic<T>(Kind::Json);  // carried whole under a name of its own
    else if constexpr (isList<T>)
        return listType<T>();
    else if constexpr (isMap<T>)
        return mapType<T>();
    else if constexpr (isMadeFrom<std::optional, T>)
        return optionalType<T>();
    else if constexpr (isPointer<T>)
        return pointerType<T>();
    else if constexpr (isMadeFrom<Ref, T>)
        return referenceType<T>();
    else if constexpr (isMadeFrom<Event, T>)
        return EventTypeOf<T>::make();
    else if constexpr (Described<T> || DescribedOutside<T>)
        return recordType<T>();
    else
        return basic<T>(Kind::Other);
}

}

template <class T>
const Type& typeOf() {
    // Kept as auto, since a plain Type would cut off what ListType and the others add. It is made
    // once even if several threads ask, and the reference holds until the program ends.
    static const auto type = detail::makeType<T>();
    return type;
}

// Points and stretches of time know how they are written.
template <class T, std::optional<T> (*readText)(std::string_view text)>
struct TextOfTime {
    static std::string write(const T& value) { return toText(value); }
    static std::optional<T> read(std::string_view text) { return readText(text); }
};
template <>
struct TextForm<Instant> : TextOfTime<Instant, readInstant> {};
template <>
struct TextForm<Duration> : TextOfTime<Duration, readDuration> {};
template <>
struct TextForm<LocalDate> : TextOfTime<LocalDate, readLocalDate> {};
template <>
struct TextForm<Period> : TextOfTime<Period, readPeriod> {};

}
