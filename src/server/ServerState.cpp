#include "server/ServerState.h"

#include <charconv>
#include <typeindex>

#include "engine/log/Log.h"

namespace Game {

namespace {

constexpr std::size_t largestInOwnersFile = 32 * 1024;  // bytes; a larger record has a file of its own, name or not
constexpr std::size_t longestFileName = 200;            // systems take 255, of which endings need some
constexpr std::string_view ending = ".json", unfinished = ".new", damaged = ".damaged";

// What is under way when several files change together. Once this file is there, the change counts.
constexpr std::string_view changesFile = "changes";
struct FileChanges {
    std::vector<std::string> written, removed;
    static void describe(Fields<FileChanges>& f) {
        f("written", &FileChanges::written);
        f("removed", &FileChanges::removed);
    }
};

std::string withEnding(std::string_view file, std::string_view ending) { return std::string(file).append(ending); }

std::string nameOfFile(std::string_view file) {
    std::string name;
    for (std::size_t i = 0; i < file.size(); ++i) {
        unsigned char code = 0;
        bool isCode = file[i] == '%' && i + 2 < file.size() &&
                      std::from_chars(&file[i + 1], &file[i + 1] + 2, code, 16).ptr == &file[i + 1] + 2;
        name += isCode ? char(code) : file[i];
        if (isCode) i += 2;
    }
    return name;
}

// Whether a record lies in a file of its own.
bool isApart(std::string_view key, const std::string& text) {
    return key.find('/') != key.npos || text.size() > largestInOwnersFile;
}

}

ServerState::ServerState(ServerStore& store, std::string where) : store(store), place(std::move(where)) {
    auto text = store.read(place);
    if (!text) return;
    try {
        for (auto& [key, record] : readJson<OrderedMap<std::string, JsonText>>(*text)) add(key, std::move(record.text));
    } catch (const JsonError& error) {
        logError("the server forgets " + place + ", its file is unreadable: " + error.what());
        records.clear();
        store.folder->move(withEnding(place, ending), withEnding(place, damaged));
    }
}

std::string ServerState::claimName(std::string_view name, const std::type_info& type) {
    static std::map<std::string, std::type_index, std::less<>> claimed;
    auto [found, isNew] = claimed.emplace(name, type);
    if (!isNew && found->second != type) throw std::logic_error("two classes of records are called " + found->first);
    return found->first;
}

ServerState::Record& ServerState::add(const std::string& key, std::string text) {
    auto& [storedKey, record] = *records.try_emplace(key).first;
    record.key = storedKey;
    record.text = std::move(text);
    return record;
}

ServerState::Record& ServerState::find(const std::string& key, std::string_view name) {
    std::string whole = name.empty() ? key : key + "/" + ServerStore::fileName(name);
    auto found = records.find(whole);
    return found != records.end() ? found->second : add(whole, store.read(place + "/" + whole).value_or(""));
}

void ServerState::touch(Record& record, Record::Fate fate) {
    if (record.fate == Record::Fate::Kept) store.touched.push_back({this, &record});
    record.fate = fate;
}

std::vector<std::string> ServerState::namesOf(const std::string& key) {
    if (listed.insert(key).second)
        for (auto& name : store.names(place + "/" + key)) find(key, name);
    std::vector<std::string> names;
    const std::string prefix = key + "/";
    for (auto each = records.lower_bound(prefix); each != records.end() && each->first.starts_with(prefix); ++each)
        if (each->second.exists()) names.push_back(nameOfFile(std::string_view(each->first).substr(prefix.size())));
    return names;
}

ServerStore::ServerStore(std::optional<Folder> wanted) : folder(std::move(wanted)) {
    if (folder) finishWriting();
}

std::string ServerStore::fileName(std::string_view name) {
    std::string file;
    for (char c : name) {
        if (std::isalnum(static_cast<unsigned char>(c)) || c == '-' || c == '_') {
            file += c;
        } else {
            constexpr std::string_view digits = "0123456789abcdef";
            auto code = static_cast<unsigned char>(c);
            file += {'%', digits[code >> 4], digits[code & 15]};
        }
    }
    if (file.size() > longestFileName) throw std::invalid_argument("too long a name: " + file);
    return file;
}

std::vector<std::string> ServerStore::names(std::string_view place) const {
    std::vector<std::string> names;
    if (!folder) return names;
    for (std::string_view file : folder->inside(place).files())
        if (file.ends_with(ending)) names.push_back(nameOfFile(file.substr(0, file.size() - ending.size())));
    return names;
}

std::optional<std::string> ServerStore::read(const std::string& file) const {
    return folder ? folder->read(withEnding(file, ending)) : std::nullopt;
}

void ServerStore::save() {
    if (touched.empty()) return;
    using Fate = ServerState::Record::Fate;
    std::map<std::string, std::string> files;  // an empty one goes
    std::set<ServerState*> owners;             // whose common file changes
    for (auto& [state, record] : touched) {
        record->nextText = record->fate == Fate::Changed ? record->write(record->value.get()) : "";
        if (record->nextText == record->text) continue;
        bool wasApart = isApart(record->key, record->text), isApartNow = isApart(record->key, record->nextText);
        if (wasApart || isApartNow)
            files[state->place + "/" + std::string(record->key)] = isApartNow ? record->nextText : "";
        if (!wasApart || !isApartNow) owners.insert(state);
    }
    for (ServerState* state : owners) {
        OrderedMap<std::string, JsonText> common;
        for (auto& [key, record] : state->records) {
            const std::string& text = record.fate == Fate::Kept ? record.text : record.nextText;
            if (!text.empty() && !isApart(key, text)) common[key].text = text;
        }
        files[state->place] = writeJson(common);
    }
    if (folder) write(files);
    for (auto& [state, record] : touched) {
        record->text = std::move(record->nextText);
        record->fate = Fate::Kept;
    }
    touched.clear();
}

void ServerStore::restore() {
    for (auto& [state, record] : touched) {
        record->value = nullptr;
        record->fate = ServerState::Record::Fate::Kept;
    }
    touched.clear();
}

void ServerStore::write(const std::map<std::string, std::string>& files) {
    if (files.empty()) return;
    if (auto& [file, text] = *files.begin(); files.size() == 1 && !text.empty())
        return folder->write(withEnding(file, ending), text);
    FileChanges changes;
    for (auto& [name, text] : files) {
        std::string file = withEnding(name, ending);
        if (!text.empty()) folder->write(withEnding(file, unfinished), text);
        (text.empty() ? changes.removed : changes.written).push_back(std::move(file));
    }
    folder->write(changesFile, writeJson(changes));
    finishWriting();
}

// Also what a killed server had begun.
void ServerStore::finishWriting() {
    auto text = folder->read(changesFile);
    if (!text) return;
    auto changes = readJson<FileChanges>(*text);
    for (auto& file : changes.written)
        if (std::string made = withEnding(file, unfinished); folder->exists(made)) folder->move(made, file);
    for (auto& file : changes.removed) folder->remove(file);
    folder->remove(changesFile);
}

}
