#include <cassert>

#include "features/leaderboards/server/QSchoolPage.h"
#include "features/progression/Deeds.h"
#include "features/progression/server/MissionChoice.h"
#include "features/progression/server/TaskAchieved.h"
#include "features/progression/service/MissionCommands.h"
#include "features/store/server/Goods.h"
#include "features/store/server/RewardDraw.h"
#include "models/SeasonPass.h"
#include "server/Calendar.h"
#include "server/GameDataDocument.h"
#include "server/GameDataPage.h"
#include "server/OneByOne.h"

namespace Game {

namespace {

using Task = AchievementConfig::Item;
using UserTask = UserAchievement::Item;

// What a player has to do. It is decided when each group begins for that player. The player's document says how far
// the player has come.
struct ChosenMissions {
    std::vector<AchievementConfig> groups;           // those that the player's document names
    Map<std::string, std::set<std::string>> lately;  // by series: the actions in its latest group
    const AchievementConfig* find(const std::string& id) const {
        const auto found = std::ranges::find(groups, id, &AchievementConfig::id);
        return found == groups.end() ? nullptr : &*found;
    }
    static void describe(Fields<ChosenMissions>& f) {
        f("groups", &ChosenMissions::groups), f("lately", &ChosenMissions::lately);
    }
};

// What a deed adds to tasks, in the words that tasks use.
struct Progress {
    std::string_view action;
    int amount = 1;
    bool endsStreak = false;
    std::string_view with{};  // a ball or a bag, for tasks that name one
};

constexpr const char* taskFile = "events/tasks.json";

// All that `hearDeeds` counts.
const std::set<std::string_view> countedActions{
    "H2HMatchesPlayed", "H2HWins",       "H2HConsecutiveWins", "HolesFinished", "Birdies",
    "GreensHit",        "LuckyShots",    "DriveDistanceBall",  "MiniGolfRings", "LuckyShotRings",
    "TournamentRounds", "BattlesPlayed", "CasesOpened",        "DailyFinds"};

std::string missingAction(const std::string& name, const Written&) {
    return countedActions.contains(name) ? "" : "nothing counts " + name;
}

bool isWaiting(const UserTask& task) { return task.isAchieved() && !task.rewardClaimed; }
bool isDone(const Task& task, const UserTask& own) { return own.progressAmount >= task.maxProgress(); }

class MissionPage : public ServerPage {
public:
    explicit MissionPage(GameServer& gameServer) : server(gameServer), groups(server, "missions.json") {
        for (auto& pass : Goods(server).seasonPass())
            if (!passPrice) passPrice = pass.item->costs.front();
        whenWritten(server, taskFile, [this] { (void)tasks(); });  // tells its mistakes
        groups.tryAll([this](const Calendar<MissionGroup>::Run& run) {
            if (run.entry->evenings < 1) throw std::runtime_error("evenings is not above 0");
            for (auto& [tour, config] : gameDataOf(server).h2hConfig) {
                const MissionPlayer newcomer{
                    .tour = tour, .entryFee = config->coinCost, .isOpen = [](QSchoolUnlock) { return true; }};
                Random chance(1);
                (void)chooseMissions(*run.entry, tasksOf(run.series), newcomer, chance);
            }
        });
        server.when(PlayerMoment::LoggedIn, [this](ServerPlayer& player) {
            follow(server.callOf(player));
            tell(player);
        });
        const auto keepUp = [this](ServerPlayer& player) {
            if (player.has<ChosenMissions>() && follow(server.callOf(player))) tell(player);
        };
        server.when(PlayerMoment::Returned, keepUp);
        const auto allKeepUp = [this, keepUp] { eachConnected(server, keepUp); };
        groups.whenChanged([allKeepUp](const auto&) { allKeepUp(); });
        groups.follow(allKeepUp);
        server.hear<SchoolStepDone>([this](ServerCall& call, const SchoolStepDone&) { show(call, follow(call)); });
        server.hear<SeasonEnding>([this](ServerCall& call, const SeasonEnding& season) { settle(call, season.end); });
        server.on<ClaimAchievementRewardCommand>([this](ServerCall& call, const auto& params) {
            return ClaimAchievementRewardCommand::Result{claim(call, params.achievementId, params.itemIndex)};
        });
        server.on<SkipAchievementItemCommand>([this](ServerCall& call, const auto& params) {
            skip(call, params.achievementId, params.itemIndex);
            return Empty();
        });
        hearDeeds();
    }

private:
    // --- what there is to do

    Map<std::string, std::vector<MissionTask>> tasks() const {
        return readContent<Map<std::string, std::vector<MissionTask>>>(
            server, taskFile,
            {{typeid(decltype(MissionTask::action)), missingAction},
             {typeid(decltype(MissionTask::actionStrParam)),
              [known = referencesTo(gameDataOf(server))](auto& name, auto& task) {
                  const Written* action = task.member("action");
                  const bool isBall = action && action->plain == Json("DriveDistanceBall");
                  return isBall ? known.at(typeid(BallName))(name, task) : std::string();
              }}});
    }
    std::vector<MissionTask> tasksOf(const std::string& series) const {
        const auto all = tasks();
        if (const auto* known = all.get(series)) return *known;
        throw std::runtime_error("tasks.json has no tasks for it");
    }

    // Updates the player's groups by the calendar. True if there are new ones.
    bool follow(ServerCall& call) {
        const User& user = call.player.get<User>();
        const auto& chosen = call.player.get<ChosenMissions>();
        auto runs = hasSchoolOpened(server, user, QSchoolUnlock::Seasons) ? groups.on(server.now())
                                                                          : std::vector<Calendar<MissionGroup>::Run>();
        std::erase_if(runs, [&](auto& run) { return chosen.find(run.id()); });
        const bool isAnyOver = std::ranges::any_of(chosen.groups, [&](auto& group) { return isOver(user, group); });
        if (runs.empty() && !isAnyOver) return false;
        const bool isNew = !call.player.has<ChosenMissions>();
        removeOver(call);
        for (auto& run : runs) begin(call, run, isNew);
        return true;
    }

    // A player who is new to missions may have played today already.
    void begin(ServerCall& call, const Calendar<MissionGroup>::Run& run, bool isNew) {
        using std::chrono::days;
        auto& chosen = call.player.change<ChosenMissions>();
        std::set<std::string>& lately = chosen.lately[run.series];
        MissionPlayer player;
        player.tour = highestTourOf(call);
        player.entryFee = gameDataOf(server).h2hConfig.at(player.tour)->coinCost;
        player.isOpen = [&](QSchoolUnlock feature) {
            return hasSchoolOpened(server, call.player.get<User>(), feature);
        };
        player.days = int(std::chrono::ceil<days>(run.end() - server.now()).count());
        player.isInTheMiddle = isNew;
        if (run.entry->leadsAround) player.lately = lately;
        AchievementConfig group;
        group.id = run.id(), group.locId = run.series;
        group.startTime = run.start(), group.length = Period{.time = run.end() - run.start()};
        group.items = chooseMissions(*run.entry, tasksOf(run.series), player, server.random);
        if (!passPrice)
            for (Task& task : group.items) task.rewards.resize(1);
        if (std::ranges::any_of(group.items, &Task::premiumReward)) group.upgradeRewardsPrice = passPrice;
        lately.clear();
        for (const Task& task : group.items) lately.insert(task.action);
        missionsOf(call).activeAchievements[group.id].items.resize(group.items.size());
        chosen.groups.push_back(std::move(group));
    }

    // The group has ended or was called off, and nothing in it can still be claimed.
    bool isOver(const User& user, const AchievementConfig& group) const {
        const auto [series, number] = EventRun::partsOf(group.id);
        if (server.now() < *group.expirationTime() && !groups.isCalledOff(series, number)) return false;
        const auto* own = user.achievements ? user.achievements->activeAchievements.get(group.id) : nullptr;
        return !own || std::ranges::none_of(own->items, isWaiting);
    }
    void removeOver(ServerCall& call) {
        auto& missions = missionsOf(call);
        std::erase_if(call.player.change<ChosenMissions>().groups, [&](const AchievementConfig& group) {
            if (!isOver(call.player.get<User>(), group)) return false;
            missions.activeAchievements.erase(group.id);
            missions.completedAchievements.erase(group.id);
            return true;
        });
    }

    // --- what the player is told

    static AchievementUserData& missionsOf(ServerCall& call) {
        auto& missions = call.player.change<User>().achievements;
        if (!missions) missions = std::make_shared<AchievementUserData>();
        return *missions;
    }
    void pushGroups(ServerPlayer& player) const {
        AchievementDataUpdatedMessage push;
        for (auto& group : player.get<ChosenMissions>().groups)
            (server.now() < *group.expirationTime() ? push.updatedAchievementData.configs
                                                    : push.updatedAchievementData.completedConfigs)
                .push_back(group);
        player.push<AchievementTopic>(push);
    }
    // The state goes out with the answer, or before everything that this call pushes. In that case the client keeps it
    // until the groups have arrived.
    void show(ServerCall& call, bool hasNewGroups) {
        const bool hasPass = hasSeasonPass(call.player.get<User>());
        for (auto& [id, group] : missionsOf(call).activeAchievements) group.usePremiumRewards = hasPass;
        if (hasNewGroups) pushGroups(call.player);
        call.sideband().achievements = call.player.get<User>().achievements;
    }
    // Without a command from the player: first what there is to do, then how far the player has come.
    void tell(ServerPlayer& player) {
        pushGroups(player);
        laterFor(server, player.id, [this](ServerPlayer& present) { show(server.callOf(present), false); });
    }

    // --- deeds

    void hearDeeds() {
        using End = MatchPlayed::End;
        server.hear<MatchPlayed>([this](ServerCall& call, const MatchPlayed& match) {
            const bool hasWon = match.end == End::Won;
            if (hasWon || match.isPlayedToTheEnd) count(call, {"H2HMatchesPlayed"});
            if (hasWon) count(call, {"H2HWins"});
            count(call, {.action = "H2HConsecutiveWins", .endsStreak = !hasWon});
        });
        server.hear<HolePlayed>([this](ServerCall& call, const HolePlayed& hole) {
            if (hole.isHoled) count(call, {"HolesFinished"});
            if (hole.isHoled && hole.score() < 0) count(call, {"Birdies"});
            if (hole.isGreenInRegulation) count(call, {"GreensHit"});
        });
        server.hear<ShotPlayed>([this](ServerCall& call, const ShotPlayed& shot) {
            if (shot.on.mode == PlayedIn::LuckyShot) return count(call, {"LuckyShots"});
            if (shot.kind == ShotPlayed::Kind::Drive && shot.isForTheRecord)
                count(call, {.action = "DriveDistanceBall", .amount = int(shot.yards), .with = shot.ballId});
        });
        server.hear<RingHit>([this](ServerCall& call, const RingHit& hit) {
            count(call, {hit.on.mode == PlayedIn::MiniGolf ? "MiniGolfRings" : "LuckyShotRings"});
        });
        server.hear<RoundPlayed>([this](ServerCall& call, const RoundPlayed& round) {
            if (round.on.mode == PlayedIn::Tournament) count(call, {"TournamentRounds"});
        });
        server.hear<EventEnded>([this](ServerCall& call, const EventEnded& event) {
            if (event.on.mode == PlayedIn::Battle) count(call, {"BattlesPlayed"});
        });
        server.hear<BagOpened>([this](ServerCall& call, const BagOpened& bag) {
            count(call, {.action = "CasesOpened", .with = enumText(bag.type)});
        });
        server.hear<ThingBought>([this](ServerCall& call, const ThingBought& bought) {
            if (bought.storeItemId == dailyFind) count(call, {"DailyFinds"});
            // The pass is theirs once this call is over.
            if (bought.storeItemId.starts_with(anyPass) && call.player.has<ChosenMissions>())
                laterFor(server, call.player.id,
                         [this](ServerPlayer& present) { show(server.callOf(present), false); });
        });
    }

    // Also counts for tasks that another task keeps closed: they can then be claimed later.
    void count(ServerCall& call, const Progress& progress) {
        assert(countedActions.contains(progress.action));
        if (!call.player.has<ChosenMissions>()) return;
        const bool hasNewGroups = follow(call);
        std::vector<std::pair<std::string, int>> counted;
        for (auto& group : call.player.get<ChosenMissions>().groups) {
            if (server.now() >= *group.expirationTime()) continue;
            const auto& items = call.player.get<User>().achievements->activeAchievements.at(group.id).items;
            for (std::size_t i = 0; i < items.size(); ++i) {
                const Task& task = group.items[i];
                const bool isMeant = task.action == progress.action &&
                                     (task.actionStrParam.empty() || task.actionStrParam == progress.with);
                if (isMeant && items[i].isAvailable() && !isDone(task, items[i]) &&
                    progressOf(task, items[i], progress) != items[i].progressAmount)
                    counted.emplace_back(group.id, int(i));
            }
        }
        if (counted.empty() && !hasNewGroups) return;
        for (auto& [id, index] : counted) {
            const Task& task = call.player.get<ChosenMissions>().find(id)->items[std::size_t(index)];
            UserTask& own = missionsOf(call).activeAchievements.at(id).items[std::size_t(index)];
            own.progressAmount = progressOf(task, own, progress);
            if (isDone(task, own)) achieveInTurn(call, id);
        }
        show(call, hasNewGroups);
    }

    // Marks all tasks that are done, up to the first unfinished one that keeps the tasks after it closed.
    void achieveInTurn(ServerCall& call, const std::string& id) {
        const AchievementConfig& group = *call.player.get<ChosenMissions>().find(id);
        auto& items = missionsOf(call).activeAchievements.at(id).items;
        std::vector<int> achieved;
        for (std::size_t i = 0; i < items.size(); ++i) {
            if (items[i].isAvailable() && isDone(group.items[i], items[i]))
                items[i].state = UserTask::State::Achieved, achieved.push_back(int(i));
            if (!items[i].isAchieved() && group.items[i].unlocksNext) break;
        }
        const auto& matches = call.player.get<User>().h2hUserData;
        const int trophies = matches ? matches->getTotalTrophies() : 0;
        for (const std::string kind = group.kind(); int index : achieved) {
            int clubPoints = 0;
            server.tell(call, TaskAchieved{kind, trophies, clubPoints});
            if (UserTask* task = taskOf(call, id, index)) task->clubPoints = clubPoints;
        }
    }

    static int progressOf(const Task& task, const UserTask& own, const Progress& progress) {
        using enum AchievementActionType;
        switch (task.actionType) {
            case Cumulative:
                return progress.endsStreak ? 0 : std::min(own.progressAmount + progress.amount, task.amountRequired);
            case AmountOrGreater: return progress.amount >= task.amountRequired;
            case AmountOrLess: return progress.amount <= task.amountRequired;
        }
        return own.progressAmount;
    }

    // --- what the player gets for it

    UserTask* taskOf(ServerCall& call, const std::string& id, int index) {
        auto* group = missionsOf(call).activeAchievements.get(id);
        return group && index >= 0 && index < int(group->items.size()) ? &group->items[std::size_t(index)] : nullptr;
    }

    // The task is marked first, because its reward may end a season, and this group with it.
    AchievementReward claim(ServerCall& call, const std::string& id, int index) {
        bool hasNewGroups = follow(call);
        AchievementReward given;
        if (UserTask* task = taskOf(call, id, index); task && isWaiting(*task)) {
            task->rewardClaimed = true;
            if (auto& missions = missionsOf(call); missions.activeAchievements.at(id).completed())
                missions.completedAchievements[id] = Json(toText(server.now()));
            given = give(call, call.player.get<ChosenMissions>().find(id)->items[std::size_t(index)]);
            hasNewGroups |= follow(call);
        }
        show(call, hasNewGroups);
        return given;
    }

    AchievementReward give(ServerCall& call, const Task& task) {
        AchievementReward given;
        if (task.rewards.empty()) return given;
        std::vector<Reward> rewards{task.rewards[0]};
        if (task.premiumReward() && hasSeasonPass(call.player.get<User>())) rewards.emplace_back(*task.premiumReward());
        Reward bags;
        for (Reward& each : rewards) std::ranges::move(std::exchange(each.bags, {}), std::back_inserter(bags.bags));
        if (!bags.bags.empty()) {
            given.rewardedBagItem = giveReward(call, bags);
            const BagType type = bags.bags[0].type;
            const int tour = highestTourOf(call);
            given.bagReward =
                BagReward{.bagType = type, .tier = tour, .numCueCards = cardsIn(gameDataOf(server), {type, tour})};
        }
        given.rewardedItem = giveReward(call, rewards);
        return given;
    }

    // The end of the player's season is the last chance to claim. Whatever is left then is given automatically.
    void settle(ServerCall& call, Instant end) {
        std::vector<Task> unclaimed;
        for (auto& group : call.player.get<ChosenMissions>().groups) {
            if (*group.expirationTime() > end) continue;
            auto& items = missionsOf(call).activeAchievements.at(group.id).items;
            for (std::size_t i = 0; i < items.size(); ++i)
                if (isWaiting(items[i])) items[i].rewardClaimed = true, unclaimed.push_back(group.items[i]);
        }
        for (const Task& task : unclaimed) give(call, task);
        if (call.player.has<ChosenMissions>()) show(call, follow(call));
    }

    void skip(ServerCall& call, const std::string& id, int index) {
        const bool hasNewGroups = follow(call);
        UserTask* task = taskOf(call, id, index);
        const AchievementConfig* group = call.player.get<ChosenMissions>().find(id);
        if (task && task->isAvailable() && server.now() < *group->expirationTime()) {
            const Task& skipped = group->items[std::size_t(index)];
            if (skipped.skipPrice && !isDone(skipped, *task) && pay(call, *skipped.skipPrice))
                task->progressAmount = skipped.maxProgress(), achieveInTurn(call, id);
        }
        show(call, hasNewGroups);
    }

    static constexpr std::string_view dailyFind = "store.virtualPack.daily", anyPass = "store.rewardSeason.";
    GameServer& server;
    Calendar<MissionGroup> groups;
    std::optional<CurrencyPrice> passPrice;  // none if nobody can buy it
};
const ServerPageClass<MissionPage> missionPage;

}

}
