#pragma once
#include <bit>
#include <cstdint>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <vector>

#include "OutputOf.h"

// A film that the game has written, as others see it: its moments stand in the file, its pictures are decoded by
// another program (vpxdec).
struct SeenFilm {
    explicit SeenFilm(const std::filesystem::path& path) : file("'" + path.string() + "'") {
        std::ifstream in(path, std::ios::binary);
        const std::string all{std::istreambuf_iterator(in), {}};
        read(all);
    }

    double length = 0;            // seconds
    std::vector<double> moments;  // of its pictures, seconds

    bool isWhole() const { return std::system(("vpxdec --md5 " + file + " > /dev/null 2>&1").c_str()) == 0; }
    // "YUV4MPEG2 W64 H124 ...", then "FRAME" before each picture, each on a line of its own.
    std::string decoded(std::size_t pictures) const {
        return outputOf("(vpxdec --limit=" + std::to_string(pictures) + " -o - " + file + " 2> /dev/null)");
    }
    std::pair<int, int> size() const {
        std::pair<int, int> read;
        std::sscanf(decoded(1).c_str(), "YUV4MPEG2 W%d H%d", &read.first, &read.second);
        return read;
    }
    // From 0 to 255, in the middle of what is shown then.
    int redness(double second) const {
        const auto [width, height] = size();
        std::size_t shown = 0;
        while (shown < moments.size() && moments[shown] <= second) ++shown;
        const std::string all = decoded(shown);
        const auto quarter = std::size_t((width + 1) / 2) * std::size_t((height + 1) / 2);
        return all.size() < quarter ? -1 : std::uint8_t(all[all.size() - quarter / 2]);  // the last plane
    }

private:
    // Elements lie one inside the other: an id, a size, the content.
    void read(std::string_view in) {
        enum Id : std::uint64_t {
            Segment = 0x18538067,
            About = 0x1549A966,
            Length = 0x4489,
            Cluster = 0x1F43B675,
            ClusterTime = 0xE7,
            Block = 0xA3
        };
        while (!in.empty()) {
            const std::uint64_t id = take(in, true);
            const std::string_view content = in.substr(0, take(in, false));
            in.remove_prefix(content.size());
            if (id == Segment || id == About || id == Cluster) read(content);
            if (id == Length) length = std::bit_cast<double>(number(content)) / 1000;
            if (id == ClusterTime) cluster = number(content);
            if (id == Block) moments.push_back(double(cluster + number(content.substr(1, 2))) / 1000);
        }
    }
    static std::uint64_t take(std::string_view& in, bool isId) {
        const auto first = std::uint8_t(in.front());
        const auto bytes = std::size_t(std::countl_zero(first)) + 1;
        std::uint64_t value = number(in.substr(0, bytes));
        if (!isId) value &= (std::uint64_t(1) << (7 * bytes)) - 1;  // above it stands how many bytes there are
        in.remove_prefix(std::min(bytes, in.size()));
        return value;
    }
    static std::uint64_t number(std::string_view bytes) {
        std::uint64_t value = 0;
        for (const char byte : bytes) value = value << 8 | std::uint8_t(byte);
        return value;
    }
    const std::string file;
    std::uint64_t cluster = 0;
};
