/*
 * Leads players through an ordered track of steps, each of which asks for a number of matches and
 * may open features and pay a reward. The page at the end reacts to arrivals, finished matches and
 * skip commands, and passes them to the functions above it. These share the player's school state
 * in the user record: the ids of done steps, the active step and the matches counted towards it.
 * The track itself comes from the game data and may change between visits, so arrivals first bring
 * the stored state into line with it.
 */
#include "features/leaderboards/server/QSchoolPage.h"

#include "features/leaderboards/QSchoolUserData.h"
#include "features/leaderboards/leaderboards/LeaderboardCommands.h"
#include "features/progression/Deeds.h"
#include "features/social/server/SocialPage.h"
#include "features/store/server/Rewards.h"
#include "server/GameDataPage.h"

namespace Game {

namespace {

const std::string everybodysGroup = "standard";

const std::vector<QSchoolItem>& trackOf(GameServer& server, const QSchoolUserData& progress) {
    // Static, so that the returned reference and pointers to steps outlive the call. A group
    // without a track behaves like one with every step done.
    static const std::vector<QSchoolItem> none;
    const auto* steps = gameDataOf(server).qSchoolGroups.get(progress.group);
    return steps ? *steps : none;
}

// The first step that is not done yet; null when all are done.
const QSchoolItem* nextStep(GameServer& server, const QSchoolUserData& progress) {
    for (const QSchoolItem& step : trackOf(server, progress))
        if (!progress.isDone(step.id)) return &step;
    return nullptr;
}

void begin(QSchoolUserData& progress, const QSchoolItem* step) {
    const std::string id = step ? step->id : "";
    // Matches counted so far survive if the step stays the same, so this may be called again at
    // any time. A change of step starts from 0.
    if (std::exchange(progress.activeItemId, id) != id) progress.itemProgress = 0;
}

void reward(ServerCall& call, const QSchoolItem& step) {
    const auto* item = gameDataOf(call.server).rewards.get(step.rewardId);
    auto grant = std::make_shared<QSchoolRewardGrant>();
    grant->reason = GrantReason::qSchoolTierComplete;
    grant->qSchoolRewardDefn.itemId = step.id;
    // A step whose reward id is unknown still gets its grant, only with an empty reward.
    if (item) grant->rewardItem = *item;
    addGrant(call, grant, item ? Reward(*item) : Reward());
}

// Steps are completed one after the other. So one that is missing among the completed ones is new, and counts as done.
void completeNewSteps(ServerCall& call) {
    const auto& known = *call.player.get<User>().qSchool;
    const auto& track = trackOf(call.server, known);
    auto isCompleted = [&](const QSchoolItem& step) { return std::ranges::count(known.completedItemIds, step.id) > 0; };
    // Searching backwards, `base()` gives the position just after the last completed step. With A
    // and C completed in A, B, C, D, the range ends before D and only B is filled in. With none
    // completed it is empty.
    const auto end = std::find_if(track.rbegin(), track.rend(), isCompleted).base();
    const auto isMissing = [&](const QSchoolItem& step) { return !known.isDone(step.id); };
    if (std::none_of(track.begin(), end, isMissing)) return;
    QSchoolUserData& progress = *call.player.change<User>().qSchool;
    for (auto step = track.begin(); step != end; ++step)
        if (isMissing(*step)) progress.completedItemIds.push_back(step->id), reward(call, *step);
    begin(progress, nextStep(call.server, progress));
}

// Counts matches, and brings new players into the school, with the matches that they played before there was one. The
// new state and the grants for finished steps go out together.
void attend(ServerCall& call, int matches) {
    User& user = call.player.change<User>();
    if (!user.qSchool) {
        user.qSchool = std::make_shared<QSchoolUserData>(QSchoolUserData{.group = everybodysGroup, .enabled = true});
        // Replaces the number passed in, rather than adding to it.
        if (auto& standing = user.h2hUserData) matches = standing->getTotalWins() + standing->getTotalLosses();
    }
    QSchoolUserData& progress = *user.qSchool;
    const QSchoolItem* step = nextStep(call.server, progress);
    begin(progress, step);
    progress.itemProgress += matches;
    std::vector<QSchoolUnlock> opened;
    // One call can finish several steps. With 10 matches and steps that need 3 and 5, the first
    // leaves 7, the second leaves 2, and those count for the third.
    while (step && progress.itemProgress >= step->h2hRequired) {
        const int left = progress.itemProgress - step->h2hRequired;
        progress.completedItemIds.push_back(step->id);
        opened.insert(opened.end(), step->unlocks.begin(), step->unlocks.end());
        reward(call, *step);
        begin(progress, step = nextStep(call.server, progress));
        // Must follow `begin`, which has just set the progress to 0. After the last step the
        // surplus is dropped.
        if (step) progress.itemProgress = left;
    }
    call.sideband().qSchool = user.qSchool;
    if (!opened.empty()) call.server.tell(call, SchoolStepDone{opened});
}

// False when the steps have changed since the player was here last: the player's step is gone, or it asks for no more
// matches than were played.
bool isUpToDate(GameServer& server, const std::shared_ptr<QSchoolUserData>& progress) {
    const QSchoolItem* step = progress ? nextStep(server, *progress) : nullptr;
    // Without a next step, the state is current only if no active step is still recorded. A player
    // without a school state is never up to date, which is how arrivals get enrolled.
    if (!step) return progress && progress->activeItemId.empty();
    return step->id == progress->activeItemId && progress->itemProgress < step->h2hRequired;
}

class QSchoolPage : public ServerPage {
public:
    explicit QSchoolPage(GameServer& server) {
        server.hear<SummaryAsked>([&server](ServerCall&, const SummaryAsked& asked) {
            const auto school = asked.player ? asked.player->get<User>().qSchool : nullptr;
            if (school && school->enabled && !nextStep(server, *school))
                asked.summary.achievementBadges.push_back(AchievementBadgeType::completeQSchool);
        });
        server.when(PlayerMoment::Came, [&server](ServerPlayer& player) {
            if (!player.has<User>()) return;
            ServerCall& call = server.callOf(player);
            // Has to come before the check below. Otherwise a step inserted among the completed
            // ones would become the active one, and the matches counted for the present step would
            // be lost.
            if (player.get<User>().qSchool) completeNewSteps(call);
            if (!isUpToDate(server, player.get<User>().qSchool)) attend(call, 0);
        });
        server.hear<MatchPlayed>([](ServerCall& call, const MatchPlayed& match) {
            if (match.isPlayedToTheEnd) attend(call, 1);
        });
        server.on<SkipQSchoolItemCommand>([](ServerCall& call, const SkipQSchoolItemCommand::Params& params) {
            const auto& progress = call.player.change<User>().qSchool;
            if (!progress) return Empty();
            std::vector<QSchoolUnlock> opened;
            // Without an id in the command, each step that is not done is skipped. Skipped steps
            // open their features but bring no grant, and are kept apart from the completed ones.
            for (const QSchoolItem& step : trackOf(call.server, *progress))
                if (step.id == params.itemToSkip.value_or(step.id) && !progress->isDone(step.id)) {
                    progress->skippedItemIds.push_back(step.id);
                    opened.insert(opened.end(), step.unlocks.begin(), step.unlocks.end());
                }
            begin(*progress, nextStep(call.server, *progress));
            call.sideband().qSchool = progress;
            if (!opened.empty()) call.server.tell(call, SchoolStepDone{opened});
            return Empty();
        });
    }
};
const ServerPageClass<QSchoolPage> qSchoolPage;

}

bool hasSchoolOpened(GameServer& server, const User& user, QSchoolUnlock feature) {
    if (!user.qSchool) return false;
    // The first step that lists the feature decides, even if a later one lists it too.
    for (const QSchoolItem& step : trackOf(server, *user.qSchool))
        if (std::ranges::count(step.unlocks, feature)) return user.qSchool->isDone(step.id);
    return true;
}

void finishQSchool(GameServer& server, ServerPlayer& player) {
    QSchoolUserData finished{.group = everybodysGroup, .enabled = true};
    // Marks the steps directly, so no grants are made for them. The new state replaces whatever
    // the player had.
    for (const QSchoolItem& step : trackOf(server, finished)) finished.completedItemIds.push_back(step.id);
    player.change<User>().qSchool = std::make_shared<QSchoolUserData>(std::move(finished));
}

}
