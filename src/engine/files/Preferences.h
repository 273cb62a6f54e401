#pragma once
#include "engine/describe/Json.h"

namespace engine {

class World;

// Small values under keys that last from one start to the next. Changes reach the disk with `save`, whole or not at
// all.
class Preferences {
public:
    explicit Preferences(World& world);

    bool has(const std::string& key) const { return values.contains(key); }
    std::string text(const std::string& key, std::string fallback = {}) const;
    int number(const std::string& key, int fallback = 0) const;
    float fraction(const std::string& key, float fallback = 0) const;
    // A record that was kept with `set(key, writeJson(record))`. None if there is none, or if it is damaged: then the
    // player goes on without it.
    template <class T>
    std::optional<T> record(const std::string& key) const {
        const Json* value = values.get(key);
        try {
            if (value) return readJson<T>(value->asText());
        } catch (const JsonError&) {
        }
        return std::nullopt;
    }
    void set(const std::string& key, Json value) { values[key] = std::move(value); }
    void remove(const std::string& key) { values.erase(key); }
    void clear() { values.clear(); }
    void save() const;  // a full disk is logged; the old file stays

private:
    World& world;
    Json::Object values;
};

// Credentials and tokens, apart from the preferences, in files that only their user can read. Written at each change,
// to two folders: a guest's account hangs on them. The copy that was written last counts, and one that cannot be read
// is put aside.
class CredentialStore {
public:
    explicit CredentialStore(World& world);
    bool hasLostAll() const { return isLost; }  // there were some, and no copy of them could be read at the start
    bool has(const std::string& key) const { return values.contains(key); }
    std::string get(const std::string& key) const;  // empty when there is none
    void set(const std::string& key, std::string value);
    void remove(const std::string& key);
    // The value that is there, or else this one from now on. Several games that begin at once all get the same.
    std::string getOrSet(const std::string& key, std::string value);

private:
    void save();
    World& world;
    Json::Object values;
    std::int64_t saves = 0;  // since the first one
    bool isLost = false;
};

}
