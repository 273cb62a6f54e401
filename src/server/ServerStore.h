#pragma once
#include <optional>

#include "engine/files/Database.h"
#include "engine/time/Time.h"
#include "server/ServerState.h"

namespace Game {

// Stores all states, in a database in one folder or only in this process. All changes of one call are saved together
// and written to disk at once. So a restarted server has a consistent state, with everything that clients have been
// told.
//
// Beside the database lie its copies of the last days. If it is damaged or lost, the latest intact copy replaces it.
class ServerStore {
public:
    explicit ServerStore(std::optional<Folder> folder);  // none: the state ends with the process
    ~ServerStore();

    void save();     // Throws FileError or JsonError; then nothing is saved
    void restore();  // undoes all changes since then

    std::vector<std::string> ownersBelow(std::string_view place);  // "Ada" and "Bob" for "players/"
    // Called in each step of the server. It copies a part of the database for today's copy, and tidies up when nobody
    // is waiting.
    void rest(Instant now);

private:
    friend class ServerState;
    struct Touched {
        ServerState* state;
        ServerState::Record* record;
    };
    struct Saved {
        std::string key, text;
    };
    std::string read(const std::string& owner, const std::string& key);  // empty if there is none
    std::vector<Saved> readAll(const std::string& owner, const std::string& prefix);
    std::vector<std::string> keys(const std::string& owner);
    // Replaces a damaged record by the latest readable text from the copies, and returns that. Empty if there is none.
    std::string replaceDamaged(const std::string& owner, const std::string& key,
                               const std::function<bool(const std::string& text)>& isReadable);

    void keepCopies(Instant now);
    void forgetVainNames();
    bool openSound();
    void takeLatestCopy();
    void makeTables();
    std::vector<std::string> copies() const;  // the latest copy first

    std::optional<Folder> folder;
    std::optional<Database> database;
    std::optional<Database::Copy> copy;  // the copy that is being made
    std::optional<Instant> untidySince;  // the first step after the last save
    bool savedSinceStep = false;
    std::chrono::sys_days lookedForCopy{};
    std::vector<Touched> touched;
    std::vector<std::pair<ServerState*, std::string>> askedInVain;  // names asked for in this call that have no record
};

}
