#pragma once
#include <cstdint>
#include <filesystem>
#include <fstream>
#include <string>
#include <vector>

namespace engine {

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
