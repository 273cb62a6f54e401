/*
 * Answers POST requests under /boards: either it chooses names for the boards beside a hole, or it
 * adds to a player's journey which boards were seen. The choice depends only on the request, the
 * day and the calendar of cups, so it needs no signed-in player; the report of seen boards does.
 */
#include "account/server/AccountPage.h"
#include "analytics/server/Journey.h"
#include "server/Calendar.h"

namespace Game {

namespace {

// Only its time counts here.
struct CupEvent {
    static void describe(Fields<CupEvent>&) {}
};

// Chooses what stands on the boards beside the holes: another course, a ball, and a cup that runs or begins soon.
class BoardsPage : public ServerPage {
public:
    explicit BoardsPage(GameServer& gameServer) : server(gameServer), cups(server, "cups.json", allSeries) {
        server.serve("/boards", [this](const HttpRequest& request) {
            if (request.method != HttpMethod::POST) return HttpResponse{.status = 404};
            try {
                const Json asked = readJson(request.body);
                if (!request.url.ends_with("/seen"))
                    return HttpResponse{.status = 200, .body = writeJson(choose(asked))};
                ServerPlayer* player = signedInPlayer(server, request.headers);
                if (!player) return HttpResponse{.status = 403};
                addToJourney(server, player->id, "boards", "boards-seen", asked["seen"]);
                return HttpResponse{.status = 200};
            } catch (const JsonError&) {
                return HttpResponse{.status = 400};
            }
        });
    }

private:
    Json choose(const Json& asked) const {
        static const std::vector<std::string> balls{"boards/dewdrop", "boards/full-moon"};
        std::vector<std::string> others{asked["course"] == Json("heron") ? "boards/whisper" : "boards/heron"};
        const auto cup = cups.next(server.now());
        // A cup that runs and the next one to come are asked for apart. The limit is strict: a cup
        // that begins in exactly three days is not shown yet.
        if (!cups.on(server.now()).empty() || (cup && cup->start() - server.now() < announced))
            others.push_back("boards/cup");
        const auto day = std::size_t(std::chrono::floor<std::chrono::days>(server.now()).time_since_epoch().count());
        const auto wanted = std::size_t(std::clamp<std::int64_t>(asked["boards"].asInt(), 0, mostBoards));
        Json chosen = Json::list();
        // Even places take from others, odd ones from balls, and each day moves both lists on by
        // one. With a cup, on a day with an even number and away from heron, four boards are
        // heron, dewdrop, cup, full-moon; a fifth is heron again.
        for (std::size_t i = 0; i < wanted; ++i) {
            const auto& from = i % 2 == 0 ? others : balls;
            chosen.as<Json::List>()->push_back(from[(day + i / 2) % from.size()]);
        }
        return chosen;
    }

    static constexpr int mostBoards = 8;                         // beside one hole
    static constexpr Duration announced = std::chrono::days(3);  // before it begins
    // Has to stand before cups, which the constructor builds out of this member.
    GameServer& server;
    Calendar<CupEvent> cups;
};
const ServerPageClass<BoardsPage> boardsPage;

}

}
