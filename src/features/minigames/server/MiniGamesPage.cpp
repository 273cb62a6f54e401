/*
 * Keeps each player's lucky shot and mini golf state in step with the current events, judges the
 * shots that clients send and gives out rewards. Before an event is sent or a shot is judged,
 * luckyShotState or miniGolfState calls keepUp, which renews the state kept in the player's User.
 * Records kept by the name of the game remember what was given of the present event and what was
 * left of the one before. A shot then passes eventOf, the checks of place and closing, takeOne and
 * judge, in that order.
 */
#include "features/minigames/server/MiniGameEvents.h"

#include "features/matches/server/ShotLanding.h"
#include "features/minigames/MiniGamesUserData.h"
#include "features/minigames/service/MiniGameCommands.h"
#include "features/minigames/service/RingRewards.h"
#include "features/progression/server/ShotDeed.h"
#include "features/store/server/Rewards.h"
#include "physics/ground/Cup.h"
#include "server/GameDataPage.h"
#include "server/OneByOne.h"

namespace Game {

namespace {

using MiniGolfState = MiniGamesUserData::MiniGolfState;

// What a player had left of the event before, by the small game. It comes again if the server had a wrong clock since.
struct MiniGameDayLeft {
    // With the default number of -1, a record that was never written matches no event numbered
    // from 0 up, so keepUp deals out a fresh day.
    int number = -1, freeShots = 0;
    std::set<int> won;
    static void describe(Fields<MiniGameDayLeft>& f) {
        f("number", &MiniGameDayLeft::number), f("freeShots", &MiniGameDayLeft::freeShots);
        f("won", &MiniGameDayLeft::won);
    }
};

// The flag has another name in each state. These overloads let the templates hasNews and keepUp
// reach it, and keepUp also assigns through the reference.
bool& isClosedTo(LuckyShotUserData& player) { return player.luckyShotRestriction; }
bool& isClosedTo(MiniGolfState& player) { return player.miniGolfRestriction; }

// The type of the config alone decides; its contents are not read.
PlayedIn modeOf(const LuckyShotConfig&) { return PlayedIn::LuckyShot; }
PlayedIn modeOf(const MiniGameConfig&) { return PlayedIn::MiniGolf; }

// Without a row a ring counts as not repeatable, so judge takes it off the board even though it
// brings no reward. Lucky shot rings can never be won again at once.
bool isRepeatable(const LuckyShotRewardItem*) { return false; }
bool isRepeatable(const MiniGamesRewardItem* row) { return row && row->repeatable; }

// A player's choice stays the same for the whole event, so that a late shot can still be judged on the next day.
int choiceOf(const ServerPlayer& player, int number, std::size_t choices) {
    // The choice moves on by one with each number: a hash of 10 with 3 choices gives 14 % 3 = 2
    // for event 4 and 15 % 3 = 0 for event 5. Without choices the result is 0, which avoids a
    // division by zero, so callers must still check the index against their list.
    return choices ? int((std::hash<std::string>()(player.id) + std::size_t(number)) % choices) : 0;
}

// Takes one shot, a free one if possible. None if the player has no shots left.
std::optional<MiniGameShotType> takeOne(MiniGameShots& shots) {
    if (shots.shotsRemaining() == 0) return std::nullopt;
    // The same kind decides which counter goes down and, in judge, which reward row applies, so a
    // player is rewarded for the kind of shot that was used up.
    const MiniGameShotType kind = nextShotOf(shots);
    if (kind == MiniGameShotType::free)
        --shots.freeShotsRemaining;
    else
        --shots.paidShotsRemaining;
    return kind;
}

// Height is left out: (0, 5, 0) and (3, 0, 4) are 5 apart.
float across(const Vec3& a, const Vec3& b) { return glm::distance(Vec2(a.x, a.z), Vec2(b.x, b.z)); }

bool isPlayedFrom(const ReplayShotData& shot, const Vec3& place) {
    constexpr float besideBallPlace = 3;  // feet; a client puts its ball on the ground, or on a tee
    // A shot that is not whole is turned down before its first snapshot is read.
    return shot.isWhole() && across(shot.shotReplayData->getFirstSnapshot()->position, place) <= besideBallPlace;
}

// The innermost ring around the ball that has not been won yet; none if there is no such ring. The recorded flight shows
// where the ball lies. The client also sends a resting place, which only counts if it is within Cup::innerLip of that.
template <class Config>
std::optional<int> ringOf(const ReplayShotData& shot, const MiniGameEvent<Config>& event, const Vec3& cup,
                          const std::set<int>& won) {
    // The replay is read without a test here, because both callers of judge have already had
    // isPlayedFrom turn down shots that are not whole.
    const ShotReplayDataModel& flight = *shot.shotReplayData;
    const Vec3 &end = flight.lastSnapshot().position, &said = flight.results.stopPosition;
    const float distance = across(across(end, said) <= Cup::innerLip ? said : end, cup);
    // The smaller count wins, so ringRadii is not read past its end when the event names more
    // rings than it has radii.
    const int rings = std::min(event.maxTargetRings, int(event.config.ringRadii.size()));
    // The search relies on radii that grow with the index. With radii 2, 5 and 10 and a distance
    // of 4, ring 1 is found; if that is already won, the same shot gets ring 2.
    for (int ring = 0; ring < rings; ++ring)
        if (!won.contains(ring) && distance <= event.config.ringRadii[std::size_t(ring)]) return ring;
    return std::nullopt;
}

// The handlers registered in the constructor capture this, so the page has to live as long as the
// server may call them.
class MiniGamesPage : public ServerPage {
public:
    explicit MiniGamesPage(GameServer& gameServer)
        : server(gameServer),
          luckyShots(server, PlayedIn::LuckyShot, "luckyshot.json"),
          miniGolf(server, PlayedIn::MiniGolf, "minigolf.json") {
        server.when(PlayerMoment::LoggedIn, [this](ServerPlayer& player) {
            // The flags are cleared before tellEvents, since isOver holds back a new event as long
            // as a session counts as active.
            const User& user = player.change<User>();  // the game may have been killed
            if (user.luckyShotUserData) user.luckyShotUserData->isInActiveSession = false;
            if (auto* golf = golfOf(user)) golf->isInActiveSession = false;
            tellEvents(player);
        });
        server.when(PlayerMoment::Returned, [this](ServerPlayer& player) { tellNewEvents(player); });
        // Both calendars share this hearer. tellNewEvents compares state for each player, so those
        // for whom nothing has changed get no message.
        const auto tellAll = [this] { eachConnected(server, [this](ServerPlayer& player) { tellNewEvents(player); }); };
        luckyShots.whenChanged(tellAll);
        miniGolf.whenChanged(tellAll);
        server.on<SetLuckyShotSessionStateCommand>([this](ServerCall& call, const SessionState& params) {
            // The pointer is null for a player who has no lucky shot state yet; changeSession
            // accepts that.
            return changeSession(call, call.player.change<User>().luckyShotUserData.get(), params);
        });
        server.on<SetMiniGolfSessionStateCommand>([this](ServerCall& call, const SessionState& params) {
            return changeSession(call, golfOf(call.player.change<User>()), params);
        });
        server.on<TakeLuckyShotCommand>([this](ServerCall& call, const TakeLuckyShotCommand::Params& params) {
            // Only the replay is passed on. The ring that the client names is left unread, as
            // judge works it out from the flight.
            return takeLuckyShot(call, params.replayShotData);
        });
        server.on<TakeMiniGameShotCommand>([this](ServerCall& call, const TakeMiniGameShotCommand::Params& params) {
            // The refusal comes before any state is touched, so it costs no shot.
            if (params.gameId != MiniGames::MINI_GOLF) throw ServerRefusal("INVALID_DATA", "no such game");
            return takeMiniGolfShot(call, params.replayShotData);
        });
    }

private:
    using SessionState = SetLuckyShotSessionStateCommand::Params;

    // Either level may be absent: the data of the small games, or the mini golf part in it. The
    // result points into the user's own data, so writing through it changes the player even though
    // the User is const here.
    static MiniGolfState* golfOf(const User& user) {
        const auto& games = user.miniGamesUserData;
        return games && games->miniGolf ? &*games->miniGolf : nullptr;
    }

    // --- sessions: a player who is in the middle of a game when a new event begins may end the old one first

    Empty changeSession(ServerCall& call, MiniGameShots* shots, const SessionState& params) {
        // The flag is set before tellNewEvents, which reads it: ending a session is what lets a
        // waiting event or a mended one through.
        if (shots) shots->isInActiveSession = params.isInActiveSession;
        if (!params.isInActiveSession) tellNewEvents(call.player);
        return {};
    }
    // A player on event 7 keeps it after 8 has begun for as long as the session lasts, and moves
    // on once it ends. A state that was never given an event is over even during a session.
    static bool isOver(const MiniGameShots& shots, const EventRun& today) {
        const bool isNew = !shots.eventEndTime;  // then the number says nothing
        return isNew || (shots.sequenceNumber != today.number && !shots.isInActiveSession);
    }
    template <class Config, class State>
    static bool hasNews(ServerPlayer& player, State* state, const MiniGameEvents<Config>& events) {
        // Nothing is changed here; the conditions are those on which keepUp acts. Besides a new or
        // mended event, a pause that begins, ends or changes its length is news too, and shows as
        // a difference in cooldownEndTime or in the restriction.
        if (!state) return false;
        const auto event = events.today();
        const auto closing = events.closingFor(player, *state);
        const bool isMended = event && !state->isInActiveSession && events.isMended(player, *event);
        return isMended || (event && isOver(*state, *event)) || state->cooldownEndTime != closing.until ||
               isClosedTo(*state) != closing.isRestriction;
    }
    void tellNewEvents(ServerPlayer& player) {
        const User& user = player.get<User>();
        // News in one game is enough to send both, since tellEvents does not tell them apart.
        if (hasNews(player, user.luckyShotUserData.get(), luckyShots) || hasNews(player, golfOf(user), miniGolf))
            tellEvents(player);
    }
    void tellEvents(ServerPlayer& player) {
        SidebandData& changes = server.callOf(player).sideband();
        // The state is brought up to date before it goes into the sideband. The event sent is the
        // one numbered in the state, not today's, so a player in an unfinished session keeps the
        // matching event. toSend needs a number that can be found, and keepUp has returned null
        // otherwise.
        if (const auto* shots = luckyShotState(player)) {
            changes.luckyShotUserData = player.get<User>().luckyShotUserData;
            LuckyShotDataUpdatedMessage event;
            event.updatedLuckyShotData = luckyShots.toSend(shots->sequenceNumber);
            player.push<LuckyShotTopic>(event);
        }
        if (const auto* shots = miniGolfState(player)) {
            changes.miniGamesUserData = player.get<User>().miniGamesUserData;
            MiniGamesDataUpdatedMessage event;
            event.updatedMiniGamesData = miniGolf.toSend(shots->sequenceNumber);
            player.push<MiniGamesTopic>(event);
        }
    }

    // --- what a player has left. None before the first event.

    LuckyShotUserData* luckyShotState(ServerPlayer& player) {
        auto& state = player.change<User>().luckyShotUserData;
        // No state is made while there is no event to fill it. One that exists is kept up even
        // between events, because pauses still have to be entered in it.
        if (!state && !luckyShots.today()) return nullptr;
        if (!state) state = std::make_shared<LuckyShotUserData>();
        return keepUp(player, *state, luckyShots, [&](const auto& event) { state->wind = event.entry->wind; });
    }
    MiniGolfState* miniGolfState(ServerPlayer& player) {
        auto& state = player.change<User>().miniGamesUserData;
        if (!golfOf(player.get<User>())) {
            if (!miniGolf.today()) return nullptr;
            // The outer data may exist without the mini golf part, so the two are made separately.
            if (!state) state = std::make_shared<MiniGamesUserData>();
            state->miniGolf = MiniGamesUserData::MiniGolfState{};
        }
        return keepUp(player, *state->miniGolf, miniGolf, [&](const auto& event) {
            const MiniGameConfig& config = event.entry->event.config;
            state->miniGolf->eventId = config.id;
            // Tee and pin are stored for the client. takeMiniGolfShot works them out again from
            // the number of the event in which the shot was played.
            state->miniGolf->assignedTee = choiceOf(player, event.number, config.tees.size());
            state->miniGolf->assignedPin = choiceOf(player, event.number, config.pins.size());
        });
    }
    // A new event brings new free shots and a full board. `begin` adds what only this game has. If the host has mended
    // the event meanwhile, the player gets the shots that were missing.
    template <class Config, class State, class Begin>
    static State* keepUp(ServerPlayer& player, State& state, const MiniGameEvents<Config>& events, Begin begin) {
        auto event = events.today();
        // Decided before the state is written, because the assignments below change the number
        // that isOver compares.
        const bool isNew = event && isOver(state, *event);
        if (isNew) {
            const MiniGameDayLeft present{state.sequenceNumber, state.freeShotsRemaining, state.targetIndexesAchieved};
            // The record of the event being left takes the place of the one stored before. If the
            // clock goes from 7 to 8 and back to 7, the stored 7 returns with its remaining shots
            // and won rings, instead of a second set of free shots. Paid shots are not touched.
            MiniGameDayLeft next = std::exchange(player.change<MiniGameDayLeft>(events.name()), present);
            if (next.number != event->number) next = {event->number, event->entry->freeShots, {}};
            state.sequenceNumber = next.number, state.freeShotsRemaining = next.freeShots;
            state.targetIndexesAchieved = next.won;
        } else if (event && !state.isInActiveSession && events.isMended(player, *event)) {
            // Free shots mended from 3 to 5 add 2; mended from 3 to 2 they add none, and nothing
            // is taken away.
            const int given = player.get<MiniGameDayGiven>(events.name()).freeShots;
            state.freeShotsRemaining += std::max(event->entry->freeShots - given, 0);
        } else {
            // Without an event the block below is skipped, so the player keeps what was given.
            event.reset();
        }
        if (event) {
            state.eventEndTime = event->end();
            begin(*event);
            // Recorded last, after the old count of free shots has been read. From then on
            // isMended is false, so the missing shots are not added twice.
            player.change<MiniGameDayGiven>(events.name()) = events.asGiven(*event);
        }
        // Done on every call, as a pause can come or go without a new event. It follows the change
        // of sequenceNumber, by which closingFor looks up an event that was called off.
        const auto closing = events.closingFor(player, state);
        state.cooldownEndTime = closing.until, isClosedTo(state) = closing.isRestriction;
        // Null if the calendar no longer knows the player's event. Callers stop then, because
        // eventOf and toSend use the result of find without a test.
        return events.find(state.sequenceNumber) ? &state : nullptr;
    }

    // --- shots

    MiniGameShotResult takeLuckyShot(ServerCall& call, const ReplayShotData& shot) {
        LuckyShotUserData* state = luckyShotState(call.player);
        if (!state) return {};
        // Set ahead of the returns below, so that the client also gets its state when the shot
        // does not count.
        call.sideband().luckyShotUserData = call.player.get<User>().luckyShotUserData;
        const auto event = luckyShots.eventOf(shot, *state);
        const LuckyShotDay& day = *event.entry;
        const LuckyShotConfig& config = day.event.config;
        const auto* course = gameDataOf(server).courseConfig.get(config.courseDefn.course);
        // These checks stand before takeOne, so a shot that is turned down here is not used up.
        if (!course || state->luckyShotRestriction || !isPlayedFrom(shot, config.ballPos)) return {};
        // Built on the ground of the event being judged, so a late shot is measured against the
        // cup of its own day.
        const HoleInPlay hole(luckyShots.groundOf(event).made, (*course)->asset, config.courseDefn.hole, 0,
                              int(config.pin));
        const auto kind = takeOne(*state);
        if (!kind) return {};
        ++state->shotsTaken;
        return judge(call, *state, shot, Turn<LuckyShotConfig>{day, hole.cup, *kind},
                     gameDataOf(server).luckyShotRewards);
    }

    MiniGameShotResult takeMiniGolfShot(ServerCall& call, const ReplayShotData& shot) {
        MiniGolfState* state = miniGolfState(call.player);
        if (!state) return {};
        call.sideband().miniGamesUserData = call.player.get<User>().miniGamesUserData;
        const auto event = miniGolf.eventOf(shot, *state);
        const MiniGolfDay& day = *event.entry;
        const MiniGameConfig& config = day.event.config;
        // Taken from event.number and not from the state, whose assigned tee and pin belong to the
        // present event and would be wrong for a late shot.
        const auto tee = std::size_t(choiceOf(call.player, event.number, config.tees.size())),
                   pin = std::size_t(choiceOf(call.player, event.number, config.pins.size()));
        // choiceOf gives 0 for an empty list, so these comparisons also stop an event without tees
        // or cups.
        if (state->miniGolfRestriction || tee >= day.tees.size() || pin >= day.cups.size() ||
            !isPlayedFrom(shot, day.tees[tee]))
            return {};
        const auto kind = takeOne(*state);
        if (!kind) return {};
        return judge(call, *state, shot, Turn<MiniGameConfig>{day, day.cups[pin], *kind},
                     gameDataOf(server).miniGamesRewards);
    }

    template <class Config>
    struct Turn {
        // Refers into the event that the caller holds, so a Turn must not outlive that call.
        const MiniGameDay<Config>& day;
        Vec3 cup;
        MiniGameShotType kind;
    };
    // A ring leaves the board, unless it can be won again at once. When nothing else is left, the board is full again.
    template <class Config, class Row>
    MiniGameShotResult judge(ServerCall& call, MiniGameShots& shots, const ReplayShotData& shot,
                             const Turn<Config>& turn, const std::vector<Row>& rewards) {
        const auto& event = turn.day.event;
        const ShotPlayed played = shotPlayed({.mode = modeOf(event.config), .id = event.config.id}, shot);
        // Told before the ring is looked for, so that misses count as played too.
        server.tell(call, played);
        auto& won = shots.targetIndexesAchieved;
        const auto ring = ringOf(shot, event, turn.cup, won);
        if (!ring) return {};
        server.tell(call, RingHit{played.on, *ring});
        // The row depends on the kind of shot, so whether a ring is repeatable may differ between
        // free and paid shots.
        const auto rewardOf = [&](int each) { return rewardOfRing(rewards, event.config, turn.kind, each); };
        const Row* row = rewardOf(*ring);
        if (!isRepeatable(row)) won.insert(*ring);
        // With three rings of which ring 2 is repeatable, the board is full again as soon as 0 and
        // 1 are won. The ring just hit has to be in the set by now, or the last one would not
        // complete it.
        bool isCleared = true;
        for (int each = 0; each < event.maxTargetRings; ++each)
            isCleared &= won.contains(each) || isRepeatable(rewardOf(each));
        if (isCleared) won.clear();
        return {row ? std::optional(giveReward(call, row->rewardDefn)) : std::nullopt};
    }

    // Declared before the two event lists, because their initialisers use this member.
    GameServer& server;
    MiniGameEvents<LuckyShotConfig> luckyShots;
    MiniGameEvents<MiniGameConfig> miniGolf;
};
const ServerPageClass<MiniGamesPage> miniGamesPage;

}

}
