#include "features/progression/service/FtueService.h"
#include "models/User.h"
#include "server/GameServer.h"

namespace Game {

namespace {

// The stages stand in the player's document.
class FtuePage : public ServerPage {
public:
    explicit FtuePage(GameServer& server) {
        server.on<UpdateStageCommand>([](ServerCall& call, const UpdateStageCommand::Params& params) {
            UpdateStageCommand::Result result;
            // What only the server gives, or nobody has heard of, is no stage that a client can reach.
            if (params.stage != FtueServiceApi::TUTORIAL_STAGE_COMPLETE &&
                params.stage != FtueServiceApi::FB_INCENTIVE_GRANT)
                return result;
            auto& stages = call.player.change<User>().ftueStages;
            stages.insert(params.stage);
            call.sideband().updatedFtueStages = stages;
            result.response = std::make_shared<UpdateStageResponseData>();
            result.response->stage = params.stage;
            return result;
        });
    }
};
const ServerPageClass<FtuePage> ftuePage;

}

}
