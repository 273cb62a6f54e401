/*
 * Gives out a new event for each small game every day and judges the shots played in it. The clock
 * alone decides: numberOn turns the time into a day number, and Calendar picks that day's entry
 * from a list that starts over after its last one. Logins, a regular check and the end of a
 * session can lead to tellEvents, which renews a player's state and then sends it. A shot renews
 * the state in the same way, is paid for, and only then is measured against the rings.
 */
#include "features/minigames/service/MiniGamesPage.h"

#include "features/minigames/LuckyShotUserData.h"
#include "features/minigames/service/MiniGameCommands.h"
#include "features/store/RewardPage.h"
#include "server/GameDataPage.h"

namespace Game {

namespace {

// Shared by numberOn and endOf, which must agree on where one event stops and the next starts.
constexpr Duration lengthOfEvent = std::chrono::days(1);
// A connected player may therefore hear of a new event up to about a minute after it has begun.
constexpr Duration lookForNewEvent = std::chrono::minutes(1);

// Events are numbered by the days since 1970.
int numberOn(Instant time) { return int((time - Instant()) / lengthOfEvent); }
// The end is the first moment of the next event: endOf(0) lies 24 hours after the start of the
// count, where numberOn already gives 1.
Instant endOf(int number) { return Instant() + lengthOfEvent * (number + 1); }

template <class Day>
class Calendar {
public:
    Calendar(GameServer& server, const char* file) {
        // If nothing can be read, the list stays empty, on() gives none and the game has no
        // events.
        if (auto text = Folder(server.settings().content).inside("events").read(file))
            days = readJson<std::vector<Day>>(*text);
    }
    // None without any events.
    std::optional<Day> on(int number) const {
        if (days.empty()) return std::nullopt;
        // With three days, number 7 gives index 1, 8 gives 2 and 9 starts again at 0. The entry is
        // copied, so that the number can be written into it without changing the list.
        Day day = days[std::size_t(number) % days.size()];
        day.event.config.sequenceNumber = number;
        return day;
    }

private:
    std::vector<Day> days;
};

class MiniGamesPage : public ServerPage {
public:
    explicit MiniGamesPage(GameServer& server)
        : server(server), luckyShots(server, "luckyshot.json"), miniGolf(server, "minigolf.json") {
        server.when(PlayerMoment::LoggedIn, [this](ServerPlayer& player) {
            // Cleared before tellEvents, or isOver would keep the player on the old event.
            for (MiniGameShots* shots : shotsOf(player.change<User>()))
                shots->isInActiveSession = false;  // of a game that was killed
            tellEvents(player);
        });
        server.every(lookForNewEvent, [this] {
            // Written with this->, since plain server would name the constructor's parameter,
            // which the lambda does not capture.
            for (ServerPlayer* player : this->server.connectedPlayers()) tellNewEvents(*player);
        });
        server.on<SetLuckyShotSessionStateCommand>([this](ServerCall& call, const SessionState& params) {
            return changeSession(call, call.player.change<User>().luckyShotUserData.get(), params);
        });
        server.on<SetMiniGolfSessionStateCommand>([this](ServerCall& call, const SessionState& params) {
            const auto& state = call.player.change<User>().miniGamesUserData;
            // Null if the player has no mini golf state yet; changeSession then has no flag to
            // set.
            return changeSession(call, state && state->miniGolf ? &*state->miniGolf : nullptr, params);
        });
        server.on<TakeLuckyShotCommand>([this](ServerCall& call, const TakeLuckyShotCommand::Params& params) {
            // Only the replay is handed on; the ring named by the client is left unread.
            return takeLuckyShot(call, params.replayShotData);
        });
        server.on<TakeMiniGameShotCommand>([this](ServerCall& call, const TakeMiniGameShotCommand::Params& params) {
            // Refused before a shot is paid for.
            if (params.gameId != MiniGames::MINI_GOLF) throw ServerRefusal("INVALID_DATA", "no such game");
            return takeMiniGolfShot(call, params.replayShotData);
        });
    }

private:
    using SessionState = SetLuckyShotSessionStateCommand::Params;

    // --- sessions: who is in the middle of a game when a new event begins ends the old one first
    static std::vector<MiniGameShots*> shotsOf(const User& user) {
        // The pointers lead into the user's own data, so changes made through them stay with the
        // player. A game not yet begun is left out, and the list may be empty.
        std::vector<MiniGameShots*> all;
        if (user.luckyShotUserData) all.push_back(user.luckyShotUserData.get());
        if (user.miniGamesUserData && user.miniGamesUserData->miniGolf)
            all.push_back(&*user.miniGamesUserData->miniGolf);
        return all;
    }
    bool isOver(const MiniGameShots& shots) const {
        // Any other number counts as over, also a later one after the clock was set back. An
        // active session puts the change off until it ends.
        return shots.sequenceNumber != numberOn(server.now()) && !shots.isInActiveSession;
    }
    void tellNewEvents(ServerPlayer& player) {
        const auto all = shotsOf(player.get<User>());
        if (std::ranges::any_of(all, [this](const MiniGameShots* shots) { return isOver(*shots); })) tellEvents(player);
    }
    Empty changeSession(ServerCall& call, MiniGameShots* shots, const SessionState& params) {
        // The flag comes first, because tellNewEvents reads it through isOver.
        if (shots) shots->isInActiveSession = params.isInActiveSession;
        if (!params.isInActiveSession) tellNewEvents(call.player);
        return {};
    }

    // --- what a player has left; a new event brings new free shots and a full board. None without events.
    static void renew(MiniGameShots& shots, int number, int freeShots) {
        // Paid shots are left as they are and carry over into the new event; free shots left from
        // the old one are replaced, not added up.
        shots.sequenceNumber = number;
        shots.freeShotsRemaining = freeShots;
        shots.targetIndexesAchieved.clear();
        shots.eventEndTime = endOf(number);
    }

    LuckyShotUserData* luckyShotState(ServerPlayer& player) {
        // Read once, so that the day looked up and the number given to renew belong together.
        const int today = numberOn(server.now());
        const auto day = luckyShots.on(today);
        if (!day) return nullptr;
        auto& state = player.change<User>().luckyShotUserData;
        if (!state) state = std::make_shared<LuckyShotUserData>();
        // During an active session the old event stays, together with its shots, rings and wind.
        if (isOver(*state)) {
            renew(*state, today, day->freeShots);
            state->wind = day->wind;
        }
        return state.get();
    }

    MiniGamesUserData::MiniGolfState* miniGolfState(ServerPlayer& player) {
        const int today = numberOn(server.now());
        const auto day = miniGolf.on(today);
        if (!day) return nullptr;
        auto& state = player.change<User>().miniGamesUserData;
        if (!state) state = std::make_shared<MiniGamesUserData>();
        // The outer data may be there without the mini golf part, so each is made only if it is
        // missing.
        if (!state->miniGolf) state->miniGolf.emplace();
        auto& golf = *state->miniGolf;
        if (isOver(golf)) {
            renew(golf, today, day->freeShots);
            golf.eventId = day->event.config.id;
            // Stored for the client; takeMiniGolfShot works out the pin again from the number of
            // the shot's own event.
            golf.assignedTee = choiceOf(player, today, day->event.config.tees.size());
            golf.assignedPin = choiceOf(player, today, day->event.config.pins.size());
        }
        return &golf;
    }

    // The same for a player all day, so that a shot can still be judged on the next one.
    static int choiceOf(const ServerPlayer& player, int number, std::size_t choices) {
        // With 4 choices, a hash of 9 gives 19 % 4 = 3 for number 10 and 20 % 4 = 0 for number 11.
        // An empty list gives 0 instead of a division by zero, so the index still has to be
        // checked.
        return choices ? int((std::hash<std::string>()(player.id) + std::size_t(number)) % choices) : 0;
    }

    void tellEvents(ServerPlayer& player) {
        SidebandData& changes = server.callOf(player).sideband();
        // Renews the state before it is put into the sideband. The event is then looked up by the
        // state's own number, which may be an older one during a session. That lookup finds a day,
        // since a state is returned only if the list has entries.
        if (const auto* shots = luckyShotState(player)) {
            changes.luckyShotUserData = player.get<User>().luckyShotUserData;
            LuckyShotDataUpdatedMessage event;
            event.updatedLuckyShotData = luckyShots.on(shots->sequenceNumber)->event;
            player.push<LuckyShotTopic>(event);
        }
        if (const auto* shots = miniGolfState(player)) {
            changes.miniGamesUserData = player.get<User>().miniGamesUserData;
            MiniGamesDataUpdatedMessage event;
            event.updatedMiniGamesData = miniGolf.on(shots->sequenceNumber)->event;
            player.push<MiniGamesTopic>(event);
        }
    }

    // --- shots

    // The event that a shot was played in: it may have been on its way since the day before.
    static int numberOf(const ReplayShotData& shot, const MiniGameShots& shots) {
        const int present = shots.sequenceNumber;
        // With a present number of 100, a shot made on day 99 is judged as 99. One from day 95 is
        // also judged as 99, as this goes back a single event at most. Without a time of creation
        // the present event counts.
        return shot.createdTime && numberOn(*shot.createdTime) < present ? present - 1 : present;
    }

    // The innermost ring that is not won yet; none outside of all of them.
    template <class Config>
    static std::optional<int> ringOf(const ReplayShotData& shot, const MiniGameEvent<Config>& event, const Vec3& cup,
                                     const std::set<int>& won) {
        // The shot has been paid for by now, so one without a replay counts as a miss.
        if (!shot.shotReplayData) return std::nullopt;
        const Vec3& end = shot.shotReplayData->results.stopPosition;
        // Measured along the ground only, without the height.
        const float distance = glm::distance(Vec2(end.x, end.z), Vec2(cup.x, cup.z));
        const int rings = std::min(event.maxTargetRings, int(event.config.ringRadii.size()));
        // Finds the innermost ring only if the radii grow with the index. A ring already won is
        // passed over in favour of the next one out that still holds the ball.
        for (int ring = 0; ring < rings; ++ring)
            if (!won.contains(ring) && distance <= event.config.ringRadii[std::size_t(ring)]) return ring;
        return std::nullopt;
    }

    // Free shots go first. None when there was nothing left to shoot with.
    static std::optional<MiniGameShotType> pay(MiniGameShots& shots) {
        // The comma lowers the counter first and then returns the kind, which later selects the
        // reward row.
        if (shots.freeShotsRemaining > 0) return --shots.freeShotsRemaining, MiniGameShotType::free;
        if (shots.paidShotsRemaining > 0) return --shots.paidShotsRemaining, MiniGameShotType::paid;
        return std::nullopt;
    }

    template <class Row>
    MiniGameShotResult win(ServerCall& call, MiniGameShots& shots, int ring, int rings, const std::vector<Row>& rows,
                           const std::function<bool(const Row&)>& isOfShot) {
        shots.targetIndexesAchieved.insert(ring);
        // The ring has been added just before, so with three rings the third different one empties
        // the set and the next shot meets a full board.
        if (int(shots.targetIndexesAchieved.size()) >= rings) shots.targetIndexesAchieved.clear();
        // The first row that fits is used. Without one the ring still counts as won, but there is
        // no reward.
        const auto row = std::ranges::find_if(rows, isOfShot);
        return {row == rows.end() ? std::nullopt : std::optional(giveReward(call, row->rewardDefn))};
    }

    MiniGameShotResult takeLuckyShot(ServerCall& call, const ReplayShotData& shot) {
        LuckyShotUserData* state = luckyShotState(call.player);
        if (!state) return {};
        call.sideband().luckyShotUserData = call.player.get<User>().luckyShotUserData;
        // Paid before the ring is looked for, so a miss uses up a shot too.
        const auto kind = pay(*state);
        if (!kind) return {};
        ++state->shotsTaken;
        const auto day = luckyShots.on(numberOf(shot, *state));
        // Only the first cup is used for the lucky shot; a day without cups can only give misses.
        const auto ring =
            day->cups.empty() ? std::nullopt : ringOf(shot, day->event, day->cups[0], state->targetIndexesAchieved);
        if (!ring) return {};
        return win<LuckyShotRewardItem>(call, *state, *ring, day->event.maxTargetRings,
                                        gameDataOf(server).luckyShotRewards, [&](const LuckyShotRewardItem& row) {
                                            // All three must agree, so the same ring may bring
                                            // something else for a free shot than for a paid one.
                                            return row.difficultyLevel == day->event.config.difficultyLevel &&
                                                   row.shotType == *kind && row.ringIndex == *ring;
                                        });
    }

    MiniGameShotResult takeMiniGolfShot(ServerCall& call, const ReplayShotData& shot) {
        auto* state = miniGolfState(call.player);
        if (!state) return {};
        call.sideband().miniGamesUserData = call.player.get<User>().miniGamesUserData;
        const auto kind = pay(*state);
        if (!kind) return {};
        const int number = numberOf(shot, *state);
        const auto day = miniGolf.on(number);
        const MiniGameConfig& config = day->event.config;
        // Worked out from the number of the shot's event, because the pin in the state belongs to
        // the present one.
        const auto pin = std::size_t(choiceOf(call.player, number, config.pins.size()));
        // Pins and cups are separate lists, so an index that fits the first is checked against the
        // second before use.
        const auto ring = pin < day->cups.size()
                              ? ringOf(shot, day->event, day->cups[pin], state->targetIndexesAchieved)
                              : std::nullopt;
        if (!ring) return {};
        return win<MiniGamesRewardItem>(call, *state, *ring, day->event.maxTargetRings,
                                        gameDataOf(server).miniGamesRewards, [&](const MiniGamesRewardItem& row) {
                                            // The rows count holes from 0 and the config from 1:
                                            // holeIndex 4 belongs to miniGameHole 5.
                                            return row.difficultyLevel == config.difficultyLevel &&
                                                   row.holeIndex + 1 == config.miniGameHole && row.shotType == *kind &&
                                                   row.ringIndex == *ring;
                                        });
    }

    GameServer& server;
    // Both calendars are filled once, in the constructor; nothing here reads their files again.
    Calendar<LuckyShotDay> luckyShots;
    Calendar<MiniGolfDay> miniGolf;
};
const ServerPageClass<MiniGamesPage> miniGamesPage;

}

}
