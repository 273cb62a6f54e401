#include "features/minigames/server/MiniGamesPage.h"

#include "features/minigames/LuckyShotUserData.h"
#include "features/minigames/service/MiniGameCommands.h"
#include "features/progression/server/ShotDeed.h"
#include "features/store/server/Rewards.h"
#include "physics/ground/Cup.h"
#include "server/Calendar.h"
#include "server/GameDataPage.h"
#include "server/Ground.h"
#include "server/OneByOne.h"

namespace Game {

namespace {

const std::string daily = "daily";  // the series of both games
const std::string pause = "pause";  // the game of this file is closed while this runs
bool isPause(const std::string& series) { return series == pause; }
constexpr float besideBallPlace = 3;  // feet; a client puts its ball on the ground, or on a tee

class MiniGamesPage : public ServerPage {
public:
    explicit MiniGamesPage(GameServer& server)
        : server(server), luckyShots(server, "luckyshot.json", isPause), miniGolf(server, "minigolf.json", isPause) {
        server.when(PlayerMoment::LoggedIn, [this](ServerPlayer& player) {
            for (MiniGameShots* shots : shotsOf(player.change<User>()))
                shots->isInActiveSession = false;  // the game may have been killed
            tellEvents(player);
        });
        server.when(PlayerMoment::Returned, [this](ServerPlayer& player) { tellNewEvents(player); });
        const auto tellAll = [this] {
            eachConnected(this->server, [this](ServerPlayer& player) { tellNewEvents(player); });
        };
        luckyShots.whenChanged([tellAll](const auto&) { tellAll(); }), luckyShots.follow(tellAll);
        miniGolf.whenChanged([tellAll](const auto&) { tellAll(); }), miniGolf.follow(tellAll);
        server.on<SetLuckyShotSessionStateCommand>([this](ServerCall& call, const SessionState& params) {
            return changeSession(call, call.player.change<User>().luckyShotUserData.get(), params);
        });
        server.on<SetMiniGolfSessionStateCommand>([this](ServerCall& call, const SessionState& params) {
            const auto& state = call.player.change<User>().miniGamesUserData;
            return changeSession(call, state && state->miniGolf ? &*state->miniGolf : nullptr, params);
        });
        server.on<TakeLuckyShotCommand>([this](ServerCall& call, const TakeLuckyShotCommand::Params& params) {
            return takeLuckyShot(call, params.replayShotData);
        });
        server.on<TakeMiniGameShotCommand>([this](ServerCall& call, const TakeMiniGameShotCommand::Params& params) {
            if (params.gameId != MiniGames::MINI_GOLF) throw ServerRefusal("INVALID_DATA", "no such game");
            return takeMiniGolfShot(call, params.replayShotData);
        });
    }

private:
    using SessionState = SetLuckyShotSessionStateCommand::Params;

    // --- sessions: a player who is in the middle of a game when a new event begins may end the old one first
    static std::vector<MiniGameShots*> shotsOf(const User& user) {
        std::vector<MiniGameShots*> all;
        if (user.luckyShotUserData) all.push_back(user.luckyShotUserData.get());
        if (user.miniGamesUserData && user.miniGamesUserData->miniGolf)
            all.push_back(&*user.miniGamesUserData->miniGolf);
        return all;
    }
    // The present event; none between two events.
    template <class Day>
    auto today(const Calendar<Day>& events) const {
        return latestOf(daily, events);
    }
    template <class Day>
    auto latestOf(const std::string& series, const Calendar<Day>& events) const {
        auto runs = events.on(server.now());
        std::erase_if(runs, [&](auto& run) { return run.series != series; });
        return runs.empty() ? std::nullopt : std::optional(runs.back());
    }
    template <class Day>
    std::optional<Instant> closedUntil(const Calendar<Day>& events, const MiniGameShots& shots) const {
        if (const auto run = latestOf(pause, events)) return run->end();
        const auto calledOff = events.findCalledOff(daily, shots.sequenceNumber);
        return calledOff && server.now() < calledOff->end() ? std::optional(calledOff->end()) : std::nullopt;
    }
    static bool isOver(const MiniGameShots& shots, const EventRun& today) {
        return shots.sequenceNumber != today.number && !shots.isInActiveSession;
    }
    template <class Day>
    bool hasNews(const MiniGameShots* shots, const Calendar<Day>& events) const {
        const auto event = today(events);
        return shots && ((event && isOver(*shots, *event)) || shots->cooldownEndTime != closedUntil(events, *shots));
    }
    void tellNewEvents(ServerPlayer& player) {
        const User& user = player.get<User>();
        const auto& games = user.miniGamesUserData;
        if (hasNews(user.luckyShotUserData.get(), luckyShots) ||
            hasNews(games && games->miniGolf ? &*games->miniGolf : nullptr, miniGolf))
            tellEvents(player);
    }
    Empty changeSession(ServerCall& call, MiniGameShots* shots, const SessionState& params) {
        if (shots) shots->isInActiveSession = params.isInActiveSession;
        if (!params.isInActiveSession) tellNewEvents(call.player);
        return {};
    }

    // --- what a player has left: a new event brings new free shots and a full board. None before the first event.
    static void renew(MiniGameShots& shots, const EventRun& event, int freeShots) {
        shots.sequenceNumber = event.number;
        shots.freeShotsRemaining = freeShots;
        shots.targetIndexesAchieved.clear();
        shots.eventEndTime = event.end();
    }

    LuckyShotUserData* luckyShotState(ServerPlayer& player) {
        auto& state = player.change<User>().luckyShotUserData;
        const auto event = today(luckyShots);
        if (event && !state) state = std::make_shared<LuckyShotUserData>();
        if (event && isOver(*state, *event)) {
            renew(*state, *event, event->entry->freeShots);
            state->wind = event->entry->wind;
        }
        if (state) state->cooldownEndTime = closedUntil(luckyShots, *state);
        return state && runOf(luckyShots, state->sequenceNumber) ? state.get() : nullptr;
    }

    MiniGamesUserData::MiniGolfState* miniGolfState(ServerPlayer& player) {
        auto& state = player.change<User>().miniGamesUserData;
        const auto event = today(miniGolf);
        if (event && !state) state = std::make_shared<MiniGamesUserData>();
        if (event && !state->miniGolf) state->miniGolf.emplace();
        if (!state || !state->miniGolf) return nullptr;
        auto& golf = *state->miniGolf;
        if (event && isOver(golf, *event)) {
            const MiniGameConfig& config = event->entry->event.config;
            renew(golf, *event, event->entry->freeShots);
            golf.eventId = config.id;
            golf.assignedTee = choiceOf(player, event->number, config.tees.size());
            golf.assignedPin = choiceOf(player, event->number, config.pins.size());
        }
        golf.cooldownEndTime = closedUntil(miniGolf, golf);
        return runOf(miniGolf, golf.sequenceNumber) ? &golf : nullptr;
    }

    // A player's choice stays the same for the whole event, so that a late shot can still be judged on the next day.
    static int choiceOf(const ServerPlayer& player, int number, std::size_t choices) {
        return choices ? int((std::hash<std::string>()(player.id) + std::size_t(number)) % choices) : 0;
    }

    // Clients show the last event while the game is closed, also one that was called off.
    template <class Day>
    static std::optional<typename Calendar<Day>::Run> runOf(const Calendar<Day>& events, int number) {
        const auto run = events.find(daily, number);
        return run ? run : events.findCalledOff(daily, number);
    }
    // Whoever plays during the event does so on the same ground.
    template <class Day>
    auto eventOf(PlayedIn game, const Calendar<Day>& events, int number) {
        const auto run = runOf(events, number);
        auto event = run->entry->event;
        event.config.sequenceNumber = number;
        const std::string name = std::string(enumText(game)) + " " + run->id();
        event.config.courseDefn.manifestId = keepGround(server, name, run->end()).manifestId;
        return event;
    }

    void tellEvents(ServerPlayer& player) {
        SidebandData& changes = server.callOf(player).sideband();
        if (const auto* shots = luckyShotState(player)) {
            changes.luckyShotUserData = player.get<User>().luckyShotUserData;
            LuckyShotDataUpdatedMessage event;
            event.updatedLuckyShotData = eventOf(PlayedIn::LuckyShot, luckyShots, shots->sequenceNumber);
            player.push<LuckyShotTopic>(event);
        }
        if (const auto* shots = miniGolfState(player)) {
            changes.miniGamesUserData = player.get<User>().miniGamesUserData;
            MiniGamesDataUpdatedMessage event;
            event.updatedMiniGamesData = eventOf(PlayedIn::MiniGolf, miniGolf, shots->sequenceNumber);
            player.push<MiniGamesTopic>(event);
        }
    }

    // --- shots

    // The event in which a shot was played. That may be the one before, if the shot arrives late.
    template <class Day>
    static auto runOf(const ReplayShotData& shot, const MiniGameShots& shots, const Calendar<Day>& events) {
        const auto present = runOf(events, shots.sequenceNumber);
        const bool isLate = shot.createdTime && *shot.createdTime < present->start();
        const auto before = isLate ? runOf(events, present->number - 1) : std::nullopt;
        return before ? *before : *present;
    }

    template <class Config>
    static Occasion occasionOf(PlayedIn game, const MiniGameEvent<Config>& event) {
        return {.mode = game, .id = event.config.id};  // the shot's record names the place
    }

    static float across(const Vec3& a, const Vec3& b) { return glm::distance(Vec2(a.x, a.z), Vec2(b.x, b.z)); }
    static bool isPlayedFrom(const ReplayShotData& shot, const Vec3& place) {
        return shot.isWhole() && across(shot.shotReplayData->getFirstSnapshot()->position, place) <= besideBallPlace;
    }

    // The innermost ring around the ball that has not been won yet; none if there is no such ring. The recorded flight
    // shows where the ball lies. The client also sends a resting place, which only counts if it is within
    // Cup::innerLip of that.
    template <class Config>
    static std::optional<int> ringOf(const ReplayShotData& shot, const MiniGameEvent<Config>& event, const Vec3& cup,
                                     const std::set<int>& won) {
        const ShotReplayDataModel& flight = *shot.shotReplayData;
        const Vec3 &end = flight.lastSnapshot().position, &said = flight.results.stopPosition;
        const float distance = across(across(end, said) <= Cup::innerLip ? said : end, cup);
        const int rings = std::min(event.maxTargetRings, int(event.config.ringRadii.size()));
        for (int ring = 0; ring < rings; ++ring)
            if (!won.contains(ring) && distance <= event.config.ringRadii[std::size_t(ring)]) return ring;
        return std::nullopt;
    }

    // Takes one shot, a free one if possible. None if the player has no shots left.
    static std::optional<MiniGameShotType> pay(MiniGameShots& shots) {
        if (shots.freeShotsRemaining > 0) return --shots.freeShotsRemaining, MiniGameShotType::free;
        if (shots.paidShotsRemaining > 0) return --shots.paidShotsRemaining, MiniGameShotType::paid;
        return std::nullopt;
    }

    template <class Row>
    MiniGameShotResult win(ServerCall& call, MiniGameShots& shots, const RingHit& hit, int rings,
                           const std::vector<Row>& rows, const std::function<bool(const Row&)>& isOfShot) {
        server.tell(call, hit);
        shots.targetIndexesAchieved.insert(hit.ring);
        if (int(shots.targetIndexesAchieved.size()) >= rings) shots.targetIndexesAchieved.clear();
        const auto row = std::ranges::find_if(rows, isOfShot);
        return {row == rows.end() ? std::nullopt : std::optional(giveReward(call, row->rewardDefn))};
    }

    MiniGameShotResult takeLuckyShot(ServerCall& call, const ReplayShotData& shot) {
        LuckyShotUserData* state = luckyShotState(call.player);
        if (!state) return {};
        call.sideband().luckyShotUserData = call.player.get<User>().luckyShotUserData;
        const LuckyShotDay& day = *runOf(shot, *state, luckyShots).entry;
        if (!isPlayedFrom(shot, day.event.config.ballPos)) return {};
        const auto kind = pay(*state);
        if (!kind) return {};
        ++state->shotsTaken;
        const ShotPlayed played = shotPlayed(occasionOf(PlayedIn::LuckyShot, day.event), shot);
        server.tell(call, played);
        const auto ring =
            day.cups.empty() ? std::nullopt : ringOf(shot, day.event, day.cups[0], state->targetIndexesAchieved);
        if (!ring) return {};
        return win<LuckyShotRewardItem>(call, *state, {played.on, *ring}, day.event.maxTargetRings,
                                        gameDataOf(server).luckyShotRewards, [&](const LuckyShotRewardItem& row) {
                                            return row.difficultyLevel == day.event.config.difficultyLevel &&
                                                   row.shotType == *kind && row.ringIndex == *ring;
                                        });
    }

    MiniGameShotResult takeMiniGolfShot(ServerCall& call, const ReplayShotData& shot) {
        auto* state = miniGolfState(call.player);
        if (!state) return {};
        call.sideband().miniGamesUserData = call.player.get<User>().miniGamesUserData;
        const auto run = runOf(shot, *state, miniGolf);
        const int number = run.number;
        const MiniGolfDay& day = *run.entry;
        const MiniGameConfig& config = day.event.config;
        const auto tee = std::size_t(choiceOf(call.player, number, config.tees.size()));
        if (tee >= day.tees.size() || !isPlayedFrom(shot, day.tees[tee])) return {};
        const auto kind = pay(*state);
        if (!kind) return {};
        const ShotPlayed played = shotPlayed(occasionOf(PlayedIn::MiniGolf, day.event), shot);
        server.tell(call, played);
        const auto pin = std::size_t(choiceOf(call.player, number, config.pins.size()));
        const auto ring =
            pin < day.cups.size() ? ringOf(shot, day.event, day.cups[pin], state->targetIndexesAchieved) : std::nullopt;
        if (!ring) return {};
        return win<MiniGamesRewardItem>(call, *state, {played.on, *ring}, day.event.maxTargetRings,
                                        gameDataOf(server).miniGamesRewards, [&](const MiniGamesRewardItem& row) {
                                            return row.difficultyLevel == config.difficultyLevel &&
                                                   row.holeIndex + 1 == config.miniGameHole && row.shotType == *kind &&
                                                   row.ringIndex == *ring;
                                        });
    }

    GameServer& server;
    Calendar<LuckyShotDay> luckyShots;
    Calendar<MiniGolfDay> miniGolf;
};
const ServerPageClass<MiniGamesPage> miniGamesPage;

}

}
