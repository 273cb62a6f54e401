/*
 * Turns a folder of JSON files into single records, each passed on as owner, key and text. It
 * first completes a set of file changes that was broken off, then lists the files, and derives
 * owner and key from each path. A file directly named after its owner holds many records, and a
 * deeper one holds a single record. Moving the files aside is a separate call, so that the caller
 * can first store what it was told.
 */
#include "server/ServerStateFiles.h"

#include <charconv>

#include "engine/describe/Fields.h"
#include "engine/describe/Json.h"
#include "engine/log/Log.h"

namespace Game {

using namespace engine;
namespace fs = std::filesystem;

namespace {

constexpr std::string_view ending = ".json", unfinished = ".new";

// A file that lists the changes to several files that belong together. If it exists, these changes count.
constexpr std::string_view changesFile = "changes";
struct FileChanges {
    std::vector<std::string> written, removed;
    static void describe(Fields<FileChanges>& f) {
        f("written", &FileChanges::written);
        f("removed", &FileChanges::removed);
    }
};

// The file "left%2fright" holds the record "left/right".
std::string nameOfFile(std::string_view file) {
    std::string name;
    for (std::size_t i = 0; i < file.size(); ++i) {
        unsigned char code = 0;
        // Both characters after the percent sign must be hexadecimal digits. "%2f" becomes a
        // slash, while "%2g" or a "%2" at the end stays as it is.
        bool isCode = file[i] == '%' && i + 2 < file.size() &&
                      std::from_chars(&file[i + 1], &file[i + 1] + 2, code, 16).ptr == &file[i + 1] + 2;
        name += isCode ? char(code) : file[i];
        if (isCode) i += 2;
    }
    return name;
}

// A power failure may have emptied this file. In that case the other files stay as they are.
void finishChanges(const Folder& folder) {
    auto text = folder.read(changesFile);
    if (!text) return;
    try {
        auto changes = readJson<FileChanges>(*text);
        // If the unfinished file is gone, it was already moved in an earlier attempt, so going
        // through the list again does no harm.
        for (auto& file : changes.written)
            if (std::string made = file + std::string(unfinished); folder.exists(made)) folder.move(made, file);
        for (auto& file : changes.removed) folder.remove(file);
    } catch (const JsonError& error) {
        logError(std::string("the server's latest change is lost: ") + error.what());
    }
    // The list is removed last. If the process ends before this, the next start goes through it
    // again.
    folder.remove(changesFile);
}

std::vector<fs::path> stateFiles(const Folder& folder) {
    std::vector<fs::path> files;
    if (folder.exists("shared.json")) files.push_back("shared.json");
    for (const char* place : {"players", "shared"})
        if (folder.exists(place))
            for (auto& each : fs::recursive_directory_iterator(folder.at(place)))
                if (each.is_regular_file() && each.path().extension() == ending)
                    files.push_back(each.path().lexically_relative(folder.at("")));
    return files;
}

}

void readStateFiles(const Folder& folder,
                    const std::function<void(const std::string&, const std::string&, const std::string&)>& tell) {
    finishChanges(folder);
    for (const fs::path& file : stateFiles(folder)) {
        std::vector<std::string> names;  // "players", "Ada", "Pocket", "left"
        // The path is split before its parts are decoded, so a slash that was encoded in a name
        // does not start a new part.
        const fs::path place = fs::path(file).replace_extension();
        for (auto& part : place) names.push_back(nameOfFile(part.string()));
        std::string owner = names[0];
        names.erase(names.begin());
        // A player's owner name takes two parts: "players/Ada/Pocket/left.json" gives the owner
        // "players/Ada" and the key "Pocket/left". For "shared/Pocket/left.json" the owner is just
        // "shared".
        if (owner == "players" && !names.empty()) {
            owner += "/" + names[0];
            names.erase(names.begin());
        }
        const std::string text = folder.read(file.string()).value_or("");
        if (!names.empty()) {  // a large record, or one with a name
            const std::string key = names.size() == 1 ? names[0] : names[0] + "/" + names[1];
            if (!text.empty()) tell(owner, key, text);
            continue;
        }
        try {  // all other records of this owner
            // The whole file is parsed before the first record is told, so an unreadable file
            // contributes none of its records.
            for (auto& [key, record] : readJson<OrderedMap<std::string, JsonText>>(text)) tell(owner, key, record.text);
        } catch (const JsonError& error) {
            logError("the server forgets " + owner + ", its file is unreadable: " + error.what());
        }
    }
}

void putStateFilesAside(const Folder& folder) {
    // Afterwards stateFiles() finds nothing here, so a later start does not import this old state
    // again.
    for (std::string place : {"players", "shared", "shared.json"})
        if (folder.exists(place)) folder.move(place, "before/" + place);
}

}
