/*
 * Keeps one game data document in use for the whole game. A request reads the hash of the stored
 * copy, asks the server through fetch whether it is current, and takes either the newer document
 * or the copy on disk. Both paths end in receive(), which prepares the document, makes it current
 * and publishes it. Loading and saving run in the background on copies of GameDataFiles that share
 * one mutex, so a save and a removal cannot mix. Without a usable copy the whole document is
 * requested.
 */
#include "models/GameDataService.h"

#include "core/Failures.h"
#include "core/services/ServiceLocator.h"
#include "core/tasks/ZipUtils.h"
#include "core/time/TimingManager.h"
#include "engine/async/Background.h"
#include "engine/describe/Fields.h"
#include "engine/log/Log.h"
#include "models/GlobalGameData.h"
#include "models/UserSummary.h"

namespace Game {

namespace {

// What the small file holds. The format version stands beside the hash, so a build with another
// format does not offer the hash to the server.
struct CachedInfo {
    std::string shaHash, clientVersion;
    static void describe(Fields<CachedInfo>& f) {
        f("shaHash", &CachedInfo::shaHash), f("clientVersion", &CachedInfo::clientVersion);
    }
};

}

// The text is parsed before it is moved into the shared string, so the document and its text come
// from the same input.
SentGameData SentGameData::read(std::string text) {
    auto gameData = std::make_shared<GlobalGameData>();
    readJsonInto(*gameData, text);
    return {std::move(gameData), std::make_shared<const std::string>(std::move(text))};
}

void GameDataFiles::save(const SentGameData& sent) const {
    // Zipping comes before the lock and before any file is touched. If it throws, the stored pair
    // stays as it was.
    std::string bytes = ZipUtils::zipStringToBytes(*sent.text);
    std::lock_guard lock(*saving);
    // The hash goes first and returns last. If the process ends in between, there is at most a
    // document without a hash; loadHash() then gives none and the server sends everything.
    folder.remove(hashFile);
    folder.write(dataFile, bytes);
    folder.write(hashFile, writeJson(CachedInfo{sent.gameData->shaHash, std::string(clientVersion)}));
}

std::shared_ptr<GlobalGameData> GameDataFiles::load() const {
    auto bytes = folder.read(dataFile);
    if (!bytes) return nullptr;
    return SentGameData::read(ZipUtils::unzipBytesToString(*bytes)).gameData;
}

std::optional<std::string> GameDataFiles::loadHash() const {
    auto text = folder.read(hashFile);
    if (!text) return std::nullopt;
    try {
        auto info = readJson<CachedInfo>(*text);
        // A file written by "4.07.04" gives no hash to a build of "4.07.05", even if the hash
        // itself is still right. An empty hash counts as none too.
        return info.clientVersion == clientVersion && !info.shaHash.empty() ? std::optional(info.shaHash)
                                                                            : std::nullopt;
    } catch (const JsonError&) {
        return std::nullopt;
    }
}

void GameDataFiles::remove() const {
    std::lock_guard lock(*saving);
    // The hash goes first, as in save(): a hash without its document would make the server answer
    // that nothing is newer.
    folder.remove(hashFile);
    folder.remove(dataFile);
}

GameDataService::GameDataService(Fetch fetch) : fetch(std::move(fetch)), files(World::current().part<DataFolder>()) {}

Promise<GameData> GameDataService::getGlobalGameData(bool forceRefresh) {
    // A document in memory is enough unless the caller insists; then neither the files nor the
    // server are asked.
    if (!forceRefresh && current) return Promise<GameData>::resolved(current);
    TimingManager::split("getGlobalGameData - start");
    return inBackground(World::current(), [files = files] { return files.loadHash(); })
        .then(this,
              [this](const std::optional<std::string>& hash) {
                  TimingManager::split("getGlobalGameData - after loadGameDataShaHashFromFile");
                  return fetch(hash);
              })
        .then(
            this,
            [this](const SentGameData& newer) {
                // No document means that the hash which was sent is still current, so the copy on
                // disk is the right one.
                if (!newer.gameData) return useStoredCopy();
                TimingManager::split("getGlobalGameData - after fetching and deserializing GlobalGameData from server");
                // The server's text is stored, not the object, so the course names that receive()
                // changes do not get into the file.
                save(newer);
                return Promise<GameData>::resolved(receive(newer.gameData));
            })
        .catchError(this, [](const Failure& failure) {
            logError("GameDataService: Exception getting global game data ex: " + failure.message());
            // All failures are logged and passed on to the caller, but these two kinds are not
            // reported.
            if (!failure.as<NonFatalException>() && !failure.as<RequestFailure>()) reportFailure(failure);
            return Promise<GameData>::rejected(failure);
        });
}

// Used when the server says that the stored copy is current. If the copy cannot be read, the whole document is
// requested.
Promise<GameData> GameDataService::useStoredCopy() {
    TimingManager::split("getGlobalGameData - after fetching and receiving no GlobalGameData from server");
    return inBackground(World::current(), [files = files] { return files.load(); })
        .catchError(this,
                    [](const Failure& failure) {
                        // A copy that cannot be read becomes null here, so the next step treats it
                        // like a file that does not exist.
                        reportFailure(failure);
                        return std::shared_ptr<GlobalGameData>();
                    })
        .then(this, [this](const std::shared_ptr<GlobalGameData>& stored) {
            if (stored) {
                TimingManager::split("getGlobalGameData - loaded and using cached GlobalGameData");
                return Promise<GameData>::resolved(receive(stored));
            }
            TimingManager::split(
                "getGlobalGameData - failed to load cached GlobalGameData so will fetch from server - 2");
            // Without a hash the server has to send the whole document. If it sends none even now,
            // there is nothing left to fall back on, hence the exception.
            return fetch(std::nullopt).then(this, [this](const SentGameData& whole) {
                if (!whole.gameData)
                    throw std::runtime_error(
                        "Received null game data from server even though sent null shaHash. shouldn't get here");
                TimingManager::split(
                    "getGlobalGameData - after fetching and deserializing GlobalGameData received from server - 2");
                save(whole);
                return receive(whole.gameData);
            });
        });
}

GameData GameDataService::receive(std::shared_ptr<GlobalGameData> gameData) {
    auto& unlimited = World::current().part<UnlimitedBalls>().ids;
    // Filled only while it is empty, so a refresh does not enter the same balls a second time.
    if (unlimited.empty())
        for (auto& [id, ball] : gameData->ballProgressionConfig)
            if (ball->refillType == RefillType::unlimited && !ball->metadata.hidden) unlimited.push_back(ball->ballId);
    // Must come before publishing: from then on others hold the document as const and expect the
    // final names.
    nameCourses(*gameData);
    current = std::move(gameData);
    // The publisher passes on `current`, so that has to be set first.
    updated.publishState();
    TimingManager::split("getGlobalGameData - after getGlobalGameData all doneGettingGlobalGameData");
    return current;
}

void GameDataService::save(const SentGameData& sent) {
    // The task owns copies of the pointers, which keep the text alive. A failed save is only
    // reported; the document in use is not affected.
    inBackground(World::current(), [files = files, sent] { files.save(sent); }).catchError(this, reportFailure);
}

void GameDataService::deletePersistedGameData() {
    try {
        files.remove();
    } catch (const std::exception& error) {
        logError(std::string("error deleting game data files ex: ") + error.what());
    }
}

std::shared_ptr<const CourseConfigItem> courseOfAsset(const std::string& asset) {
    const auto* service = serviceIfAny<GameDataServiceApi>();
    const auto gameData = service ? service->getCachedGlobalGameData() : nullptr;
    return gameData ? courseOfAsset(*gameData, asset) : nullptr;
}

}
