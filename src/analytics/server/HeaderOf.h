#pragma once
#include "engine/net/Http.h"

namespace Game {

// What the request says under this name; empty if it says nothing.
inline std::string headerOf(const engine::HttpRequest& request, std::string_view name) {
    const std::string* value = request.headers.find(name);
    return value ? *value : "";
}

}
