/*
 * Declares the replay service, which joins two jobs behind one interface. Recording the shots
 * being played is passed straight on to the recorder and answered at once from memory. Work on
 * kept replays goes over the connection, so those methods return promises. A local shot is named
 * by its place in the round, a kept one by its replay id.
 */
#pragma once
#include "features/replay/ReplayServiceApi.h"
#include "features/replay/service/ReplayRecorder.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

class ReplayService final : public Object, public ReplayServiceApi {
public:
    ReplayService();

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

    Promise<std::shared_ptr<ReplayCatalog>> getReplayCatalog(bool force) override;
    Promise<std::string> saveShotReplay(std::shared_ptr<ReplayShotData> shot) override;
    Promise<std::shared_ptr<ReplayShotData>> getReplayShot(const std::string& replayId) override;
    Promise<std::shared_ptr<ReplayGameData>> getReplayGame(const std::string& replayId) override;
    Promise<std::string> saveShotReplayToVault(const std::string& replayId) override;
    Promise<> deleteSavedShotReplay(const std::string& replayId) override;
    Promise<> renameShotReplay(const std::string& replayId, const std::string& newName) override;
    Promise<> setFavoriteShotReplay(const std::string& replayId, bool isFavorite) override;

private:
    std::size_t mostUserActions() const;
    void noteUnseen(const std::string& replayId);

    ConnectionServiceApi& connection;
    UserServiceApi& users;
    // Built with the users service and therefore declared after it, as members are initialised in
    // the order of their declaration.
    ReplayRecorder recorder;
    // Null means that the next request for the catalog has to ask the server.
    std::shared_ptr<ReplayCatalog> currentReplayCatalog;  // as long as nothing has changed
};

}
