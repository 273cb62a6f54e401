#pragma once
#include "../HolesOnly.h"
#include "OwnContent.h"
#include "engine/world/World.h"
#include "server/GameServer.h"

namespace Game {

// A server with the game's own content, but for one file of what runs when. With a folder for its state it goes on
// where another server has ended.
class OwnEvents {
public:
    OwnEvents(const std::string& file, const std::string& text, std::optional<Folder> state = {}) {
        const Folder& disk = shelf.part<DataFolder>();
        server.emplace(GameServer::Settings{.folder = std::move(state),
                                            .content = contentWith(disk, {{"events/" + file, text}}),
                                            .made = holesOnly(disk),
                                            .bundles = disk.at("bundles").string()});
    }
    GameServer& operator*() { return *server; }

private:
    World shelf;
    std::optional<GameServer> server;
};

}
