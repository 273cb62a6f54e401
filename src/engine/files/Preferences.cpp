#include "engine/files/Preferences.h"

#include "engine/async/Background.h"
#include "engine/files/Folder.h"
#include "engine/files/FolderLock.h"
#include "engine/log/Log.h"
#include "engine/world/World.h"

namespace engine {

namespace {

constexpr std::string_view preferencesFile = "preferences.json", credentialsFile = "credentials/store.json";

// A damaged file counts as none: the player starts anew instead of never again.
Json::Object readValues(World& world, std::string_view file) {
    auto text = world.part<DataFolder>().read(file);
    if (!text) return {};
    try {
        Json document = readJson(*text);
        if (Json::Object* values = document.as<Json::Object>()) return std::move(*values);
    } catch (const JsonError&) {
    }
    logWarning("unreadable: " + std::string(file));
    return {};
}

void writeValues(World& world, std::string_view file, const Json::Object& values, Folder::Flush flush) {
    try {
        world.part<DataFolder>().write(file, writeJson(Json(values)), flush);
    } catch (const FileError& error) {
        logError(error.what());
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
    writeValues(world, preferencesFile, values, Folder::Flush::Later);
    // In the middle of a game nothing waits for the disk.
    inBackground(world, [folder = Folder(world.part<DataFolder>())] { folder.flush(preferencesFile); });
}

CredentialStore::CredentialStore(World& world) : world(world), values(readValues(world, credentialsFile)) {}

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

// The folder is closed to others before the first secret is in it.
static std::filesystem::path closedFolder(World& world) {
    std::filesystem::path folder = world.part<DataFolder>().at(credentialsFile).parent_path();
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    std::filesystem::permissions(folder, std::filesystem::perms::owner_all, error);
    if (error) logError("credentials are not kept: " + error.message());
    return error ? std::filesystem::path() : folder;
}

std::string CredentialStore::getOrSet(const std::string& key, std::string value) {
    const FolderLock lock(closedFolder(world));
    for (auto& [name, stored] : readValues(world, credentialsFile))
        if (!values.contains(name)) values[name] = stored;
    if (get(key).empty()) set(key, std::move(value));
    return get(key);
}

void CredentialStore::save() const {
    if (closedFolder(world).empty()) return;
    writeValues(world, credentialsFile, values, Folder::Flush::First);
    // With the name of a new file: a guest has nothing else to come back with.
    world.part<DataFolder>().flush(credentialsFile.substr(0, credentialsFile.find('/')));
}

}
