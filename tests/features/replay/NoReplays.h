/*
 * Stands in for the replay service where a round needs one but has no server. Calls that a round
 * makes along the way do nothing, so play goes on undisturbed, while whatever would need the
 * server comes back as a promise that is already rejected.
 */
#pragma once
#include "features/replay/ReplayServiceApi.h"

namespace Game {

// For rounds without a server: nothing is recorded, and nothing is kept.
struct NoReplays final : ReplayServiceApi {
    // Rejected at once and not left pending, so that whoever waits for the answer goes on in the
    // failure branch instead of waiting forever.
    template <class T>
    static Promise<T> nothing() {
        return Promise<T>::rejected(Failure(std::runtime_error("there is no server")));
    }

    void startup(std::shared_ptr<const ReplayGameModeData>) override {}
    void startRecording(const std::string&) override {}
    void streamRound(const RoundStart&) override {}
    void pauseRecording() override {}
    void shutdown() override {}
    // Null is the answer for any shot, so callers have to check before they use it.
    std::shared_ptr<ReplayShotData> getRecordedData(const ShotOfRound&) const override { return nullptr; }
    void deleteLocalReplayShot(const ShotOfRound&) override {}
    void deleteAllLocalShots() override {}
    Promise<std::shared_ptr<ReplayCatalog>> getReplayCatalog(bool) override {
        return nothing<std::shared_ptr<ReplayCatalog>>();
    }
    Promise<std::string> saveShotReplay(std::shared_ptr<ReplayShotData>) override { return nothing<std::string>(); }
    Promise<std::shared_ptr<ReplayShotData>> getReplayShot(const std::string&) override {
        return nothing<std::shared_ptr<ReplayShotData>>();
    }
    Promise<std::shared_ptr<ReplayGameData>> getReplayGame(const std::string&) override {
        return nothing<std::shared_ptr<ReplayGameData>>();
    }
    Promise<std::string> saveShotReplayToVault(const std::string&) override { return nothing<std::string>(); }
    Promise<> deleteSavedShotReplay(const std::string&) override { return nothing<void>(); }
    Promise<> renameShotReplay(const std::string&, const std::string&) override { return nothing<void>(); }
    Promise<> setFavoriteShotReplay(const std::string&, bool) override { return nothing<void>(); }
};

}
