#pragma once
#include "engine/async/Promise.h"
#include "engine/async/Routine.h"
#include "engine/film/WindowPictures.h"
#include "engine/world/Component.h"

namespace engine {

// Films what the window shows: 30 pictures a second, half as wide and high. One film at a time.
class ScreenRecorder : public Component {
public:
    bool canRecord() const;  // not without a picture

    void start(const std::filesystem::path& file);  // throws std::runtime_error
    // Resolves when the film is complete, some moments later. Rejected when not all of it could be written.
    Promise<> stop();
    bool isRecording() const { return filming != 0; }

private:
    Routine film();
    std::unique_ptr<WindowPictures> pictures;
    std::unique_ptr<FilmWriter> writer;
    double startedAt = 0;
    RoutineId filming = 0;
};

}
