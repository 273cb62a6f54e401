#pragma once
#include "net/services/ConnectionServiceApi.h"

// For services that a test needs without a server: each command of theirs is rejected.
struct NoConnection : Game::ConnectionServiceApi {
    Game::GameServerProxy* serverProxy() override { return nullptr; }
    void stop() override {}
    void pause() override {}
    engine::Promise<> resume() override { return engine::Promise<>::resolved(); }
    void setMaintenanceWindowId(std::int64_t) override {}
};
