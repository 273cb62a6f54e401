#pragma once
#include <filesystem>
#include <fstream>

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
    FilmWriter& operator=(FilmWriter&&) = delete;

    void add(FilmPicture picture);
    // `done` is called on the writer's thread: with nothing, or with what went wrong.
    void finish(double seconds, std::function<void(const std::string& error)> done);

private:
    struct Work;
    std::unique_ptr<Work> work;
};

// A film as common players open it: WebM with one track of VP8 pictures. What has been written can be played even if
// the film is never finished.
class FilmFile {
public:
    FilmFile(const std::filesystem::path& file, int width, int height);  // throws std::runtime_error

    // Whole ones stand for themselves: the first is one, then one every few seconds.
    enum class Picture { Whole, Change };
    void add(std::string_view encoded, std::int64_t milliseconds, Picture picture);
    void finish(std::int64_t milliseconds);  // how long the film is; throws when not all could be written

private:
    void endCluster();
    void write(std::string_view bytes);
    void writeAt(std::int64_t place, std::string_view bytes);

    // Where a player may begin.
    struct Mark {
        std::int64_t milliseconds, place;
    };
    std::ofstream out;
    std::string cluster;  // pictures since the last whole one
    std::int64_t clusterStart = 0;
    std::vector<Mark> marks;
    std::int64_t segment = 0, marksPlace = 0, length = 0;  // places in the file that are filled in at the end
};

}
