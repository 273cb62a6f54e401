/*
 * Keeps one owner's records in memory and loads them from the store when they are asked for. A
 * record starts as text, becomes a value when a caller needs it, and is written as text again when
 * a change is saved. Touched records go on the store's list, and its save() or restore() settles
 * them. That list holds pointers, which works because a std::map leaves its elements in place when
 * others are added.
 */
#include "server/ServerState.h"

#include <typeindex>

#include "engine/log/Log.h"
#include "server/ServerStore.h"

namespace Game {

ServerState::ServerState(ServerStore& store, std::string owner) : store(store), owner(std::move(owner)) {}

std::string ServerState::claimName(std::string_view name, const std::type_info& type) {
    static std::map<std::string, std::type_index, std::less<>> claimed;
    auto [found, isNew] = claimed.emplace(name, type);
    if (!isNew && found->second != type) throw std::logic_error("two classes of records are called " + found->first);
    return found->first;
}

void ServerState::read(Record& record, std::shared_ptr<void> (*valueOf)(const std::string& text)) {
    try {
        // A record removed in this call still has its old text, so exists() decides: asking for it
        // again gives a default value.
        record.value = valueOf(record.exists() ? record.text : "");
    } catch (const JsonError& error) {
        const std::string key(record.key);
        logError("the server puts " + key + " of " + owner + " aside, it is unreadable: " + error.what());
        // Trying a copy also sets the value, so the returned text and the value belong together.
        // If no copy can be read, the value stays null and becomes a default one below.
        record.text = store.replaceDamaged(owner, key, [&](const std::string& earlier) {
            try {
                record.value = valueOf(earlier);
                return true;
            } catch (const JsonError&) {
                return false;
            }
        });
        if (!record.value) record.value = valueOf("");
    }
}

ServerState::Record& ServerState::add(const std::string& key, std::string text) {
    auto& [storedKey, record] = *records.try_emplace(key).first;
    // The view points at the map's own key and is valid as long as the element is.
    record.key = storedKey;
    record.text = std::move(text);
    return record;
}

ServerState::Record& ServerState::find(const std::string& key, std::string_view name) {
    std::string whole = name.empty() ? key : key + "/" + std::string(name);
    auto found = records.find(whole);
    if (found != records.end()) return found->second;
    Record& added = add(whole, store.read(owner, whole));
    if (added.text.empty() && !name.empty()) store.askedInVain.push_back({this, whole});
    return added;
}

void ServerState::touch(Record& record, Record::Fate fate) {
    // Only the first touch in a call adds an entry. A change followed by a removal is one entry
    // with the last fate.
    if (record.fate == Record::Fate::Kept) store.touched.push_back({this, &record});
    record.fate = fate;
}

std::vector<std::string> ServerState::namesOf(const std::string& key) {
    const std::string prefix = key + "/";
    // Records already in memory are not replaced, as they may have been changed in this call.
    if (listed.insert(key).second)
        for (auto& [stored, text] : store.readAll(owner, prefix))
            if (!records.contains(stored)) add(stored, std::move(text));
    std::vector<std::string> names;
    for (auto each = records.lower_bound(prefix); each != records.end() && each->first.starts_with(prefix); ++each)
        if (each->second.exists()) names.push_back(each->first.substr(prefix.size()));
    return names;
}

void ServerState::clear() {
    // Loads what is not in memory yet, so that it is touched below and save() deletes it too.
    for (auto& key : store.keys(owner))
        if (!records.contains(key)) add(key, store.read(owner, key));
    for (auto& [key, record] : records) {
        if (!record.exists()) continue;
        touch(record, Record::Fate::Removed);
        record.value = nullptr;
    }
}

bool ServerState::isEmpty() const {
    if (std::ranges::any_of(records, [](auto& each) { return each.second.exists(); })) return false;
    // The line above has judged the keys in memory, so a stored key that is missing there means a
    // record exists.
    return std::ranges::all_of(store.keys(owner), [this](auto& key) { return records.contains(key); });
}

}
