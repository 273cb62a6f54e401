/*
 * Keeps the records of all owners in one SQLite table, and finds a usable database at the start:
 * the existing one, else the latest sound copy, else a new one filled from the older files. During
 * a call, states read through it and note what they touch. The call must then end with save(),
 * which writes all changes in one transaction, or restore(), which drops them. Between calls,
 * rest() makes the daily copy in small parts and tidies up the database.
 */
#include "server/ServerStore.h"

#include "engine/log/Log.h"
#include "engine/text/PlainText.h"
#include "server/ServerStateFiles.h"

namespace Game {

namespace {

constexpr std::string_view databaseFile = "state.sqlite", damagedFile = "state.damaged", nextFile = "state.next";
constexpr std::string_view endings[] = {"", "-wal", "-journal"};  // the latest changes lie in files beside it
constexpr std::string_view copiesFolder = "copies", copyEnding = ".sqlite", unfinishedCopy = "unfinished";
constexpr std::size_t copiesKept = 7;  // one for each day
constexpr int pagesAStep = 64;         // copying them takes well under a millisecond
constexpr Duration quietTime = 1s;     // time without changes before the database is tidied up

std::string joined(std::string_view a, std::string_view b) { return std::string(a).append(b); }
std::string copyPath(std::string_view name) { return joined(copiesFolder, "/").append(name); }

// The first text that is sorted behind all texts with this prefix.
std::string behind(std::string prefix) {
    // For "players/" this is "players0", because '0' follows '/' in ASCII. The prefix must not be
    // empty, as its last character is raised.
    ++prefix.back();
    return prefix;
}

constexpr std::string_view selectText = "SELECT text FROM records WHERE owner = ? AND record = ?",
                           putRecord =
                               "INSERT INTO records VALUES (?, ?, ?) "
                               "ON CONFLICT (owner, record) DO UPDATE SET text = excluded.text",
                           deleteRecord = "DELETE FROM records WHERE owner = ? AND record = ?";

}

ServerStore::ServerStore(std::optional<Folder> wanted) : folder(std::move(wanted)) {
    if (!folder) {
        database.emplace("");
        makeTables();
        return;
    }
    std::filesystem::create_directories(folder->at(""));
    if (openSound()) return;
    // openSound() can fail with the database still open, so it is closed before its files are
    // moved or replaced.
    database.reset();
    takeLatestCopy();
    if (openSound()) return;
    database.reset();
    database.emplace(folder->at(databaseFile));
    // Tables and imported records are committed together. If the import breaks off, there is no
    // records table, and the next start begins anew.
    database->transact([this] {
        makeTables();
        readStateFiles(*folder, [this](const std::string& owner, const std::string& key, const std::string& text) {
            database->run(putRecord, {owner, key, text});
        });
    });
    // Comes after the commit, so the files stay in place until the database holds their records.
    putStateFilesAside(*folder);
}
ServerStore::~ServerStore() = default;

void ServerStore::makeTables() {
    database->run("CREATE TABLE records (owner TEXT, record TEXT, text TEXT, PRIMARY KEY (owner, record))");
    database->run("CREATE TABLE damaged (owner TEXT, record TEXT, text TEXT)");  // keeps records that were unreadable
}

bool ServerStore::openSound() {
    if (!folder->exists(databaseFile)) return false;
    try {
        database.emplace(folder->at(databaseFile));
        if (!database->isSound()) return false;
        // A file without this table holds no state. It is closed and removed here, so
        // takeLatestCopy() does not treat it as damaged.
        if (!database->run("SELECT 1 FROM sqlite_schema WHERE name = 'records'").empty()) return true;
        database.reset();
        folder->remove(databaseFile);  // the first server ended before it had really begun
        return false;
    } catch (const DatabaseDamaged&) {
        return false;
    }
}

void ServerStore::takeLatestCopy() {
    const bool isDamaged = folder->sizeOf(databaseFile) > 0;
    // SQLite finds the files beside a database by its name. If they stayed, they would be taken
    // for those of the copy that gets this name next.
    for (std::string_view ending : endings) {
        const std::string file = joined(databaseFile, ending), aside = joined(damagedFile, ending);
        if (!folder->exists(file)) continue;
        if (isDamaged)
            folder->remove(aside), folder->move(file, aside);
        else
            folder->remove(file);
    }
    if (isDamaged) logError("the server's state is damaged and lies in " + std::string(damagedFile) + " now");
    for (auto& name : copies()) {
        folder->remove(nextFile);  // another account's can be written, but not be given the copy's permissions
        // The check runs on a duplicate, so the kept copy remains as it is, whatever opening it
        // does to the file.
        std::filesystem::copy_file(folder->at(copyPath(name)), folder->at(nextFile));
        try {
            if (!Database(folder->at(nextFile)).isSound()) continue;
        } catch (const DatabaseDamaged&) {
            continue;
        }
        // Flushed before it gets the real name, so that after a power failure the name does not
        // stand for a file with missing contents.
        folder->flush(nextFile);
        folder->move(nextFile, databaseFile);
        return logError("the server goes on with the copy " + name + " of its state");
    }
}

std::vector<std::string> ServerStore::copies() const {
    std::vector<std::string> names = folder->inside(copiesFolder).files();
    std::erase_if(names, [](auto& name) { return !name.ends_with(copyEnding); });
    // The names start with a number of six digits, so the reverse of ascending order puts the
    // latest first. This relies on files() listing them in ascending order.
    std::ranges::reverse(names);
    return names;
}

void ServerStore::rest(Instant now) {
    keepCopies(now);
    if (!folder) return;
    // Each save starts the quiet time anew, counted from the next step. With saves noticed at 10.0
    // and 10.6 seconds, the database is tidied up in the first step from 11.6 on.
    if (std::exchange(savedSinceStep, false)) untidySince = now;
    // If the clock was set back, now lies before untidySince. It then tidies up at once and does
    // not wait for the clock to catch up.
    if (!untidySince || (now >= *untidySince && now < *untidySince + quietTime)) return;
    // Reset before the attempt, so a failure is not repeated in every step but only after another
    // save.
    untidySince.reset();
    try {
        database->tidyUp();
    } catch (const FileError& error) {
        logError(std::string("the server's state stays in its journal: ") + error.what());
    }
}

// The copies are also numbered. By the date alone, a clock that was wrong for a day could decide for a long time which
// copy is the latest.
void ServerStore::keepCopies(Instant now) {
    const auto today = std::chrono::floor<std::chrono::days>(now);
    // Looks for today's copy once a day, but comes through here in each step while a copy is being
    // made.
    if (!folder || (!copy && today == lookedForCopy)) return;
    const std::string ending = " " + toText(LocalDate(today)) + std::string(copyEnding);
    const std::string unfinished = copyPath(unfinishedCopy);
    try {
        if (!copy) {
            // Set before anything can fail, so a failed copy is not begun again on the same day.
            lookedForCopy = today;
            const auto names = copies();
            // After a restart, today's copy may already exist. Only the end of the name is
            // compared, because the number before it differs.
            if (!names.empty() && names[0].ends_with(ending)) return;
            folder->remove(unfinished);
            std::filesystem::create_directories(folder->at(copiesFolder));
            copy.emplace(*database, folder->at(unfinished));
        }
        if (!copy->goOn(pagesAStep)) return;
        // The copy is closed before its file is flushed and renamed.
        copy.reset();
        auto names = copies();
        // atoi stops at the space behind the number: a latest name that starts with "000041 "
        // gives 42.
        const int number = names.empty() ? 1 : std::atoi(names[0].c_str()) + 1;
        folder->flush(unfinished);
        folder->move(unfinished, copyPath(formatted("%06d", number) + ending));
        // The list was read before the new copy got its name. Keeping its first six entries and
        // the new one makes seven, and the rest are removed.
        for (std::size_t i = copiesKept - 1; i < names.size(); ++i) folder->remove(copyPath(names[i]));
    } catch (const FileError& error) {
        copy.reset();
        logError(std::string("the server has no copy of today: ") + error.what());
    }
}

std::vector<std::string> ServerStore::ownersBelow(std::string_view place) {
    std::vector<std::string> names;
    for (auto& row : database->run("SELECT DISTINCT owner FROM records WHERE owner > ? AND owner < ?",
                                   {place, behind(std::string(place))}))
        names.push_back(row[0].substr(place.size()));
    return names;
}

std::string ServerStore::read(const std::string& owner, const std::string& key) {
    auto rows = database->run(selectText, {owner, key});
    return rows.empty() ? "" : std::move(rows[0][0]);
}

std::vector<ServerStore::Saved> ServerStore::readAll(const std::string& owner, const std::string& prefix) {
    std::vector<Saved> all;
    // Both bounds are exclusive: for "Replay/" this finds "Replay/17", but neither "Replay" nor
    // "Replays/1".
    for (auto& row : database->run("SELECT record, text FROM records WHERE owner = ? AND record > ? AND record < ?",
                                   {owner, prefix, behind(prefix)}))
        all.push_back({std::move(row[0]), std::move(row[1])});
    return all;
}

std::vector<std::string> ServerStore::keys(const std::string& owner) {
    std::vector<std::string> keys;
    for (auto& row : database->run("SELECT record FROM records WHERE owner = ?", {owner})) keys.push_back(row[0]);
    return keys;
}

std::string ServerStore::replaceDamaged(const std::string& owner, const std::string& key,
                                        const std::function<bool(const std::string& text)>& isReadable) {
    std::string earlier;
    if (folder)
        for (auto& name : copies()) try {
                auto rows = Database(folder->at(copyPath(name))).run(selectText, {owner, key});
                // A copy may be older than the record or hold the same damaged text, so the search
                // goes on to the next older one.
                if (rows.empty() || !isReadable(rows[0][0])) continue;
                earlier = std::move(rows[0][0]);
                logError("the server goes on with that of " + name);
                break;
            } catch (const DatabaseDamaged&) {
                // an older copy may be intact
            }
    // Committed at once and not with the call's other changes, so restore() does not bring the
    // damaged text back. The damaged text is kept in the other table before the record is replaced
    // or deleted.
    database->transact([&] {
        database->run("INSERT INTO damaged SELECT * FROM records WHERE owner = ? AND record = ?", {owner, key});
        if (earlier.empty())
            database->run(deleteRecord, {owner, key});
        else
            database->run(putRecord, {owner, key, earlier});
    });
    return earlier;
}

void ServerStore::save() {
    using Fate = ServerState::Record::Fate;
    bool isChanged = false;
    for (auto& [state, record] : touched) {
        // All texts are written before the database is touched, so a JsonError here leaves
        // everything as it was. An empty text stands for removal.
        record->nextText = record->fate == Fate::Changed ? record->write(record->value.get()) : "";
        isChanged |= record->nextText != record->text;
    }
    savedSinceStep |= isChanged;
    if (isChanged)
        database->transact([this] {
            for (auto& [state, record] : touched) {
                // A record that was asked for with change() but came out the same needs no write.
                if (record->nextText == record->text) continue;
                if (record->nextText.empty())
                    database->run(deleteRecord, {state->owner, record->key});
                else
                    database->run(putRecord, {state->owner, record->key, record->nextText});
            }
        });
    // Reached only after the commit. If the transaction throws, fates and list are still there for
    // restore(). Each record is in the list once, so erasing one here leaves no later entry
    // pointing to it.
    for (auto& [state, record] : touched) {
        record->text = std::move(record->nextText);
        record->fate = Fate::Kept;
        // Removes deleted records from memory too. Otherwise code that asks for all names would have to go over them,
        // such as a whole day's matches.
        if (record->text.empty()) state->records.erase(std::string(record->key));
    }
    touched.clear();
    forgetVainNames();
}

void ServerStore::restore() {
    for (auto& [state, record] : touched) {
        // The text still holds the saved state, so dropping the value is enough: the next access
        // reads it anew.
        record->value = nullptr;
        record->fate = ServerState::Record::Fate::Kept;
    }
    touched.clear();
    forgetVainNames();
}

// Removes records that do not exist from memory. Clients may ask for any name, and each would stay there.
void ServerStore::forgetVainNames() {
    // Looks records up by key, since save() may have erased some already. Fates must be settled
    // before this, because exists() depends on them: a name that was asked for in vain and then
    // saved stays.
    for (auto& [state, key] : std::exchange(askedInVain, {}))
        if (auto found = state->records.find(key); found != state->records.end() && !found->second.exists())
            state->records.erase(found);
}

}
