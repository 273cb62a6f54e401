#include "features/leaderboards/server/QSchoolPage.h"

#include "features/leaderboards/QSchoolUserData.h"
#include "features/leaderboards/qschool/QSchoolCommands.h"
#include "features/progression/Deeds.h"
#include "features/store/server/Rewards.h"
#include "server/GameDataPage.h"

namespace Game {

namespace {

const std::string everybodysGroup = "standard";

const std::vector<QSchoolItem>& trackOf(GameServer& server, const QSchoolUserData& his) {
    static const std::vector<QSchoolItem> none;
    const auto* steps = gameDataOf(server).qSchoolGroups.get(his.group);
    return steps ? *steps : none;
}

// None when he has done them all.
const QSchoolItem* nextStep(GameServer& server, const QSchoolUserData& his) {
    for (const QSchoolItem& step : trackOf(server, his))
        if (!his.isDone(step.id)) return &step;
    return nullptr;
}

void begin(QSchoolUserData& his, const QSchoolItem* step) {
    const std::string id = step ? step->id : "";
    if (std::exchange(his.activeItemId, id) != id) his.itemProgress = 0;
}

void reward(ServerCall& call, const QSchoolItem& step) {
    const auto* item = gameDataOf(call.server).rewards.get(step.rewardId);
    auto grant = std::make_shared<QSchoolRewardGrant>();
    grant->reason = GrantReason::qSchoolTierComplete;
    grant->qSchoolRewardDefn.itemId = step.id;
    if (item) grant->rewardItem = *item;
    addGrant(call, grant, item ? Reward(*item) : Reward());
}

// Counts matches, and brings who is new into the school: with those that he played before there was one. The new state
// and the grants of what he has finished go out together.
void attend(ServerCall& call, int matches) {
    User& user = call.player.change<User>();
    if (!user.qSchool) {
        user.qSchool = std::make_shared<QSchoolUserData>(QSchoolUserData{.group = everybodysGroup, .enabled = true});
        if (auto& standing = user.h2hUserData) matches = standing->getTotalWins() + standing->getTotalLosses();
    }
    QSchoolUserData& his = *user.qSchool;
    const QSchoolItem* step = nextStep(call.server, his);
    begin(his, step);
    his.itemProgress += matches;
    while (step && his.itemProgress >= step->h2hRequired) {
        const int left = his.itemProgress - step->h2hRequired;
        his.completedItemIds.push_back(step->id);
        reward(call, *step);
        begin(his, step = nextStep(call.server, his));
        if (step) his.itemProgress = left;
    }
    call.sideband().qSchool = user.qSchool;
}

class QSchoolPage : public ServerPage {
public:
    explicit QSchoolPage(GameServer& server) {
        server.when(PlayerMoment::Came, [&server](ServerPlayer& player) {
            if (player.has<User>() && !player.get<User>().qSchool) attend(server.callOf(player), 0);
        });
        server.hear<MatchPlayed>([](ServerCall& call, const MatchPlayed& match) {
            if (match.isPlayedToTheEnd) attend(call, 1);
        });
        server.on<SkipQSchoolItemCommand>([](ServerCall& call, const SkipQSchoolItemCommand::Params& params) {
            const auto& his = call.player.change<User>().qSchool;
            if (!his) return Empty();
            for (const QSchoolItem& step : trackOf(call.server, *his))
                if (step.id == params.itemToSkip.value_or(step.id) && !his->isDone(step.id))
                    his->skippedItemIds.push_back(step.id);
            begin(*his, nextStep(call.server, *his));
            call.sideband().qSchool = his;
            return Empty();
        });
    }
};
const ServerPageClass<QSchoolPage> qSchoolPage;

}

void finishQSchool(GameServer& server, ServerPlayer& player) {
    QSchoolUserData finished{.group = everybodysGroup, .enabled = true};
    for (const QSchoolItem& step : trackOf(server, finished)) finished.completedItemIds.push_back(step.id);
    player.change<User>().qSchool = std::make_shared<QSchoolUserData>(std::move(finished));
}

}
