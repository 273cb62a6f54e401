/*
 * Reads the game data from the content folder, keeps the finished document for the rest of the
 * process, and hands it to clients and other pages. Starting a server also reports the mistakes
 * found. Requests and gameDataOf share the remembered document, so they agree.
 */
#include "server/GameDataPage.h"

#include "net/services/GameDataRequest.h"
#include "server/GameDataDocument.h"
#include "server/WrittenContent.h"

namespace Game {

namespace {

struct KnownGameData {
    SentGameData sent;
    WrittenMistakes mistakes;
};

// Remembers each document, because files only change between two starts, and many servers of a test read the same ones.
const KnownGameData& gameDataIn(const GameServer::Settings& settings) {
    static std::mutex mutex;
    static std::map<std::string, KnownGameData> known;
    std::lock_guard lock(mutex);
    // An entry counts as read only once it has gameData, so a read that throws is tried again. The
    // reference outlives the lock, because a std::map doesn't move its elements.
    auto& document = known[settings.content];
    if (document.sent.gameData) return document;
    const std::string folder = settings.content + "/gamedata";
    const Folder notes(settings.made + "/made");
    document.sent = SentGameData::read(writeJson(readGameData(Folder(folder), folder, document.mistakes, notes)));
    return document;
}

class GameDataPage : public ServerPage {
public:
    explicit GameDataPage(GameServer& server) {
        tellMistakes(server, gameDataIn(server.settings()).mistakes.all);
        server.answer<UpdatedGameDataRequest>([&server](const UpdatedGameDataRequest::Params& params) {
            const SentGameData& document = gameDataIn(server.settings()).sent;
            // A client that already has this hash gets an empty result.
            return UpdatedGameDataRequest::Result{params.shaHash == document.gameData->shaHash ? SentGameData()
                                                                                               : document};
        });
    }
};

const ServerPageClass<GameDataPage> gameDataPage;

}

const GlobalGameData& gameDataOf(GameServer& server) { return *gameDataIn(server.settings()).sent.gameData; }
}
