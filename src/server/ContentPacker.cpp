#include "server/ContentPacker.h"

#include <fstream>
#include <map>
#include <regex>

#include "assets/AssetSettings.h"
#include "engine/describe/Fields.h"
#include "engine/describe/Json.h"
#include "engine/files/FolderLock.h"
#include "engine/files/ZipFile.h"
#include "engine/math/ContentHash.h"
#include "engine/text/PlainText.h"
#include "models/Model.h"

namespace Game {

namespace fs = std::filesystem;

namespace {

constexpr std::string_view releaseFile = "released.txt", knownFile = "known.json";

// Of the releases that nothing is played on, so many stay: games that have not heard of the newest one yet, or were away
// for a moment, may still load from them.
constexpr std::size_t latestOnes = 3;

std::string readFile(const fs::path& path) {
    std::ifstream file(path, std::ios::binary);
    return std::string(std::istreambuf_iterator<char>(file), {});
}

// The name by which the game asks for a file: "pictures/map.png", without the folder of its kind.
std::string assetOf(const std::string& path) {
    return inLowerCase(std::string(AssetSettings::rootSrcDlcAssetPath) + path.substr(path.find('/') + 1));
}

// A hash of names and contents. It has no underscore, because the hash is split from a bundle's name at the last one.
std::string hashOf(const std::vector<std::pair<std::string, std::string>>& files) {
    ContentHash hash;
    for (auto& [name, content] : files) hash.add(name).add(content);
    return hash.text();
}

// Remembers the hash of a bundle as long as none of its files changes. All bundles together have some 50 MB, and a
// start would have to wait for hashing them.
struct Known {
    std::string marks, hash;
    static void describe(Fields<Known>& f) { f("marks", &Known::marks), f("hash", &Known::hash); }
};
std::string marksOf(const std::vector<std::pair<std::string, fs::path>>& files) {
    ContentHash marks;
    for (auto& [name, path] : files)
        marks.add(name)
            .add(std::to_string(fs::file_size(path)))
            .add(std::to_string(fs::last_write_time(path).time_since_epoch().count()));
    return marks.text();
}
Map<std::string, Known> readKnown(const Folder& target) {
    Map<std::string, Known> known;
    try {
        readJsonInto(known, target.read(knownFile).value_or("{}"));
    } catch (const JsonError&) {
        known.clear();
    }
    return known;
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

ContentPacker::Files ContentPacker::findFiles() const {
    Files all;
    for (auto& folder : folders)
        if (fs::exists(folder))
            for (auto& file : fs::recursive_directory_iterator(folder))
                if (file.is_regular_file())
                    all.try_emplace(file.path().lexically_relative(folder).generic_string(), file.path());
    return all;
}

std::vector<ContentPacker::Bundle> ContentPacker::findBundles(const Files& all) {
    // Text descriptions are not packed, because the course maker has already made the other files from them.
    static const std::regex hole(R"((?:[^/]+/)?courses/([A-Za-z0-9]+)/hole-(\d\d)[-.].*)"),
        holeBlueprint(R"(blueprints/Blueprints/Courses/([A-Za-z0-9]+)/Hole(\d\d)\.blueprint)"),
        ball(R"([^/]+/Blueprints/GolfBalls/([A-Za-z0-9_]+)/.*)"), description(R"(.*\.txt)");
    std::map<std::string, Bundle> bundles;
    std::smatch parts;
    for (auto& [path, file] : all) {
        std::string name;
        if (std::regex_match(path, description)) continue;
        if (std::regex_match(path, parts, hole) || std::regex_match(path, parts, holeBlueprint))
            name = "courses/" + parts.str(1) + "_" + parts.str(2);
        else if (std::regex_match(path, parts, ball))
            name = "balls/" + parts.str(1);
        else
            continue;
        Bundle& bundle = bundles[name];
        bundle.name = name;
        bundle.files.emplace_back(path, file);
    }
    std::vector<Bundle> list;
    for (auto& [name, bundle] : bundles) list.push_back(std::move(bundle));
    return list;
}

std::string ContentPacker::state() const {
    ContentHash all;
    for (auto& folder : folders)
        if (fs::exists(folder))
            for (auto& file : fs::recursive_directory_iterator(folder))
                if (file.is_regular_file())
                    all.add(file.path().string())
                        .add(std::to_string(file.file_size()))
                        .add(std::to_string(file.last_write_time().time_since_epoch().count()));
    return all.text();
}

// --- the ground

static void keepOnlyGround(std::map<std::string, fs::path>& files) {
    static const std::regex judged(R"(courses/.*\.json|meshes/courses/.*-solid\.glb|shots/.*\.zip)");
    std::erase_if(files, [](auto& file) { return !std::regex_match(file.first, judged); });
}

bool ContentPacker::isGroundOf(int id, const Files& judged) const {
    const Folder ground = target.inside(groundName(id));
    std::size_t kept = 0;
    if (fs::exists(ground.at("")))
        for (auto& file : fs::recursive_directory_iterator(ground.at(""))) kept += file.is_regular_file();
    return kept == judged.size() && std::ranges::all_of(judged, [&](auto& file) {
               const fs::path own = ground.at(file.first);
               return fs::exists(own) && fs::file_size(own) == fs::file_size(file.second) &&
                      fs::last_write_time(own) == fs::last_write_time(file.second);
           });
}

// The tools replace a file when they make it anew, so a link keeps the old one, and takes neither time nor space.
void ContentPacker::keepGround(int id, const Files& judged) const {
    const Folder ground = target.inside(groundName(id));
    fs::remove_all(ground.at(""));
    for (auto& [path, file] : judged) {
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

int ContentPacker::pack(Instant now) {
    // The lock is needed because servers that start at the same time would delete each other's files.
    const fs::path folder = target.at("");
    fs::create_directories(folder);
    const FolderLock lock(folder);
    BundleManifest manifest;
    Files all = findFiles();
    auto known = readKnown(target);
    const std::string before = writeJson(known);
    for (auto& bundle : findBundles(all)) {
        auto& [marks, hash] = known[bundle.name];
        std::string name = bundle.name + "_" + hash;
        if (const std::string now = marksOf(bundle.files); now != marks || !target.exists(name)) {
            std::vector<std::pair<std::string, std::string>> files;
            for (auto& [path, file] : bundle.files) files.emplace_back(path, readFile(file));
            marks = now, hash = hashOf(files);
            name = bundle.name + "_" + hash;
            if (!target.exists(name)) target.write(name, makeZip(files));
        }
        auto& entry = manifest.deployedBundles[name] = {name, std::int64_t(target.sizeOf(name)), {}, {}};
        for (auto& [path, file] : bundle.files)
            if (path.starts_with("blueprints/") || path.starts_with("pictures/")) {
                entry.assets.push_back(assetOf(path));
                manifest.assetToBundleMap[entry.assets.back()] = name;
            }
    }
    if (const std::string after = writeJson(known); after != before) target.write(knownFile, after);
    keepOnlyGround(all);
    int id = released(target);
    manifest.manifestId = id;
    if (id == 0 || target.read(manifestName(id)) != writeJson(manifest) || !isGroundOf(id, all)) {
        manifest.manifestId = id = idAfter(id, now);
        if (!all.empty()) keepGround(id, all);
        target.write(manifestName(id), writeJson(manifest));
        target.write(releaseFile, std::to_string(id));
    }
    return id;
}

}
