/*
 * Films the screen into one file, then lets the player open that film or copy it to a folder of
 * their own. Startup has to come first, since it makes the recorder that the other calls check
 * for. The name of the film is empty until a stop has finished, and it is emptied again by a new
 * start or a discard. The counter films ties each late answer to its film, so the callback hears
 * nothing about one that was replaced.
 */
#include "features/replay/film/RecordingManager.h"

#include "core/Log.h"
#include "core/time/TimeUtil.h"
#include "engine/async/Background.h"
#include "engine/device/PlayersFiles.h"
#include "engine/files/Folder.h"

namespace Game {

static const ComponentClass<RecordingManager> recordingManagerClass("Game.RecordingManager");

static constexpr const char* filmName = "replay.webm";

static Promise<> notInitialized() { return Promise<>::rejected(RecordingNotInitializedException()); }

Promise<> RecordingManager::startup() {
    // A second call keeps the recorder that is there; after cleanup, a new one is made.
    if (!recorder) recorder = node().add<ScreenRecorder>();
    return Promise<>::resolved();
}

// --- filming

Promise<> RecordingManager::startRecording(IRecordingComplete* recordingCompleteCallback) {
    if (!recorder) {
        LOG_ERROR("RecordingManager: System not initialized.");
        return notInitialized();
    }
    if (recorder->isRecording()) discardRecording();
    previewFileName.clear();
    callback = recordingCompleteCallback;
    // The cross-cast finds the component behind the interface. If the callback is no Object, the
    // owner is null and the callback is never told anything.
    callbackOwner = dynamic_cast<Object*>(recordingCompleteCallback);
    ++films;
    try {
        const auto& folder = world().part<DataFolder>();
        folder.write(filmName, "");  // makes the folder
        recorder->start(folder.at(filmName));
    } catch (const std::exception& error) {
        LOG_ERROR(std::string("RecordingManager: Rejecting start recording promise. ") + error.what());
        return Promise<>::rejected(NonFatalException(error.what()));
    }
    return Promise<>::resolved();
}

void RecordingManager::stopRecording() {
    if (!recorder || !recorder->isRecording()) return;
    // The number is copied when the stop begins. If film 4 is discarded, films becomes 5, and the
    // answer for 4 stays silent.
    const auto tell = [this, film = films](auto what) {
        if (film == films && callback && callbackOwner) what(*callback);
    };
    recorder->stop()
        .then(this,
              [this, tell, film = films] {
                  if (film == films) previewFileName = world().part<DataFolder>().at(filmName).string();
                  tell([this](IRecordingComplete& waiting) { waiting.recordingAvailable(previewFileName); });
              })
        .catchError(this, [tell](const Failure& failure) {
            tell([&](IRecordingComplete& waiting) { waiting.recordingFailed(failure.message()); });
        });
}

void RecordingManager::discardRecording() {
    if (!recorder) return;
    // A running save copies from the file that is removed below, so its promise is rejected first.
    killSave();
    stopRecording();
    // This comes after the stop, which has noted the old number; its answer then no longer
    // matches.
    ++films;
    previewFileName.clear();
    world().part<DataFolder>().remove(filmName);
}

// --- what is done with it

Promise<> RecordingManager::preview() {
    if (!recorder) return notInitialized();
    // Without a finished film the name is empty, and the promise is rejected just as when opening
    // fails.
    if (!previewFileName.empty() && openForPlayer(previewFileName)) return Promise<>::resolved();
    return Promise<>::rejected(NonFatalException("Failed to open recording " + previewFileName));
}

Promise<std::string> RecordingManager::savePreview() {
    if (!recorder) return Promise<std::string>::rejected(RecordingNotInitializedException());
    killSave();
    const Promise<std::string> saved("film saved");
    savePromise = saved;
    const auto day = TimeUtil::instantToSimpleDateTimeString(TimeUtil::now());
    const auto to = filmFolderOfPlayer() / ("golf-" + day + ".webm");
    // Both paths go along as copies, because previewFileName can be emptied while the copying runs
    // in the background.
    inBackground(world(), [from = std::filesystem::path(previewFileName), to] {
        std::filesystem::create_directories(to.parent_path());
        std::filesystem::copy_file(from, to, std::filesystem::copy_options::overwrite_existing);
    }).then(this, [saved, to] {
          // The promise may already have been rejected by killSave, in which case the late result
          // changes nothing.
          saved.resolveIfPending(to.string());
      }).catchError(this, [saved](const Failure& failure) { saved.rejectIfPending(failure); });
    return saved;
}

void RecordingManager::killSave() {
    // The member is emptied before the rejection, so a second call finds nothing to reject. A save
    // that has already ended keeps its result.
    const auto saving = std::exchange(savePromise, {});
    if (saving)
        saving->rejectIfPending(
            RecordingShutdownException("Recording service shutting down while a save is in progress"));
}

void RecordingManager::cleanup() {
    if (!recorder) return;
    // On quitting the film is neither stopped nor removed here, which is why the save is ended
    // separately below.
    if (!isQuitting) discardRecording();
    killSave();
    recorder->destroy();
    recorder = nullptr;
}

void RecordingManager::destroyed() {
    cleanup();
    SceneBehaviourSingleton::destroyed();
}

}
