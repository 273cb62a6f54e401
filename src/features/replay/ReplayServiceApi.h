#pragma once
#include <memory>

namespace Game {

// What a mode tells its recorder about itself. Modes that can be watched again derive their own.
struct ReplayGameModeData {
    virtual ~ReplayGameModeData() = default;
};

// Records what happens in a mode from its events.
class ReplayServiceApi {
public:
    virtual ~ReplayServiceApi() = default;
    virtual void startup(std::shared_ptr<const ReplayGameModeData> gameModeData) = 0;  // or none
    virtual void shutdown() = 0;
};

}
