/*
 * Answers a client that reports a stage as complete. The handler first refuses what a client may
 * not report, then adds the stage to the set in the player's User, sends the whole set back beside
 * the answer, and gives the reward for the Facebook incentive on its first report.
 */
#include "account/server/Newcomers.h"
#include "features/progression/FtueServiceApi.h"
#include "features/progression/service/MissionCommands.h"
#include "features/store/server/Rewards.h"
#include "models/User.h"
#include "server/Testers.h"

namespace Game {

namespace {

// Sets the stages in the player's document.
class FtuePage : public ServerPage {
public:
    explicit FtuePage(GameServer& server) {
        server.on<UpdateStageCommand>([](ServerCall& call, const UpdateStageCommand::Params& params) {
            UpdateStageCommand::Result result;
            // A client can only report these stages. The others are given by the server, or do not exist. Testers may
            // also leave out the first match.
            if (params.stage != FtueServiceApi::TUTORIAL_STAGE_COMPLETE &&
                params.stage != FtueServiceApi::FB_INCENTIVE_GRANT &&
                !(params.stage == FtueServiceApi::H2H_STAGE_COMPLETE && isTester(call)))
                return result;
            const bool isIncentive = params.stage == FtueServiceApi::FB_INCENTIVE_GRANT;
            // A refusal returns before the document is changed, and its result has no response.
            if (isIncentive && !isOnNetwork(call)) return result;
            auto& stages = call.player.change<User>().ftueStages;
            // False if the stage was there before. A repeated report is still answered, but brings
            // no second reward.
            const bool isNew = stages.insert(params.stage).second;
            if (isNew) Newcomers::noteBeginning(call.server, call.player.id);
            call.sideband().updatedFtueStages = stages;
            result.response = std::make_shared<UpdateStageResponseData>();
            result.response->stage = params.stage;
            if (isIncentive && isNew)
                result.response->rewardedItem =
                    giveReward(call, rewardCalled(call.server, FtueServiceApi::fbIncentiveRewardId));
            return result;
        });
    }

private:
    static bool isOnNetwork(const ServerCall& call) {
        // A client that names no network gives null here, which counts as not being on it.
        const std::string* network = call.client.find("network-id");
        return network && *network == enumText(SNID::FACEBOOK);
    }
};
const ServerPageClass<FtuePage> ftuePage;

}

}
