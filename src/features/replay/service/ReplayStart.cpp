/*
 * Keeps replays on the server and fetches them back, and registers this service with the game. A
 * shot to be saved is checked, written as text on another thread and sent; the server's answer
 * gives it its id, which is also put on the player's list of unseen replays. Fetching runs the
 * other way, from text to a record. Failures of these requests pass through one helper that puts a
 * readable message in front of the cause. The catalog is cached, and saving or deleting a shot
 * drops it.
 */
#include "account/UserServiceApi.h"
#include "app/FeatureStart.h"
#include "core/AnalyticsServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/tasks/TaskManager.h"
#include "engine/describe/Enumeration.h"
#include "features/replay/ReplayServiceApi.h"
#include "features/replay/ReplayShotData.h"
#include "features/replay/SpectatorServiceApi.h"
#include "features/replay/film/RecordingManager.h"
#include "features/replay/record/ReplayGameData.h"
#include "features/replay/service/ReplayCommands.h"
#include "features/replay/service/ReplayRecorder.h"
#include "models/GameDataServiceApi.h"
#include "models/User.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

namespace {

constexpr int usualMostUserActions = 2000;  // without game data that say it

Promise<std::string> failed(const std::string& message) {
    return Promise<std::string>::rejected(NonFatalException(message));
}

template <class T>
Promise<T> orFailed(const Promise<T>& asked, const std::string& message) {
    // Throwing inside the handler keeps the promise rejected, now with both texts, such as "Failed
    // to save replay data: it was not taken". The first failure is passed along as the cause.
    return asked.catchError(detached([message](const Failure& failure) -> T {
        throw NonFatalException(message + ": " + failure.message(), failure);
    }));
}

// An empty failure means success. Shots refused as invalid are reported here too, so course,
// flight and setup may each be missing and are tested before use.
void tellSave(const ReplayShotData& shot, const std::string& failure) {
    const auto& course = shot.courseConfig;
    const ShotReplayDataModel* flight = shot.shotReplayData.get();
    const ShotSetupDataModel* setup = shot.shotSetupData.get();
    Json::List pins(shot.startingPinIds.begin(), shot.startingPinIds.end());
    Json::Object told{{"CONTEXT", "shot-save"},
                      {"STATUS", failure.empty() ? "save-success" : "save-failed"},
                      {"COURSE", course ? Json(course->courseAssetName) : Json()},
                      {"HOLE", course ? Json(course->holeIndex) : Json()},
                      {"SHOT_NUM", shot.shotIndex + 1},
                      {"BALL_ID", shot.startingBallId},
                      {"PIN_IDS", std::move(pins)},
                      {"CLUB_ID", setup ? Json(setup->clubParameters.clubId) : Json()},
                      {"SERVICE_VERSION", ReplayRecorder::shotVersion},
                      {"REPLAY_ID", shot.replayId},
                      {"MANIFEST_ID", course ? std::to_string(course->manifestId) : ""},
                      {"IS_SCORING_SHOT", !flight        ? ""
                                          : flight->sunk ? "True"
                                                         : "False"},
                      {"CLUB_TYPE", setup ? std::string(enumText(setup->clubParameters.clubType)) : ""},
                      {"USER_ACTION_COUNT", std::to_string(shot.userActions.size())},
                      {"FAIL_REASON", failure}};
    // A dynamic_cast of a null pointer gives null, so a shot without mode data, or with another
    // kind of it, is reported without a GAME_TYPE.
    if (auto* match = dynamic_cast<const H2HReplayGameModeData*>(shot.gameModeData.get()))
        told["GAME_TYPE"] = "h2h - " + match->tourName;
    else if (auto* round = dynamic_cast<const TournamentReplayGameModeData*>(shot.gameModeData.get()))
        told["GAME_TYPE"] = "tournament - " + round->tournamentName;
    AnalyticsUtils::post("replay-flow", told);
}

}

// Read on another thread.
template <class Record>
static Promise<std::shared_ptr<Record>> readRecord(const JsonText& record) {
    // Thrown within the callers' then handlers, this ends as a rejection to which orFailed adds
    // the replay id. The task takes its own copy of the text, because the result it came from may
    // be gone before the thread runs.
    if (record.text.empty()) throw NonFatalException("there is none");
    return TaskManager::instance()->submitTask([text = record.text] {
        auto read = std::make_shared<Record>();
        readJsonInto(*read, text);
        return read;
    });
}

static Promise<> done(const Promise<Empty>& command) {
    return command.then([](const Empty&) {});
}

class ReplayService final : public Object, public ReplayServiceApi {
public:
    ReplayService()
        : connection(getService<ConnectionServiceApi>()),
          users(getService<UserServiceApi>()),
          recorder(users, getService<SpectatorServiceApi>()) {}

    void startup(std::shared_ptr<const ReplayGameModeData> gameModeData) override {
        recorder.startup(std::move(gameModeData));
    }
    void startRecording(const std::string& localUserId) override { recorder.startRecording(localUserId); }
    void streamRound(const RoundStart& start) override { recorder.streamRound(start); }
    void pauseRecording() override { recorder.pause(); }
    void shutdown() override { recorder.shutdown(); }
    std::shared_ptr<ReplayShotData> getRecordedData(const ShotOfRound& shot) const override {
        return recorder.find(shot);
    }
    void deleteLocalReplayShot(const ShotOfRound& shot) override { recorder.forget(shot); }
    void deleteAllLocalShots() override { recorder.forgetAll(); }

    Promise<std::shared_ptr<ReplayCatalog>> getReplayCatalog(bool force) override {
        // Forcing drops the cache before asking, so if the request fails, the old catalog does not
        // come back. Without force a cached one is returned at once, and calls made before the
        // first answer each send their own request.
        if (force) currentReplayCatalog = nullptr;
        if (currentReplayCatalog) return Promise<std::shared_ptr<ReplayCatalog>>::resolved(currentReplayCatalog);
        const auto asked = connection.runCommand<GetReplayShotCatalogCommand>({ReplayRecorder::shotVersion})
                               .then(this, [this](const GetReplayShotCatalogCommand::Result& result) {
                                   if (!result.replayCatalog) throw NonFatalException("there is none");
                                   return currentReplayCatalog = result.replayCatalog;
                               });
        return orFailed(asked, "Failed to fetch replay catalog");
    }

    // The record is written on another thread, so the frame in which the ball comes to rest is not held up. By then
    // nobody changes it any more.
    Promise<std::string> saveShotReplay(std::shared_ptr<ReplayShotData> shot) override {
        // Dropped before the checks, so even a refused shot makes the next catalog request go to
        // the server.
        currentReplayCatalog = nullptr;
        if (!shot) return failed("NULL_REPLAY_DATA");
        if (!shot->isDataValid()) {
            tellSave(*shot, "failed-invalid-data");
            return failed("INVALID_DATA");
        }
        // The limit itself is already too many: at 2000, a shot with 1999 actions is sent and one
        // with 2000 is refused.
        if (shot->userActions.size() >= mostUserActions()) {
            tellSave(*shot, "failed-max-actions");
            return failed(tooLarge);
        }
        // Three steps follow each other: writing the text, sending it, and taking the id from the
        // answer. The lambdas hold the shot by shared pointer, so it outlives its removal from the
        // recorder.
        const auto saved =
            TaskManager::instance()
                ->submitTask([shot] { return JsonText{writeJson(*shot)}; })
                .then(this,
                      [this](const JsonText& text) { return connection.runCommand<SaveReplayShotCommand>({text}); })
                .then(this, [this, shot](const SaveReplayShotCommand::Result& result) {
                    // The server refuses a shot by an empty id and not by an error, so the refusal
                    // is turned into a failure here.
                    if (result.replayId.empty()) {
                        tellSave(*shot, "failed-replay-id-null");
                        throw NonFatalException("it was not taken");
                    }
                    currentReplayCatalog = nullptr;  // one that was asked for meanwhile
                    // Set before tellSave, which reports the id from the shot.
                    shot->replayId = result.replayId;
                    noteUnseen(result.replayId);
                    tellSave(*shot, "");
                    return result.replayId;
                });
        return orFailed(saved, "Failed to save replay data");
    }

    Promise<std::shared_ptr<ReplayShotData>> getReplayShot(const std::string& replayId) override {
        const auto fetched = connection.runCommand<GetReplayShotCommand>({replayId})
                                 .then(this, [](const GetReplayShotCommand::Result& result) {
                                     // The handler returns a promise itself, so the caller's
                                     // promise is settled only when the record has been read.
                                     return readRecord<ReplayShotData>(result.replayShotData);
                                 });
        return orFailed(fetched, "Failed to fetch replayId [" + replayId + "] for user");
    }

    Promise<std::shared_ptr<ReplayGameData>> getReplayGame(const std::string& replayId) override {
        const auto fetched = connection.runCommand<GetReplayGameCommand>({replayId})
                                 .then(this, [](const GetReplayGameCommand::Result& result) {
                                     return readRecord<ReplayGameData>(result.replayGameData);
                                 });
        return orFailed(fetched, "Failed to fetch replayId [" + replayId + "] for user");
    }

    Promise<std::string> saveShotReplayToVault(const std::string& replayId) override {
        const auto saved = connection.runCommand<SaveReplayShotToVaultCommand>({replayId})
                               .then(this, [](const SaveReplayShotToVaultCommand::Result& result) {
                                   // As with saving, an empty id stands for a refusal.
                                   if (result.vaultReplayId.empty()) throw NonFatalException("it was not taken");
                                   return result.vaultReplayId;
                               });
        return orFailed(saved, "Failed to save replay [" + replayId + "] to vault");
    }

    Promise<> deleteSavedShotReplay(const std::string& replayId) override {
        // The catalog is dropped after a failure as well, since a request can fail on its way back
        // when the server has already deleted the shot.
        const auto deleted = connection.runCommand<DeleteReplayShotCommand>({replayId}).finally(this, [this] {
            currentReplayCatalog = nullptr;
        });
        return orFailed(done(deleted), "Failed to delete replayId [" + replayId + "]");
    }

    Promise<> renameShotReplay(const std::string& replayId, const std::string& newName) override {
        return orFailed(done(connection.runCommand<RenameReplayShotCommand>({replayId, newName})),
                        "Failed to rename replay [" + replayId + "] to [" + newName + "]");
    }

    Promise<> setFavoriteShotReplay(const std::string& replayId, bool isFavorite) override {
        return orFailed(
            done(connection.runCommand<SetFavoriteReplayShotCommand>({replayId, isFavorite})),
            "Failed to set favorite replay [" + replayId + "] to [" + (isFavorite ? "True" : "False") + "]");
    }

private:
    std::size_t mostUserActions() const {
        // The game data may not be loaded, or may come without a replay section; both cases fall
        // back to the usual number.
        const auto data = getService<GameDataServiceApi>().getCachedGlobalGameData();
        return std::size_t(data && data->replayConfig ? data->replayConfig->maxReplayUserActions
                                                      : usualMostUserActions);
    }

    void noteUnseen(const std::string& replayId) {
        const auto& settings = player().clientSettings;
        // The player's own settings are changed first and then handed over whole. Nothing is
        // returned to the save, which goes on without waiting for the update.
        settings->unseenReplays.push_back(replayId);
        users.updateClientSettings(settings).ifPossible();
    }

    ConnectionServiceApi& connection;
    UserServiceApi& users;
    ReplayRecorder recorder;
    std::shared_ptr<ReplayCatalog> currentReplayCatalog;  // as long as nothing has changed
};

const Feature replayFeature("replay", [](FeatureStart& game) {
    game.addManager<RecordingManager>();
    // Registered under its interface, by which other code asks for it, so ReplayService itself can
    // stay private to this place.
    game.addService<ReplayServiceApi, ReplayService>();
    game.menu.widgets.push_back(
        {.place = MenuEntries::Place::Buttons, .rank = 15, .blueprint = "Components/ReplaysButton"});
});

}
