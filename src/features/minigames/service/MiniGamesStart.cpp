/*
 * Adds the small games to the app: registers both services and the entries of the main menu.
 * PushedEvent joins two inputs that may arrive in either order, the server's event and the game
 * data, and reports when it has both. The services forward that report to the event bus, send
 * commands and keep the player's state current from sideband data. The menu's conditions and the
 * reminder are asked through plain functions, which look at the state at the moment of the call.
 */
#include <functional>

#include "account/UserServiceApi.h"
#include "app/FeatureStart.h"
#include "core/events/EventHub.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "engine/describe/Enumeration.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/minigames/MiniGamesServiceApi.h"
#include "features/minigames/MiniGamesUserData.h"
#include "features/minigames/screens/MiniGameNow.h"
#include "features/minigames/service/MiniGameCommands.h"
#include "models/GameDataServiceApi.h"
#include "models/GameNotification.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

// The latest event of a small game that the server has pushed, with its course from the game data. It is kept until the
// next one arrives, even when its time is over.
template <class Config>
class PushedEvent : public Object {
public:
    using Event = MiniGameEvent<Config>;

    // `complete` is called for each new event and whenever new game data arrives, once both are there.
    explicit PushedEvent(std::function<void(std::shared_ptr<const Event>)> complete) : complete(std::move(complete)) {
        // Inside the handler `event` is the game data event and hides the member of the same name;
        // link() works on the member.
        EventHub::instance()->subscribe<GlobalGameDataEvent>(this, [this](const GlobalGameDataEvent& event) {
            // An event without game data keeps the data that came before.
            if (!event.globalGameData) return;
            gameData = event.globalGameData;
            link();
        });
    }

    void take(const Event& pushed) {
        // A new object for each push, so whoever still holds the previous event does not see it
        // turn into the next one.
        event = std::make_shared<Event>(pushed);
        link();
    }
    // May be null, and may be an event that still waits for game data, whose course item link()
    // has not set yet.
    std::shared_ptr<const Event> get() const { return event; }
    const GameData& globalGameData() const { return gameData; }  // none before the first login

private:
    void link() {
        // Whichever input comes first stops here. If a push precedes the game data, take() stores
        // it and the later game data brings it through.
        if (!event || !gameData) return;
        auto& course = event->config.courseDefn;
        // Written into the shared event itself, so holders of the pointer from get() see the new
        // course item when the game data changes.
        course.configItem = gameData->courseConfig.valueOr(course.course);
        complete(event);
    }

    std::function<void(std::shared_ptr<const Event>)> complete;
    // Not const here because link() still fills in the course; it is handed out as const.
    std::shared_ptr<Event> event;
    GameData gameData;
};

class LuckyShotService final : public Object, public LuckyShotServiceApi {
public:
    LuckyShotService()
        : connection(getService<ConnectionServiceApi>()),
          users(getService<UserServiceApi>()),
          pushed([](std::shared_ptr<const LuckyShotData> event) {
              LuckyShotDataUpdatedEvent updated;
              updated.updatedLuckyShotData = std::move(event);
              eventBus().Publish(updated);
          }) {
        connection.serverProxy()->topic<LuckyShotTopic>().subscribe<LuckyShotDataUpdatedMessage>(
            this, [this](const LuckyShotDataUpdatedMessage& push) { pushed.take(push.updatedLuckyShotData); });
        // The event from the topic and the player's state are independent: this handler changes
        // the user and publishes nothing.
        EventHub::instance()->subscribe<SidebandDataUpdatedEvent>(this, [this](const SidebandDataUpdatedEvent& event) {
            const auto user = users.getUser();
            if (user && event.sidebandData && event.sidebandData->luckyShotUserData)
                user->luckyShotUserData = event.sidebandData->luckyShotUserData;
        });
    }

    Promise<std::optional<RewardedItem>> sendTakeShot(std::optional<int> targetIndexAchieved,
                                                      const ReplayShotData& replayShotData) override {
        // The caller learns the reward, if there is one; the rest of the result is dropped here.
        return connection.runCommand<TakeLuckyShotCommand>({targetIndexAchieved, replayShotData})
            .then(this, [](const MiniGameShotResult& result) { return result.rewardedItem; });
    }

    Promise<> sendLuckyShotSessionState(bool isInActiveSession) override {
        return connection.runCommand<SetLuckyShotSessionStateCommand>({isInActiveSession})
            .then(this, [this, isInActiveSession](const Empty&) {
                // Follows the server's answer, so a command that is still under way does not show
                // in the player's state.
                player().luckyShotUserData->isInActiveSession = isInActiveSession;
            });
    }

    std::shared_ptr<const LuckyShotData> getCurrentLuckyShotEventData() const override { return pushed.get(); }

    std::vector<LuckyShotRewardItem> getRewards() const override {
        // globalGameData() is empty until the first game data, hence the check before the rows are
        // copied.
        return pushed.globalGameData() ? pushed.globalGameData()->luckyShotRewards : std::vector<LuckyShotRewardItem>();
    }

    bool isLuckyShotActive() const override {
        const LuckyShotUserData& state = *player().luckyShotUserData;
        const auto& school = getService<QSchoolServiceApi>();
        const auto steps = school.getUserQSchoolItems();
        // An available school without a step for the lucky shot has no say in it; then
        // luckyShotRestriction decides.
        const bool isOfSchool = school.isAvailable() && std::ranges::any_of(steps, [](const QSchoolItem& step) {
                                    return std::ranges::count(step.unlocks, QSchoolUnlock::LuckyShot) > 0;
                                });
        const bool isOpen = isOfSchool ? isUnlockedBySchool(QSchoolUnlock::LuckyShot) : !state.luckyShotRestriction;
        // Being open is not enough during a pause. With an end at 18:00 the game is active from
        // just after 18:00, not at 18:00 itself.
        return isOpen && (!state.cooldownEndTime || TimeUtil::gameTimeNow() > *state.cooldownEndTime);
    }

private:
    ConnectionServiceApi& connection;
    UserServiceApi& users;
    PushedEvent<LuckyShotConfig> pushed;
};

class MiniGamesService final : public Object, public MiniGamesServiceApi {
public:
    MiniGamesService()
        : connection(getService<ConnectionServiceApi>()),
          users(getService<UserServiceApi>()),
          pushed([](std::shared_ptr<const MiniGamesData> event) {
              MiniGamesDataUpdatedEvent updated;
              updated.updatedMiniGamesData = std::move(event);
              eventBus().Publish(updated);
          }),
          userDataUpdated([this](auto& tell) {
              // Without a mini golf state `tell` is not called. The state is copied into the
              // event.
              if (const auto* state = playersState()) tell({.updatedMiniGolfData = *state});
          }) {
        connection.serverProxy()->topic<MiniGamesTopic>().subscribe<MiniGamesDataUpdatedMessage>(
            this, [this](const MiniGamesDataUpdatedMessage& push) { pushed.take(push.updatedMiniGamesData); });
        EventHub::instance()->subscribe<SidebandDataUpdatedEvent>(this, [this](const SidebandDataUpdatedEvent& event) {
            const auto user = users.getUser();
            // Stops before publishState(), so listeners are not called for sideband data that has
            // nothing on the mini games.
            if (!user || !event.sidebandData || !event.sidebandData->miniGamesUserData) return;
            user->miniGamesUserData = event.sidebandData->miniGamesUserData;
            // The user must have the new data by now, as the callback above reads it from there.
            userDataUpdated.publishState();
        });
    }

    Promise<std::optional<RewardedItem>> sendTakeShot(MiniGames gameId, std::optional<int> targetIndexAchieved,
                                                      const ReplayShotData& replayShotData,
                                                      MiniGameShotType shotType) override {
        return connection.runCommand<TakeMiniGameShotCommand>({{targetIndexAchieved, replayShotData}, gameId, shotType})
            .then(this, [](const MiniGameShotResult& result) { return result.rewardedItem; });
    }

    Promise<> sendMiniGolfSessionState(bool isInActiveSession) override {
        return connection.runCommand<SetMiniGolfSessionStateCommand>({isInActiveSession})
            .then(this, [this, isInActiveSession](const Empty&) {
                // The player may have no mini golf state when the answer comes; then there is
                // nothing to mark.
                if (auto* state = playersState()) state->isInActiveSession = isInActiveSession;
            });
    }

    std::shared_ptr<const MiniGamesData> getCurrentMiniGamesEventData() const override { return pushed.get(); }

    std::vector<MiniGamesRewardItem> getRewards() const override {
        return pushed.globalGameData() ? pushed.globalGameData()->miniGamesRewards : std::vector<MiniGamesRewardItem>();
    }

private:
    // None without one.
    MiniGamesUserData::MiniGolfState* playersState() const {
        // By reference, so that the result points to the player's own state and
        // sendMiniGolfSessionState() can write through it.
        auto& state = player().miniGamesUserData->miniGolf;
        return state ? &*state : nullptr;
    }

    ConnectionServiceApi& connection;
    UserServiceApi& users;
    PushedEvent<MiniGameConfig> pushed;
    Published<MiniGolfUserDataUpdatedEvent> userDataUpdated;
};

// One of the two games is enough, and a pause is not asked about. So the card among the modes can
// be there while the button in the strip is not.
static bool areThere() { return MiniGameNow::of(MiniGames::MINI_GOLF) || MiniGameNow::of(MiniGames::LUCKY_SHOT); }

// The main menu has one button for the small games. It leads to both of them, or only to the lucky shot as long as the
// school has not opened mini golf. What is not open yet is only mentioned under "Play".
static bool areBothOpen() {
    // Despite the name, one game without a pause will do once the school has opened mini golf:
    // with mini golf paused and the lucky shot running, the button stays.
    return isUnlockedBySchool(QSchoolUnlock::MiniGolf) &&
           std::ranges::any_of(std::array{MiniGames::MINI_GOLF, MiniGames::LUCKY_SHOT}, [](MiniGames game) {
               const auto now = MiniGameNow::of(game);
               return now && now->pause().empty();
           });
}
static bool isLuckyShotAlone() {
    // Keeps this condition and areBothOpen() from being true together, as that one requires the
    // same unlock.
    if (isUnlockedBySchool(QSchoolUnlock::MiniGolf)) return false;
    const auto now = MiniGameNow::of(MiniGames::LUCKY_SHOT);
    // Both views must agree: MiniGameNow that the game is open, and the service that neither
    // school, restriction nor cooldown holds it back.
    return now && now->isOpen() && getService<LuckyShotServiceApi>().isLuckyShotActive();
}

// New free shots come when the event ends, or when the pause after it ends.
static std::vector<MenuEntries::Reminder> luckyShotReminders() {
    const auto& shots = player().luckyShotUserData;
    if (!shots->cooldownEndTime && !shots->eventEndTime) return {};
    // The later time counts, and a missing one gives way as a default Instant. An event that ends
    // at 18:00 with a cooldown until 20:00 gives 20:00; without a cooldown it gives 18:00.
    const Instant when = std::max(shots->cooldownEndTime.value_or(Instant()), shots->eventEndTime.value_or(Instant()));
    return {{.type = std::string(enumText(NotificationType::LUCKY_SHOT_AVAILABLE)),
             .when = when,
             .text = translate("notification", "luckyShot")}};
}

const Feature minigamesFeature("minigames", [](FeatureStart& game) {
    game.addService<LuckyShotServiceApi, LuckyShotService>();
    game.addService<MiniGamesServiceApi, MiniGamesService>();
    game.menu.reminders.push_back({.name = "lucky shot", .rank = 6, .list = luckyShotReminders});
    // The two strip entries share place and rank, which works because their conditions exclude
    // each other.
    game.menu.widgets.push_back({MenuEntries::Place::Strip, 3, "Components/MiniGamesToaster", areBothOpen});
    game.menu.widgets.push_back({MenuEntries::Place::Strip, 3, "Components/LuckyShotToaster", isLuckyShotAlone});
    game.menu.widgets.push_back({MenuEntries::Place::Modes, 3, "Components/MiniGamesCard", areThere});
});

}
