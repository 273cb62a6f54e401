#pragma once
#include "../HolesOnly.h"
#include "OwnContent.h"
#include "engine/world/World.h"
#include "server/GameServer.h"

namespace Game {

// A server with the game's own content, but for these files of it. With a folder for its state it goes on where another
// server has ended.
struct OwnServer {
    using Files = std::map<std::string, std::string>;
    explicit OwnServer(const Files& files, std::optional<Folder> state = {})
        : content(contentWith(disk, files)),
          server({.folder = std::move(state),
                  .content = content.at("").string(),
                  .made = holesOnly(disk),
                  .bundles = disk.at("bundles").string()}) {}
    GameServer& operator*() { return server; }
    GameServer* operator->() { return &server; }

    World shelf;
    const Folder& disk = shelf.part<DataFolder>();
    const Folder content;  // what is written there, players see within a minute
    GameServer server;
};

}
