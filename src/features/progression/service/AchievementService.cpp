/*
 * Joins the player's missions with their configuration and sends claims and skips to the server.
 * The two halves arrive separately: configurations as pushes on a topic, the player's state in
 * sideband events. show links them and hands the state to the user, and a state that cannot be
 * shown yet waits in queuedAchievements until take receives the next push.
 */
#include "account/UserServiceApi.h"
#include "core/events/EventHub.h"
#include "core/services/ServiceLocator.h"
#include "features/progression/AchievementServiceApi.h"
#include "features/progression/service/MissionCommands.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

namespace {

class AchievementService final : public Object, public AchievementServiceApi {
public:
    AchievementService() : connection(getService<ConnectionServiceApi>()), users(getService<UserServiceApi>()) {
        connection.serverProxy()->topic<AchievementTopic>().subscribe<AchievementDataUpdatedMessage>(
            this, [this](const AchievementDataUpdatedMessage& push) { take(push.updatedAchievementData); });
        EventHub::instance()->subscribe<SidebandDataUpdatedEvent>(this, [this](const SidebandDataUpdatedEvent& event) {
            const State state = event.sidebandData ? event.sidebandData->achievements : nullptr;
            // A state that is shown also clears the queue, so an older one that was waiting cannot
            // replace it at the next push.
            if (state) queuedAchievements = show(state) ? nullptr : state;
        });
    }

    // The handler passes on the reward alone. Within this class only show replaces the user's
    // achievements.
    Promise<AchievementReward> claimAchievementItemReward(const std::string& achievementId, int itemIndex) override {
        return connection.runCommand<ClaimAchievementRewardCommand>({achievementId, itemIndex})
            .then(this, [](const ClaimAchievementRewardCommand::Result& result) { return result.achievementReward; });
    }
    Promise<> skipAchievementItemReward(const std::string& achievementId, int itemIndex,
                                        const CurrencyPrice& expectedPrice) override {
        return connection.runCommand<SkipAchievementItemCommand>({achievementId, itemIndex, expectedPrice})
            .then(this, [](const Empty&) {});
    }

private:
    using State = std::shared_ptr<AchievementUserData>;

    // Links each group to its configuration. The links keep the whole push alive, so an old state stays valid
    // until it is replaced.
    bool applyReferences(AchievementUserData& state) const {
        // Searches the running configurations before the completed ones. The pointer leads into
        // lastAchievementData, so it is good only as long as that push is held.
        const auto find = [&](const std::string& id) -> const AchievementConfig* {
            if (!lastAchievementData) return nullptr;
            for (auto* list : {&lastAchievementData->configs, &lastAchievementData->completedConfigs})
                if (const auto found = std::ranges::find(*list, id, &AchievementConfig::id); found != list->end())
                    return &*found;
            return nullptr;
        };
        for (auto& [id, group] : state.activeAchievements) {
            const AchievementConfig* config = find(id);
            // Items are matched by position, so a group of 3 items needs at least 3 configured
            // ones. A configuration with more items is accepted.
            if (!config || config->items.size() < group.items.size()) return false;
            // This form of shared_ptr points at the one configuration but shares ownership of the
            // whole push.
            group.config = {lastAchievementData, config};
            for (std::size_t i = 0; i < group.items.size(); ++i)
                group.items[i].config = {lastAchievementData, &config->items[i]};
        }
        return true;
    }

    // False if it names an unknown group. The player then keeps the present missions.
    bool show(const State& state) {
        const auto user = users.getUser();
        if (!user || !state || !applyReferences(*state)) return false;
        user->achievements = state;
        lastEvent = {};
        lastEvent.achievement = state, lastEvent.achievementData = lastAchievementData;
        updated.publish(lastEvent);
        return true;
    }

    // The new data must be stored first, because show looks up its links there. A queued state
    // goes before the user's present one, which is otherwise linked again so that it refers to the
    // new push.
    void take(const AchievementData& pushed) {
        lastAchievementData = std::make_shared<AchievementData>(pushed);
        const auto user = users.getUser();
        if (const State queued = std::exchange(queuedAchievements, nullptr))
            show(queued);
        else if (user)
            show(user->achievements);
    }

    ConnectionServiceApi& connection;
    UserServiceApi& users;
    // None before the first push.
    std::shared_ptr<const AchievementData> lastAchievementData;
    State queuedAchievements;  // waits until its groups have been pushed
    UserAchievementDataUpdatedEvent lastEvent;
    // Tells nothing until there is both a user and a state that has been shown.
    Published<UserAchievementDataUpdatedEvent> updated{[this](auto& tell) {
        if (users.getUser() && lastEvent.achievement) tell(lastEvent);
    }};
};

}

std::shared_ptr<AchievementServiceApi> makeAchievementService() { return std::make_shared<AchievementService>(); }

}
