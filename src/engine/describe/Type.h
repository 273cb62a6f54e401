#pragma once
#include <array>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <typeindex>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/describe/Enumeration.h"
#include "engine/object/Event.h"
#include "engine/object/OrderedMap.h"
#include "engine/time/Time.h"

// What JSON, blueprints, copies and calls by name know of a type. It is built from the type alone, once, at first use;
// the code that reads it is compiled once for all types. Users write only `describe` (see Fields.h).
namespace engine {

class Json;
class Component;

// A member whose JSON is carried on unread, or read later by somebody who knows its type.
struct JsonText {
    std::string text;  // empty: none
    friend bool operator==(const JsonText&, const JsonText&) = default;
};

struct Type;
using TypeOf = const Type& (*)();  // asked when needed, so that a type may contain itself

struct Type {
    enum class Kind : std::uint8_t {
        Boolean,
        Integer,
        Real,
        Text,
        Enumeration,
        TextForm,  // an instant, a duration: a value written as text
        Record,    // has fields
        List,
        Map,
        Optional,
        Pointer,    // shared_ptr or unique_ptr to a record; of a polymorphic family if it has one
        Json,       // any JSON, kept as it is
        JsonText,   // any JSON, kept as its text
        Reference,  // Ref to a component or node
        Event,
        Other,  // copied, never read or written
    };
    Kind kind;
    std::uint32_t size;
    const std::type_info* info;
    void (*construct)(void* at);
    void (*destroy)(void* value);
    void (*copy)(void* to, const void* from);  // assigns; none for what cannot be copied
};

struct IntegerType : Type {
    bool isSigned;
};  // 1, 2, 4 or 8 bytes
struct EnumerationType : Type {
    const EnumTable& (*names)();
};  // stored as an integer of `size` bytes
struct TextFormType : Type {
    std::string (*write)(const void* value);
    bool (*read)(void* value, std::string_view text);
};
struct ListType : Type {
    TypeOf element;
    std::size_t (*count)(const void* list);
    void (*clear)(void* list);
    // The place for the element of this index, which is at most the count: a new one at the end, or the next of a
    // std::array; none when that is full, and for sets.
    void* (*place)(void* list, std::size_t index);
    void (*removeLast)(void* list);             // of what `place` added; none for arrays and sets
    void (*insert)(void* list, void* element);  // of sets only; the element is moved from
    void (*each)(const void* list, void* context, void (*visit)(void* context, const void* element));
};
struct MapType : Type {
    TypeOf key, value;
    void (*clear)(void* map);
    std::size_t (*count)(const void* map);
    void (*each)(const void* map, void* context, void (*visit)(void* context, const void* key, const void* value));
    void* (*insert)(void* map, void* key);  // the value of this key, new or old; the key is moved from
};
struct OptionalType : Type {
    TypeOf value;
    const void* (*get)(const void* optional);  // none when empty
    void* (*emplace)(void* optional);
    void (*reset)(void* optional);
};
struct PointerType : Type {
    TypeOf pointee;                           // the record, or the base of the family
    struct Family* (*family)();               // none for a plain record
    const void* (*get)(const void* pointer);  // the whole object, whatever its subtype; none when empty
    const std::type_info& (*actual)(const void* pointer);
    void* (*make)(void* pointer);              // a new pointee; only without a family
    void (*adopt)(void* pointer, void* base);  // takes what a Subtype's create gave
    void (*reset)(void* pointer);
};
struct ReferenceType : Type {
    const std::type_info& (*target)();
    // The part of a node that fits: a component, or the node itself. False when it does not fit.
    bool (*assign)(void* reference, class Object* object);
    Object* (*get)(const void* reference);
};
struct EventType : Type {
    TypeOf argument;  // none without an argument; of several, the first
    void (*subscribe)(void* event, Object* owner, std::function<void(const void* argument)> handler);
    bool (*hasListeners)(const void* event);
};

struct Field {
    enum class Need : std::uint8_t { Required, Optional };
    std::string_view name;
    TypeOf type;
    std::uint32_t offset = 0;  // of a plain member
    Need need = Need::Required;
    // A property goes through the class's own functions instead of a place in the object.
    void (*read)(const void* functions, const void* object, void* value) = nullptr;
    void (*write)(const void* functions, void* object, const void* value) = nullptr;
    std::array<std::byte, 32> functions{};

    bool isProperty() const { return write != nullptr; }
    // The member itself; of a property, the part of the object that has it.
    void* in(void* object) const { return static_cast<std::byte*>(object) + offset; }
    const void* in(const void* object) const { return static_cast<const std::byte*>(object) + offset; }
    // Copies out of and into the object; `value` is a built value of this field's type.
    void get(const void* object, void* value) const {
        if (isProperty())
            read(functions.data(), in(object), value);
        else
            type().copy(value, in(object));
    }
    void set(void* object, const void* value) const {
        if (isProperty())
            write(functions.data(), in(object), value);
        else
            type().copy(in(object), value);
    }
};

struct Method {
    std::string_view name;
    TypeOf argument;  // none without one
    void (*call)(const void* member, void* object, const void* argument);
    std::uint32_t offset = 0;  // of the base that has the method
    std::array<std::byte, 16> member{};

    void operator()(void* object, const void* value = nullptr) const {
        call(member.data(), static_cast<std::byte*>(object) + offset, value);
    }
};

struct RecordType : Type {
    struct Members {
        std::vector<Field> fields;  // in the order described
        std::vector<Method> methods;
        std::once_flag once;
        const Field* field(std::string_view name) const;
        const Method* method(std::string_view name) const;
    };
    void (*describe)(Members& members);
    void (*afterRead)(void* object);  // none without such a hook
    Members* members;                 // filled at first use

    const Members& get() const {
        std::call_once(members->once, [this] { describe(*members); });
        return *members;
    }
};

// A polymorphic family: "type" says which subtype an object is. Its base may say
//     static constexpr auto unknownType = UnknownType::Fails;
enum class UnknownType { Dropped, Fails, ReadAsBase };

struct Subtype {
    std::string name;  // the value of "type"
    std::type_index info;
    TypeOf type;
    struct New {
        void* base;
        void* object;
    };
    New (*create)();
};
struct Family {
    UnknownType unknownType = UnknownType::Dropped;
    std::vector<Subtype> subtypes;  // registered before main
    const Subtype* named(std::string_view name) const;
    const Subtype* of(const std::type_info& info) const;
};

template <class T>
const Type& typeOf();
template <class T>
class Fields;

// The text form of a type: specialise it with `write` and `read`.
template <class T>
struct TextForm;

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

template <class T>
inline constexpr bool isList = false;
template <class T, class A>
inline constexpr bool isList<std::vector<T, A>> = true;
template <class T, std::size_t n>
inline constexpr bool isList<std::array<T, n>> = true;
template <class T>
inline constexpr bool isList<std::set<T>> = true;
template <class T>
inline constexpr bool isList<std::unordered_set<T>> = true;
template <class T>
inline constexpr bool isFixedList = false;
template <class T, std::size_t n>
inline constexpr bool isFixedList<std::array<T, n>> = true;
template <class T>
inline constexpr bool isMap = false;
template <class K, class V>
inline constexpr bool isMap<std::map<K, V>> = true;
template <class K, class V>
inline constexpr bool isMap<std::unordered_map<K, V>> = true;
template <class K, class V>
inline constexpr bool isMap<OrderedMap<K, V>> = true;
template <class T>
inline constexpr bool isOptional = false;
template <class T>
inline constexpr bool isOptional<std::optional<T>> = true;
template <class T>
inline constexpr bool isPointer = false;
template <class T>
inline constexpr bool isPointer<std::shared_ptr<T>> = true;
template <class T>
inline constexpr bool isPointer<std::unique_ptr<T>> = true;
template <class T>
inline constexpr bool isReference = false;
template <class T>
inline constexpr bool isReference<Ref<T>> = true;
template <class T>
inline constexpr bool isEvent = false;
template <class... A>
inline constexpr bool isEvent<Event<A...>> = true;

template <class T>
struct ReferenceTarget;
template <class T>
struct ReferenceTarget<Ref<T>> {
    using type = T;
};

Object* asObject(auto* target) {
    if constexpr (std::is_base_of_v<Object, std::remove_pointer_t<decltype(target)>>)
        return target;
    else
        return dynamic_cast<Object*>(target);
}

template <class T>
Type basic(Type::Kind kind) {
    Type type{kind, std::uint32_t(sizeof(T)), &typeid(T), nullptr, nullptr, nullptr};
    if constexpr (std::is_default_constructible_v<T>) type.construct = [](void* at) { new (at) T(); };
    type.destroy = [](void* value) { static_cast<T*>(value)->~T(); };
    if constexpr (std::is_copy_assignable_v<T> && !isEvent<T>)
        type.copy = [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); };
    return type;
}

template <class Base>
Family* familyOf() {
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
    if constexpr (isFixedList<T>) {
        type.clear = [](void* list) { *static_cast<T*>(list) = T(); };
        type.place = [](void* list, std::size_t index) -> void* {
            T& all = *static_cast<T*>(list);
            return index < all.size() ? &all[index] : nullptr;
        };
    } else if constexpr (requires(T & all) { all.emplace_back(); }) {
        type.clear = [](void* list) { static_cast<T*>(list)->clear(); };
        type.place = [](void* list, std::size_t index) -> void* {
            T& all = *static_cast<T*>(list);
            return index < all.size() ? &all[index] : &all.emplace_back();
        };
        type.removeLast = [](void* list) { static_cast<T*>(list)->pop_back(); };
    } else {
        type.clear = [](void* list) { static_cast<T*>(list)->clear(); };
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
    type.get = [](const void* pointer) -> const void* {
        Pointee* target = static_cast<const T*>(pointer)->get();
        if constexpr (std::is_polymorphic_v<Pointee>)
            return target ? dynamic_cast<const void*>(target) : nullptr;
        else
            return target;
    };
    type.actual = [](const void* pointer) -> const std::type_info& {
        const Pointee& target = **static_cast<const T*>(pointer);
        return typeid(target);
    };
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
    type.adopt = [](void* pointer, void* base) { static_cast<T*>(pointer)->reset(static_cast<Pointee*>(base)); };
    type.reset = [](void* pointer) { static_cast<T*>(pointer)->reset(); };
    return type;
}

template <class T>
ReferenceType referenceType() {
    using Target = typename ReferenceTarget<T>::type;
    ReferenceType type{basic<T>(Type::Kind::Reference)};
    type.target = []() -> const std::type_info& { return typeid(Target); };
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
    static RecordType::Members members;
    RecordType type{basic<T>(Type::Kind::Record)};
    type.members = &members;
    type.describe = &describeInto<T>;
    if constexpr (requires(T & object) { object.afterRead(); })
        type.afterRead = [](void* object) { static_cast<T*>(object)->afterRead(); };
    return type;
}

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
    else if constexpr (isOptional<T>)
        return optionalType<T>();
    else if constexpr (isPointer<T>)
        return pointerType<T>();
    else if constexpr (isReference<T>)
        return referenceType<T>();
    else if constexpr (isEvent<T>)
        return EventTypeOf<T>::make();
    else if constexpr (Described<T> || DescribedOutside<T>)
        return recordType<T>();
    else
        return basic<T>(Kind::Other);
}

}

template <class T>
const Type& typeOf() {
    static const auto type = detail::makeType<T>();
    return type;
}

template <>
struct TextForm<Instant> {
    static std::string write(Instant value) { return toText(value); }
    static std::optional<Instant> read(std::string_view text) { return readInstant(text); }
};
template <>
struct TextForm<Duration> {
    static std::string write(Duration value) { return toText(value); }
    static std::optional<Duration> read(std::string_view text) { return readDuration(text); }
};
template <>
struct TextForm<LocalDate> {
    static std::string write(LocalDate value) { return toText(value); }
    static std::optional<LocalDate> read(std::string_view text) { return readLocalDate(text); }
};
template <>
struct TextForm<Period> {
    static std::string write(const Period& value) { return toText(value); }
    static std::optional<Period> read(std::string_view text) { return readPeriod(text); }
};

}
