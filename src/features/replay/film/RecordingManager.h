#pragma once
#include "core/Failures.h"
#include "core/services/SceneBehaviourSingleton.h"
#include "engine/film/ScreenRecorder.h"

namespace Game {

// Hears what became of a recording. A component implements it, such as a game mode.
class IRecordingComplete {
public:
    virtual ~IRecordingComplete() = default;
    virtual void recordingAvailable(const std::string& previewFileName) = 0;
    virtual void recordingFailed(const std::string& errorMessage) = 0;
};

struct RecordingNotInitializedException : NonFatalException {
    RecordingNotInitializedException() : NonFatalException("The recorder has not been started") {}
};
struct RecordingShutdownException : NonFatalException {
    using NonFatalException::NonFatalException;
};

// Films a replay, so that the player can show it to others. There is one film at a time, without sound. The next film
// replaces it, unless the player has saved it.
class RecordingManager : public SceneBehaviourSingleton<RecordingManager> {
public:
    Promise<> startup();  // before anything else; again after `cleanup`
    void cleanup();       // stops and discards
    bool isRecordingServiceAvailable() const { return recorder && recorder->canRecord(); }
    const std::string& getRecordingFileName() const { return previewFileName; }  // of a finished one, or empty

    // Resolves as soon as the recording has begun. The callback hears how it ended, unless its component is gone by
    // then.
    Promise<> startRecording(IRecordingComplete* recordingCompleteCallback);
    void stopRecording();
    void discardRecording();

    Promise<> preview();                 // opens it in the player's own film program
    Promise<std::string> savePreview();  // into the player's folder for films; gives its place

    void destroyed() override;
    void applicationQuits() override { isQuitting = true; }

private:
    void killSave();
    Ref<ScreenRecorder> recorder;  // none before `startup`
    std::string previewFileName;
    IRecordingComplete* callback = nullptr;
    Ref<Object> callbackOwner;
    std::optional<Promise<std::string>> savePromise;
    int films = 0;  // so that nothing is told of one that was discarded
    bool isQuitting = false;
};

}
