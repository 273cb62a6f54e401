#pragma once
#include <optional>

#include "engine/async/Promise.h"

namespace Game {

// What an AwaitedScreen opens with; its own data derives from it.
struct AwaitedLoadData {
    std::optional<engine::Promise<>> hidePromise{};  // resolved when it has closed, or could not be opened
};

}
