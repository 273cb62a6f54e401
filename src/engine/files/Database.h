#pragma once
#include "engine/files/Folder.h"

struct sqlite3;
struct sqlite3_backup;
struct sqlite3_stmt;

namespace engine {

// What was read is no database, or one that something else has written into.
struct DatabaseDamaged : FileError {
    using FileError::FileError;
};

// Tables in one file, read and changed with SQL. What was committed is on the disk, also after a power cut. Nobody else
// can open the file meanwhile. For one thread at a time. Every call throws FileError when the disk fails or is full, or
// the file is in use elsewhere.
class Database {
    struct End {
        void operator()(sqlite3* connection) const;
        void operator()(sqlite3_stmt* statement) const;
    };

public:
    using Connection = std::unique_ptr<sqlite3, End>;
    explicit Database(const std::filesystem::path& file);  // made if need be; an empty path: in memory
    Database& operator=(Database&&) = delete;

    using Row = std::vector<std::string>;
    // One statement, with a value for each "?" in it. Outside of a transaction it is one by itself.
    std::vector<Row> run(std::string_view sql, std::initializer_list<std::string_view> values = {});
    void transact(const std::function<void()>& changes);  // whole, or not at all when it throws
    // Moves what was committed from the journal into the file itself: some ms, which the next commits need not wait
    // for.
    void tidyUp();
    bool isSound();  // reads everything, some 100 MB in 0.1 s

    // Makes a copy in another file, a part at a time, while the database is in use.
    class Copy {
    public:
        Copy(Database& from, const std::filesystem::path& to);
        Copy& operator=(Copy&&) = delete;
        ~Copy();
        bool goOn(int pages);  // of 4 KB; true once it is whole, though not yet flushed

    private:
        Connection target;
        sqlite3_backup* work = nullptr;
    };

private:
    Connection connection;
    std::map<std::string, std::unique_ptr<sqlite3_stmt, End>, std::less<>> statements;  // prepared, by their SQL
};

}
