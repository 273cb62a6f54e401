#pragma once
#include "features/progression/FtueServiceApi.h"
#include "models/User.h"
#include "server/GameServer.h"

// Whoever comes to this server has played the tutorial before, on another device: his game begins in the main menu.
inline void skipTutorial(Game::GameServer& server) {
    server.identify = [&server, known = server.identify](const engine::HttpHeaders& client) {
        const auto id = known(client);
        if (id)
            server.player(*id).change<Game::User>().ftueStages.insert(Game::FtueServiceApi::TUTORIAL_STAGE_COMPLETE);
        return id;
    };
}
