/*
 * Keeps a bounded log of what a player's client reports and adds it to the player's page. The
 * constructor registers the handlers: one stores lines in ClientLog, the others append HTML to the
 * page's lists.
 */
#include "debug/server/DebugPage.h"

#include "debug/DebugService.h"
#include "engine/describe/Json.h"
#include "engine/text/PlainText.h"
#include "models/User.h"
#include "server/GameServer.h"
#include "server/HtmlText.h"

namespace Game {

namespace {

class DebugPage : public ServerPage {
public:
    explicit DebugPage(GameServer& server) {
        server.on<LogCommand>([](ServerCall& call, const LogCommand::Params& line) {
            auto& lines = call.player.change<ClientLog>(ClientLog::file).lines;
            // Cut as decoded text, so that no character is split in the middle of its bytes.
            lines.push_back({line.clientTime, encodeUtf8(decodeUtf8(line.message).substr(0, ClientLog::longestLine))});
            std::size_t bytes = 0;
            for (auto& each : lines) bytes += each.message.size();
            // Drops the oldest lines until both limits hold: 99,000 bytes plus a new 3,000 make
            // 102,000, so at least 2,000 must go. An empty list counts 0 bytes, which ends the
            // loop.
            while (lines.size() > ClientLog::mostLines || bytes > ClientLog::mostBytes) {
                bytes -= lines.front().message.size();
                lines.erase(lines.begin());
            }
            return Empty();
        });
        server.hear<PlayerPageAsked>([](ServerCall& call, const PlayerPageAsked& asked) {
            constexpr std::size_t shown = 50;
            const auto& lines = call.player.get<ClientLog>(ClientLog::file).lines;
            if (lines.empty()) return;
            asked.lists += "<h2>The last lines of the game</h2><ul>";
            // Newest first: of 120 lines, i runs from 120 down to 71 and shows indexes 119 to 70.
            for (std::size_t i = lines.size(); i > 0 && lines.size() - i < shown; --i)
                asked.lists += "<li>" + toText(lines[i - 1].clientTime) + " " + asHtml(lines[i - 1].message) + "\n";
            asked.lists += "</ul>";
        });
        // All of the account's own document, also what no window shows.
        server.hear<PlayerPageAsked>([](ServerCall& call, const PlayerPageAsked& asked) {
            asked.lists += "<h2>The player's document</h2><table>";
            // Held in a variable because the loop walks through a reference into it.
            const Json document = toJson(call.player.get<User>());
            for (auto& [name, value] : *document.as<Json::Object>())
                if (name != "activeSessionId")
                    asked.lists += "<tr><td>" + name + "<td>" + asHtml(writeJson(value)) + "\n";
            asked.lists += "</table>";
        });
    }
};
const ServerPageClass<DebugPage> debugPage;

}

}
