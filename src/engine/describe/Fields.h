#pragma once
#include "engine/describe/Enumeration.h"
#include "engine/describe/TypeOf.h"
#include "engine/math/Palette.h"
#include "engine/math/Vector.h"

namespace engine {

// Lists the members of a class once; JSON, blueprints, copies and calls by name read that list.
//     static void describe(Fields<StageResult>& f) {
//         f("stageId", &StageResult::stageId);
//     }
// In a header with the lines themselves, write `describe(auto& f)`: only files that use them compile them then.
// In a blueprint, a described Ref or event listener must be found unless it is optional.
template <class T>
class Fields {
public:
    explicit Fields(RecordType::Members& members) : members(members) {}

    template <class M, class B>
    void operator()(std::string_view name, M B::*member) {
        add(name, member, Field::Need::Required);
    }
    template <class M, class B>
    void optional(std::string_view name, M B::*member) {
        add(name, member, Field::Need::Optional);
    }
    template <class... A, class B>
    void event(std::string_view name, Event<A...> B::*member) {
        add(name, member, Field::Need::Optional);
    }

    // A value behind functions of the class: `R read() const` and `void write(R)`.
    template <class R, class B, class W>
    void property(std::string_view name, R (B::*read)() const, void (B::*write)(W)) {
        using Value = std::remove_cvref_t<R>;
        struct Functions {
            R (B::*read)() const;
            void (B::*write)(W);
        };
        static_assert(sizeof(Functions) <= sizeof(Field::functions));
        Field field{name, &typeOf<Value>, offsetOf<B>(), Field::Need::Optional};
        Functions functions{read, write};
        std::memcpy(field.functions.data(), &functions, sizeof functions);
        field.read = [](const void* stored, const void* object, void* value) {
            Functions functions;
            std::memcpy(&functions, stored, sizeof functions);
            *static_cast<Value*>(value) = (static_cast<const B*>(object)->*functions.read)();
        };
        field.write = [](const void* stored, void* object, const void* value) {
            Functions functions;
            std::memcpy(&functions, stored, sizeof functions);
            (static_cast<B*>(object)->*functions.write)(*static_cast<const Value*>(value));
        };
        put(std::move(field));
    }

    // Can be called by name: from a blueprint's events and from Node::send. What it returns is dropped.
    template <class R, class B>
    void method(std::string_view name, R (B::*function)()) {
        addMethod(
            name, function, nullptr,
            [](const void* member, void* object, const void*) {
                R (B::*function)();
                std::memcpy(&function, member, sizeof function);
                (void)(static_cast<B*>(object)->*function)();
            },
            offsetOf<B>());
    }
    template <class R, class B, class A>
    void method(std::string_view name, R (B::*function)(A)) {
        using Value = std::remove_cvref_t<A>;
        addMethod(
            name, function, &typeOf<Value>,
            [](const void* member, void* object, const void* argument) {
                R (B::*function)(A);
                std::memcpy(&function, member, sizeof function);
                if constexpr (std::is_copy_constructible_v<Value>) {
                    Value value = argument ? *static_cast<const Value*>(argument) : Value();
                    (void)(static_cast<B*>(object)->*function)(static_cast<A>(value));
                }
            },
            offsetOf<B>());
    }

    // Everything that the base class lists. A member listed again here takes the place of the base's.
    template <class B>
    void inherit() {
        const auto& base = static_cast<const RecordType&>(typeOf<B>()).get();
        std::uint32_t offset = offsetOf<B>();
        for (Field field : base.fields) field.offset += offset, put(std::move(field));
        for (Method method : base.methods) method.offset += offset, put(std::move(method));
    }

private:
    // Where a base or member lies in T, found with the address of an object that is never built.
    template <class B>
    static std::uint32_t offsetOf() {
        alignas(T) static std::byte place[sizeof(T)];
        T* object = reinterpret_cast<T*>(place);
        return std::uint32_t(reinterpret_cast<std::byte*>(static_cast<B*>(object)) - place);
    }
    template <class M, class B>
    void add(std::string_view name, M B::*member, Field::Need need) {
        alignas(T) static std::byte place[sizeof(T)];
        T* object = reinterpret_cast<T*>(place);
        put(Field{name, &typeOf<M>, std::uint32_t(reinterpret_cast<std::byte*>(&(object->*member)) - place), need});
    }
    template <class F>
    void addMethod(std::string_view name, F function, TypeOf argument, decltype(Method::call) call,
                   std::uint32_t offset) {
        Method method{name, argument, call, offset};
        static_assert(sizeof function <= sizeof method.member);
        std::memcpy(method.member.data(), &function, sizeof function);
        put(std::move(method));
    }
    void put(Field field) { replaceOrAdd(members.fields, std::move(field)); }
    void put(Method method) { replaceOrAdd(members.methods, std::move(method)); }
    template <class M>
    static void replaceOrAdd(std::vector<M>& list, M member) {
        for (M& old : list)
            if (old.name == member.name) return void(old = std::move(member));
        list.push_back(std::move(member));
    }

    RecordType::Members& members;
};

// Registers a subtype of a polymorphic family, in the .cpp file of its owner:
//     static const SubtypeOf<RewardGrant, CoinsGrant> coinsGrant("CoinsGrant");
template <class Base, class T>
struct SubtypeOf {
    explicit SubtypeOf(std::string name) {
        detail::familyOf<Base>()->subtypes.push_back({std::move(name), typeid(T), &typeOf<T>, [] {
                                                          T* made = new T();
                                                          return Subtype::New{static_cast<Base*>(made), made};
                                                      }});
    }
};

// Registers subtypes under their class names, which stored records hold from then on, in the .cpp file of their owner:
//     static const SubtypesOf<RewardGrant, CoinsGrant, BagGrant> grants;
template <class Base, class... T>
struct SubtypesOf {
    SubtypesOf() { (SubtypeOf<Base, T>(std::string(typeName<T>())), ...); }
};

template <>
struct detail::DescriptionOf<Vec2> {
    static void describe(auto& f) { f("x", &Vec2::x), f("y", &Vec2::y); }
};
template <>
struct detail::DescriptionOf<Vec3> {
    static void describe(auto& f) { f("x", &Vec3::x), f("y", &Vec3::y), f("z", &Vec3::z); }
};
template <>
struct detail::DescriptionOf<Vec4> {
    static void describe(auto& f) { f("x", &Vec4::x), f("y", &Vec4::y), f("z", &Vec4::z), f("w", &Vec4::w); }
};
template <>
struct detail::DescriptionOf<Quat> {
    static void describe(auto& f) { f("x", &Quat::x), f("y", &Quat::y), f("z", &Quat::z), f("w", &Quat::w); }
};
template <>
struct detail::DescriptionOf<Color> {
    static void describe(auto& f) { f("r", &Color::r), f("g", &Color::g), f("b", &Color::b), f("a", &Color::a); }
};

template <class T>
void detail::describeInto(RecordType::Members& members) {
    Fields<T> fields(members);
    if constexpr (detail::DescribedOutside<T>)
        detail::DescriptionOf<T>::describe(fields);
    else
        T::describe(fields);
}

template <class Base, class T>
struct RegisteredByUse {
    static inline const SubtypeOf<Base, T> entry{std::string(typeName<T>())};
};

// Registers T under its class name with the family of Base, before main begins, wherever a call of this is compiled: no
// list has to name it.
//     registerByUse<ApplicationMessage, StageMessage>();
template <class Base, class T>
void registerByUse() {
    (void)&RegisteredByUse<Base, T>::entry;
}

// The name under which an object of a family is written, such as "HoleStartedEvent". Empty if its class is not registered.
template <class Base>
std::string subtypeName(const Base& object) {
    const Subtype* subtype = detail::familyOf<Base>()->of(typeid(object));
    return subtype ? subtype->name : "";
}

}
