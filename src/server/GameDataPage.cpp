#include "server/GameDataPage.h"

#include "net/services/GameDataRequest.h"
#include "server/GameDataDocument.h"

namespace Game {

namespace {

// Remembers each document, because files only change between two starts, and many servers of a test read the same ones.
const SentGameData& documentIn(const std::string& content) {
    static std::mutex mutex;
    static std::map<std::string, SentGameData> known;
    std::lock_guard lock(mutex);
    auto& document = known[content];
    if (document.gameData) return document;
    std::string assembled = writeJson(assembleGameData(Folder(content + "/gamedata")));
    try {
        document = SentGameData::read(std::move(assembled));
    } catch (const JsonError& error) {
        throw std::runtime_error("game data, all files together: " + std::string(error.what()));
    }
    return document;
}

class GameDataPage : public ServerPage {
public:
    explicit GameDataPage(GameServer& server) {
        if (server.settings().folder)
            documentIn(server.settings().content);  // read now, so that mistakes in it show before anybody plays
        server.answer<UpdatedGameDataRequest>([&server](const UpdatedGameDataRequest::Params& params) {
            auto& document = documentIn(server.settings().content);
            return UpdatedGameDataRequest::Result{params.shaHash == document.gameData->shaHash ? SentGameData()
                                                                                               : document};
        });
    }
};

const ServerPageClass<GameDataPage> gameDataPage;

}

const GlobalGameData& gameDataOf(GameServer& server) { return *documentIn(server.settings().content).gameData; }
}
