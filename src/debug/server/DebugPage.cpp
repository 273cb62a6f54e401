#include "debug/server/DebugPage.h"

#include "debug/DebugService.h"
#include "engine/text/Utf8.h"
#include "server/GameServer.h"

namespace Game {

namespace {

class DebugPage : public ServerPage {
public:
    explicit DebugPage(GameServer& server) {
        server.on<LogCommand>([](ServerCall& call, const LogCommand::Params& line) {
            auto& lines = call.player.change<ClientLog>(ClientLog::file).lines;
            lines.push_back({line.clientTime, encodeUtf8(decodeUtf8(line.message).substr(0, ClientLog::longestLine))});
            if (lines.size() > ClientLog::mostLines) lines.erase(lines.begin());
            return Empty();
        });
    }
};
const ServerPageClass<DebugPage> debugPage;

}

}
