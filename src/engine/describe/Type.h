#pragma once
#include <atomic>
#include <cstddef>

#include "engine/describe/Enumeration.h"

// What JSON, blueprints, copies and calls by name know of a type: the code that reads it is compiled once for all types.
// Users write only `describe` (see Fields.h). TypeOf.h finds out the rest.
namespace engine {

class Object;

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
    bool (*assign)(void* reference, Object* object);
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
        std::atomic<bool> areKnown = false;  // quicker to ask than `once`
        const Field* field(std::string_view name) const;
        const Method* method(std::string_view name) const;
    };
    void (*describe)(Members& members);
    void (*afterRead)(void* object);  // none without such a hook
    Members* members;                 // filled at first use

    const Members& get() const {
        if (!members->areKnown.load(std::memory_order_acquire))
            std::call_once(members->once, [this] { describe(*members), members->areKnown = true; });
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

// A value of a described type that has no place of its own yet: a property, a map key, an element of a set.
class Scratch {
public:
    explicit Scratch(const Type& type)
        : type(type), large(type.size > sizeof small ? new std::byte[type.size] : nullptr) {
        type.construct(get());
    }
    Scratch& operator=(Scratch&&) = delete;
    ~Scratch() { type.destroy(get()); }
    void* get() { return large ? large.get() : small; }

private:
    const Type& type;
    std::unique_ptr<std::byte[]> large;
    alignas(std::max_align_t) std::byte small[64];
};

// Calls `use` with a 0 of the C++ type that an integer or an enumeration of this size is.
template <class F>
auto withInteger(const Type& type, bool isSigned, F use) {
    switch (type.size) {
        case 1: return isSigned ? use(std::int8_t()) : use(std::uint8_t());
        case 2: return isSigned ? use(std::int16_t()) : use(std::uint16_t());
        case 4: return isSigned ? use(std::int32_t()) : use(std::uint32_t());
        default: return isSigned ? use(std::int64_t()) : use(std::uint64_t());
    }
}

// The text form of a type: specialise it with `write` and `read`.
template <class T>
struct TextForm;

}
