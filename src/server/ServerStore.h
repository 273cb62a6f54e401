#pragma once
#include <optional>

#include "engine/files/Database.h"
#include "engine/time/Time.h"
#include "server/ServerState.h"

namespace Game {

// Where all states lie: a database in one folder, or this process alone. What one call changed is saved together and
// flushed, so that a server wakes up with a state that was true, and that holds all that anybody was told.
//
// Beside the database lie its copies of the last days. When it is damaged or lost, the latest sound one takes its
// place.
class ServerStore {
public:
    explicit ServerStore(std::optional<Folder> folder);  // none: nothing outlives the process
    ~ServerStore();

    void save();     // Throws FileError or JsonError, and has saved nothing then
    void restore();  // all that has changed since

    std::vector<std::string> ownersBelow(std::string_view place);  // "Ada" and "Bob" for "players/"
    // For each step of the server: makes a part of today's copy, and tidies up as soon as nobody waits.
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
    std::string read(const std::string& owner, const std::string& key);  // empty without one
    std::vector<Saved> readAll(const std::string& owner, const std::string& prefix);
    std::vector<std::string> keys(const std::string& owner);
    // Gives the latest text among the copies that can be read; empty without one.
    std::string replaceDamaged(const std::string& owner, const std::string& key,
                               const std::function<bool(const std::string& text)>& isReadable);

    void keepCopies(Instant now);
    void forgetVainNames();
    bool openSound();
    void takeLatestCopy();
    void makeTables();
    std::vector<std::string> copies() const;  // the latest first

    std::optional<Folder> folder;
    std::optional<Database> database;
    std::optional<Database::Copy> copy;  // being made
    std::optional<Instant> untidySince;  // from the first step behind what was saved last
    bool savedSinceStep = false;
    std::chrono::sys_days lookedForCopy{};
    std::vector<Touched> touched;
    std::vector<std::pair<ServerState*, std::string>> askedInVain;  // names in the present call that nothing is kept of
};

}
