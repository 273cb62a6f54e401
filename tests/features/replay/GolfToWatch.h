#pragma once
#include "../../HolesOnly.h"
#include "engine/world/World.h"
#include "server/GameServer.h"

namespace Game {

// A server that also has the golf which was recorded ahead of time, for those who watch residents.
struct GolfToWatch {
    World shelf;
    GameServer server{
        {.made = withGolf(shelf.part<DataFolder>()), .bundles = shelf.part<DataFolder>().at("bundles").string()}};

private:
    static std::string withGolf(const Folder& disk) {
        namespace fs = std::filesystem;
        const fs::path made = holesOnly(disk);
        std::error_code isThere;
        fs::create_directory_symlink(fs::absolute("build/content/shots"), made / "shots", isThere);
        return made.string();
    }
};

}
