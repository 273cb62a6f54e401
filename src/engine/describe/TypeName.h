#pragma once
#include "engine/describe/Fields.h"
#include <string>

namespace engine {

// The name of a class without its namespaces, as records carry it in their "type": typeName<Game::BuyCommand>() == "BuyCommand".
template <class T>
constexpr std::string_view typeName() {
    std::string_view text = __PRETTY_FUNCTION__;  // "... [with T = Game::BuyCommand; ...]" or "... [T = Game::BuyCommand]"
    text.remove_prefix(text.find("T = ") + 4);
    text = text.substr(0, text.find_first_of(";]"));
    return text.substr(text.rfind(':') + 1);
}

// Registers T under its class name with the family of Base wherever this is used: no list has to name it.
//     registerByUse<ApplicationMessage, StageMessage>();
template <class Base, class T>
struct RegisteredByUse { static inline const SubtypeOf<Base, T> entry{std::string(typeName<T>())}; };
template <class Base, class T>
void registerByUse() { (void)&RegisteredByUse<Base, T>::entry; }

}
