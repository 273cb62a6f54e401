#pragma once
#include "core/events/Published.h"
#include "engine/files/Folder.h"
#include "models/GameDataServiceApi.h"

namespace Game {

// The document as the server wrote it, and as this build reads it. The text is what gets stored: a later build may know
// more of it, while the version stays the same.
struct SentGameData {
    std::shared_ptr<GlobalGameData> gameData;    // none when the version that was asked about is current
    std::shared_ptr<const std::string> text;     // megabytes that are never copied
    static SentGameData read(std::string text);  // throws JsonError
};

// The two files in which the last document lies: the document, and a small one that names its version. The second is
// there only while both fit together, whenever the process may end.
class GameDataFiles {
public:
    static constexpr std::string_view dataFile = "GlobalGataData", hashFile = "GlobalGataData_shahash";
    static constexpr std::string_view clientVersion =
        "4.07.05";  // of the document's format; another one makes the copy worthless

    explicit GameDataFiles(Folder folder) : folder(std::move(folder)) {}
    void save(const SentGameData& sent) const;     // throws FileError
    std::shared_ptr<GlobalGameData> load() const;  // none without a file; throws for one that cannot be read
    std::optional<std::string> loadHash() const;   // none for another version or an unreadable file
    void remove() const;

private:
    Folder folder;
    std::shared_ptr<std::mutex> saving = std::make_shared<std::mutex>();  // one save at a time
};

class GameDataService final : public Object, public GameDataServiceApi {
public:
    // Gives the document that follows the version of this hash, or none when that is current. Without a hash, the
    // whole.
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
