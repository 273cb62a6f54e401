#pragma once
#include "engine/async/Promise.h"
#include "engine/async/Routine.h"
#include "engine/film/FilmWriter.h"
#include "engine/picture/GraphicsDevice.h"
#include "engine/world/Component.h"

namespace engine {

// What the window shows, made smaller, without waiting for the graphics system: a picture is there some frames after it
// was asked for.
class WindowPictures {
public:
    WindowPictures(GraphicsDevice& device, int width, int height);
    ~WindowPictures();
    WindowPictures& operator=(WindowPictures&&) = delete;

    void take(double seconds);          // at the end of a frame; nothing while three are on their way
    std::optional<FilmPicture> next();  // the oldest that has arrived

private:
    struct Fetch {
        unsigned buffer = 0;
        void* arrival = nullptr;  // none: it is free
        double seconds = 0;
    };
    void makeWhole();
    GraphicsDevice& device;
    int width, height, wholeWidth = 0, wholeHeight = 0;
    unsigned whole[2]{}, small[2]{};  // target and its colours
    Fetch fetches[3];
    int oldest = 0, count = 0;
};

// Films what the window shows: 30 pictures a second, and as sharp unless it is very high. One film at a time.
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
