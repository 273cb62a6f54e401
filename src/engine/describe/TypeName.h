#pragma once
#include <string_view>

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

}
