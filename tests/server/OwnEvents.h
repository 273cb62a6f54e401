#pragma once
#include <filesystem>

#include "../HolesOnly.h"
#include "engine/files/Folder.h"
#include "engine/world/World.h"
#include "server/GameServer.h"

namespace Game {

// A server with the game's own content, but for one file of what runs when.
class OwnEvents {
public:
    OwnEvents(const std::string& file, const std::string& text) {
        namespace fs = std::filesystem;
        const fs::path content = shelf.part<DataFolder>().at("content"), events = content / "events";
        fs::create_directories(events);
        link("content", content);
        link("content/events", events);
        fs::remove(events / file);
        Folder(events).write(file, text);
        server.emplace(GameServer::Settings{.content = content.string(),
                                            .made = holesOnly(shelf.part<DataFolder>()),
                                            .bundles = shelf.part<DataFolder>().at("bundles").string()});
    }
    GameServer& operator*() { return *server; }

private:
    static void link(const std::filesystem::path& from, const std::filesystem::path& to) {
        for (auto& each : std::filesystem::directory_iterator(from))
            if (!std::filesystem::exists(to / each.path().filename()))
                std::filesystem::create_symlink(std::filesystem::absolute(each.path()), to / each.path().filename());
    }
    World shelf;
    std::optional<GameServer> server;
};

}
