#pragma once
#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/describe/Enumeration.h"
#include "engine/describe/Fields.h"
#include "engine/describe/Json.h"

namespace Game {

using namespace engine;

// Everything that the server remembers of one owner: a player, or all players together. It stores any described
// records: one for each class, or many with names. Each change saves the whole record, so data in large numbers
// (replays, matches) should use named records.
class ServerState {
public:
    ServerState(class ServerStore& store, std::string owner);
    ServerState& operator=(ServerState&&) = delete;

    // Returns the record, or a new default one if it was never changed. The reference is only valid in the current
    // call, so ask again in the next one.
    template <class T>
    const T& get(std::string_view name = {}) {
        return *static_cast<const T*>(record<T>(name).value.get());
    }
    // The same, for changing the record. The change is saved when the call has succeeded, before anybody is told. If
    // the call fails, the change is undone.
    template <class T>
    T& change(std::string_view name = {}) {
        Record& found = record<T>(name);
        touch(found, Record::Fate::Changed);
        return *static_cast<T*>(found.value.get());
    }
    template <class T>
    void remove(std::string_view name = {}) {
        Record& found = find(keyOf<T>(), name);
        touch(found, Record::Fate::Removed);
        found.value = nullptr;
    }
    template <class T>
    bool has(std::string_view name = {}) {
        return find(keyOf<T>(), name).exists() && record<T>(name).exists();  // an unreadable record counts as missing
    }
    // The names of all existing records of a class, in no particular order. The first call reads them all.
    template <class T>
    std::vector<std::string> names() {
        return namesOf(keyOf<T>());
    }
    bool isEmpty() const;  // true if nothing is remembered
    void clear();          // removes all records of all pages

private:
    friend class ServerStore;
    struct Record {
        enum class Fate { Kept, Changed, Removed };
        bool exists() const { return fate == Fate::Kept ? !text.empty() : fate == Fate::Changed; }

        std::string_view key;
        std::string text;             // the saved text; empty: not saved
        std::shared_ptr<void> value;  // null until it is needed
        std::string (*write)(const void* value) = nullptr;
        Fate fate = Fate::Kept;  // in the current call
        std::string nextText;    // while it is being saved
    };

    template <class T>
    static const std::string& keyOf() {
        static const std::string key = claimName(typeName<T>(), typeid(T));
        return key;
    }
    // Throws std::logic_error if another class has the same name, because two pages would then read each other's
    // records.
    static std::string claimName(std::string_view name, const std::type_info& type);

    template <class T>
    Record& record(std::string_view name) {
        Record& found = find(keyOf<T>(), name);
        if (found.value) return found;
        read(found, [](const std::string& text) -> std::shared_ptr<void> {
            auto value = std::make_shared<T>();
            if (!text.empty()) readJsonInto(*value, text);
            return value;
        });
        found.write = [](const void* value) { return writeJson(*static_cast<const T*>(value)); };
        return found;
    }
    // If the record is unreadable, it is put aside and replaced by an earlier copy.
    void read(Record& record, std::shared_ptr<void> (*valueOf)(const std::string& text));
    Record& add(const std::string& key, std::string text);
    Record& find(const std::string& key, std::string_view name);
    void touch(Record& record, Record::Fate fate);
    std::vector<std::string> namesOf(const std::string& key);

    ServerStore& store;
    const std::string owner;                // "players/Ada"
    std::map<std::string, Record> records;  // "Purse", "Replay/17"
    std::set<std::string> listed;           // classes whose names have been read
};

}
