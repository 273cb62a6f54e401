/*
 * Makes challenges available to the game as a feature: it defines the service and registers it
 * under ChallengeServiceApi. The service listens to the server's pushes, to sideband data and to
 * new game data, and keeps the unlocked challenges and their statistics from them. The list of
 * unlocked challenges is built once both the ids and the game data are present, and a promise
 * holds callers back until then. Requests go out as commands, and a refusal by the server reaches
 * the caller as a rejected promise.
 */
#include "account/UserServiceApi.h"
#include "app/FeatureStart.h"
#include "core/events/EventHub.h"
#include "core/services/ServiceLocator.h"
#include "features/tournaments/ChallengeServiceApi.h"
#include "features/tournaments/TournamentUserData.h"
#include "features/tournaments/challenge/ChallengeCommands.h"
#include "models/GameDataServiceApi.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

template <class Result>
static const Result& accepted(const Result& result) {
    // A refusal arrives as an ordinary result. Throwing here, within then(), is what makes the
    // caller's promise fail instead of delivering empty data.
    if (result.exception) throw ServiceApiException(*result.exception);
    return result;
}

class ChallengeService final : public Object, public ChallengeServiceApi {
public:
    // The three services are fetched on construction, so they must be registered before this one
    // is built.
    ChallengeService()
        : userService(getService<UserServiceApi>()),
          connectionService(getService<ConnectionServiceApi>()),
          gameDataService(getService<GameDataServiceApi>()) {
        connectionService.serverProxy()->topic<ChallengeTopic>().subscribe<UnlockedChallengesUpdatedMessage>(
            this, [this](const UnlockedChallengesUpdatedMessage& push) {
                // Stored before the update, because the update may have to stop for lack of game
                // data and use the ids later.
                unlockedIds = push.unlockedChallengeIds;
                updateUnlockedChallenges();
            });
        EventHub::instance()->subscribe<SidebandDataUpdatedEvent>(
            this, [this](const SidebandDataUpdatedEvent& event) { handleSidebandData(event); });
        EventHub::instance()->subscribe<GlobalGameDataEvent>(
            this, [this](const GlobalGameDataEvent&) { handleGlobalGameData(); });
    }

    Promise<std::shared_ptr<const MatchInfo>> playChallenge(const std::string& challengeId,
                                                            std::optional<CurrencyType> currencyType) override {
        // The type of currency is passed on as it is, also when it is none because there is
        // nothing to pay.
        return connectionService.runCommand<PlayChallengeCommand>({challengeId, currencyType})
            .then(this, [](const PlayChallengeCommand::Result& result) {
                // The round is handed out as const: callers can read it but not change it.
                return std::shared_ptr<const MatchInfo>(accepted(result).matchInfo);
            });
    }

    std::optional<ChallengeEntry> getActiveUserChallengeEntry(const std::string& challengeId) const override {
        // The pointer leads into the player's own data, so the entry is copied before it leaves; a
        // later sideband update does not touch the copy.
        const auto* entry = player().challenge->entries.get(challengeId);
        return entry ? std::optional(*entry) : std::nullopt;
    }

    Promise<std::shared_ptr<const ChallengeServiceApi::Challenges>> getUnlockedChallenges() override {
        // Before the first list exists this waits. Afterwards it is answered with the list of that
        // moment.
        return unlockedChallengesPromise.then(this, [this] { return unlockedChallenges; });
    }

    Promise<std::vector<ChallengeLeaderboardEntry>> getChallengeLeaderboard(const std::string& challengeId) override {
        return connectionService.runCommand<GetChallengeLeaderboardCommand>({challengeId})
            .then(this, [](const GetChallengeLeaderboardCommand::Result& result) { return accepted(result).entries; });
    }

    Promise<Map<std::string, ChallengeStats>> getChallengeUpdates() override {
        // Also used by handleGlobalGameData(). A call from elsewhere asks the server anew and does
        // not fill challengeStats.
        return connectionService.runCommand<GetChallengeStatsCommand>({}).then(
            this, [](const GetChallengeStatsCommand::Result& result) { return accepted(result).challengeStats; });
    }

    Promise<ChallengeLeaderboardEntry> getPlayerChallengeLeaderboardEntry(const std::string& challengeId) override {
        return connectionService.runCommand<GetPlayerChallengeLeaderboardEntryCommand>({challengeId})
            .then(this, [](const GetPlayerChallengeLeaderboardEntryCommand::Result& result) {
                return accepted(result).leaderboardEntry;
            });
    }

    Promise<Map<std::string, std::shared_ptr<StrokePlayUserShotTakenAction>>> getChallengeHoleShotTakenAction(
        const std::string& challengeId, int holeIndex, int shotIndex) override {
        return connectionService
            .runCommand<GetChallengeHoleShotTakenActionsCommand>({challengeId, holeIndex, shotIndex})
            .then(this, [](const GetChallengeHoleShotTakenActionsCommand::Result& result) { return result.shotData; });
    }

private:
    // The list needs the game data. At a login the server may send it before they are there.
    void updateUnlockedChallenges() {
        const auto data = gameDataService.getCachedGlobalGameData();
        if (!data || !unlockedIds) return;
        const auto isWanted = [this](auto& known) { return unlockedIds->contains(known.first); };
        // An id that the game data do not know keeps the sizes apart: 3 ids with 2 challenges
        // found count as different, and the list is built again at the next call.
        const bool isSame = unlockedChallenges && unlockedChallenges->size() == unlockedIds->size() &&
                            std::ranges::all_of(*unlockedChallenges, isWanted);
        if (!isSame) {
            auto unlocked = std::make_shared<Challenges>();
            // Goes through the game data and not the ids, so unknown ids drop out without an empty
            // entry.
            for (auto& [id, challenge] : data->challenges)
                if (unlockedIds->contains(id)) (*unlocked)[id] = challenge;
            unlockedChallenges = std::move(unlocked);
        }
        // Reached also when the list was the same. Those who wait are released only after the list
        // is in place.
        unlockedChallengesPromise.resolveIfPending();
    }

    void handleSidebandData(const SidebandDataUpdatedEvent& event) {
        const auto user = userService.getUser();
        // Sideband data without a part about challenges leave the user's data as they are.
        if (!user || !event.sidebandData || !event.sidebandData->challenge) return;
        user->challenge = event.sidebandData->challenge;
        userDataUpdated.publish({{}, user->challenge});
    }

    void handleGlobalGameData() {
        // Only while there is no list. Once it exists, the server's push is what renews it.
        if (!unlockedChallenges) updateUnlockedChallenges();
        const auto data = gameDataService.getCachedGlobalGameData();
        // Without challenges there is nothing to attach statistics to, so the question waits for a
        // later event.
        if (challengeStats || !data || data->challenges.empty()) return;
        getChallengeUpdates()
            .then(this,
                  [this, data](const Map<std::string, ChallengeStats>& stats) {
                      // Checked again, since another question may have been answered while this
                      // one was under way.
                      if (challengeStats) return;
                      challengeStats = stats;
                      // The statistics are written into the shared challenges, so the unlocked
                      // list, which holds the same objects, shows them too.
                      for (auto& [id, its] : stats)
                          if (const auto* challenge = data->challenges.get(id)) (*challenge)->stats = its;
                  })
            .ifPossible();  // tried again with the next game data
    }

    UserServiceApi& userService;
    ConnectionServiceApi& connectionService;
    GameDataServiceApi& gameDataService;

    // Kept apart from the list, as the ids can come before the game data that give them meaning.
    std::optional<std::set<std::string>> unlockedIds;      // as the server told them
    std::shared_ptr<const Challenges> unlockedChallenges;  // none before the ids and the game data have come
    Promise<> unlockedChallengesPromise;
    std::optional<Map<std::string, ChallengeStats>> challengeStats;  // asked for once

    Published<ChallengeUserDataUpdatedEvent> userDataUpdated;
};

// The rest of the game reaches the service through its interface, so the class can stay within
// this source.
const Feature challengesFeature("challenges",
                                [](FeatureStart& game) { game.addService<ChallengeServiceApi, ChallengeService>(); });

}
