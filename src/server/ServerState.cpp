#include "server/ServerState.h"

#include "engine/log/Log.h"

namespace Game {

static constexpr std::string_view stateFile = "state.json", damagedFile = "state-damaged.json";

std::string ServerState::nameIn(std::string_view signature) {
    signature.remove_prefix(signature.find("T = ") + 4);
    return std::string(signature.substr(0, signature.find_first_of(";]")));
}

ServerStore::ServerStore(std::optional<Folder> wanted) : folder(std::move(wanted)) {
    auto text = folder ? folder->read(stateFile) : std::nullopt;
    if (!text) return;
    try {
        for (auto& [owner, sections] : readJson<OrderedMap<std::string, OrderedMap<std::string, JsonText>>>(*text))
            for (auto& [name, section] : sections) states[owner].sections[name].text = section.text;
    } catch (const JsonError& error) {
        logError("the server begins anew, its state is unreadable: " + std::string(error.what()));
        states.clear();
        folder->move(stateFile, damagedFile);
    }
}

void ServerStore::save() {
    bool hasChanges = false;
    for (auto& [owner, state] : states) {
        if (!std::exchange(state.hasChanges, false)) continue;
        hasChanges = true;
        for (auto& [name, section] : state.sections)
            if (std::exchange(section.isChanged, false)) section.text = section.write(section.value.get());
    }
    if (!hasChanges || !folder) return;
    OrderedMap<std::string, OrderedMap<std::string, JsonText>> all;
    for (auto& [owner, state] : states)
        for (auto& [name, section] : state.sections) all[owner][name].text = section.text;
    folder->write(stateFile, writeJson(all));
}

}
