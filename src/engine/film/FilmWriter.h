#pragma once
#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <vector>

namespace engine {

// Rows from the bottom, as they come from the graphics system; four bytes a point.
struct FilmPicture {
    std::vector<std::uint8_t> points;
    double seconds = 0;  // since the film began
};

// Turns pictures of one size into a film, on a thread of its own. While that one is behind, pictures are left out: the
// film keeps its time.
class FilmWriter {
public:
    // Width and height are even. Throws std::runtime_error when the file cannot be written.
    FilmWriter(const std::filesystem::path& file, int width, int height);
    ~FilmWriter();  // ends what is under way; the film stays as far as it got
    FilmWriter(const FilmWriter&) = delete;

    void add(FilmPicture picture);
    // `done` is called on the writer's thread: with nothing, or with what went wrong.
    void finish(double seconds, std::function<void(const std::string& error)> done);

private:
    struct Work;
    std::unique_ptr<Work> work;
};

}
