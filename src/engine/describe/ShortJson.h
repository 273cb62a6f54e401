#pragma once
#include <optional>

#include "engine/describe/Json.h"

namespace engine {

namespace detail {
bool writeShortJson(std::string& out, const Type& type, const void* value, std::size_t most);
}

// The value's JSON as long as that has about `most` bytes; none for a longer one, of which no more than that is
// written. For callers that write short texts at once, and leave long ones to another thread.
template <class T>
std::optional<std::string> writeShortJson(const T& value, std::size_t most) {
    std::string out;
    if (!detail::writeShortJson(out, typeOf<T>(), &value, most)) return std::nullopt;
    return out;
}

}
