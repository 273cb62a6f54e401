#pragma once
#include "../../HolesOnly.h"
#include "../../server/OwnContent.h"
#include "engine/world/World.h"
#include "server/GameServer.h"

namespace Game {

// A server that also has the golf which was recorded ahead of time, for those who watch residents.
struct GolfToWatch {
    World shelf;
    const Folder content{contentWith(shelf.part<DataFolder>(), {})};  // what is written there, players see in a minute
    GameServer server{{.content = content.at(""),
                       .made = withGolf(shelf.part<DataFolder>()),
                       .bundles = shelf.part<DataFolder>().at("bundles").string()}};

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
