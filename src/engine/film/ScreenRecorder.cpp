/*
 * Films the window from a routine that runs at the end of each frame: it asks WindowPictures for a
 * picture when one is due and passes those that have arrived to the FilmWriter. Both are made in
 * start, with the same size, and times count from `startedAt`.
 */
#include "engine/film/ScreenRecorder.h"

#include "engine/world/World.h"

namespace engine {

static constexpr double pictureTime = 1 / 30.0;
static constexpr int highest = 1280;    // points; a higher window is filmed at half its size
static constexpr double early = 0.005;  // so far before its time a frame counts, as frames do not come evenly

bool ScreenRecorder::canRecord() const { return world().part<Graphics>().hasDevice(); }

void ScreenRecorder::start(const std::filesystem::path& file) {
    GraphicsDevice& device = world().part<Graphics>().device();
    // A window of 2560 by 1440 becomes 1280 by 720; a height of 1079 becomes 1078.
    const int step = device.height() > highest ? 4 : 2;  // films want even numbers
    const int width = device.width() / step * 2, height = device.height() / step * 2;
    writer = std::make_unique<FilmWriter>(file, width, height);
    pictures = std::make_unique<WindowPictures>(device, width, height);
    startedAt = world().time.real;
    filming = startRoutine(film());
}

Routine ScreenRecorder::film() {
    double next = 0;
    while (true) {
        co_await endOfFrame();
        const double now = world().time.real - startedAt;
        if (now + early < next) continue;
        while (auto picture = pictures->next()) writer->add(std::move(*picture));
        // Adding to the planned time keeps the pace even when frames are not. After a long frame
        // it goes on from now instead of catching up.
        next = std::max(next + pictureTime, now);
        pictures->take(now);
    }
}

Promise<> ScreenRecorder::stop() {
    stopRoutine(std::exchange(filming, 0));
    pictures.reset();
    const Promise<> complete("film");
    // Called on the writer's thread, so the promise is settled by a post to the game.
    writer->finish(world().time.real - startedAt, [complete, &game = world()](const std::string& error) {
        game.post([complete, error] {
            if (error.empty())
                Promise<>(complete).resolve();
            else
                Promise<>(complete).reject(std::runtime_error(error));
        });
    });
    return complete;
}

}
