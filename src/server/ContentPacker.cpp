#include "server/ContentPacker.h"

#include <functional>
#include <map>
#include <regex>

#include "assets/AssetSettings.h"
#include "engine/describe/Fields.h"
#include "engine/describe/Json.h"
#include "engine/files/Folder.h"
#include "engine/files/ZipFile.h"
#include "engine/math/ContentHash.h"
#include "engine/text/PlainText.h"
#include "models/Model.h"

namespace Game {

namespace fs = std::filesystem;

namespace {

constexpr std::string_view knownFile = "known.json";

// Of the releases that nothing is played on, so many stay: games that have not heard of the newest one yet, or were away
// for a moment, may still load from them.
constexpr std::size_t latestOnes = 3;

using Files = std::map<std::string, fs::path>;  // by their paths in the content

void eachFile(const fs::path& folder, const std::function<void(const fs::directory_entry&)>& see) {
    if (!fs::exists(folder)) return;
    for (auto& file : fs::recursive_directory_iterator(folder))
        if (file.is_regular_file()) see(file);
}

// Changes whenever somebody writes the file.
void addMarks(ContentHash& marks, const fs::directory_entry& file) {
    marks.add(std::to_string(file.file_size()));
    marks.add(std::to_string(file.last_write_time().time_since_epoch().count()));
}

std::string readFile(const fs::path& path) {
    return Folder(path.parent_path()).read(path.filename().string()).value_or("");
}

// The name by which the game asks for a file: "pictures/map.png", without the folder of its kind.
std::string assetOf(const std::string& path) {
    return inLowerCase(std::string(AssetSettings::rootSrcDlcAssetPath) + path.substr(path.find('/') + 1));
}

// Remembers the hash of a bundle as long as none of its files changes. All bundles together have some 50 MB, and a
// start would have to wait for hashing them.
struct Known {
    std::string marks, hash;
    static void describe(Fields<Known>& f) { f("marks", &Known::marks), f("hash", &Known::hash); }
};
Map<std::string, Known> readKnown(const Folder& target) {
    Map<std::string, Known> known;
    try {
        readJsonInto(known, target.read(knownFile).value_or("{}"));
    } catch (const JsonError&) {
        known.clear();
    }
    return known;
}

// The hole or ball to which a file belongs, such as "courses/heron_04" or "balls/dewdrop"; none for all that comes with
// the game, and for text descriptions, from which the course maker has already made the other files.
std::string bundleOf(const std::string& path) {
    static const std::regex hole(R"((?:[^/]+/)?courses/([A-Za-z0-9]+)/hole-(\d\d)[-.].*)"),
        holeBlueprint(R"(blueprints/Blueprints/Courses/([A-Za-z0-9]+)/Hole(\d\d)\.blueprint)"),
        ball(R"([^/]+/Blueprints/GolfBalls/([A-Za-z0-9_]+)/.*)");
    if (path.ends_with(".txt")) return "";
    std::smatch parts;
    if (std::regex_match(path, parts, hole) || std::regex_match(path, parts, holeBlueprint))
        return "courses/" + parts.str(1) + "_" + parts.str(2);
    return std::regex_match(path, parts, ball) ? "balls/" + parts.str(1) : "";
}

// Returns the name of the bundle's file, which is written only when it is a new one.
std::string packBundle(const std::string& bundle, const Files& files, Known& known, const Folder& target) {
    ContentHash marks;
    for (auto& [name, path] : files) addMarks(marks.add(name), fs::directory_entry(path));
    std::string packed = bundle + "_" + known.hash;
    if (marks.text() == known.marks && target.exists(packed)) return packed;
    std::vector<std::pair<std::string, std::string>> contents;
    ContentHash hash;  // its text has no underscore: it is split from the name at the last one
    for (auto& [name, path] : files) {
        contents.emplace_back(name, readFile(path));
        hash.add(name).add(contents.back().second);
    }
    known = {marks.text(), hash.text()};
    packed = bundle + "_" + known.hash;
    if (!target.exists(packed)) target.write(packed, makeZip(contents));
    return packed;
}

// The id also depends on the time. A simple counter would start anew in another copy of the project, or after the
// packed files were deleted. A player's game that already had a release with that id would think it was the same one,
// and ask for bundles that no longer exist.
int idAfter(int last, Instant now) {
    const Instant begin = std::chrono::sys_days(std::chrono::year(2026) / 1 / 1);
    return std::max(last + 1, int(toSeconds(now - begin)));
}

}

ContentPacker::ContentPacker(std::vector<fs::path> contentFolders, Folder target)
    : folders(std::move(contentFolders)), target(std::move(target)) {}

std::string ContentPacker::state() const {
    ContentHash all;
    for (auto& folder : folders) eachFile(folder, [&](auto& file) { addMarks(all.add(file.path().string()), file); });
    return all.text();
}

// --- the ground

static bool isGround(std::string_view path) {
    const auto lies = [path](std::string_view in, std::string_view ending) {
        return path.starts_with(in) && path.ends_with(ending);
    };
    return lies("courses/", ".json") || lies("meshes/courses/", "-solid.glb") || lies("shots/", ".zip");
}

static bool isKept(const Folder& ground, const Files& files) {
    std::size_t kept = 0;
    eachFile(ground.at(""), [&](auto&) { ++kept; });
    return kept == files.size() && std::ranges::all_of(files, [&](auto& file) {
               const fs::path own = ground.at(file.first);
               return fs::exists(own) && fs::file_size(own) == fs::file_size(file.second) &&
                      fs::last_write_time(own) == fs::last_write_time(file.second);
           });
}

// The tools replace a file when they make it anew, so a link keeps the old one, and takes neither time nor space.
static void keep(const Folder& ground, const Files& files) {
    fs::remove_all(ground.at(""));
    for (auto& [path, file] : files) {
        const fs::path own = ground.at(path);
        fs::create_directories(own.parent_path());
        std::error_code isOnOtherDisk;
        fs::create_hard_link(fs::canonical(file), own, isOnOtherDisk);
        if (isOnOtherDisk) fs::copy_file(file, own), fs::last_write_time(own, fs::last_write_time(file));
    }
}

// --- releases

int ContentPacker::released(const Folder& target) { return std::atoi(target.read(releaseFile).value_or("0").c_str()); }

void ContentPacker::removeOldReleases(std::set<int> inUse) const {
    const FolderLock lock(target.at(""));
    const std::string begins = "manifest_";
    std::set<int> all;
    for (auto& file : target.files())
        if (const int id = file.starts_with(begins) ? std::atoi(file.c_str() + begins.size()) : 0) all.insert(id);
    std::size_t latest = 0;
    for (auto id = all.rbegin(); id != all.rend() && latest < latestOnes; ++id, ++latest) inUse.insert(*id);
    std::set<std::string> bundles;
    for (int id : all)
        if (inUse.contains(id))
            for (auto& [name, entry] : BundleManifest::loadManifestFile(target, manifestName(id)).deployedBundles)
                bundles.insert(name);
        else
            target.remove(manifestName(id)), target.remove(groundName(id));
    for (const char* folder : {"courses", "balls"})
        for (auto& file : target.inside(folder).files())
            if (const std::string name = std::string(folder) + "/" + file; !bundles.contains(name)) target.remove(name);
}

int ContentPacker::pack(Instant now, int most) {
    // The lock is needed because servers that start at the same time would delete each other's files.
    const fs::path folder = target.at("");
    fs::create_directories(folder);
    const FolderLock lock(folder);
    std::map<std::string, Files> bundles;
    Files ground;
    for (auto& content : folders) {
        const std::size_t begin = (content / "").string().size();
        eachFile(content, [&](auto& file) {
            const std::string path = file.path().string().substr(begin);
            if (const std::string bundle = bundleOf(path); !bundle.empty())
                bundles[bundle].try_emplace(path, file.path());
            if (isGround(path)) ground.try_emplace(path, file.path());
        });
    }

    BundleManifest manifest;
    auto known = readKnown(target);
    const std::string before = writeJson(known);
    for (auto& [bundle, files] : bundles) {
        const std::string marks = known[bundle].marks;
        const std::string name = packBundle(bundle, files, known[bundle], target);
        if (known[bundle].marks != marks && --most == 0) {
            target.write(knownFile, writeJson(known));
            return 0;
        }
        auto& entry = manifest.deployedBundles[name] = {name, std::int64_t(target.sizeOf(name)), {}, {}};
        for (auto& [path, file] : files)
            if (path.starts_with("blueprints/") || path.starts_with("pictures/")) {
                entry.assets.push_back(assetOf(path));
                manifest.assetToBundleMap[entry.assets.back()] = name;
            }
    }
    if (const std::string after = writeJson(known); after != before) target.write(knownFile, after);

    int id = manifest.manifestId = released(target);
    if (id == 0 || target.read(manifestName(id)) != writeJson(manifest) ||
        !isKept(target.inside(groundName(id)), ground)) {
        id = manifest.manifestId = idAfter(id, now);
        if (!ground.empty()) keep(target.inside(groundName(id)), ground);
        target.write(manifestName(id), writeJson(manifest));
        target.write(releaseFile, std::to_string(id));
    }
    return id;
}

}
