/*
 * Keeps two sets of values as JSON in the data folder. `Preferences` reads one file at the start
 * and writes it when `save` is called. `CredentialStore` writes at each change, to two folders,
 * with a count that grows by one per save. At the start the readable copy with the higher count
 * wins and fills in for a copy that is missing or damaged. If a copy cannot be written, a routine
 * tries again later.
 */
#include "engine/files/Preferences.h"

#include "engine/async/Background.h"
#include "engine/async/Routine.h"
#include "engine/files/Folder.h"
#include "engine/log/Log.h"
#include "engine/world/World.h"

namespace engine {

namespace {

constexpr std::string_view preferencesFile = "preferences.json";
constexpr std::string_view credentialFolders[] = {"credentials", "credentials-copy"}, credentialsFile = "store.json";
// This empty file lies beside them and says that there are some.
constexpr std::string_view rememberedFile = "credentials-remembered";
constexpr const char* savesKey = "saves";  // in both copies, to tell which is the newer one

// Text that is valid JSON but not an object, such as a list, gives nothing too, just like text
// that cannot be parsed.
std::optional<Json::Object> valuesIn(const std::string& text) {
    try {
        Json document = readJson(text);
        if (Json::Object* values = document.as<Json::Object>()) return std::move(*values);
    } catch (const JsonError&) {
    }
    return std::nullopt;
}

// A damaged file counts as none: the player starts anew instead of never again.
Json::Object readValues(World& world, std::string_view file) {
    const auto text = world.part<DataFolder>().read(file);
    // A missing file is an empty object and causes no warning; only text that cannot be used
    // leaves `values` unset.
    auto values = text ? valuesIn(*text) : Json::Object();
    if (!values) logWarning("unreadable: " + std::string(file));
    return values ? std::move(*values) : Json::Object();
}

bool writeValues(World& world, std::string_view file, const Json::Object& values, Folder::Flush flush) {
    try {
        world.part<DataFolder>().write(file, writeJson(Json(values)), flush);
        return true;
    } catch (const FileError& error) {
        logError(error.what());
        return false;
    }
}

}

Preferences::Preferences(World& world) : world(world), values(readValues(world, preferencesFile)) {}

std::string Preferences::text(const std::string& key, std::string fallback) const {
    const Json* value = values.get(key);
    return value ? value->asText(std::move(fallback)) : fallback;
}
int Preferences::number(const std::string& key, int fallback) const {
    const Json* value = values.get(key);
    return value ? int(value->asInt(fallback)) : fallback;
}
float Preferences::fraction(const std::string& key, float fallback) const {
    const Json* value = values.get(key);
    return value ? float(value->asDouble(fallback)) : fallback;
}
void Preferences::save() const {
    // Only the write happens here; the flush follows in the background. It gets a plain `Folder`,
    // a copy of the base alone, whose end does not remove a temporary folder as that of a
    // `DataFolder` would.
    writeValues(world, preferencesFile, values, Folder::Flush::Later);
    // In the middle of a game nothing waits for the disk.
    inBackground(world, [folder = Folder(world.part<DataFolder>())] { folder.flush(preferencesFile); });
}

// --- credentials

namespace {

std::string credentialsIn(std::string_view folder) { return std::string(folder) + "/" + std::string(credentialsFile); }

// The folder is closed to others before the first secret is in it.
std::filesystem::path closedFolder(World& world, std::string_view name) {
    std::filesystem::path folder = world.part<DataFolder>().at(name);
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    // This fails too if the folder could not be made, so one check of `error` covers both steps.
    // The empty path tells `writeCredentials` to write nothing, and a `FolderLock` on it holds no
    // lock.
    std::filesystem::permissions(folder, std::filesystem::perms::owner_all, error);
    if (error) logError("credentials are not kept: " + error.message());
    return error ? std::filesystem::path() : folder;
}

bool writeCredentials(World& world, std::string_view folder, const Json::Object& values) {
    if (closedFolder(world, folder).empty()) return false;
    const bool isWritten = writeValues(world, credentialsIn(folder), values, Folder::Flush::First);
    // `write` has flushed the content, but the rename is an entry of the folder and needs a flush
    // of its own.
    world.part<DataFolder>().flush(folder);  // with the name of a new file
    return isWritten;
}

// A full disk has room again some time. Players who go on until then must find their account at the next start.
struct LateSave {
    static constexpr Seconds delay = 10s;
    explicit LateSave(World& world) : routines(world) {}
    // At most one repeat is under way; `save` sets this and the repeat clears it.
    bool isWaiting = false;
    RoutineList routines;
};
// `save` is taken by value, so the coroutine keeps its own copy through the wait.
Routine saveLater(std::function<void()> save) {
    co_await waitReal(LateSave::delay);
    save();
}

struct Credentials {
    std::optional<Json::Object> latest;       // none that can be read
    std::vector<std::string_view> missingIn;  // folders
    bool isDamaged = false;                   // one of them, which lies aside now
    // A copy without a count is 0 and loses to one that has been counted.
    std::int64_t saves() const {
        const Json* count = latest ? latest->get(savesKey) : nullptr;
        return count ? count->asInt() : 0;
    }
};

void putAside(const Folder& data, const std::string& file) {
    std::string aside;
    // Looks for the first free name: ".damaged-1", then ".damaged-2" if that is there. `move`
    // would replace an earlier damaged file, which may be the last trace of an account.
    for (int number = 1; aside.empty() || data.exists(aside); ++number)
        aside = file + ".damaged-" + std::to_string(number);
    logError("unreadable: " + file + ", it lies in " + aside + " now");
    try {
        data.move(file, aside);
    } catch (const std::exception& error) {
        logError(error.what());
    }
}

Credentials readCredentials(World& world) {
    const Folder& data = world.part<DataFolder>();
    Credentials found;
    for (std::string_view folder : credentialFolders) {
        const std::string file = credentialsIn(folder);
        const auto text = data.read(file);
        Credentials here;
        if (text) here.latest = valuesIn(*text);
        // Moved away before anything is written, or the repaired copy would replace the damaged
        // one. Its folder then counts as missing below.
        if (text && !here.latest) putAside(data, file), found.isDamaged = true;
        if (!here.latest) found.missingIn.push_back(folder);
        // With counts 7 and 8 the second copy wins; with equal counts the first one stays. The
        // count is compared before the values are moved out.
        if (here.latest && (!found.latest || here.saves() > found.saves())) found.latest = std::move(here.latest);
    }
    return found;
}

}

CredentialStore::CredentialStore(World& world) : world(world) {
    Credentials found = readCredentials(world);
    // On a first start there is neither a damaged file nor the remembered mark, so nothing counts
    // as lost. The mark alone, without a copy, means that there were credentials once.
    isLost = !found.latest && (found.isDamaged || world.part<DataFolder>().exists(rememberedFile));
    if (!found.latest) return;
    // Written while the count is still among the values, so the restored copy is as new as its
    // source.
    for (std::string_view folder : found.missingIn) writeCredentials(world, folder, *found.latest);
    saves = found.saves();
    values = std::move(*found.latest);
    // The count must not show up as a credential; `save` adds it again to what it writes.
    values.erase(savesKey);
}

std::string CredentialStore::get(const std::string& key) const {
    const Json* value = values.get(key);
    return value ? value->asText() : std::string();
}
void CredentialStore::set(const std::string& key, std::string value) {
    values[key] = std::move(value);
    save();
}
void CredentialStore::remove(const std::string& key) {
    if (values.erase(key)) save();
}

std::string CredentialStore::getOrSet(const std::string& key, std::string value) {
    // Held until the return, so a second process waits here and then reads what the first one has
    // written. The lock is on the first folder only, but guards both.
    const FolderLock lock(closedFolder(world, credentialFolders[0]));
    const Credentials stored = readCredentials(world);
    // The next save must count higher than what another process wrote, or its copy would seem
    // older at the next start.
    saves = std::max(saves, stored.saves());
    if (stored.latest)
        for (auto& [name, text] : *stored.latest)
            if (name != savesKey && !values.contains(name)) values[name] = text;
    // An empty value counts as none. `set` writes to disk while the lock is still held.
    if (get(key).empty()) set(key, std::move(value));
    return get(key);
}

void CredentialStore::save() {
    Json::Object document = values;
    // Both copies get the same count. If it goes from 4 to 5 and only one can be written, the next
    // start finds 5 and 4 and takes the 5.
    document[savesKey] = ++saves;
    std::size_t copies = 0;
    // The second folder is tried even if the first one failed.
    for (std::string_view folder : credentialFolders) copies += writeCredentials(world, folder, document);
    auto& late = world.part<LateSave>();
    // `exchange` runs only if a copy failed, and returns whether a repeat was waiting already.
    // Further changes meanwhile start no second one; the repeat writes the values as they are by
    // then.
    if (copies < std::size(credentialFolders) && !std::exchange(late.isWaiting, true))
        late.routines.start(saveLater([this, &late] {
            // Cleared before saving, so that a repeat that fails can start the next.
            late.isWaiting = false;
            save();
        }));
    if (copies == 0) return;  // nothing that could be lost
    try {
        const Folder& data = world.part<DataFolder>();
        if (!data.exists(rememberedFile)) data.write(rememberedFile, "");
    } catch (const FileError& error) {
        logError(error.what());
    }
}

}
