#include "features/minigames/server/MiniGamesPage.h"

#include "features/minigames/LuckyShotUserData.h"
#include "features/minigames/service/MiniGameCommands.h"
#include "features/progression/server/ShotDeed.h"
#include "features/store/server/Rewards.h"
#include "physics/ground/Cup.h"
#include "server/Calendar.h"
#include "server/GameDataPage.h"
#include "server/Ground.h"
#include "server/NamedContent.h"
#include "server/OneByOne.h"

namespace Game {

namespace {

const std::string daily = "daily";  // the series of both games
// While such a series runs, the game of its file is closed: "pause", "pause-bob".
bool isPause(const std::string& series) { return series.starts_with("pause"); }
constexpr float besideBallPlace = 3;  // feet; a client puts its ball on the ground, or on a tee

class MiniGamesPage : public ServerPage {
public:
    explicit MiniGamesPage(GameServer& gameServer)
        : server(gameServer),
          luckyShots(server, "luckyshot.json", isPause),
          miniGolf(server, "minigolf.json", isPause) {
        server.when(PlayerMoment::LoggedIn, [this](ServerPlayer& player) {
            for (MiniGameShots* shots : shotsOf(player.change<User>()))
                shots->isInActiveSession = false;  // the game may have been killed
            tellEvents(player);
        });
        server.when(PlayerMoment::Returned, [this](ServerPlayer& player) { tellNewEvents(player); });
        const auto tellAll = [this] { eachConnected(server, [this](ServerPlayer& player) { tellNewEvents(player); }); };
        const auto checkPause = [this](const auto& run) { expectPlayers(server, run.entry->players); };
        luckyShots.tryAll(checkPause), miniGolf.tryAll(checkPause);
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
        auto runs = events.on(server.now());
        std::erase_if(runs, [](auto& run) { return run.series != daily; });
        return runs.empty() ? std::nullopt : std::optional(runs.back());
    }
    struct Closing {
        std::optional<Instant> until;  // none: the game is open
        bool isRestriction = false;    // closed to this player, and not to everybody
    };
    template <class Day>
    Closing closingOf(const Calendar<Day>& events, const ServerPlayer& player, const MiniGameShots& shots) const {
        Closing closing;
        for (auto& run : events.on(server.now())) {
            const auto& players = run.entry->players;
            if (!isPause(run.series) || (!players.empty() && !std::ranges::count(players, player.id))) continue;
            closing.until = std::max(closing.until.value_or(run.end()), run.end());
            closing.isRestriction |= !players.empty();
        }
        const auto calledOff = events.findCalledOff(daily, shots.sequenceNumber);
        if (!closing.until && calledOff && server.now() < calledOff->end()) closing.until = calledOff->end();
        return closing;
    }
    static bool isOver(const MiniGameShots& shots, const EventRun& today) {
        return shots.sequenceNumber != today.number && !shots.isInActiveSession;
    }
    template <class Day>
    bool hasNews(const ServerPlayer& player, const MiniGameShots& shots, bool isRestricted,
                 const Calendar<Day>& events) const {
        const auto event = today(events);
        const Closing closing = closingOf(events, player, shots);
        return (event && isOver(shots, *event)) || shots.cooldownEndTime != closing.until ||
               isRestricted != closing.isRestriction;
    }
    void tellNewEvents(ServerPlayer& player) {
        const User& user = player.get<User>();
        const auto* luckyShot = user.luckyShotUserData.get();
        const auto* games = user.miniGamesUserData.get();
        const auto* golf = games && games->miniGolf ? &*games->miniGolf : nullptr;
        if ((luckyShot && hasNews(player, *luckyShot, luckyShot->luckyShotRestriction, luckyShots)) ||
            (golf && hasNews(player, *golf, golf->miniGolfRestriction, miniGolf)))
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
        if (!state) return nullptr;
        const Closing closing = closingOf(luckyShots, player, *state);
        state->cooldownEndTime = closing.until, state->luckyShotRestriction = closing.isRestriction;
        return runOf(luckyShots, state->sequenceNumber) ? state.get() : nullptr;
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
        const Closing closing = closingOf(miniGolf, player, golf);
        golf.cooldownEndTime = closing.until, golf.miniGolfRestriction = closing.isRestriction;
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

    static bool isRepeatable(const LuckyShotRewardItem*) { return false; }
    static bool isRepeatable(const MiniGamesRewardItem* row) { return row && row->repeatable; }

    // A ring leaves the board, unless it can be won again at once. When nothing else is left, the board is full again.
    // `rowOf` gives what a ring pays for this kind of shot, or null.
    template <class RowOf>
    MiniGameShotResult win(ServerCall& call, MiniGameShots& shots, const RingHit& hit, int rings, RowOf rowOf) {
        server.tell(call, hit);
        const auto* row = rowOf(hit.ring);
        auto& won = shots.targetIndexesAchieved;
        if (!isRepeatable(row)) won.insert(hit.ring);
        bool isCleared = true;
        for (int ring = 0; ring < rings; ++ring) isCleared &= won.contains(ring) || isRepeatable(rowOf(ring));
        if (isCleared) won.clear();
        return {row ? std::optional(giveReward(call, row->rewardDefn)) : std::nullopt};
    }
    template <class Row>
    static const Row* find(const std::vector<Row>& rows, const std::function<bool(const Row&)>& isMeant) {
        const auto row = std::ranges::find_if(rows, isMeant);
        return row == rows.end() ? nullptr : &*row;
    }

    MiniGameShotResult takeLuckyShot(ServerCall& call, const ReplayShotData& shot) {
        LuckyShotUserData* state = luckyShotState(call.player);
        if (!state) return {};
        call.sideband().luckyShotUserData = call.player.get<User>().luckyShotUserData;
        if (state->luckyShotRestriction) return {};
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
        return win(call, *state, {played.on, *ring}, day.event.maxTargetRings, [&](int ring) {
            return find<LuckyShotRewardItem>(gameDataOf(server).luckyShotRewards, [&](auto& row) {
                return row.difficultyLevel == day.event.config.difficultyLevel && row.shotType == *kind &&
                       row.ringIndex == ring;
            });
        });
    }

    MiniGameShotResult takeMiniGolfShot(ServerCall& call, const ReplayShotData& shot) {
        auto* state = miniGolfState(call.player);
        if (!state) return {};
        call.sideband().miniGamesUserData = call.player.get<User>().miniGamesUserData;
        if (state->miniGolfRestriction) return {};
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
        return win(call, *state, {played.on, *ring}, day.event.maxTargetRings, [&](int ring) {
            return find<MiniGamesRewardItem>(gameDataOf(server).miniGamesRewards, [&](auto& row) {
                return row.difficultyLevel == config.difficultyLevel && row.holeIndex + 1 == config.miniGameHole &&
                       row.shotType == *kind && row.ringIndex == ring;
            });
        });
    }

    GameServer& server;
    Calendar<LuckyShotDay> luckyShots;
    Calendar<MiniGolfDay> miniGolf;
};
const ServerPageClass<MiniGamesPage> miniGamesPage;

}

}
