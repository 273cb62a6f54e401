#include "account/server/AccountPage.h"
#include "analytics/CollectorKeys.h"
#include "analytics/server/Journey.h"
#include "engine/text/PlainText.h"
#include "features/ads/WatchAndEarnUserData.h"
#include "features/ads/service/WatchAndEarnService.h"
#include "features/store/server/Rewards.h"
#include "models/CourseOfAsset.h"
#include "server/GameDataPage.h"
#include "server/HtmlText.h"
#include "server/OneByOne.h"
#include "server/WrittenContent.h"

namespace Game {

namespace {

constexpr Duration filmTakes = 12s;          // so two films cannot end closer together
constexpr Duration claimComesWithin = 3min;  // later the reward waits on the home screen
constexpr std::size_t rememberedFilms = 20;
constexpr std::size_t mostBytes = 16 << 10;  // of a request: the holes that the player knows, and what they agree to
constexpr std::size_t longestWord = 100;     // bytes
const std::string paidPlacement = "progressiveRewards";  // the only one that has rewards

constexpr const char* file = "films/films.json";

struct ShownFilm {                              // as designers write it
    std::string hole;                           // "heron 4"
    OrderedMap<std::string, std::string> line;  // by language

    std::string course() const { return hole.substr(0, hole.find(' ')); }
    int number() const { return readNumber<int>(hole.substr(hole.find(' ') + 1)).value_or(0); }
    static void describe(Fields<ShownFilm>& f) { f("hole", &ShownFilm::hole), f("line", &ShownFilm::line); }
};

struct SeenFilm {
    std::string run, placement;  // the first is a new id for each showing
    Instant time{};
    bool isPaid = false;
    static void describe(Fields<SeenFilm>& f) {
        f("run", &SeenFilm::run), f("placement", &SeenFilm::placement), f("time", &SeenFilm::time);
        f("isPaid", &SeenFilm::isPaid);
    }
};
struct PlayersFilms {            // of a player
    std::vector<SeenFilm> seen;  // the latest ones
    std::vector<std::string> holes;
    std::string said;  // by the client, with its last request
    static void describe(Fields<PlayersFilms>& f) {
        f("seen", &PlayersFilms::seen), f("holes", &PlayersFilms::holes), f("said", &PlayersFilms::said);
    }
};

// Chooses the next film, and rewards players who have seen one to the end. /films/heron is a page about a course.
class FilmsPage : public ServerPage {
public:
    explicit FilmsPage(GameServer& gameServer)
        : server(gameServer), films(readContent<std::vector<ShownFilm>>(server, file)) {
        std::size_t index = 0;
        std::erase_if(films, [&](auto& film) {
            return !isOfUse(server, file, {std::to_string(index++), "hole"}, [&] {
                const auto course = courseOfAsset(gameDataOf(server), film.course());
                if (!course || !course->getHoleInfo(film.number())) throw std::runtime_error("there is no such hole");
            });
        });
        server.serve("/films", [this](const HttpRequest& request) { return answer(request); });
        server.on<ClaimWatchAndEarnRewardCommand>(
            [this](ServerCall& call, const ClaimWatchAndEarnRewardCommand::Params& params) {
                return claim(call, params);
            });
        // The reward for a film that was seen before the game was killed waits on the home screen.
        server.when(PlayerMoment::Came, [this](ServerPlayer& player) {
            auto& call = server.callOf(player);
            owe(call, {});
            renewTrack(call);
            call.changes = nullptr;  // the login brings the whole document
        });
        server.every(1min, [this] {
            eachConnected(server, [this](ServerPlayer& player) {
                auto& call = server.callOf(player);
                owe(call, claimComesWithin);
                renewTrack(call);
            });
        });
    }

private:
    using Track = WatchAndEarnUserData::ProgressiveRewardTrackState;

    HttpResponse answer(const HttpRequest& request) {
        if (request.method == HttpMethod::GET) return pageAbout(request.url.substr(std::string_view("/films").size()));
        const std::string* key = request.headers.find("Film-Key");
        if (!key || *key != CollectorKeys().films) return {.status = 403};
        ServerPlayer* player = signedInPlayer(server, request.headers);
        if (!player) return {.status = 403};
        if (request.body.size() > mostBytes) return {.status = 413};
        try {
            const Json asked = readJson(request.body);
            if (!request.url.ends_with("/seen")) return {.status = 200, .body = writeJson(choose(*player, asked))};
            // Films that somebody else has seen on this device, or that no longer exist, bring nothing.
            const bool isTheirs = asked["player"] == Json(player->id);
            if (!isTheirs || !isFilm(asked["film"].asText())) return {.status = 200, .body = "{}"};
            const auto reward = takeSeen(*player, asked);
            return reward ? HttpResponse{.status = 200, .body = writeJson(*reward)} : HttpResponse{.status = 409};
        } catch (const JsonError&) {
            return {.status = 400};
        }
    }

    // --- what comes next

    Json choose(ServerPlayer& player, const Json& asked) {
        const Json &played = asked["played"], &broken = asked["broken"];
        note(player, Json::object({{"policy", asked["policy"]}, {"played", played}}));
        auto isIn = [](const Json& list, const std::string& hole) {
            const auto* all = list.as<Json::List>();
            return all && std::ranges::count(*all, Json(hole)) > 0;
        };
        // Holes that are new to the player come first; among these, the film that was not seen for the longest time.
        const auto& holes = player.get<PlayersFilms>().holes;
        const ShownFilm* best = nullptr;
        std::ptrdiff_t bestRank = 0;
        for (auto& film : films) {
            if (isIn(broken, film.hole)) continue;
            std::ptrdiff_t rank = std::ranges::find(holes, film.hole) - holes.begin();
            if (rank == std::ptrdiff_t(holes.size())) rank = -1;
            if (isIn(played, film.hole)) rank += 1000;
            if (!best || rank < bestRank) best = &film, bestRank = rank;
        }
        Json answer = Json::object({{"capped", cappedFor(player)}});
        if (!best) return answer;
        const std::string course = best->course();
        answer["film"] = Json::object({{"id", best->hole},
                                       {"course", course},
                                       {"hole", best->number()},
                                       {"line", writeJson(best->line)},
                                       {"link", "/films/" + course}});
        return answer;
    }

    // Records what the player lets be known, but only when it has changed: the client asks every minute.
    void note(ServerPlayer& player, const Json& told) {
        const std::string text = writeJson(told);
        if (player.get<PlayersFilms>().said == text) return;
        player.change<PlayersFilms>().said = text;
        addToJourney(server, player.id, "films", "film-request", told);
    }

    Json cappedFor(ServerPlayer& player) {
        Json capped = Json::list();
        for (auto& placement : gameDataOf(server).wtoePlacements)
            if (!mayBePaid(player, placement.placement)) capped.as<Json::List>()->push_back(placement.placement);
        return capped;
    }

    bool mayBePaid(ServerPlayer& player, const std::string& placement) {
        const auto& state = player.get<User>().watchAndEarnUserData;
        const Instant* next = state ? state->nextAvailableTimes.get(placement) : nullptr;
        return placement == paidPlacement && nextReward(state.get()) && (!next || *next <= server.now());
    }

    // --- films that were seen

    bool isFilm(const std::string& hole) const { return std::ranges::count(films, hole, &ShownFilm::hole) > 0; }

    // None when it is too early for another film to have ended. The client will say it again.
    std::optional<Json> takeSeen(ServerPlayer& player, const Json& asked) {
        const std::string run = asked["run"].asText(), hole = asked["film"].asText(),
                          placement = asked["placement"].asText();
        const auto& known = player.get<PlayersFilms>().seen;
        const bool isRepeated = std::ranges::count(known, run, &SeenFilm::run) > 0;
        const bool isTooSoon = !known.empty() && server.now() - known.back().time < filmTakes;
        if (run.empty() || std::max(run.size(), placement.size()) > longestWord) return std::nullopt;
        if (isTooSoon && !isRepeated) return std::nullopt;
        if (!isRepeated) {
            auto& own = player.change<PlayersFilms>();
            own.seen.push_back({run, placement, server.now()});
            if (own.seen.size() > rememberedFilms) own.seen.erase(own.seen.begin());
            std::erase(own.holes, hole);
            own.holes.push_back(hole);
            addToJourney(server, player.id, "films", "film-seen", Json::object({{"film", hole}}));
        }
        const auto* reward = nextReward(player.get<User>().watchAndEarnUserData.get());
        return Json::object({{"reward", reward ? *reward : ""}, {"amount", 1}});
    }

    ClaimWatchAndEarnRewardCommand::Result claim(ServerCall& call,
                                                 const ClaimWatchAndEarnRewardCommand::Params& params) {
        auto& seen = call.player.change<PlayersFilms>().seen;
        const auto film = std::ranges::find_if(seen, [&params](const SeenFilm& each) {
            return !each.isPaid && each.placement == params.placement && each.time >= params.userStartedAdTime;
        });
        if (film == seen.end() || !mayBePaid(call.player, params.placement)) return {};
        film->isPaid = true;
        const Reward reward = takeNextReward(call);
        return {ClaimWatchAndEarnRewardCommand::ClaimWatchAndEarnRewardResponseData{giveReward(call, reward),
                                                                                    params.placement}};
    }

    // Turns films that were seen but never claimed into grants, which the home screen fetches.
    void owe(ServerCall& call, Duration since) {
        const auto& known = call.player.get<PlayersFilms>().seen;
        auto isOwed = [&](const SeenFilm& film) { return !film.isPaid && server.now() - film.time >= since; };
        if (std::ranges::none_of(known, isOwed)) return;
        for (auto& film : call.player.change<PlayersFilms>().seen) {
            if (!isOwed(film)) continue;
            film.isPaid = true;
            if (!mayBePaid(call.player, film.placement)) continue;
            auto grant = std::make_shared<DefaultRewardGrant>();
            grant->reason = GrantReason::mysteryBox;
            addGrant(call, grant, takeNextReward(call));
        }
    }

    // --- the track

    const std::string* nextReward(const WatchAndEarnUserData* state) {
        const auto& progress = state ? state->progressiveRewards : std::nullopt;
        if (!progress || !progress->currentRewardTrack) return nullptr;
        const auto* track = gameDataOf(server).progressiveRewardTracks.get(progress->currentRewardTrack->id);
        const auto index = std::size_t(progress->currentRewardTrack->nextToClaimIndex);
        return track && index < track->rewardIds.size() ? &track->rewardIds[index] : nullptr;
    }

    // Changes a copy, because the old record may still be on its way to the player.
    static WatchAndEarnUserData& changeState(ServerCall& call) {
        auto& state = call.player.change<User>().watchAndEarnUserData;
        state = state ? std::make_shared<WatchAndEarnUserData>(*state) : std::make_shared<WatchAndEarnUserData>();
        call.sideband().watchAndEarnUserData = state;
        return *state;
    }

    Reward takeNextReward(ServerCall& call) {
        auto& state = changeState(call);
        const Reward reward(gameDataOf(server).rewards.at(*nextReward(&state)));
        ++state.progressiveRewards->currentRewardTrack->nextToClaimIndex;
        for (auto& placement : gameDataOf(server).wtoePlacements)
            if (placement.placement == paidPlacement)
                state.nextAvailableTimes[paidPlacement] =
                    server.now() + seconds(double(placement.cooldownTimeInSeconds));
        return reward;
    }

    // Begins a new track of rewards each midnight. At the weekend it is a different one.
    void renewTrack(ServerCall& call) {
        const auto& state = call.player.get<User>().watchAndEarnUserData;
        const auto& old =
            state && state->progressiveRewards ? state->progressiveRewards->currentRewardTrack : std::nullopt;
        const auto& tracks = gameDataOf(server).progressiveRewardTracks;
        if (tracks.empty() || (old && old->endTime() > server.now() && tracks.contains(old->id))) return;
        const auto today = std::chrono::floor<std::chrono::days>(server.now());
        const unsigned weekday = std::chrono::weekday(today).iso_encoding();
        auto& rewards = changeState(call).progressiveRewards;
        if (!rewards) rewards.emplace();
        rewards->previousRewardTrack = old;
        Track track;
        track.id = (weekday >= 6 ? tracks.end() - 1 : tracks.begin())->first;
        track.startTime = Instant(today);
        track.duration.days = 1;
        rewards->currentRewardTrack = track;
    }

    // --- for the browser

    HttpResponse pageAbout(const std::string& target) {
        const std::string course = target.empty() ? "" : target.substr(1, target.find('?') - 1);
        std::string rows;
        for (auto& film : films)
            if (film.hole.starts_with(course + " "))
                rows += "<li><b>" + film.hole.substr(course.size() + 1) + "</b> " +
                        asHtml(film.line.contains("en") ? film.line.at("en") : "") + "\n";
        if (course.empty() || rows.empty()) return {.status = 404};
        const auto known = courseOfAsset(gameDataOf(server), course);
        const std::string name = known ? known->getName() : course;
        HttpResponse page{.status = 200,
                          .body = "<!doctype html><meta charset=utf-8><title>" + asHtml(name) + "</title><h1>" +
                                  asHtml(name) + "</h1><ul>" + rows + "</ul>"};
        page.headers.add("Content-Type", "text/html; charset=utf-8");
        return page;
    }

    GameServer& server;
    std::vector<ShownFilm> films;
};
const ServerPageClass<FilmsPage> filmsPage;

}

}
