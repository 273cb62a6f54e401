/*
 * Connects the battles to the server: it answers clients' commands, hears what other features ask,
 * and drives everything by the clock. The constructor registers the handlers, which pass the work
 * to the plans, schedule, lobbies, matches and boards held here. goOn() runs at every step: it
 * first measures for how long nobody could play, repairs the clocks by that much or calls matches
 * off, then lets lobbies and matches do what is due. The time until which battles went on lies in
 * the shared state, so that the first step of a new run can tell how long the server was away.
 */
#include "features/battles/server/BattleMatches.h"

#include "features/battles/BattleMatchEvents.h"
#include "features/battles/server/BattleLobbies.h"
#include "features/clubs/server/ChatPage.h"
#include "features/leaderboards/server/CoinsBoard.h"
#include "features/social/server/SocialPage.h"
#include "net/services/server/Maintenance.h"
#include "net/services/server/RemoteConfiguration.h"
#include "server/Testers.h"

namespace Game {

namespace {

constexpr Duration step = 250ms, scheduleInterval = 1s;
constexpr Duration longestPause = 3s;   // between two steps; after a longer one the server has slept
constexpr Duration notesTheTime = 2s;   // while there is a battle
constexpr Duration waysBack = 15s;      // until the players are there again after the server was ended
constexpr Duration longestRepair = 1h;  // by then they have gone, and nobody plays on

// In the shared state: until when the battles went on.
struct BattlesSeen {
    // Zero means that no battle has been noted yet; timeLost() then reports nothing lost.
    Instant last{};
    static void describe(Fields<BattlesSeen>& f) { f("last", &BattlesSeen::last); }
};

// A null refusal means success and leaves the exception unset.
BattleAnswer answer(const char* refusal) {
    BattleAnswer result;
    if (refusal) result.exception = ServiceException{"", refusal, "battle"};
    return result;
}

// The battles of the calendar: what clients ask, and what is due. BattleSchedule.h says which there are,
// BattleLobbies.h who waits for one, BattleMatches.h how they are played.
class BattlePage : public ServerPage {
public:
    explicit BattlePage(GameServer& gameServer)
        : server(gameServer),
          plans(server),
          field(server),
          stars(server, field),
          boards(server, plans, field),
          schedule(server, plans, stars),
          matches(server, plans, field, stars, schedule, boards),
          lobbies(server, plans, schedule, matches) {
        takeCommands();
        showBoards();
        judgeMatches<BattleReferee>(
            server, [this](ServerCall& call, const std::string& id) { return matches.refereeOf(call, id); },
            [this](ServerCall&, const BattleReferee& referee) { matches.showShot(referee); });
        letWatch();
        followPlayers();
        // The channel's id is a fixed beginning followed by the battle's id. Only those entered in
        // that battle's lobby may come in; channels with another beginning are left to other
        // hearers.
        server.hear<ChatEntered>([this](ServerCall& call, const ChatEntered& entry) {
            constexpr std::string_view begins = BattleSchedule::chatBegins;
            if (!entry.channelId.starts_with(begins)) return;
            const auto& lobby = server.shared().get<BattleLobby>(entry.channelId.substr(begins.size()));
            entry.isAllowed = lobby.find(call.player.id);
            entry.kind = SwitchedOff::battleChats;
        });
        server.hear<BattleCalledOff>(
            [this](ServerCall&, const BattleCalledOff& off) { matches.callOff(off.battleId); });
        plans.whenWritten([this] { schedule.tellAll(); });  // nobody pays another fee than they see
        server.every(step, [this] { goOn(); });
    }

private:
    void letWatch() {
        // Two steps: `stars` decides which match may be watched, and `matches` then remembers it.
        // An empty id, from an unknown battle or from `stars`, ends it without anything being
        // noted.
        server.hear<WatchAsked>([this](ServerCall& call, const WatchAsked& asked) {
            if (asked.mode != GameModeType::Battle) return;
            const auto battle = plans.find(asked.eventId);
            const std::string match = battle ? stars.letWatch(call, battle, asked) : "";
            if (!match.empty()) matches.letWatch(call.player.id, match, asked.userId);
        });
        // Answers only if nobody else has, and only for somebody noted by the hearer above. The
        // info carries just the match's id.
        server.hear<MatchAsked>([this](ServerCall& call, const MatchAsked& asked) {
            if (!asked.info && matches.isWatching(call.player.id, asked.matchId))
                asked.info = MatchInfo{.id = asked.matchId};
        });
        // Joined with |=, so that a stream which another hearer wants stays wanted.
        server.hear<StreamOffered>([this](ServerCall& call, const StreamOffered& offered) {
            const auto referee = matches.refereeOf(call, offered.matchId);
            const auto battle = referee ? plans.find(referee->battleMatch.battleId) : nullptr;
            offered.isWanted |= battle && battle->plan->isWithStars;
        });
    }

    void followPlayers() {
        server.hear<MatchUnderWayAsked>([this](ServerCall& call, const MatchUnderWayAsked& asked) {
            asked.isUnderWay |= matches.isPlaying(call.player.id);
        });
        server.when(PlayerMoment::Came, [this](ServerPlayer& player) {
            forgetWhatWasTold(player.id);
            forgetLostEntries(plans, player);
        });
        server.when(PlayerMoment::LoggedIn, [this](ServerPlayer& player) {
            forgetWhatWasTold(player.id);
            schedule.begin(player);
            player.push<BattleTopic>(BattleProcessingCompletedMessage());
        });
        // Takes the same way out as the clean-up in the first step, but with a test that fits just
        // this one player.
        server.when(PlayerMoment::Gone, [this](ServerPlayer& player) {
            forgetWhatWasTold(player.id);
            letGo([&](const std::string& id) { return id == player.id; });
        });
    }

    void takeCommands() {
        server.on<JoinBattleCommand>([this](ServerCall& call, const JoinBattleCommand::Params& params) {
            return answer(lobbies.join(call, params));
        });
        // The id is looked up first, so leaveLobby() is not called for a battle that the plans do
        // not know.
        server.on<CancelBattleCommand>([this](ServerCall& call, const BattleCommand::Params& params) {
            return answer(plans.find(params.battleId) ? leaveLobby(call, params.battleId) : "UNKNOWN_BATTLE");
        });
        server.on<GetBattleInfoCommand>([this](ServerCall& call, const BattleCommand::Params& params) {
            const auto battle = plans.find(params.battleId);
            return GetBattleInfoCommand::Result{battle ? schedule.asSeenBy(call.player, battle) : nullptr};
        });
        server.on<GetBattleRewardsCommand>([this](ServerCall& call, const BattleCommand::Params& params) {
            const auto battle = plans.find(params.battleId);
            GetBattleRewardsCommand::Result result;
            if (!battle) return result;
            // The player's view of the battle gets its reward previews from the plan's own config.
            // They are paired by index, so asSeenBy() has to keep the divisions in the same number
            // and order.
            result.battleConfig = schedule.asSeenBy(call.player, battle)->config;
            for (std::size_t i = 0; i < battle->config->divisions.size(); ++i)
                result.battleConfig->divisions[i].rewardPreview = battle->config->divisions[i].rewardPreview;
            return result;
        });
        server.on<GenerateBattleRewardGrantCommand>([](ServerCall& call, const BattleCommand::Params& params) {
            return GenerateBattleRewardGrantCommand::Result{waitingGrantOf(call.player, params.battleId)};
        });
        // For anybody but a tester nothing is arranged, and the answer is the same empty one.
        server.on<ScheduleBattleCommand>([this](ServerCall& call, const ScheduleBattleCommand::Params& params) {
            if (isTester(call)) schedule.arrange(std::chrono::seconds(params.secsUntilStart));
            return Empty();
        });
    }

    void showBoards() {
        server.on<GetBattleLeaderboardCommand>([](ServerCall& call, const GetBattleLeaderboardCommand::Params& params) {
            const auto board = CoinsBoard::of(call, PlayedIn::Battle, params.leaderboardSpan);
            GetBattleLeaderboardCommand::Result result;
            result.topPlayers = CoinsBoard::as<BattleLeaderboardEntry>(board.top);
            result.userLocalPlayers = CoinsBoard::as<BattleLeaderboardEntry>(board.around);
            return result;
        });
        server.on<GetBattleGuildLeaderboardCommand>(
            [this](ServerCall& call, const GetBattleGuildLeaderboardCommand::Params& params) {
                return boards.clubsOf(call, params);
            });
        server.on<GetBattleWallOfFameCommand>([this](ServerCall&, const Empty&) {
            GetBattleWallOfFameCommand::Result result;
            result.entries = boards.latestWinners();
            return result;
        });
        // `finalRounds` refers into the summary, so assigning it fills the answer. A player's
        // number comes from their stored data and stays as it was if there is none; a resident's
        // is worked out from the time.
        server.hear<SummaryAsked>([this](ServerCall&, const SummaryAsked& asked) {
            int& finalRounds = asked.summary.battleFinalRoundsReached;
            const auto data = asked.player ? asked.player->get<User>().battleUserData : nullptr;
            if (data) finalRounds = data->getTotalFinalRounds();
            if (!asked.resident) return;
            constexpr int golfersInFinal = 5;
            finalRounds = finalRoundsOf(*asked.resident, server.now());
            // One in five finalists wins, so a resident with 12 final rounds is shown with 2 wins;
            // the division rounds down.
            asked.summary.battleWins = finalRounds / golfersInFinal;
        });
    }

    void forgetWhatWasTold(const std::string& userId) {
        schedule.forget(userId);
        lobbies.beginAnew(userId);
    }
    void letGo(const std::function<bool(const std::string& userId)>& isGone) {
        lobbies.letGo(isGone);
        matches.letGo(isGone);
    }

    // Each lobby, each match and each player has a call of its own: a failure is written down and does not harm the
    // others.
    void goOn() {
        // Has to come before `hasLooked` is set: timeLost() reads it to tell the first step of a
        // run from later ones. It is needed at every step, as it also moves `lastLook` on.
        const Duration lost = timeLost();
        // What lobbies and matches follow is handed to them here from the names in the shared
        // state. Players who can no longer be found are let go in a call of their own.
        if (!std::exchange(hasLooked, true)) {  // goes on with what the last run of the server left
            for (auto& id : server.shared().names<BattleMatch>()) matches.follow(id);
            for (auto& id : server.shared().names<BattleLobby>()) lobbies.follow(id);
            server.later({}, [this] { letGo([this](const std::string& id) { return !server.findPlayer(id); }); });
        }
        // Up to an hour, lobbies and matches are moved by the same time, so they stay in step with
        // each other. Beyond that, matches with a player still in them are called off instead, and
        // no clock is moved.
        if (lost > longestRepair)
            matches.callOffPlayed();  // a lobby has missed its start
        else if (lost != Duration())
            lobbies.moveAlong(lost), matches.moveAlong(lost);
        lobbies.goOn();
        server.later({}, [this] { goOnWithStars(); });
        if (!server.connectedPlayers().empty()) server.later({}, [this] { boards.prepare(); });
        matches.goOn();
        // The steps come four times a second, but the schedule is told at most once in
        // scheduleInterval. Anything new that has to run at every step belongs above this line.
        if (server.now() < scheduleTold + scheduleInterval) return;
        scheduleTold = server.now();
        server.later({}, [this] { schedule.tellAll(); });
    }
    // For how long nobody could play, because the server was ended, has slept, or its clock has leapt.
    Duration timeLost() {
        // Two clocks are at work: `lastLook` in memory serves while the server runs, and the
        // stored `last` bridges the gap between two runs.
        const Instant now = server.now(), seen = server.shared().get<BattlesSeen>().last;
        const Instant before = std::exchange(lastLook, now);
        // A note younger than two seconds is good enough, which spares the shared state a write at
        // every step. A note from the future, after the clock was set back, does not count and is
        // replaced.
        const bool isNoted = seen <= now && now < seen + notesTheTime;
        if (!isNoted && (lobbies.isAnybodyIn() || matches.isAnyRunning()))
            server.shared().change<BattlesSeen>().last = now;
        // A step that comes 2 s after the last one loses nothing; one that comes 10 s later loses
        // the whole 10 s. A clock set back gives a negative pause, which counts as none.
        if (hasLooked) return now - before > longestPause ? now - before : Duration();
        // If battles were last noted at 12:00:00 and the first step comes at 12:05:00, the loss is
        // 5 min 15 s: the gap and the time players need to return.
        return seen == Instant() ? Duration() : now - seen + waysBack;
    }
    // A battle with stars begins even when nobody has entered it: somebody may watch.
    void goOnWithStars() {
        // Searching from a little in the past still finds a battle whose start has just gone by;
        // searching from now would miss it at the very moment it is due.
        const auto battle = plans.nextWithStars(server.now() - BattleSchedule::latestStart);
        if (!battle || server.connectedPlayers().empty()) return;
        const BattleLobby& lobby = server.shared().get<BattleLobby>(battle->id);
        // `hasBegun` keeps the following steps from beginning it again. A lobby with entrants is
        // left alone here.
        if (battle->config->startTime <= server.now() && !lobby.hasBegun && lobby.entrants.empty())
            matches.begin(battle);
    }

    // Members are built in the order in which they stand here, and most take references to earlier
    // ones: keep each below those it is given.
    GameServer& server;
    BattlePlans plans;
    BattleField field;
    BattleStars stars;
    BattleBoards boards;
    BattleSchedule schedule;
    BattleMatches matches;
    BattleLobbies lobbies;
    Instant scheduleTold{}, lastLook{};
    bool hasLooked = false;
};
const ServerPageClass<BattlePage> battlePage;

}

}
