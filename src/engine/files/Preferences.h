#pragma once
#include <string>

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
    void set(const std::string& key, Json value) { values[key] = std::move(value); }
    void remove(const std::string& key) { values.erase(key); }
    void clear() { values.clear(); }
    void save() const;  // a full disk is logged; the old file stays

private:
    World& world;
    Json::Object values;
};

// Credentials and tokens, apart from the preferences, in a file that only its user can read. Written at each change.
class CredentialStore {
public:
    explicit CredentialStore(World& world);
    bool has(const std::string& key) const { return values.contains(key); }
    std::string get(const std::string& key) const;  // empty when there is none
    void set(const std::string& key, std::string value);
    void remove(const std::string& key);
    // The value that is there, or else this one from now on. Of several games that begin at once, all get the same.
    std::string getOrSet(const std::string& key, std::string value);

private:
    void save() const;
    World& world;
    Json::Object values;
};

}
