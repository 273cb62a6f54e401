#include "account/server/AccountPage.h"
#include "analytics/Collector.h"
#include "analytics/server/Journey.h"
#include "features/ads/server/Films.h"
#include "features/ads/service/WatchAndEarnService.h"
#include "server/HtmlText.h"
#include "server/OneByOne.h"
#include "server/Testers.h"

namespace Game {

namespace {

constexpr Duration filmTakes = 12s;          // so two films cannot end closer together
constexpr Duration claimComesWithin = 3min;  // later the reward waits on the home screen
constexpr std::size_t rememberedFilms = 20;
constexpr std::size_t mostBytes = 16 << 10;  // of a request: the holes that the player knows, and what they agree to
constexpr std::size_t longestWord = 100;     // bytes

struct SeenFilm {
    std::string run, placement;  // the first is a new id for each showing
    Instant time{};
    bool isPaid = false;
    static void describe(Fields<SeenFilm>& f) {
        f("run", &SeenFilm::run), f("placement", &SeenFilm::placement), f("time", &SeenFilm::time);
        f("isPaid", &SeenFilm::isPaid);
    }
};
struct PlayersFilms {                // of a player
    std::vector<SeenFilm> seen;      // the latest ones
    std::vector<std::string> holes;  // over which they led
    std::string said;                // by the client, with its last request
    static void describe(Fields<PlayersFilms>& f) {
        f("seen", &PlayersFilms::seen), f("holes", &PlayersFilms::holes), f("said", &PlayersFilms::said);
    }
};

// Chooses the next film, and rewards players who have seen one to the end. /films/heron is a page about a course.
class FilmsPage : public ServerPage {
public:
    explicit FilmsPage(GameServer& gameServer) : server(gameServer), films(server), rewards(server) {
        server.serve("/films", [this](const HttpRequest& request) {
            return request.method == HttpMethod::GET ? showPage(request) : answer(request);
        });
        server.on<ClaimWatchAndEarnRewardCommand>(
            [this](ServerCall& call, const ClaimWatchAndEarnRewardCommand::Params& params) {
                return claim(call, params);
            });
        // The reward for a film that was seen before the game was killed waits on the home screen.
        server.when(PlayerMoment::Came, [this](ServerPlayer& player) {
            auto& call = server.callOf(player);
            owe(call, {});
            rewards.renewTrack(call);
            call.changes = nullptr;  // the login brings the whole document
        });
        server.every(1min, [this] {
            eachConnected(server, [this](ServerPlayer& player) {
                auto& call = server.callOf(player);
                owe(call, claimComesWithin);
                rewards.renewTrack(call);
            });
        });
    }

private:
    HttpResponse showPage(const HttpRequest& request) const {
        const std::string target = request.url.substr(std::string_view("/films").size());
        const auto page = target.empty() ? std::nullopt
                                         : films.pageAbout(target.substr(1, target.find('?') - 1), languageOf(request));
        return page ? htmlPage(*page) : HttpResponse{.status = 404};
    }

    HttpResponse answer(const HttpRequest& request) {
        if (headerOf(request, "Film-Key") != CollectorKeys().films) return {.status = 403};
        ServerPlayer* player = signedInPlayer(server, request.headers);
        if (!player) return {.status = 403};
        if (request.body.size() > mostBytes) return {.status = 413};
        try {
            const Json asked = readJson(request.body);
            if (!request.url.ends_with("/seen")) return {.status = 200, .body = writeJson(choose(*player, asked))};
            // Films that somebody else has seen on this device, or that no longer exist, bring nothing.
            const bool isTheirs = asked["player"] == Json(player->id);
            if (!isTheirs || !films.contains(asked["film"].asText())) return {.status = 200, .body = "{}"};
            const auto reward = takeSeen(*player, asked);
            return reward ? HttpResponse{.status = 200, .body = writeJson(*reward)} : HttpResponse{.status = 409};
        } catch (const JsonError&) {
            return {.status = 400};
        }
    }

    // --- what comes next

    Json choose(ServerPlayer& player, const Json& asked) {
        note(player, Json::object({{"policy", asked["policy"]}, {"played", asked["played"]}}));
        Json answer = Json::object({{"capped", toJson(rewards.cappedFor(player))}});
        const ShownFilm* film =
            films.next(player.get<PlayersFilms>().holes, wordsIn(asked["played"]), wordsIn(asked["broken"]));
        if (!film) return answer;
        answer["film"] = Json::object({{"id", film->hole},
                                       {"course", film->course()},
                                       {"hole", film->number()},
                                       {"line", writeJson(film->line)},
                                       {"link", "/films/" + film->course()}});
        return answer;
    }
    static std::vector<std::string> wordsIn(const Json& list) {
        std::vector<std::string> words;
        for (std::size_t i = 0; i < list.size(); ++i) words.push_back(list[i].asText());
        return words;
    }

    // Records what the player lets be known, but only when it has changed: the client asks every minute.
    void note(ServerPlayer& player, const Json& told) {
        const std::string text = writeJson(told);
        if (player.get<PlayersFilms>().said == text) return;
        player.change<PlayersFilms>().said = text;
        addToJourney(server, player.id, "films", "film-request", told);
    }

    // --- films that were seen

    // None when it is too early for another film to have ended. The client will say it again.
    std::optional<Json> takeSeen(ServerPlayer& player, const Json& asked) {
        const std::string run = asked["run"].asText(), hole = asked["film"].asText(),
                          placement = asked["placement"].asText();
        if (run.empty() || std::max(run.size(), placement.size()) > longestWord) return std::nullopt;
        const auto& known = player.get<PlayersFilms>().seen;
        if (!std::ranges::count(known, run, &SeenFilm::run)) {
            if (!known.empty() && std::chrono::abs(server.now() - known.back().time) < filmTakes) return std::nullopt;
            auto& own = player.change<PlayersFilms>();
            own.seen.push_back({run, placement, server.now()});
            if (own.seen.size() > rememberedFilms) own.seen.erase(own.seen.begin());
            std::erase(own.holes, hole);
            own.holes.push_back(hole);
            addToJourney(server, player.id, "films", "film-seen", Json::object({{"film", hole}}));
        }
        const std::string* reward = rewards.next(player);
        return Json::object({{"reward", reward ? *reward : ""}, {"amount", 1}});
    }

    ClaimWatchAndEarnRewardCommand::Result claim(ServerCall& call,
                                                 const ClaimWatchAndEarnRewardCommand::Params& params) {
        auto& seen = call.player.change<PlayersFilms>().seen;
        const auto film = std::ranges::find_if(seen, [&params](const SeenFilm& each) {
            return !each.isPaid && each.placement == params.placement && each.time >= params.userStartedAdTime;
        });
        const bool isThere = film != seen.end();
        // Of films that testers pretend the server hears only here.
        if ((!isThere && !isTester(call)) || !rewards.mayBePaid(call.player, params.placement)) return {};
        if (isThere) film->isPaid = true;
        const Reward reward = rewards.takeNext(call);
        return {ClaimWatchAndEarnRewardCommand::ClaimWatchAndEarnRewardResponseData{giveReward(call, reward),
                                                                                    params.placement}};
    }

    // Turns films that were seen but never claimed into grants, which the home screen fetches.
    void owe(ServerCall& call, Duration since) {
        const auto& known = call.player.get<PlayersFilms>().seen;
        auto isOwed = [&](const SeenFilm& film) {  // also one that was seen while the clock was ahead
            return !film.isPaid && std::chrono::abs(server.now() - film.time) >= since;
        };
        if (std::ranges::none_of(known, isOwed)) return;
        for (auto& film : call.player.change<PlayersFilms>().seen) {
            if (!isOwed(film)) continue;
            film.isPaid = true;
            if (!rewards.mayBePaid(call.player, film.placement)) continue;
            auto grant = std::make_shared<DefaultRewardGrant>();
            grant->reason = GrantReason::mysteryBox;
            addGrant(call, grant, rewards.takeNext(call));
        }
    }

    GameServer& server;
    FilmList films;
    FilmRewards rewards;
};
const ServerPageClass<FilmsPage> filmsPage;

}

}
