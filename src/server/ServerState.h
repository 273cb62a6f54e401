#pragma once
#include <map>
#include <optional>
#include <string>

#include "engine/describe/Json.h"
#include "engine/files/Folder.h"

namespace Game {

using namespace engine;

// What the server remembers of one player, or for all of them: any described records, one of each type.
class ServerState {
public:
    // Default-made at first.
    template <class T>
    const T& get() {
        return *static_cast<const T*>(section<T>().value.get());
    }
    // Saved before the reply to the present command goes out. Good for this call only: ask again in the next.
    template <class T>
    T& change() {
        Section& found = section<T>();
        found.isChanged = hasChanges = true;
        return *static_cast<T*>(found.value.get());
    }

private:
    friend class ServerStore;
    struct Section {
        std::shared_ptr<void> value;  // none until somebody asks for it
        std::string text;             // as it is stored
        std::string (*write)(const void* value) = nullptr;
        bool isChanged = false;
    };
    template <class T>
    static constexpr std::string_view keyOf() {
        return __PRETTY_FUNCTION__;
    }
    template <class T>
    Section& section() {
        Section& found = sections[nameIn(keyOf<T>())];
        if (found.value) return found;
        auto value = std::make_shared<T>();
        if (!found.text.empty()) readJsonInto(*value, found.text);
        found.value = std::move(value);
        found.write = [](const void* value) { return writeJson(*static_cast<const T*>(value)); };
        return found;
    }
    static std::string nameIn(std::string_view signature);  // with its namespaces: two features may both have a State

    std::map<std::string, Section> sections;
    bool hasChanges = false;
};

// All states in one file of one folder. It is replaced whole, so that a killed server wakes up with a state that was
// true.
class ServerStore {
public:
    explicit ServerStore(std::optional<Folder> folder);  // none: nothing outlives the process
    ServerState& of(const std::string& owner) { return states[owner]; }
    void save();  // only what has changed is written anew

private:
    std::optional<Folder> folder;
    std::map<std::string, ServerState> states;
};

}
