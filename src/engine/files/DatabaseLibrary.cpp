/*
 * Runs the Database on SQLite. Opening sets up the journal, and run then prepares each statement
 * once, keeps it by its SQL, and gives back all rows as text. transact wraps run calls in one
 * transaction, while Copy moves pages into a second connection step by step. Result codes pass
 * through check, which turns failures into exceptions, except where a failure is left aside on
 * purpose.
 */
#include <fcntl.h>
#include <sqlite3.h>
#include <unistd.h>

#include "engine/files/Database.h"

namespace engine {

static void check(sqlite3* connection, int code) {
    if (code == SQLITE_OK || code == SQLITE_ROW || code == SQLITE_DONE) return;
    const std::string what = std::string("the database fails: ") + (connection ? sqlite3_errmsg(connection) : "");
    // The low byte is the primary code, also of an extended one: 266, a failed read, gives 10,
    // SQLITE_IOERR.
    const int kind = code & 0xff;
    const std::error_code reason = make_error_code(kind == SQLITE_FULL   ? std::errc::no_space_on_device
                                                   : kind == SQLITE_BUSY ? std::errc::device_or_resource_busy
                                                                         : std::errc::io_error);
    if (kind == SQLITE_CORRUPT || kind == SQLITE_NOTADB) throw DatabaseDamaged(what, reason);
    throw FileError(what, reason);
}

// SQLite refuses to close a connection that still has statements. Database declares its statements
// after the connection, so they are destroyed first; keep that order.
void Database::End::operator()(sqlite3* connection) const { sqlite3_close(connection); }
void Database::End::operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }

static Database::Connection open(const std::filesystem::path& file) {
    // SQLite makes files that only their owner may write. As with any other file, that is for the umask to say; the
    // journals take it from the database.
    if (const int made = file.empty() ? -1 : ::open(file.c_str(), O_CREAT | O_EXCL | O_CLOEXEC, 0666); made >= 0)
        ::close(made);
    sqlite3* opened = nullptr;
    const int code = sqlite3_open(file.empty() ? ":memory:" : file.c_str(), &opened);
    // Owned before the check, so that a throw closes it.
    Database::Connection connection(opened);  // there is one even when it fails
    check(opened, code);
    return connection;
}

Database::Database(const std::filesystem::path& file) : connection(open(file)) {
    // Comes before WAL mode, so that SQLite keeps the journal's index in its own memory instead of
    // a shared file. FULL then flushes the journal at each commit; with NORMAL, a power cut could
    // undo the latest ones.
    run("PRAGMA locking_mode = EXCLUSIVE");
    run("PRAGMA journal_mode = WAL");
    run("PRAGMA synchronous = FULL");
}

std::vector<Database::Row> Database::run(std::string_view sql, std::initializer_list<std::string_view> values) {
    auto known = statements.find(sql);
    if (known == statements.end()) {
        sqlite3_stmt* made = nullptr;
        check(connection.get(), sqlite3_prepare_v3(connection.get(), sql.data(), int(sql.size()),
                                                   SQLITE_PREPARE_PERSISTENT, &made, nullptr));
        known = statements.emplace(sql, made).first;
    }
    // Resets on every way out, also a throw: a statement left halfway would keep its read
    // transaction open. The bindings go too, since they point into the caller's memory.
    struct Use {
        sqlite3_stmt* statement;
        ~Use() { sqlite3_reset(statement), sqlite3_clear_bindings(statement); }
    } use{known->second.get()};
    int place = 0;
    // Places count from 1. A null pointer would bind NULL instead of an empty text, hence the
    // replacement.
    for (std::string_view value : values)
        check(connection.get(), sqlite3_bind_text64(use.statement, ++place, value.data() ? value.data() : "",
                                                    value.size(), SQLITE_STATIC, SQLITE_UTF8));
    std::vector<Row> rows;
    int code;
    while ((code = sqlite3_step(use.statement)) == SQLITE_ROW) {
        Row& row = rows.emplace_back(sqlite3_column_count(use.statement));
        for (int i = 0; i < int(row.size()); ++i)
            if (auto* text = reinterpret_cast<const char*>(sqlite3_column_text(use.statement, i)))
                row[i].assign(text, sqlite3_column_bytes(use.statement, i));
    }
    check(connection.get(), code);
    return rows;
}

void Database::transact(const std::function<void()>& changes) {
    // Takes the right to write at once, not at the first change. It stands outside the try, as
    // there is nothing to roll back when it fails. Calls can't be nested: SQLite refuses a BEGIN
    // within a transaction.
    run("BEGIN IMMEDIATE");
    try {
        changes();
        run("COMMIT");
    } catch (...) {
        // After some errors, such as a full disk, SQLite may have rolled back by itself. The
        // result of ROLLBACK is ignored so that the first exception is the one that goes on.
        if (!sqlite3_get_autocommit(connection.get()))
            sqlite3_exec(connection.get(), "ROLLBACK", nullptr, nullptr, nullptr);
        throw;
    }
}

void Database::tidyUp() {
    // Passive: moves what it can without waiting for anyone.
    check(connection.get(),
          sqlite3_wal_checkpoint_v2(connection.get(), nullptr, SQLITE_CHECKPOINT_PASSIVE, nullptr, nullptr));
}

bool Database::isSound() {
    try {
        // Stops at the first problem; a sound file gives the single row "ok". Failures other than
        // damage still throw.
        return run("PRAGMA integrity_check(1)") == std::vector<Row>{{"ok"}};
    } catch (const DatabaseDamaged&) {
        return false;
    }
}

// No journal: until it is whole, nobody needs the copy.
Database::Copy::Copy(Database& from, const std::filesystem::path& to) : target(open(to)) {
    sqlite3_exec(target.get(), "PRAGMA journal_mode = OFF; PRAGMA synchronous = OFF", nullptr, nullptr, nullptr);
    work = sqlite3_backup_init(target.get(), "main", from.connection.get(), "main");
    if (!work) check(target.get(), sqlite3_errcode(target.get()));
}

// Ends an unfinished backup before target closes; after a finished one work is null, which SQLite
// ignores.
Database::Copy::~Copy() { sqlite3_backup_finish(work); }

bool Database::Copy::goOn(int pages) {
    const int code = sqlite3_backup_step(work, pages);
    // SQLITE_OK means that pages are left, and passes the check; a busy or failing database
    // throws.
    if (code != SQLITE_DONE) return check(target.get(), code), false;
    // Cleared first, so that the destructor doesn't finish it again, even if the check throws.
    // After true, goOn must not be called again.
    check(target.get(), sqlite3_backup_finish(std::exchange(work, nullptr)));
    return true;
}

}
