#pragma once
#include "account/server/Newcomers.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/leaderboards/QSchoolUserData.h"
#include "features/leaderboards/server/QSchoolPage.h"
#include "features/progression/FtueServiceApi.h"
#include "features/progression/GolfFTUEManager.h"
#include "models/User.h"
#include "server/GameServer.h"

// Makes this a player who has played the tutorial and the first match: their game begins in the main menu.
inline void knowTheGame(Game::User& user) {
    user.ftueStages.insert({Game::FtueServiceApi::TUTORIAL_STAGE_COMPLETE, Game::FtueServiceApi::H2H_STAGE_COMPLETE});
}

// Does the same for a player of this server, as if they had learned it on another device.
inline void letLearn(Game::GameServer& server, const std::string& id) {
    knowTheGame(server.player(id).change<Game::User>());
}

// Makes this a player who has played for long, and to whom everything is open.
inline void letKnowTheGame(Game::GameServer& server, const std::string& id) {
    letLearn(server, id);
    Game::Newcomers::remove(server, id);
    Game::ServerPlayer& player = server.player(id);
    if (const auto& settings = player.change<Game::User>().clientSettings)
        settings->tutorialStepData[Game::GolfFTUEManager::OPEN_MYSERY_BOX] = true;
    if (!player.get<Game::User>().qSchool) Game::finishQSchool(server, player);
    if (auto& leagues = player.change<Game::User>().leagueUserData; !leagues)
        leagues = std::make_shared<Game::LeagueUserData>(Game::LeagueUserData{.maxDivisionIdReached = 6});
}

// Does the same for all players who come to this server.
inline void skipTutorial(Game::GameServer& server) {
    server.identify = [&server, known = server.identify](const engine::HttpHeaders& client) {
        const auto id = known(client);
        if (id) letKnowTheGame(server, *id);
        return id;
    };
}
