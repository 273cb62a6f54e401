/*
 * Builds the rows of the list of missions and shows them. `missionEntries` merges the player's
 * groups with ended ones, puts a heading before each and turns their open tasks into row data. The
 * row classes copy that data into their widgets in `UpdateImmediateData`. Taps on a row look for
 * the `MissionsScreenController` above it, which carries out the claim or the skip.
 */
#include "features/progression/missions/MissionsList.h"

#include "core/Log.h"
#include "core/events/Hear.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "engine/blueprint/States.h"
#include "features/progression/missions/MissionTexts.h"
#include "features/progression/missions/MissionsScreenController.h"
#include "net/PeriodicPing.h"
#include "ui/theme/GameColors.h"

namespace Game {

namespace {

const ComponentClass<MissionsList> missionsListClass("MissionsList");
const ComponentClass<MissionsGroupDividerRow> missionsGroupDividerRowClass("MissionsGroupDividerRow");
const ComponentClass<MissionsRow> missionsRowClass("MissionsRow");

// Without an end the heading shows no countdown, as for the chest of pins.
std::shared_ptr<MissionsItemData> headOf(const std::string& name, std::optional<Instant> end = {}) {
    auto head = std::make_shared<MissionsItemData>("MissionsSectionTitle");
    head->dividerName = name;
    head->dividerExpirationTime = end;
    return head;
}

std::shared_ptr<MissionsItemData> pinRow(const PinsForChest& pins) {
    auto row = std::make_shared<MissionsItemData>("MissionsRow");
    row->isPinBagRow = true, row->hasPass = pins.hasPass;
    row->description =
        translate("missions", pins.hasPass ? "view.desc-bold" : "view.desc", {{"pins", std::to_string(pins.required)}});
    row->progress = float(pins.earned), row->maxProgress = float(pins.required);
    row->color = pins.hasPass ? GameColors::pinBagUnlockedMission : GameColors::pinBagMission;
    // Otherwise the state stays at its default, `InProgress`. More pins than required count too:
    // 12 of 10 can be claimed, and the row's text then shows 10 of 10.
    if (pins.earned >= pins.required) row->state = MissionsItemData::State::HasRewardsToClaim;
    return row;
}

// Both `group.config` and `task.config` must be linked, because they are read without a check.
// `missionEntries` makes sure of the first.
std::shared_ptr<MissionsItemData> taskRow(const UserAchievement& group, const UserAchievement::Item& task) {
    auto row = std::make_shared<MissionsItemData>("MissionsRow");
    const auto* gate = group.firstLockedItem();
    row->groupId = group.id, row->itemIndex = task.itemIndex;
    row->description = getLocalizedDescription(*task.config);
    row->progress = float(task.progressAmount), row->maxProgress = float(task.config->maxProgress());
    row->color = getColor(*group.config);
    if (const auto* reward = task.config->standardReward()) row->reward = *reward;
    if (const auto* reward = task.config->premiumReward()) row->passReward = *reward;
    // A price means that the pass reward still has to be bought. `onCollectReward` relies on its
    // absence to know that the claim brings the pass reward as well.
    if (group.canUpgradeRewards()) row->passPrice = group.config->upgradeRewardsPrice;
    // The first locked item is a gate: it stays open itself, and only tasks after it are locked.
    // With the gate at index 2, tasks 0 to 2 are open and task 3 is locked, even if it has a
    // reward waiting.
    row->state = gate && gate->itemIndex < task.itemIndex ? MissionsItemData::State::Locked
                 : task.hasRewardsToClaim()               ? MissionsItemData::State::HasRewardsToClaim
                                                          : MissionsItemData::State::InProgress;
    // Must come after the state is set: locked tasks and those ready to be claimed offer no skip.
    if (task.canSkip() && row->state == MissionsItemData::State::InProgress) row->skipPrice = task.config->skipPrice;
    return row;
}

}

MissionsList::Data missionEntries(const AchievementUserData& missions, const std::vector<AchievementConfig>& ended,
                                  const std::optional<PinsForChest>& pins, Instant now,
                                  const ClubPointsOfGroup& clubPoints) {
    MissionsList::Data entries;
    // The chest comes before the groups and is not sorted with them.
    if (pins) entries = {headOf(translate("achievements", "group-title-active-missions")), pinRow(*pins)};
    struct Group {
        const AchievementConfig* config;
        const UserAchievement* own;  // none if the player does not have this ended group
    };
    // Holds pointers into `missions` and `ended`, which is fine because the list does not outlive
    // this call.
    std::vector<Group> groups;
    for (auto& [id, group] : missions.activeAchievements)
        if (group.config)
            groups.push_back({group.config.get(), &group});
        else
            LOG_ERROR("A config in missions view controller was null");
    // A group that the player still has was added above with its tasks, so the ended copy is
    // skipped.
    for (auto& config : ended)
        if (!missions.activeAchievements.contains(config.id)) groups.push_back({&config, nullptr});
    // Groups with a shorter duration come first. The sort is stable, so among equal durations the
    // player's own groups stay ahead of the ended ones.
    std::ranges::stable_sort(groups, {}, [](const Group& group) { return group.config->duration(); });
    for (auto& [config, own] : groups) {
        // The heading is added before the tasks are filtered, so a group can appear with a name
        // and no rows.
        entries.push_back(headOf(getLocalizedName(*config), config->expirationTime()));
        entries.back()->isAllCollected = missions.completedAchievements.contains(config->id);
        if (!own) continue;
        const auto points = clubPoints ? clubPoints(*config) : std::nullopt;
        for (auto& task : own->items) {
            const bool isCollected = task.isAchieved() && task.rewardClaimed;
            // If a group has expired with task A collected, B ready to be claimed and C half done,
            // only B is listed. Before the end, C would be listed too.
            if (isCollected || (config->hasExpired(now) && !task.hasRewardsToClaim())) continue;
            entries.push_back(taskRow(*own, task));
            // An achieved task shows the points recorded with it, since the value for the group
            // may be different by now. Open tasks show what the group would bring.
            entries.back()->forceGuildPoints = task.isAchieved() ? task.clubPoints : points;
        }
    }
    // Headings keep the default state `InProgress`, so the search finds only real rows. The chest
    // of pins counts as well and wins if it is ready, as it is on top.
    const auto first = std::ranges::find(entries, MissionsItemData::State::HasRewardsToClaim,
                                         [](auto& entry) { return entry->state; });
    if (first != entries.end()) (*first)->isNext = true;
    return entries;
}

// --- a group's name

void MissionsGroupDividerRow::describe(Fields<MissionsGroupDividerRow>& f) {
    f("title", &MissionsGroupDividerRow::title), f("countdown", &MissionsGroupDividerRow::countdown);
    f("done", &MissionsGroupDividerRow::done);
}
void MissionsGroupDividerRow::created() {
    MissionsItem::created();
    // The countdown has no timer of its own and is written anew at each ping.
    hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) { updateTimer(); });
}
void MissionsGroupDividerRow::UpdateImmediateData() {
    title->setText(data()->dividerName);
    done->setActive(data()->isAllCollected);
    updateTimer();
}
void MissionsGroupDividerRow::updateTimer() {
    // A ping can arrive before the row has been given its data.
    if (!data()) return;
    const auto& end = data()->dividerExpirationTime;
    const Duration left = end ? *end - TimeUtil::gameTimeNow() : Duration();
    // Three cases: no end gives an empty text, an end in the past asks to collect the rest, and
    // otherwise the remaining time is shown. At exactly zero it is still the remaining time.
    countdown->setText(
        !end ? ""
        : left < Duration()
            ? translate("missions", "label.collect-rest")
            : translate("common", "refreshes-in", {{"timeRemaining", TimeUtilFormatter::timeRemainingFormat(left)}}));
}

// --- a task

void MissionsRow::describe(Fields<MissionsRow>& f) {
    using R = MissionsRow;
    f("stripe", &R::stripe), f("description", &R::description), f("progressBar", &R::progressBar);
    f("rewardImage", &R::rewardImage), f("rewardImage2", &R::rewardImage2), f("rewardImage3", &R::rewardImage3);
    f("passReward", &R::passReward), f("passRewardImage", &R::passRewardImage);
    f("passBadge", &R::passBadge), f("skipButton", &R::skipButton);
    f.method("onCollectReward", &R::onCollectReward), f.method("onSkip", &R::onSkip);
}

void MissionsRow::UpdateImmediateData() {
    const MissionsItemData& row = *data();
    stripe->setColor(row.color);
    description->setText(row.description);
    progressBar->setFillAmountInstant(row.progress, row.maxProgress);
    // The number is capped at the maximum, so 7 of 5 reads as 5 of 5. The bar above gets the
    // uncapped value.
    progressBar->setProgressText(translate("missions", "progress",
                                           {{"amount", std::to_string(int(std::min(row.progress, row.maxProgress)))},
                                            {"all", std::to_string(int(row.maxProgress))}}));
    passBadge->setActive(row.hasPass);
    skipButton->setActive(row.skipPrice.has_value());
    // Both branches set both images, so that neither keeps what it showed for earlier data.
    if (row.isPinBagRow) {
        rewardImage->setData(std::make_shared<RewardUtil::PinBagReward>(BagType::pin));
        rewardImage2->setData(nullptr);
    } else {
        rewardImage->setData(row.reward.value_or(RewardInstance()), 0);
        rewardImage2->setData(row.reward.value_or(RewardInstance()), 1);
    }
    // No value and 0 points are treated alike: there is no image for the club.
    rewardImage3->setData(row.forceGuildPoints.value_or(0) > 0
                              ? std::make_shared<RewardUtil::GuildPointsReward>(*row.forceGuildPoints)
                              : nullptr);
    passReward->setActive(row.passReward.has_value());
    passRewardImage->setPassReward(row.passReward.value_or(RewardInstance()), row.passPrice);
    using enum MissionsItemData::State;
    // `isNext` matters only for a row that can be claimed; `missionEntries` sets it on at most
    // one, and the others that are ready get "ready". A task in progress has the state with the
    // empty name.
    setState(node(), row.state == Locked ? "locked" : row.state == InProgress ? "" : row.isNext ? "next" : "ready");
}

void MissionsRow::onSkip() {
    // Does nothing if the row is not below the screen of missions or has no data yet.
    if (auto* screen = node().findAbove<MissionsScreenController>(); screen && data()) screen->skip(*data());
}

void MissionsRow::onCollectReward() {
    auto* screen = node().findAbove<MissionsScreenController>();
    // The tap is checked against the row's state here, so a locked or unfinished task never
    // reaches the screen's `claim`.
    if (!screen || !data() || data()->state != MissionsItemData::State::HasRewardsToClaim) return;
    // True if there is a pass reward and no price is left to pay for it.
    const bool alsoBringsPassReward = data()->passReward && !data()->passPrice;
    if (alsoBringsPassReward) return screen->claim(claimOf(*data()));  // the window shows all of it
    // Without a pass reward in the claim, the row's two reward images are handed over along with
    // it.
    screen->claim(claimOf(*data()), {rewardImage.get(), rewardImage2.get()});
}

}
