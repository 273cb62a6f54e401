#pragma once
#include "engine/describe/Fields.h"

namespace Game {

using namespace engine;

// Where the tool that checks the balls' files finds them.
struct BallVerifierSettings {
    // The folders of balls that are downloaded, and of those that come with the game.
    std::string DLC_Path = R"(Assets\PostLaunchResources\OnDemand\_Resources\Blueprints\GolfBalls)";
    std::string Client_Path = R"(Assets\Resources\Blueprints\GolfBalls)";
    std::string BallDataPath = R"(Assets\Golf\3DArt\Balls\BallData)";
    std::string BallMaterialPath = R"(Assets\Golf\3DArt\Balls\Materials)";

    static void describe(auto& f) {
        f("DLC_Path", &BallVerifierSettings::DLC_Path);
        f("Client_Path", &BallVerifierSettings::Client_Path);
        f("BallDataPath", &BallVerifierSettings::BallDataPath);
        f("BallMaterialPath", &BallVerifierSettings::BallMaterialPath);
    }
};

}
