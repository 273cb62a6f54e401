// Makes the courses out of their descriptions: coursemaker [folder of descriptions] [folder for what is made]
// Runs in the source folder. A hole is made again only when its text or the maker's own sources have changed. With a
// mistake in its text, a hole stays as it was made before, and the game starts without one that is new.
#include <algorithm>
#include <cstdio>
#include <filesystem>

#include "Files.h"
#include "engine/files/Folder.h"
#include "engine/math/ContentHash.h"

namespace files = std::filesystem;
using namespace Game::coursemaker;

static std::string readFile(const files::path& path) {
    if (auto content = engine::Folder(path.parent_path()).read(path.filename().string())) return *content;
    throw std::runtime_error(path.string() + ":1: there is no such file");
}

static engine::ContentHash hashOfSources() {
    std::vector<files::path> sources;
    for (const char* folder : {"tools/coursemaker", "src/engine/math", "src/engine/random"})
        for (const auto& entry : files::directory_iterator(folder)) sources.push_back(entry.path());
    sources.insert(sources.end(),
                   {"src/physics/course/GroundPicture.h", "src/physics/course/HolePlaces.h",
                    "src/physics/course/ArtData.h", "src/physics/course/GroundPicture.cpp", "src/physics/ground/Cup.h",
                    "src/presentation/course/LandmarkMeshes.cpp", "src/presentation/course/TreeMeshes.cpp"});
    std::sort(sources.begin(), sources.end());
    engine::ContentHash all;
    for (const auto& source : sources) all.add(readFile(source));
    return all;
}

static constexpr auto courseName = "course";  // of the file that holds for all holes beside it

static int numberOf(const files::path& hole) {
    int number = 0;
    char more = 0;
    if (std::sscanf(hole.stem().c_str(), "hole-%d%c", &number, &more) != 1)
        throw std::runtime_error("a hole's file is called hole-<number>.txt");
    return number;
}

int main(int count, char** arguments) {
    const files::path from = count > 1 ? arguments[1] : "content/courses";
    const engine::Folder to(count > 2 ? arguments[2] : "build/content");
    try {
        const engine::ContentHash maker = hashOfSources();
        std::vector<files::path> holes;
        for (const auto& entry : files::recursive_directory_iterator(from))
            if (entry.is_regular_file() && entry.path().extension() == ".txt" && entry.path().stem() != courseName)
                holes.push_back(entry.path());
        std::sort(holes.begin(), holes.end());
        std::set<std::string> told;  // once what stands in a course's file, which all its holes read
        for (const files::path& path : holes) {
            try {
                const int number = numberOf(path);
                const std::string course = path.parent_path().filename().string(), name = path.stem().string();
                const files::path whole = path.parent_path() / (std::string(courseName) + ".txt");
                const std::string shared = readFile(whole), text = readFile(path),
                                  now = engine::ContentHash(maker).add(shared).add(text).text();
                const std::string stamp = "made/" + course + "/" + name;
                if (to.read(stamp) == now) continue;
                Design design = readDesign({{whole.string(), shared}, {path.string(), text}});
                Land land(design);
                for (const auto& [file, content] : makeFiles(course, number, Survey(land))) to.write(file, content);
                to.write(stamp, now);
                std::printf("Made %s %s\n", course.c_str(), name.c_str());
            } catch (const std::exception& error) {
                const std::string why = error.what();  // begins with file and line where it is about one
                const bool hasPlace = why.starts_with(from.string());
                const std::string mistake = (hasPlace ? "" : path.string() + ":1: ") + why;
                if (told.insert(mistake).second) std::fprintf(stderr, "%s\n", mistake.c_str());
            }
        }
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
