#pragma once
#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/describe/Fields.h"
#include "engine/describe/Json.h"
#include "engine/describe/TypeName.h"

namespace Game {

using namespace engine;

// What the server remembers of one owner: a player, or all players together. Any described records: of each class one,
// or many by name. A change costs what its record is long, so what comes in numbers (replays, matches) has names.
class ServerState {
public:
    ServerState(class ServerStore& store, std::string owner);
    ServerState(const ServerState&) = delete;

    // Default-made until somebody changes it. Good for the present call only: ask again in the next.
    template <class T>
    const T& get(std::string_view name = {}) {
        return *static_cast<const T*>(record<T>(name).value.get());
    }
    // Likewise. Saved when the call has succeeded, before anybody hears of it; when it fails, as it was before.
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
        return find(keyOf<T>(), name).exists() && record<T>(name).exists();  // one that is unreadable is none
    }
    // Of those that exist; in no order that means anything. The first call reads them all.
    template <class T>
    std::vector<std::string> names() {
        return namesOf(keyOf<T>());
    }
    bool isEmpty() const;  // nothing at all is remembered
    void clear();          // all records of all pages

private:
    friend class ServerStore;
    struct Record {
        enum class Fate { Kept, Changed, Removed };
        bool exists() const { return fate == Fate::Kept ? !text.empty() : fate == Fate::Changed; }

        std::string_view key;
        std::string text;             // as it is saved; empty: it is not
        std::shared_ptr<void> value;  // none until somebody asks for it
        std::string (*write)(const void* value) = nullptr;
        Fate fate = Fate::Kept;  // of the present call
        std::string nextText;    // while that is being saved
    };

    template <class T>
    static const std::string& keyOf() {
        static const std::string key = claimName(typeName<T>(), typeid(T));
        return key;
    }
    // Throws std::logic_error when another class has that name: two pages would read each other's records.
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
    // An unreadable one is put aside, and an earlier one takes its place.
    void read(Record& record, std::shared_ptr<void> (*valueOf)(const std::string& text));
    Record& add(const std::string& key, std::string text);
    Record& find(const std::string& key, std::string_view name);
    void touch(Record& record, Record::Fate fate);
    std::vector<std::string> namesOf(const std::string& key);

    ServerStore& store;
    const std::string owner;                // "players/Ada"
    std::map<std::string, Record> records;  // "Purse", "Replay/17"
    std::set<std::string> listed;           // classes whose names have been looked up
};

}
