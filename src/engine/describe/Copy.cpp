/*
 * Copies an object of a described type by walking its description at run time. deepCopy switches
 * on the kind and enters itself again for fields, list elements, map values, optionals and what
 * pointers lead to; other kinds use the type's own copy. The target must already be constructed.
 * No record is kept of objects already copied, so two pointers to one object end up with a copy
 * each.
 */
#include "engine/describe/Json.h"

namespace engine::detail {

namespace {

// State for the callbacks given to each: they capture nothing and get it back through a void
// pointer. Only lists use index.
struct CopyContext {
    const Type& type;
    void* to;
    std::size_t index = 0;
};

void copyList(const ListType& type, void* to, const void* from) {
    if (type.insert) return type.copy(to, from);  // elements of sets hold no pointers that could be changed
    type.clear(to);
    CopyContext context{type, to};
    type.each(from, &context, [](void* data, const void* element) {
        // Bound by reference, so index++ counts on in the context and the next element goes to the
        // next place.
        auto& [type, to, index] = *static_cast<CopyContext*>(data);
        auto& list = static_cast<const ListType&>(type);
        deepCopy(list.element(), list.place(to, index++), element);
    });
}

void copyMap(const MapType& type, void* to, const void* from) {
    type.clear(to);
    CopyContext context{type, to};
    type.each(from, &context, [](void* data, const void* key, const void* value) {
        auto& map = static_cast<const MapType&>(static_cast<CopyContext*>(data)->type);
        // The key is copied on its own first, because insert needs it to give the place where the
        // value is then copied.
        Scratch copy(map.key());
        map.key().copy(copy.get(), key);
        deepCopy(map.value(), map.insert(static_cast<CopyContext*>(data)->to, copy.get()), value);
    });
}

void copyPointer(const PointerType& type, void* to, const void* from) {
    const void* object = type.get(from);
    if (!object) return type.reset(to);
    Family* family = type.family();
    // The object's actual class decides what is created, so a derived object is not cut down to
    // its base. Without a registered subtype the declared pointee is made instead.
    if (const Subtype* subtype = family ? family->of(type.actual(from)) : nullptr) {
        Subtype::New made = subtype->create();
        // The pointer takes the base address, while the copy below fills the object by its own;
        // with several bases the two can differ.
        type.adopt(to, made.base);
        return deepCopy(subtype->type(), made.object, object);
    }
    if (void* made = type.make(to)) deepCopy(type.pointee(), made, object);
}

}

void deepCopy(const Type& type, void* to, const void* from) {
    switch (type.kind) {
        case Type::Kind::Record:
            for (const Field& field : static_cast<const RecordType&>(type).get().fields) {
                if (!field.isProperty()) {
                    deepCopy(field.type(), field.in(to), field.in(from));
                    continue;
                }
                // A property has no address in the object, so its value travels through its read
                // and write functions by way of a temporary.
                Scratch value(field.type());
                field.get(from, value.get());
                field.set(to, value.get());
            }
            // Runs after the loop, so that the hook sees all described fields already copied.
            if (auto hook = static_cast<const RecordType&>(type).afterRead) hook(to);
            break;
        case Type::Kind::List: copyList(static_cast<const ListType&>(type), to, from); break;
        case Type::Kind::Map: copyMap(static_cast<const MapType&>(type), to, from); break;
        case Type::Kind::Optional: {
            auto& optional = static_cast<const OptionalType&>(type);
            if (const void* value = optional.get(from))
                deepCopy(optional.value(), optional.emplace(to), value);
            else
                optional.reset(to);
            break;
        }
        case Type::Kind::Pointer: copyPointer(static_cast<const PointerType&>(type), to, from); break;
        case Type::Kind::Event: break;  // listeners belong to the object that they listen to
        default:
            if (type.copy) type.copy(to, from);
    }
}

}
