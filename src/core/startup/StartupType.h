#pragma once
#include <string_view>
#include <typeindex>

#include "engine/describe/TypeName.h"
#include "engine/world/Component.h"

namespace Game {

using namespace engine;

// Identifies the class of a manager in the start-up graph.
class StartupType {
public:
    template <class T>
    static const StartupType& of() {
        static_assert(std::is_base_of_v<Component, T> && !std::is_same_v<Component, T>,
                      "a base of all managers would match each of them");
        static const StartupType type(
            typeName<T>(), typeid(T), [] { throw static_cast<T*>(nullptr); }, &catches<T>);
        return type;
    }

    std::string_view name() const { return title; }  // without its namespace
    // True for the same class, a base of it, or a class derived from it.
    bool isOfType(const StartupType& other) const {
        return id == other.id || catchesOf(other.throwOwn) || other.catchesOf(throwOwn);
    }

private:
    using Throw = void (*)();
    StartupType(std::string_view title, std::type_index id, Throw throwOwn, bool (*catchesOf)(Throw))
        : title(title), id(id), throwOwn(throwOwn), catchesOf(catchesOf) {}

    // Finds out at run time whether a class derives from another. The language can only do this when it catches
    // exceptions.
    template <class T>
    static bool catches(Throw throwOther) {
        try {
            throwOther();
        } catch (T*) {
            return true;
        } catch (...) {
        }
        return false;
    }
    std::string_view title;
    std::type_index id;
    Throw throwOwn;
    bool (*catchesOf)(Throw);
};

}
