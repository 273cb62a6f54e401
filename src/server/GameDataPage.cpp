#include "server/GameDataPage.h"

#include "net/services/GameDataRequest.h"
#include "server/GameDataDocument.h"

namespace Game {

namespace {

// Files change only between two starts, and many servers of a test read the same ones.
std::shared_ptr<GlobalGameData> documentIn(const std::string& content) {
    static std::mutex mutex;
    static std::map<std::string, std::shared_ptr<GlobalGameData>> known;
    std::lock_guard lock(mutex);
    auto& document = known[content];
    if (document) return document;
    Json assembled = assembleGameData(Folder(content + "/gamedata"));
    try {
        document = std::make_shared<GlobalGameData>(fromJson<GlobalGameData>(assembled));
    } catch (const JsonError& error) {
        throw std::runtime_error("game data, all files together: " + std::string(error.what()));
    }
    return document;
}

class GameDataPage : public ServerPage {
public:
    explicit GameDataPage(GameServer& server) {
        if (server.settings().folder)
            documentIn(server.settings().content);  // a mistake in it shows before anybody plays
        server.answer<UpdatedGameDataRequest>([&server](const UpdatedGameDataRequest::Params& params) {
            auto document = documentIn(server.settings().content);
            return UpdatedGameDataRequest::Result{params.shaHash == document->shaHash ? nullptr : document};
        });
    }
};

const ServerPageClass<GameDataPage> gameDataPage;

}

const GlobalGameData& gameDataOf(GameServer& server) { return *documentIn(server.settings().content); }

}
