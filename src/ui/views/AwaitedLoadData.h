#pragma once
#include <optional>

#include "engine/async/Promise.h"

namespace Game {

// The data that an AwaitedScreen opens with. Each screen derives its own data from it.
struct AwaitedLoadData {
    std::optional<engine::Promise<>> hidePromise{};  // resolved when it has closed, or could not be opened
};

}
