#pragma once
#include "core/events/EventHub.h"
#include "engine/files/Folder.h"
#include "models/GameDataServiceApi.h"

namespace Game {

// The game data document, as the server wrote it and as this build has read it. The text itself is stored, because a
// later build may read more of it although the version is the same.
struct SentGameData {
    std::shared_ptr<GlobalGameData> gameData;    // none if the client's version is current
    std::shared_ptr<const std::string> text;     // shared, because it has megabytes
    static SentGameData read(std::string text);  // throws JsonError
};

// The two files that store the last document: the document itself, and a small file that names its version. The second
// only exists while the two belong together, even if the process ends while they are being written.
class GameDataFiles {
public:
    static constexpr std::string_view dataFile = "GlobalGataData", hashFile = "GlobalGataData_shahash";
    static constexpr std::string_view clientVersion =
        "4.07.05";  // version of the document's format; copies of another version cannot be used

    explicit GameDataFiles(Folder folder) : folder(std::move(folder)) {}
    void save(const SentGameData& sent) const;     // throws FileError
    std::shared_ptr<GlobalGameData> load() const;  // none without a file; throws if it cannot be read
    std::optional<std::string> loadHash() const;   // none if the version differs or the file is unreadable
    void remove() const;

private:
    Folder folder;
    std::shared_ptr<std::mutex> saving = std::make_shared<std::mutex>();  // one save at a time
};

class GameDataService final : public Object, public GameDataServiceApi {
public:
    // Gives the newer document if the version with this hash is out of date, and none if it is current. Without a hash
    // it gives the whole document.
    using Fetch = std::function<Promise<SentGameData>(std::optional<std::string> shaHash)>;
    explicit GameDataService(Fetch fetch);

    Promise<GameData> getGlobalGameData(bool forceRefresh) override;
    GameData getCachedGlobalGameData() const override { return current; }
    void deletePersistedGameData() override;

private:
    Promise<GameData> useStoredCopy();
    GameData receive(std::shared_ptr<GlobalGameData> gameData);
    void save(const SentGameData& sent);

    Fetch fetch;
    GameDataFiles files;
    Published<GlobalGameDataEvent> updated{[this](auto& tell) { tell({.globalGameData = current}); }};
    GameData current;
};
}
