#pragma once
#include <optional>
#include <string>

#include "engine/async/Promise.h"

namespace Game {

// Shows a short message, which leaves by itself after two seconds. Resolves when it has hidden.
engine::Promise<> showNotice(const std::string& message, std::optional<std::string> title = {});

}
