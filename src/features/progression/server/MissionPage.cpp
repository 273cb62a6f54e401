/*
 * Turns what players do into progress on the tasks of their chosen mission groups, and pays the
 * rewards. A deed goes through count, which changes progressAmount, then achieveInTurn, which
 * marks full tasks in order and tells TaskAchieved; skip fills the progress for a price and takes
 * the same way. Claims and the end of a season both lead to give. What a task asks for stands in
 * ChosenMissions and the player's progress in activeAchievements, matched by group id and index.
 */
#include "features/progression/Deeds.h"
#include "features/progression/server/MissionDeeds.h"
#include "features/progression/server/MissionGroups.h"
#include "features/progression/server/TaskAchieved.h"
#include "features/progression/service/MissionCommands.h"
#include "features/store/server/RewardDraw.h"
#include "models/PlayerFacts.h"
#include "server/GameDataPage.h"

namespace Game {

namespace {

using Task = AchievementConfig::Item;
using UserTask = UserAchievement::Item;

bool isDone(const Task& task, const UserTask& own) { return own.progressAmount >= task.maxProgress(); }

// None unless the player has both the task and its progress: each is in a record of its own, which may be lost.
UserTask* taskOf(ServerCall& call, const std::string& groupId, int index) {
    const bool isChosen = call.player.get<ChosenMissions>().find(groupId);
    auto* group = isChosen ? missionsOf(call).activeAchievements.get(groupId) : nullptr;
    // In claim and skip the index comes from the client, so both ends are checked: with 3 items, 0
    // to 2 give a task, while -1 and 3 give null.
    return group && index >= 0 && index < int(group->items.size()) ? &group->items[std::size_t(index)] : nullptr;
}

// Counts what players do for their missions, and pays them.
class MissionPage : public ServerPage {
public:
    explicit MissionPage(GameServer& gameServer) : server(gameServer), groups(server) {
        hearMissionDeeds(server, [this](ServerCall& call, const MissionProgress& progress) { count(call, progress); });
        server.hear<SeasonEnding>([this](ServerCall& call, const SeasonEnding& season) { settle(call, season.end); });
        server.on<ClaimAchievementRewardCommand>([this](ServerCall& call, const auto& params) {
            return ClaimAchievementRewardCommand::Result{claim(call, params.achievementId, params.itemIndex)};
        });
        server.on<SkipAchievementItemCommand>([this](ServerCall& call, const auto& params) {
            skip(call, params.achievementId, params.itemIndex, params.expectedPrice);
            return Empty();
        });
    }

private:
    // --- how far the player has come

    // Also counts for tasks that another task keeps closed: they can then be claimed later.
    void count(ServerCall& call, const MissionProgress& progress) {
        if (!call.player.has<ChosenMissions>()) return;
        const bool hasNewGroups = groups.follow(call);
        // The first pass only reads and notes which tasks would change; the second one writes. A
        // deed that moves nothing thus leaves the progress untouched, and the events from
        // achieveInTurn do not run while this loop goes through the groups.
        std::vector<std::pair<std::string, int>> counted;
        for (auto& group : call.player.get<ChosenMissions>().groups) {
            if (server.now() >= *group.expirationTime()) continue;
            const auto& items = call.player.get<User>().achievements->activeAchievements.at(group.id).items;
            for (std::size_t i = 0; i < items.size(); ++i)
                if (isMeant(group.items[i], progress) && items[i].isAvailable() && !isDone(group.items[i], items[i]) &&
                    progressOf(group.items[i], items[i], progress) != items[i].progressAmount)
                    counted.emplace_back(group.id, int(i));
        }
        if (counted.empty() && !hasNewGroups) return;
        for (auto& [id, index] : counted) {
            const Task& task = call.player.get<ChosenMissions>().find(id)->items[std::size_t(index)];
            UserTask& own = *taskOf(call, id, index);
            own.progressAmount = progressOf(task, own, progress);
            if (isDone(task, own)) achieveInTurn(call, id);
        }
        groups.show(call, hasNewGroups);
    }

    static bool isMeant(const Task& task, const MissionProgress& progress) {
        return task.action == progress.action && (task.actionStrParam.empty() || task.actionStrParam == progress.with);
    }
    // Gives the new value, not the difference. For Cumulative, 4 of 5 and an amount of 3 give
    // min(7, 5) = 5, and the end of a streak gives 0. The other two look at this one deed alone:
    // 12 where 10 is required gives 1 for AmountOrGreater and 0 for AmountOrLess.
    static int progressOf(const Task& task, const UserTask& own, const MissionProgress& progress) {
        using enum AchievementActionType;
        switch (task.actionType) {
            case Cumulative:
                return progress.endsStreak ? 0 : std::min(own.progressAmount + progress.amount, task.amountRequired);
            case AmountOrGreater: return progress.amount >= task.amountRequired;
            case AmountOrLess: return progress.amount <= task.amountRequired;
        }
        return own.progressAmount;
    }

    // Marks all tasks that are done, up to the first unfinished one that keeps the tasks after it closed.
    void achieveInTurn(ServerCall& call, const std::string& id) {
        const AchievementConfig& group = *call.player.get<ChosenMissions>().find(id);
        auto& items = missionsOf(call).activeAchievements.at(id).items;
        const auto& matches = call.player.get<User>().h2hUserData;
        const int trophies = matches ? matches->getTotalTrophies() : 0;
        std::vector<TaskAchieved> achieved;
        // Say the first of three tasks has unlocksNext and only the second is done: the loop stops
        // at the first, and the second stays available. Once the first is done too, one call marks
        // both.
        for (std::size_t i = 0; i < items.size(); ++i) {
            if (items[i].isAvailable() && isDone(group.items[i], items[i])) {
                items[i].state = UserTask::State::Achieved;
                achieved.push_back({id, int(i), group.kind(), trophies});
            }
            if (!items[i].isAchieved() && group.items[i].unlocksNext) break;
        }
        // Told after the loop, when all states are set: a hearer may look the task up again or
        // change the list that the loop goes through.
        for (auto& task : achieved) server.tell(call, task);
    }

    void skip(ServerCall& call, const std::string& id, int index, const std::optional<CurrencyPrice>& expectedPrice) {
        const bool hasNewGroups = groups.follow(call);
        UserTask* task = taskOf(call, id, index);
        const AchievementConfig* group = call.player.get<ChosenMissions>().find(id);
        if (task && task->isAvailable() && server.now() < *group->expirationTime()) {
            const Task& skipped = group->items[std::size_t(index)];
            const auto& price = skipped.skipPrice;
            // A task without a skipPrice cannot be skipped. A price named in the request must
            // equal the present one; without one, the present price is taken.
            const bool isAsSeen = price && (!expectedPrice || expectedPrice->price == price->price);
            // pay comes last, so that nothing is charged when another condition fails.
            if (isAsSeen && !isDone(skipped, *task) && pay(call, *price)) {
                task->progressAmount = skipped.maxProgress();
                achieveInTurn(call, id);
            }
        }
        groups.show(call, hasNewGroups);
    }

    // --- what the player gets for it

    // The task is marked first, because its reward may end a season, and this group with it.
    AchievementReward claim(ServerCall& call, const std::string& id, int index) {
        bool hasNewGroups = groups.follow(call);
        AchievementReward given;
        if (UserTask* task = taskOf(call, id, index); task && task->isUnclaimed()) {
            task->rewardClaimed = true;
            if (auto& missions = missionsOf(call); missions.activeAchievements.at(id).completed())
                missions.completedAchievements[id] = Json(toText(server.now()));
            given = give(call, call.player.get<ChosenMissions>().find(id)->items[std::size_t(index)]);
            // The reward may have brought new groups, so they are followed once more; a change
            // before or after it counts.
            hasNewGroups |= groups.follow(call);
        }
        groups.show(call, hasNewGroups);
        return given;
    }

    // Takes the first of the task's rewards, and the premium one if the player has the pass. All
    // that is needed from the task is copied before the first giveReward, since the task's group
    // may be gone after that.
    AchievementReward give(ServerCall& call, const Task& task) {
        AchievementReward given;
        if (task.rewards.empty()) return given;
        std::vector<Reward> rewards{task.rewards[0]};
        if (task.premiumReward() && hasSeasonPass(call.player.get<User>())) rewards.emplace_back(*task.premiumReward());
        Reward bags;
        // All bags are gathered into one reward and given in one call. The exchange leaves the
        // others without bags, so the second giveReward cannot give them again.
        for (Reward& each : rewards) std::ranges::move(std::exchange(each.bags, {}), std::back_inserter(bags.bags));
        if (!bags.bags.empty()) {
            given.rewardedBagItem = giveReward(call, bags);
            const BagType type = bags.bags[0].type;
            const int tour = highestTourOf(call);
            given.bagReward =
                BagReward{.bagType = type, .tier = tour, .numCueCards = cardsIn(gameDataOf(server), {type, tour})};
        }
        given.rewardedItem = giveReward(call, rewards);
        return given;
    }

    // The end of the player's season is the last chance to claim. Whatever is left then is given automatically.
    void settle(ServerCall& call, Instant end) {
        std::vector<Task> unclaimed;
        for (auto& group : call.player.get<ChosenMissions>().groups) {
            auto* own = missionsOf(call).activeAchievements.get(group.id);
            // Groups that go on past the season's end are left alone; one that expires exactly at
            // the end is settled.
            if (!own || *group.expirationTime() > end) continue;
            for (std::size_t i = 0; i < own->items.size(); ++i)
                if (own->items[i].isUnclaimed())
                    own->items[i].rewardClaimed = true, unclaimed.push_back(group.items[i]);
        }
        // Given only after the loops, as a reward may change the groups. SeasonPage keeps the
        // ending season active meanwhile, so its pass still counts.
        for (const Task& task : unclaimed) give(call, task);
        if (call.player.has<ChosenMissions>()) groups.show(call, groups.follow(call));
    }

    GameServer& server;
    MissionGroups groups;
};
const ServerPageClass<MissionPage> missionPage;

}

// The task is looked up afresh from the event; if it is gone by then, the points are dropped.
void nameClubPoints(ServerCall& call, const TaskAchieved& task, int points) {
    if (UserTask* own = taskOf(call, task.groupId, task.index)) own->clubPoints = points;
}

}
