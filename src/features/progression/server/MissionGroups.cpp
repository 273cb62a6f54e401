/*
 * Gives players their mission groups by the calendar and takes them away when they are over. The
 * centre is follow, which compares the runs that are on now with the player's ChosenMissions, then
 * removes, mends and begins groups. What to do is kept there, how far the player has come in the
 * User's achievements, and groups put aside in MissionsLeft; the same id links all three. The
 * constructor ties follow to logins, returns, changes of the calendar or the task file, and school
 * steps. The groups are pushed before the progress that refers to them.
 */
#include "features/progression/server/MissionGroups.h"

#include "features/leaderboards/server/QSchoolPage.h"
#include "features/progression/Deeds.h"
#include "features/progression/server/MissionDeeds.h"
#include "features/progression/service/MissionCommands.h"
#include "features/store/server/Goods.h"
#include "models/PlayerFacts.h"
#include "server/GameDataDocument.h"
#include "server/GameDataPage.h"
#include "server/OneByOne.h"

namespace Game {

static constexpr const char* taskFile = "events/tasks.json";
static constexpr std::string_view anyPass = "store.rewardSeason.";

namespace {

constexpr std::size_t mostLeft = 6;  // of a day, a week and a season, and as many that a wrong clock has begun

// Groups of other times, as the player left them. They go on if it was the server's clock that was wrong.
struct MissionsLeft {
    struct Group {
        AchievementConfig chosen;
        UserAchievement own;
        static void describe(Fields<Group>& f) { f("chosen", &Group::chosen), f("own", &Group::own); }
    };
    Map<std::string, Group> groups;  // by id, the latest last
    static void describe(Fields<MissionsLeft>& f) { f("groups", &MissionsLeft::groups); }
};

}

// The pointer leads into the vector, so it is good only until groups is changed.
const AchievementConfig* ChosenMissions::find(const std::string& id) const {
    const auto found = std::ranges::find(groups, id, &AchievementConfig::id);
    return found == groups.end() ? nullptr : &*found;
}
void ChosenMissions::describe(Fields<ChosenMissions>& f) {
    f("groups", &ChosenMissions::groups), f("lately", &ChosenMissions::lately);
    f("mistakes", &ChosenMissions::mistakes);
}

// Makes the achievements on first use, so callers need no check for null. Code that reads the User
// directly, such as isOver, does need one.
AchievementUserData& missionsOf(ServerCall& call) {
    auto& missions = call.player.change<User>().achievements;
    if (!missions) missions = std::make_shared<AchievementUserData>();
    return *missions;
}

MissionGroups::MissionGroups(GameServer& gameServer) : server(gameServer), groups(server, "missions.json") {
    const auto passes = Goods(server).seasonPass();
    // The first cost of the first pass stands for all. Without a pass, passPrice stays empty, and
    // choose leaves out the pass rewards.
    if (!passes.empty()) passPrice = passes.front().item->costs.front();
    const auto tryAll = [this] { groups.tryAll([this](const Run& run) { tryOnEachTour(run); }); };
    tryAll();
    // Tells the player even if follow changed nothing, unlike keepUp, which stays silent then.
    server.when(PlayerMoment::LoggedIn, [this](ServerPlayer& player) {
        follow(server.callOf(player));
        tell(player);
    });
    const auto keepUp = [this](ServerPlayer& player) {
        // Passes over players without ChosenMissions; they get their first groups at a login or a
        // school step.
        if (player.has<ChosenMissions>() && follow(server.callOf(player))) tell(player);
    };
    server.when(PlayerMoment::Returned, keepUp);
    const auto allKeepUp = [this, keepUp] { eachConnected(server, keepUp); };
    groups.whenChanged([allKeepUp](const auto&) { allKeepUp(); });
    groups.follow(allKeepUp);
    // The runs are tried against the new tasks first, so that players are brought up to date by
    // the outcome.
    whenWritten(server, taskFile, [tryAll, allKeepUp] { tryAll(), allKeepUp(); });
    server.hear<SchoolStepDone>([this](ServerCall& call, const SchoolStepDone&) { show(call, follow(call)); });
    server.hear<ThingBought>([this](ServerCall& call, const ThingBought& bought) {
        const bool isPass = bought.storeItemId.starts_with(anyPass);  // which is theirs once this call is over
        // The pass is not in the player's document yet, so show would still find none if it were
        // called here.
        if (isPass && call.player.has<ChosenMissions>()) showLater(call.player);
    });
}

// --- what can be chosen

Map<std::string, std::vector<MissionTask>> MissionGroups::tasks() const {
    // These checks return an empty text if the name is good, otherwise the message to report.
    const auto missingAction = [](const std::string& name, const Written&) {
        return isCountedForMissions(name) ? "" : "nothing counts " + name;
    };
    const auto missingBall = [known = referencesTo(gameDataOf(server))](const std::string& name, Written& task) {
        const Written* action = task.member("action");
        // The parameter is held against the known balls only beside this action. For other actions
        // it may be something else, such as a kind of bag, and passes unchecked.
        const bool isBall = action && action->plain == Json("DriveDistanceBall");
        return isBall ? known.at(typeid(BallName))(name, task) : std::string();
    };
    return readContent<Map<std::string, std::vector<MissionTask>>>(
        server, taskFile,
        {{typeid(decltype(MissionTask::action)), missingAction},
         {typeid(decltype(MissionTask::actionStrParam)), missingBall}});
}
// Returns a copy, because the map that holds the tasks ends with this call.
std::vector<MissionTask> MissionGroups::tasksOf(const std::string& series) const {
    const auto all = tasks();
    if (const auto* known = all.get(series)) return *known;
    throw std::runtime_error("tasks.json has no tasks for it");
}

// For whoever has the fewest tasks to choose from: a newcomer on the last evening of the group.
void MissionGroups::tryOnEachTour(const Run& run) const {
    // amountFor divides by evenings, so this must come before any choice is tried.
    if (run.entry->evenings < 1) throw std::runtime_error("evenings is not above 0");
    const auto known = tasksOf(run.series);
    for (auto& [tour, config] : gameDataOf(server).h2hConfig) {
        // days keeps its default of 1, and being in the middle of that day leaves 0 for tasks with
        // a limit per day, which drop out. So do those that need something opened.
        const MissionPlayer newcomer{.tour = tour,
                                     .entryFee = config->coinCost,
                                     .isOpen = [](QSchoolUnlock) { return false; },
                                     .isInTheMiddle = true};
        // A fixed seed is enough: luck decides which tasks are taken, not whether there are enough
        // of them.
        Random chance(1);
        (void)chooseMissions(*run.entry, known, newcomer, chance);
    }
}

// --- what a player has

bool MissionGroups::follow(ServerCall& call) {
    const User& user = call.player.get<User>();
    const auto& chosen = call.player.get<ChosenMissions>();
    // Before the school has opened Seasons there are no runs to begin, but groups the player
    // already has are still checked for their end.
    auto runs = hasSchoolOpened(server, user, QSchoolUnlock::Seasons) ? groups.on(server.now()) : std::vector<Run>();
    std::vector<Run> mended;
    // Leaves in runs those that have to begin: the player has no such group, or has one that is
    // over, for example because its progress was lost. Groups that go on are taken out, and noted
    // if they can be mended.
    std::erase_if(runs, [&](auto& run) {
        const AchievementConfig* group = chosen.find(run.id());
        if (!group || isOver(user, *group)) return false;
        if (isMended(chosen, run)) mended.push_back(run);
        return true;
    });
    const bool isAnyOver = std::ranges::any_of(chosen.groups, [&](auto& group) { return isOver(user, group); });
    if (runs.empty() && mended.empty() && !isAnyOver) return false;
    // Asked before removeOver, which changes ChosenMissions; after that a newcomer could no longer
    // be told from the others.
    const bool isNew = !call.player.has<ChosenMissions>();
    // Comes before begin, so that a group to be started again is gone first and its id does not
    // stand in the list twice.
    removeOver(call);
    for (auto& run : mended) mend(call, run);
    for (auto& run : runs) begin(call, run, isNew);
    return true;
}

static int mistakesOf(const GameServer& server, const EventRun& run) {
    return run.mistakes + mistakesInFile(server, taskFile);
}

// A group that the player had before goes on with its old tasks and progress instead of being
// chosen anew. If none can be chosen, nothing is stored, and the next follow tries again.
void MissionGroups::begin(ServerCall& call, const Run& run, bool isNew) {
    if (call.player.get<MissionsLeft>().groups.contains(run.id())) return goOnWith(call, run.id());
    auto group = choose(call, run, isNew);
    if (!group) return;
    auto& chosen = call.player.change<ChosenMissions>();
    auto& lately = chosen.lately[run.series];
    // Cleared only after choose has read it, since the last group's actions are what the new one
    // should avoid.
    lately.clear();
    for (auto& task : group->items) lately.insert(task.action);
    if (const int mistakes = mistakesOf(server, run)) chosen.mistakes[group->id] = mistakes;
    // Progress is matched to tasks by index, so both lists must have the same length.
    missionsOf(call).activeAchievements[group->id].items.resize(group->items.size());
    chosen.groups.push_back(std::move(*group));
}

void MissionGroups::goOnWith(ServerCall& call, const std::string& id) {
    auto& left = call.player.change<MissionsLeft>().groups;
    // A copy, because the entry is erased on the next line.
    const auto again = left.at(id);
    left.erase(id);
    call.player.change<ChosenMissions>().groups.push_back(again.chosen);
    auto& missions = missionsOf(call);
    missions.activeAchievements[id] = again.own;
    // removeOver dropped this entry when the group was put aside, so it is written again, with the
    // present time.
    if (again.own.completed()) missions.completedAchievements[id] = Json(toText(server.now()));
}

// None if there are too few tasks. A player who is new to missions may have played today already.
std::optional<AchievementConfig> MissionGroups::choose(ServerCall& call, const Run& run, bool isNew) {
    using std::chrono::days;
    const std::set<std::string>& lately = call.player.change<ChosenMissions>().lately[run.series];
    MissionPlayer player;
    player.tour = highestTourOf(call);
    player.entryFee = gameDataOf(server).h2hConfig.at(player.tour)->coinCost;
    player.isOpen = [&](QSchoolUnlock feature) { return hasSchoolOpened(server, call.player.get<User>(), feature); };
    // Rounds up, so that a day that has begun counts: 36 hours left are 2 days.
    player.days = int(std::chrono::ceil<days>(run.end() - server.now()).count());
    player.isInTheMiddle = isNew;
    // Other groups start with no actions to avoid, so their tasks may come twice in a row.
    if (run.entry->leadsAround) player.lately = lately;
    AchievementConfig group;
    group.id = run.id(), group.locId = run.series;
    group.startTime = run.start(), group.length = Period{.time = run.end() - run.start()};
    try {
        group.items = chooseMissions(*run.entry, tasksOf(run.series), player, server.random);
    } catch (const std::runtime_error&) {
        return {};  // tasks.json has just been written: within a minute the calendar tells it, and leaves this group out
    }
    // Nobody can buy a pass, so the second reward is cut off and the place's own one stays.
    if (!passPrice)
        for (auto& task : group.items) task.rewards.resize(1);
    if (std::ranges::any_of(group.items, &AchievementConfig::Item::premiumReward))
        group.upgradeRewardsPrice = passPrice;
    return group;
}

// True if the files have fewer mistakes than when the group was chosen, such as 1 instead of 2.
// Groups chosen without mistakes have no entry and are never mended.
bool MissionGroups::isMended(const ChosenMissions& chosen, const Run& run) const {
    const int* mistakes = chosen.mistakes.get(run.id());
    return mistakes && mistakesOf(server, run) < *mistakes;
}

// The host has mended a mistake that was there when the group was chosen. The tasks stay, and bring what they should;
// only those that ask for too much make room, unless the player has come somewhere in them.
void MissionGroups::mend(ServerCall& call, const Run& run) {
    // Chooses a whole new group from the present files. The loop below then puts the old tasks
    // back into it wherever they should stay.
    auto renewed = choose(call, run, false);
    if (!renewed) return;
    const auto known = tasksOf(run.series);
    const auto isPossible = [&](const AchievementConfig::Item& item) {
        return std::ranges::any_of(known, [&](const MissionTask& task) {
            // The amount is compared with those of all tours, not just the player's. A task stays
            // possible if one of them asks for at least as much.
            return task.action == item.action && task.actionStrParam == item.actionStrParam &&
                   std::ranges::any_of(task.amounts, [&](int amount) { return item.amountRequired <= amount; });
        });
    };
    auto& chosen = call.player.change<ChosenMissions>();
    auto& group = *std::ranges::find(chosen.groups, run.id(), &AchievementConfig::id);
    auto& own = missionsOf(call).activeAchievements.at(run.id()).items;
    auto& items = renewed->items;
    for (std::size_t i = 0; i < group.items.size(); ++i) {
        AchievementConfig::Item& task = group.items[i];
        // A new task whose action the old group already has is not taken, so that no action ends
        // up in the group twice.
        const bool isThereTwice =
            i < items.size() && std::ranges::count(group.items, items[i].action, &AchievementConfig::Item::action);
        const bool hasBegun = own[i].progressAmount > 0 || own[i].state;
        // Leaves the new task in this place. The old one had no progress, so there is nothing to
        // reset in own.
        if (i < items.size() && !hasBegun && !isThereTwice && !isPossible(task)) continue;
        // A task that stays gets the rewards and skip price of its place in the new group. If the
        // new group is shorter, the task is added at the end with its old ones: with 4 old tasks
        // and 3 new, the fourth is kept.
        if (i < items.size())
            task.rewards = items[i].rewards, task.skipPrice = items[i].skipPrice;
        else
            items.emplace_back();
        items[i] = task;
    }
    // If the new group is longer, its further tasks start with empty progress.
    own.resize(items.size());
    for (auto& task : items) chosen.lately[run.series].insert(task.action);
    group = std::move(*renewed);
    // Stores the lower number, so that the group is mended again only if still more mistakes
    // disappear.
    chosen.mistakes[run.id()] = mistakesOf(server, run);
}

// The group has ended or was called off, and nothing in it can still be claimed. Or the player's document has lost it. One
// that is to come has begun by a clock that was ahead.
bool MissionGroups::isOver(const User& user, const AchievementConfig& group) const {
    const auto* own = user.achievements ? user.achievements->activeAchievements.get(group.id) : nullptr;
    if (!own) return true;
    // Both times must be set, as choose does; they are read without a check.
    const bool isNow = *group.startTime <= server.now() && server.now() < *group.expirationTime();
    if (isNow && !isCalledOff(group)) return false;
    // Rewards that are still unclaimed keep a group alive after its end, and also one that was
    // called off.
    return std::ranges::none_of(own->items, &UserAchievement::Item::isUnclaimed);
}

bool MissionGroups::isCalledOff(const AchievementConfig& group) const {
    const auto [series, number] = EventRun::partsOf(group.id);
    return groups.isCalledOff(series, number);
}

// Puts groups that are over aside before deleting them, because their progress is still needed for
// the copy and for isOver. Those called off, or without progress, are not kept. Beyond mostLeft,
// the first entries go.
void MissionGroups::removeOver(ServerCall& call) {
    auto& missions = missionsOf(call);
    auto& chosen = call.player.change<ChosenMissions>();
    auto& left = call.player.change<MissionsLeft>().groups;
    for (auto& group : chosen.groups)
        if (const auto* own = missions.activeAchievements.get(group.id);
            own && isOver(call.player.get<User>(), group) && !isCalledOff(group))
            left[group.id] = {group, *own};
    while (left.size() > mostLeft) left.erase(std::string(left.begin()->first));
    std::erase_if(chosen.groups, [&](auto& group) { return isOver(call.player.get<User>(), group); });
    chosen.mistakes.eraseIf([&](auto& each) { return !chosen.find(each.first); });
    // Runs after the groups were erased, so that progress and completion remain just for groups
    // that are still chosen.
    const auto isGone = [&](auto& each) { return !chosen.find(each.first); };
    missions.activeAchievements.eraseIf(isGone);
    missions.completedAchievements.eraseIf(isGone);
}

// --- what the player is told

void MissionGroups::pushGroups(ServerPlayer& player) const {
    AchievementDataUpdatedMessage push;
    auto& [present, ended] = push.updatedAchievementData;
    // A group past its end can still be here because of unclaimed rewards, and goes out among the
    // ended ones.
    for (auto& group : player.get<ChosenMissions>().groups)
        (server.now() < *group.expirationTime() ? present : ended).push_back(group);
    player.push<AchievementTopic>(push);
}

void MissionGroups::show(ServerCall& call, bool hasNewGroups) {
    const bool hasPass = hasSeasonPass(call.player.get<User>());
    // Set anew each time, so that a pass gained or lost since then shows in all groups before the
    // state goes out.
    for (auto& [id, group] : missionsOf(call).activeAchievements) group.usePremiumRewards = hasPass;
    if (hasNewGroups) pushGroups(call.player);
    call.sideband().achievements = call.player.get<User>().achievements;
}

void MissionGroups::showLater(const ServerPlayer& player) {
    // Takes only the id along and gets the player afresh when it runs, so it does not rely on this
    // reference lasting. No groups are pushed then; tell has done that already, and a new pass
    // changes only the progress.
    laterFor(server, player.id, [this](ServerPlayer& present) { show(server.callOf(present), false); });
}

// Without a command from the player: first what there is to do, then how far the player has come.
void MissionGroups::tell(ServerPlayer& player) {
    pushGroups(player);
    showLater(player);
}

}
