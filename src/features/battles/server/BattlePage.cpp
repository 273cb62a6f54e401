#include "features/battles/server/BattlePage.h"

#include "features/battles/ScheduleBattle.h"
#include "features/battles/server/BattleBoards.h"
#include "features/battles/server/BattleEntries.h"
#include "features/battles/server/BattleGhosts.h"
#include "features/battles/server/BattleStars.h"
#include "features/battles/server/ResidentBattleStream.h"
#include "features/battles/service/BattleCommands.h"
#include "features/clubs/server/ChatPage.h"
#include "features/clubs/server/ClubDeeds.h"
#include "features/leaderboards/server/CoinsBoard.h"
#include "features/social/server/SocialPage.h"
#include "features/store/server/Rewards.h"
#include "server/GameDataPage.h"
#include "server/Testers.h"
#include "ui/localization/server/PlayerLanguage.h"

namespace Game {

namespace {

constexpr Duration step = 250ms;
constexpr Duration rankingInterval = 1s, tableInterval = 3s, lobbyInterval = 2s;
constexpr Duration waitsAlone = 15s, waitsForOthers = 60s, leastInLobby = 5s;
constexpr int battlesAhead = 2;  // shown before they can be entered
constexpr Duration longestBattle = 10min;
constexpr Duration starIsKnown = 20min;  // before a battle begins
constexpr Duration latestStart = 30s;  // behind its time, until a battle with stars counts as missed
constexpr Duration isRemembered = 24h;
constexpr std::string_view chatBegins = "battle-lobby-";

// In the shared state: one that a tester has brought forward, or put off.
struct ArrangedBattle {
    std::string battleId;
    Instant start{};
    static void describe(Fields<ArrangedBattle>& f) {
        f("battle", &ArrangedBattle::battleId), f("start", &ArrangedBattle::start);
    }
};

// The battles of the calendar: lobbies, matches, and what clients are told of both. What happens to a player's entry
// stands in BattleEntries.h, what happens in a stage in BattleReferee.h.
class BattlePage : public ServerPage {
public:
    explicit BattlePage(GameServer& server)
        : server(server),
          plans(server),
          field(server),
          stars(server, field),
          ghosts(server, field),
          boards(server, plans, field) {
        server.on<JoinBattleCommand>(
            [this](ServerCall& call, const JoinBattleCommand::Params& params) { return answer(join(call, params)); });
        server.on<CancelBattleCommand>([this](ServerCall& call, const BattleCommand::Params& params) {
            const auto battle = plans.find(params.battleId);
            return answer(battle ? leaveLobby(call, *battle) : "UNKNOWN_BATTLE");
        });
        server.on<GetBattleInfoCommand>([this](ServerCall& call, const BattleCommand::Params& params) {
            const auto battle = plans.find(params.battleId);
            return GetBattleInfoCommand::Result{battle ? asSeenBy(call.player, battle) : nullptr};
        });
        server.on<GetBattleRewardsCommand>([this](ServerCall& call, const BattleCommand::Params& params) {
            const auto battle = plans.find(params.battleId);
            GetBattleRewardsCommand::Result result;
            if (!battle) return result;
            result.battleConfig = asSeenBy(call.player, battle)->config;
            for (std::size_t i = 0; i < battle->config->divisions.size(); ++i)
                result.battleConfig->divisions[i].rewardPreview = battle->config->divisions[i].rewardPreview;
            return result;
        });
        server.on<GenerateBattleRewardGrantCommand>([](ServerCall& call, const BattleCommand::Params& params) {
            return GenerateBattleRewardGrantCommand::Result{waitingGrantOf(call.player, params.battleId)};
        });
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
        server.on<ScheduleBattleCommand>([this](ServerCall& call, const ScheduleBattleCommand::Params& params) {
            if (isTester(call)) arrange(std::chrono::seconds(params.secsUntilStart));
            return Empty();
        });
        server.hear<ChatEntered>([this](ServerCall& call, const ChatEntered& entry) {
            if (!entry.channelId.starts_with(chatBegins)) return;
            const BattleLobby& lobby = lobbyOf(entry.channelId.substr(chatBegins.size()));
            entry.isAllowed = std::ranges::count(lobby.entrants, call.player.id, &BattleEntrant::userId) > 0;
        });
        server.hear<SummaryAsked>([this](ServerCall&, const SummaryAsked& asked) {
            const auto data = asked.player ? asked.player->get<User>().battleUserData : nullptr;
            asked.summary.battleFinalRoundsReached = data ? data->getTotalFinalRounds()
                                                     : asked.resident
                                                         ? finalRoundsOf(*asked.resident, this->server.now())
                                                         : 0;
        });
        judgeMatches<BattleReferee>(
            server,
            [this](ServerCall& call, const std::string& id) -> std::optional<BattleReferee> {
                if (!id.starts_with(BattleReferee::idBegins) || !this->server.shared().has<BattleMatch>(id)) return {};
                const auto& match = this->server.shared().get<BattleMatch>(id);
                const auto battle = plans.find(match.battleId);
                const bool isHis = std::ranges::count(match.players, call.player.id, &BattlePlayer::userId);
                if (!battle || !isHis) return {};
                return std::optional<BattleReferee>(std::in_place, this->server, field, battle, id);
            },
            [this](ServerCall&, const BattleReferee& referee) {
                if (referee.counted) ghosts.shot(referee.id, referee.battleMatch, *referee.counted);
            });
        server.hear<WatchAsked>([this](ServerCall& call, const WatchAsked& asked) {
            if (asked.mode == GameModeType::Battle) letWatch(call, asked);
        });
        server.hear<BattleCalledOff>([this](ServerCall&, const BattleCalledOff& off) { callOff(off.battleId); });
        server.when(PlayerMoment::Came, [this](ServerPlayer& player) { told.erase(player.id); });
        server.when(PlayerMoment::LoggedIn, [this](ServerPlayer& player) {
            told.erase(player.id);
            tellSchedule(player, upcoming());
            player.push<BattleTopic>(BattleProcessingCompletedMessage());
        });
        server.every(step, [this] { goOn(); });
    }

private:
    static BattleAnswer answer(const char* refusal) {
        BattleAnswer result;
        if (refusal) result.exception = ServiceException{"", refusal, "battle"};
        return result;
    }

    // --- which battles there are

    // One can always be entered: when somebody has begun one early, another one takes its time.
    BattlePointer openBattle() {
        const ArrangedBattle& arranged = server.shared().get<ArrangedBattle>();
        if (server.now() < arranged.start && !lobbyOf(arranged.battleId).hasBegun)
            if (const auto battle = plans.find(arranged.battleId)) return battle;
        for (int earlyOnes = 0;; ++earlyOnes) {
            const auto battle = plans.nextAfter(server.now(), earlyOnes);
            if (!battle || !lobbyOf(battle->id).hasBegun) return battle;
        }
    }
    const BattleLobby& lobbyOf(const std::string& battleId) { return server.shared().get<BattleLobby>(battleId); }
    struct Shown {
        BattlePointer battle;
        std::string signature;  // changes when clients have to hear of it
    };
    Shown shown(const BattlePointer& battle) {
        return {battle, battle->id + toText(startOf(*battle)) + std::string(enumText(stateOf(*battle))) + "\n"};
    }
    std::vector<Shown> upcoming() {  // the same for everybody
        std::vector<Shown> all;
        BattlePointer next = openBattle();
        for (int i = 0; next && i <= battlesAhead; ++i) {
            all.push_back(shown(next)), next = plans.nextAfter(next->config->startTime);
            if (i == 0)  // beside the one that can always be entered
                for (auto& battle : withStars()) all.push_back(shown(battle));
        }
        return all;
    }
    // One that runs, and the next one.
    std::vector<BattlePointer> withStars() {
        std::vector<BattlePointer> all;
        auto battle = plans.nextWithStars(server.now() - longestBattle);
        for (; battle; battle = plans.nextWithStars(battle->config->startTime)) {
            const BattleState state = stateOf(*battle);
            if (state != BattleState::COMPLETED) all.push_back(battle);
            if (state == BattleState::PENDING || state == BattleState::FILLING) break;
        }
        return all;
    }
    BattleState stateOf(const Battle& battle) {
        const BattleLobby& lobby = lobbyOf(battle.id);
        if (lobby.hasBegun) return isOver(battle) ? BattleState::COMPLETED : BattleState::ACTIVE;
        if (!lobby.entrants.empty()) return BattleState::FILLING;
        const Instant start = battle.config->startTime;
        if (battle.plan->isWithStars)
            return server.now() < start - battle.config->joinDuration ? BattleState::PENDING
                   : server.now() < start + latestStart               ? BattleState::FILLING
                                                                      : BattleState::COMPLETED;
        const auto open = openBattle();
        if (open && open->id == battle.id) return BattleState::FILLING;
        return start > server.now() ? BattleState::PENDING : BattleState::COMPLETED;
    }
    bool isOver(const Battle& battle) {
        return std::ranges::none_of(battle.config->divisions, [&](auto& division) {
            const std::string id = BattleReferee::idOf(battle.id, division.divisionType);
            return server.shared().has<BattleMatch>(id) && !server.shared().get<BattleMatch>(id).isOver;
        });
    }
    // The next one, for a tester. If nobody has entered it by then, the calendar counts again.
    void arrange(Duration wait) {
        constexpr Duration longestWait = std::chrono::hours(24);
        const auto battle = openBattle();
        if (!battle) return;
        const Instant start = server.now() + std::clamp(wait, leastInLobby, longestWait);
        server.shared().change<ArrangedBattle>() = {battle->id, start};
        if (!lobbyOf(battle->id).entrants.empty()) server.shared().change<BattleLobby>(battle->id).startsAt = start;
        tellSchedules();
    }
    Instant startOf(const Battle& battle) {
        const ArrangedBattle& arranged = server.shared().get<ArrangedBattle>();
        if (arranged.battleId == battle.id && server.now() < arranged.start) return arranged.start;
        const BattleLobby& lobby = lobbyOf(battle.id);
        return lobby.startsAt == Instant() ? battle.config->startTime : lobby.startsAt;
    }

    // Without what places pay: the client asks for that.
    std::shared_ptr<BattleInfo> asSeenBy(ServerPlayer& player, const BattlePointer& battle) {
        auto info = std::make_shared<BattleInfo>();
        info->id = battle->id;
        info->state = stateOf(*battle);
        info->playerCount = countIn(*battle);
        if (battle->config->chatEnabled) info->chatChannelId = std::string(chatBegins) + battle->id;
        info->config = std::make_shared<BattleConfig>(*battle->config);
        info->config->startTime = startOf(*battle);
        const auto& names = battle->plan->name;
        const std::string* name = names.get(player.get<PlayerLanguage>().language);
        info->config->name = name ? *name : names.at("en");
        for (auto& division : info->config->divisions) division.rewardPreview.reset();
        const auto view = stars.seenBy(player, *battle);
        info->config->featuredUserIds = view.featured;
        if (view.isSpectator) info->config->spectatorUserIds = {player.id};
        return info;
    }

    // Whatever has changed for him: his own battles, and those to come. His client keeps the configurations, of which
    // only the start ever changes, and who is featured.
    void tellSchedule(ServerPlayer& player, const std::vector<Shown>& toCome) {
        std::vector<Shown> own;
        if (const auto& data = player.get<User>().battleUserData)
            for (auto& [id, entry] : data->activeEntries)
                if (const auto battle = plans.find(id)) own.push_back(shown(battle));
        const std::array<const std::vector<Shown>*, 2> lists{&own, &toCome};
        std::string signature;
        for (auto* list : lists)
            for (auto& one : *list) signature += one.signature + stars.seenBy(player, *one.battle).text();
        Told& his = told[player.id];
        if (signature == his.signature) return;
        his.signature = std::move(signature);
        BattleScheduleUpdatedMessage schedule;
        std::map<std::string, std::string> changing;
        for (auto* list : lists)
            for (auto& [battle, its] : *list) {
                const std::string now = toText(startOf(*battle)) + stars.seenBy(player, *battle).text();
                if (!changing.emplace(battle->id, now).second) continue;
                auto info = asSeenBy(player, battle);
                const auto known = his.changing.find(battle->id);
                if (known != his.changing.end() && known->second == now) info->config = nullptr;
                schedule.scheduledBattles.push_back(std::move(info));
            }
        his.changing = std::move(changing);
        player.push<BattleTopic>(std::move(schedule));
    }
    void tellSchedules() {
        if (told.empty()) return;
        const auto toCome = upcoming();
        for (ServerPlayer* player : server.connectedPlayers())
            if (told.contains(player->id)) tellSchedule(*player, toCome);
    }

    // --- the lobby

    const char* join(ServerCall& call, const JoinBattleCommand::Params& params) {
        const auto battle = plans.find(params.battleId);
        if (!battle) return "UNKNOWN_BATTLE";
        if (stateOf(*battle) != BattleState::FILLING) return "BATTLE_ALREADY_STARTED";
        if (const char* why = enterBattle(call, *battle, params.division, params.currencyType, params.usingMasteryPin))
            return why;
        const auto others = server.connectedPlayers();
        const bool isAlone = std::ranges::all_of(others, [&](auto* other) { return other == &call.player; });
        auto& lobby = server.shared().change<BattleLobby>(battle->id);
        const ArrangedBattle& arranged = server.shared().get<ArrangedBattle>();
        const bool isArranged = arranged.battleId == battle->id && server.now() < arranged.start;
        const Instant latest = isArranged ? arranged.start : server.now() + (isAlone ? waitsAlone : waitsForOthers);
        lobby.startsAt = std::max(std::min(startOf(*battle), latest), server.now() + leastInLobby);
        waiting.insert(battle->id);
        return nullptr;
    }

    // Residents come one by one while somebody waits.
    std::vector<const Resident*> residentsIn(const Battle& battle, DivisionType division) {
        const BattleLobby& lobby = lobbyOf(battle.id);
        const auto players = std::ranges::count(lobby.entrants, division, &BattleEntrant::division);
        const int places = battle.division(division)->maxParticipants - int(players);
        if (lobby.entrants.empty()) return {};
        const Instant first = lobby.entrants.front().cameAt;
        const double share = toSeconds(server.now() - first) / std::max(toSeconds(lobby.startsAt - first), 1.0);
        return BattleField::residentsOf(server, battle, division,
                                        std::size_t(std::max(0.0, places * std::min(share, 1.0))));
    }
    int countIn(const Battle& battle) {
        const BattleLobby& lobby = lobbyOf(battle.id);
        std::set<DivisionType> divisions;
        for (auto& entrant : lobby.entrants) divisions.insert(entrant.division);
        int count = int(lobby.entrants.size());
        for (const DivisionType division : divisions) count += int(residentsIn(battle, division).size());
        return count;
    }

    static int finalRoundsOf(const Resident& resident, Instant now) {
        const double days = toSeconds(now - resident.joined) / toSeconds(24h);
        return int(std::max(days, 0.0) * double(0.05f + 0.25f * resident.skill));
    }
    void tellLobby(const Battle& battle) {
        constexpr std::size_t mostLeaders = 24;
        const BattleLobby& lobby = lobbyOf(battle.id);
        for (auto& entrant : lobby.entrants) {
            ServerPlayer* player = server.findPlayer(entrant.userId);
            if (!player || !player->isConnected()) continue;
            BattleUpdateLobbyMessage message;
            message.battleId = battle.id;
            std::vector<BattleLobbyLeader> all;
            for (auto& other : lobby.entrants) {
                const ServerPlayer* his = server.findPlayer(other.userId);
                if (other.division != entrant.division || !his) continue;
                const User& user = server.player(other.userId).get<User>();
                const auto data = user.battleUserData;
                all.push_back({other.userId, data->getTotalCoinsWon(), data->getTotalFinalRounds()});
                ++message.topBalls[user.inventory->selectedBag().selectedBallId];
            }
            for (const Resident* resident : residentsIn(battle, entrant.division)) {
                all.push_back(
                    {resident->id,
                     CoinsBoard::coinsOf(*resident, PlayedIn::Battle, server.now(), LeaderboardSpan::ALL_TIME),
                     finalRoundsOf(*resident, server.now())});
                ++message.topBalls[ballOf(*resident)];
            }
            message.divisionPlayerCount = int(all.size());
            std::ranges::sort(all, std::greater(), &BattleLobbyLeader::coins);
            message.leadersCoins.assign(all.begin(), all.begin() + std::min(all.size(), mostLeaders));
            std::ranges::sort(all, std::greater(), &BattleLobbyLeader::finalRounds);
            message.leadersFinalRounds.assign(all.begin(), all.begin() + std::min(all.size(), mostLeaders));
            player->push<BattleTopic>(std::move(message));
            BattlePlayerCountUpdatedMessage count;
            count.battleId = battle.id, count.playerCount = countIn(battle);
            player->push<BattleTopic>(std::move(count));
        }
    }
    // The others, whom it may bring along: the players alone, as soon as these have changed.
    void tellWhoWaits(const Battle& battle) {
        const BattleLobby& lobby = lobbyOf(battle.id);
        BattleUpdateLobbyMessage message;
        message.battleId = battle.id;
        std::string names = battle.id;
        for (auto& entrant : lobby.entrants)
            message.leadersCoins.push_back({.userId = entrant.userId}), names += " " + entrant.userId;
        message.leadersFinalRounds = message.leadersCoins;
        message.divisionPlayerCount = int(message.leadersCoins.size());
        for (ServerPlayer* player : server.connectedPlayers()) {
            const auto his = told.find(player->id);
            if (his == told.end()) continue;
            const bool isIn = std::ranges::count(lobby.entrants, player->id, &BattleEntrant::userId) > 0;
            if (std::exchange(his->second.waiting, isIn ? "" : names) != names && !isIn)
                player->push<BattleTopic>(message);
        }
    }
    const std::string& ballOf(const Resident& resident) {
        auto& ball = balls[resident.number];
        if (ball.empty()) ball = resident.inventory().selectedBag().selectedBallId;
        return ball;
    }

    void begin(const BattlePointer& battle) {
        auto& lobby = server.shared().change<BattleLobby>(battle->id);
        lobby.hasBegun = true;
        for (auto& division : battle->config->divisions) {
            const std::string id = BattleReferee::idOf(battle->id, division.divisionType);
            std::vector<BattlePlayer> players;
            for (auto& entrant : lobby.entrants) {
                if (entrant.division != division.divisionType || !server.findPlayer(entrant.userId)) continue;
                BattlePlayer player;
                player.userId = entrant.userId, player.usesMasteryPin = entrant.masteryPins > 0;
                MatchReferee::enter(server, id, player);
                players.push_back(std::move(player));
            }
            if (players.empty() && !stars.isWatched(*battle, division.divisionType)) continue;
            auto& match = server.shared().change<BattleMatch>(id);
            match.battleId = battle->id, match.division = division.divisionType;
            match.players = std::move(players);
            const auto places = std::size_t(std::max(0, division.maxParticipants - int(match.players.size())));
            for (const Resident* golfer : BattleField::residentsOf(server, *battle, division.divisionType, places))
                match.residents.push_back(golfer->id);
            for (auto& player : match.players)
                beginBattleFor(server.callOf(server.player(player.userId)), *battle, player, id, server.now());
            BattleReferee(server, field, battle, id).begin();
            running.insert(id);
        }
        tellSchedules();
    }

    // --- what is due

    void goOn() {
        if (!std::exchange(hasLooked, true)) {  // what was under way when the server ended
            for (auto& id : server.shared().names<BattleMatch>()) running.insert(id);
            for (auto& id : server.shared().names<BattleLobby>()) waiting.insert(id);
        }
        for (auto& id : std::set(waiting)) {
            const BattleLobby& lobby = lobbyOf(id);
            const auto battle = plans.find(id);
            if (lobby.hasBegun || lobby.entrants.empty() || !battle) {
                if (battle && !lobby.hasBegun) tellWhoWaits(*battle);
                waiting.erase(id);
            } else if (server.now() >= lobby.startsAt) {
                begin(battle);
            } else if (isTimeFor(lobbyTold[id], lobbyInterval)) {
                tellLobby(*battle);
                tellWhoWaits(*battle);
            }
        }
        if (const auto battle = plans.nextWithStars(server.now() - latestStart)) {
            const bool isSoon = server.now() + starIsKnown > battle->config->startTime;
            if (isSoon && !server.connectedPlayers().empty()) stars.prepare(*battle);
            if (isDueAlone(*battle)) begin(battle);
        }
        for (auto& id : std::set(running)) goOn(id);
        if (isTimeFor(schedulesTold, rankingInterval)) tellSchedules();
    }
    // Nobody has entered it, but somebody may watch.
    bool isDueAlone(const Battle& battle) {
        const BattleLobby& lobby = lobbyOf(battle.id);
        return battle.config->startTime <= server.now() && !lobby.hasBegun && lobby.entrants.empty() &&
               !server.connectedPlayers().empty();
    }
    bool isTimeFor(Instant& last, Duration interval) {
        if (server.now() < last + interval && server.now() >= last) return false;
        last = server.now();
        return true;
    }

    void goOn(const std::string& id) {
        const auto battle = plans.find(server.shared().get<BattleMatch>(id).battleId);
        if (!battle) return forget(id);
        if (server.shared().get<BattleMatch>(id).isOver) {
            const bool isLongOver = *server.shared().get<BattleMatch>(id).resultsAt + isRemembered < server.now();
            if (isLongOver) forget(id);
            return;
        }
        if (server.now() >= BattleReferee::nextDue(server.shared().get<BattleMatch>(id), *battle->config)) {
            BattleReferee referee(server, field, battle, id);
            for (auto& one : referee.goOn()) {
                ServerCall& call = server.callOf(server.player(one.player->userId));
                endBattleFor(call, *battle, referee.battleMatch, id, one, referee.winner());
                const int club = one.isFinalStage && battle->config->guildBonusEnabled
                                     ? boards.clubRankOf(call.player.id, referee.battleMatch.complete.back())
                                     : 0;
                if (club > 0) server.tell(call, ClubPlacedInBattle{club});
            }
            if (referee.isOver()) {
                for (auto& player : referee.battleMatch.players)
                    closeBattleFor(server.callOf(server.player(player.userId)), battle->id);
                ghosts.forget(id), lives.erase(id);
                tellSchedules();
                return;
            }
        }
        const BattleMatch& match = server.shared().get<BattleMatch>(id);
        if (!match.isRunning() || server.now() < BattleClock(match, *battle->config).windowOpens) return;
        if (match.players.empty()) return;
        ghosts.goOn(*battle, id, match);
        tellStandings(*battle, id, match);
    }
    void forget(const std::string& id) {
        const std::string battleId = server.shared().get<BattleMatch>(id).battleId;
        endChat(server, std::string(chatBegins) + battleId);
        server.shared().remove<BattleLobby>(battleId);
        server.shared().remove<BattleMatch>(id);
        running.erase(id);
    }

    // --- who looks on. He may be there a little before it begins.

    void letWatch(ServerCall& call, const WatchAsked& asked) {
        const auto battle = plans.find(asked.eventId);
        if (!battle || !battle->plan->isWithStars) return;
        if (!lobbyOf(battle->id).hasBegun) {
            if (!std::ranges::count(stars.seenBy(call.player, *battle).featured, asked.userId)) return;
            return letWatch(battle, highestDivisionOf(server, call.player), asked);
        }
        for (auto& division : battle->config->divisions) {
            const std::string id = BattleReferee::idOf(battle->id, division.divisionType);
            if (!server.shared().has<BattleMatch>(id)) continue;
            const BattleMatch& match = server.shared().get<BattleMatch>(id);
            const bool isHere = std::ranges::count(match.residents, asked.userId) ||
                                std::ranges::count(match.players, asked.userId, &BattlePlayer::userId);
            const bool isOut = !match.complete.empty() && !match.complete.back().isAdvancing(asked.userId);
            if (isHere && !isOut && !match.isOver) letWatch(battle, division.divisionType, asked);
        }
    }
    // Of players their own clients tell.
    void letWatch(const BattlePointer& battle, DivisionType division, const WatchAsked& asked) {
        asked.isPlaying = true;
        if (const Resident* golfer = findResident(server, asked.userId))
            asked.resident = std::make_unique<ResidentBattleStream>(
                server, field, battle, BattleReferee::idOf(battle->id, division), *golfer);
    }

    // Each hears of his own place within a second, everybody of all now and then.
    void tellStandings(const Battle& battle, const std::string& id, const BattleMatch& match) {
        Live& live = lives[id];
        if (!isTimeFor(live.rankingsTold, rankingInterval)) return;
        const auto table = field.table(battle, id, match, server.now());
        const bool isTimeForAll = isTimeFor(live.tableTold, tableInterval);
        for (auto& player : match.players) {
            SentMatchEvents events;
            if (auto ranking = player.place ? nullptr : rankingOf(table, match.stage, player.userId)) {
                std::string text = writeJson(*ranking);
                if (live.rankings[player.userId] != text) {
                    live.rankings[player.userId] = std::move(text);
                    ranking->timestamp = server.now();
                    events.push_back(std::move(ranking));
                }
            }
            if (isTimeForAll) {
                auto all = std::make_shared<BattleStageLeaderboardUpdatedEvent>();
                all->timestamp = server.now(), all->stageIndex = match.stage, all->leaderboard = table;
                events.push_back(std::move(all));
            }
            tellMatch(server, id, {player.userId}, events);
        }
    }

    void callOff(const std::string& battleId) {
        const auto battle = plans.find(battleId);
        if (!battle) return;
        auto& lobby = server.shared().change<BattleLobby>(battleId);
        for (auto& entrant : std::vector(lobby.entrants)) {
            ServerPlayer* player = server.findPlayer(entrant.userId);
            if (!player) continue;
            ServerCall& call = server.callOf(*player);
            const std::string id = BattleReferee::idOf(battleId, entrant.division);
            if (lobby.hasBegun && server.shared().has<BattleMatch>(id)) {
                auto& match = server.shared().change<BattleMatch>(id);
                if (match.isOver || match.find(entrant.userId)->place) continue;
                auto complete = std::make_shared<BattleMatchCompleteEvent>();
                complete->timestamp = server.now(), complete->cancelled = true;
                tellMatch(server, id, {entrant.userId}, {complete});
                closeMatchTicket(call, match.find(entrant.userId)->token);
            }
            lobby.hasBegun = false;
            leaveLobby(call, *battle);
            BattleCancelledMessage message;
            message.battleId = battleId;
            player->push<BattleTopic>(std::move(message));
        }
        lobby.hasBegun = true;
        for (auto& division : battle->config->divisions) {
            const std::string id = BattleReferee::idOf(battleId, division.divisionType);
            if (!server.shared().has<BattleMatch>(id)) continue;
            auto& match = server.shared().change<BattleMatch>(id);
            match.isOver = true, match.resultsAt = server.now();
        }
        tellSchedules();
    }

    struct Told {  // to the present run of a client
        std::string signature, waiting;               // of the schedule, and of who waits
        std::map<std::string, std::string> changing;  // of the battles whose configuration it has
    };
    struct Live {
        Instant rankingsTold{}, tableTold{};
        std::map<std::string, std::string> rankings;  // by player, as he knows his own
    };

    GameServer& server;
    BattlePlans plans;
    BattleField field;
    BattleStars stars;
    BattleGhosts ghosts;
    BattleBoards boards;
    // None of these is needed after a restart.
    std::map<std::string, Told> told;
    std::map<std::string, Live> lives;
    std::map<std::string, Instant> lobbyTold;
    std::map<int, std::string> balls;  // of residents
    Instant schedulesTold{};
    bool hasLooked = false;
    std::set<std::string> waiting, running;
};
const ServerPageClass<BattlePage> battlePage;

}

}
