/*
 * Answers how far a player may go on the tours, takes in changes to the player's tour data, adds
 * up match rewards and lists the holes of the tours. handleGlobalGameData comes first: it stores
 * the data that the tour questions need and ties each course to its configuration, without which
 * addHoles skips the course. setTourValues and handleSidebandData both change the player's
 * document and publish the tour entries. trackRewards fills the tally that
 * getAndResetLBTrackingInfo hands out.
 */
#include "core/services/ServiceLocator.h"
#include "features/h2h/TourRules.h"
#include "features/h2h/service/H2HService.h"
#include "features/progression/FtueServiceApi.h"
#include "models/RewardGrants.h"

// How far the player has come on the tours, and what the matches have brought.
namespace Game {

const H2HConfigItem& H2HService::tourOf(int tour) const {
    if (!globalGameData) throw std::out_of_range("There is no game data yet");
    return *globalGameData->h2hConfig.at(tour);
}

// tourOf throws without game data, so it has to run before globalGameData is dereferenced.
bool H2HService::isTourEntryLocked(const User& user, int tour) const {
    const H2HConfigItem& config = tourOf(tour);
    return !isTourOpen(*globalGameData, config, user);
}

// Goes by highestTourPlayed, while getHighestTourUnlocked tests every tour with isTourEntryLocked,
// so the two can differ. Without a user or game data it is 1.
int H2HService::getMaxTourUnlocked() const {
    const auto user = userService.getUser();
    return user && globalGameData ? highestTourPlayed(*globalGameData, *user) : 1;
}

// Gaps don't matter: with tours 1, 2 and 4 open, the result is 4. It is 1 even if no tour is open.
int H2HService::getHighestTourUnlocked(const User& user) const {
    int highest = 1;
    if (globalGameData)
        for (auto& [tour, config] : globalGameData->h2hConfig)
            if (!isTourEntryLocked(user, tour)) highest = std::max(highest, tour);
    return highest;
}

// --- for testers

Promise<H2HUserData> H2HService::setTourValues(User& user, const SetTourValueCommand::Params& values) {
    return connectionService.runCommand<SetTourValueCommand>(values).then(
        this, [this, userId = user.id](const SetTourValueCommand::Result& result) {
            // Stops before the player's document is touched or any listener is told.
            if (!result.updatedH2HUserData) throw std::runtime_error("The server has not changed the tours");
            // Another player may be signed in by the time the answer comes, so the id was copied
            // beforehand and is compared here. The event and the result go out either way.
            if (player().id == userId) player().h2hUserData = result.updatedH2HUserData;
            TourEntriesUpdatedEvent event;
            for (auto& [tour, entry] : result.updatedH2HUserData->entries) event.tourEntries.push_back(entry);
            tourEntriesUpdated.publish(std::move(event));
            return *result.updatedH2HUserData;
        });
}
Promise<H2HUserData> H2HService::debugSetTourValuesCommand(User& user, int tour, std::optional<int> trophies,
                                                           std::optional<std::int64_t> coinsEarned) {
    return setTourValues(user, {tour, trophies, coinsEarned, false});
}
Promise<H2HUserData> H2HService::debugResetH2HUserDataCommand(User& user) {
    return setTourValues(user, {.resetAll = true});
}

// --- what changes

void H2HService::handleSidebandData(const SidebandData& sideband) {
    // The order counts: single entries are written first, and a whole document, if there is one
    // too, then replaces them. Listeners hear of the entries even when there is no user.
    const auto user = userService.getUser();
    if (sideband.updatedTourEntries) {
        if (user)
            for (const TourEntry& entry : *sideband.updatedTourEntries) user->h2hUserData->entries[entry.tour] = entry;
        tourEntriesUpdated.publish({{}, *sideband.updatedTourEntries});
    }
    if (!sideband.h2hUserData || !user) return;
    user->h2hUserData = sideband.h2hUserData;
    // Read after the document was replaced, so that the new escrow decides. At 0 the session
    // forgets its currency; at any other amount it keeps it.
    const auto& playing = user->h2hUserData->activeMatch;
    if (currentMatchSession && playing && playing->escrow == 0) currentMatchSession->paidIn.reset();  // a star's guest
}

void H2HService::handleGlobalGameData(GameData gameData) {
    globalGameData = std::move(gameData);
    if (!globalGameData) return;
    for (auto& [tour, config] : globalGameData->h2hConfig)
        for (auto* courses : {&config->matchConfig.regulationCourseInfo, &config->matchConfig.tieBreakerCourseInfo})
            for (auto& course : *courses) {
                // A course without configuration gets null, which also clears an older link.
                const auto* item = globalGameData->courseConfig.get(course.course);
                course.configItem = item ? *item : nullptr;
            }
}

// --- what matches have brought since the leaderboards asked for it

void H2HService::trackRewards(const std::vector<std::shared_ptr<RewardGrant>>& grants) {
    // Returns before any grant id is noted, so a grant told now can still count when it is told
    // again during a match.
    if (!currentMatchSession) return;
    const H2HConfigItem& tour = *currentMatchSession->h2hConfig;
    // Comes from the match's own info, since the player's document may have been replaced by now.
    const int before =
        currentMatchSession->matchInfo->getPlayer(currentMatchSession->localUserId)->getTrophiesForTour(tour.tour);
    LeaderboardTrackingInfo& all = leaderboardTrackingInfo;
    for (auto& grant : grants) {
        const auto* match = dynamic_cast<const H2HMatchRewardGrant*>(grant.get());
        // The id is noted before the test for a friend's match, so such a grant can't count later
        // in another match either. A null grant or one of another kind is skipped without a note.
        if (!match || !trackedGrants.insert(match->grantId).second) continue;
        if (currentMatchSession->isFriendMatch()) continue;  // no league counts it
        const h2HRewardsDefn& reward = match->h2HRewardsDefn;
        // Counts any placement, so wins and losses together can be fewer than the games.
        ++all.numGames;
        if (reward.placementType == h2HRewardsDefn::PlacementType::WON) {
            all.coins += coinsWithoutBag(*match, tour);
            ++all.wins;
            // A win can't lift the tour above its maximum: with 95 of 100 trophies, a reward of 10
            // counts as 5.
            all.trophies += std::min(tour.maxTrophies - before, reward.possibleTrophiesEarned);
        } else if (reward.placementType == h2HRewardsDefn::PlacementType::LOST) {
            ++all.losses;
            // A loss can't go below zero: with 3 trophies, a reward of -8 counts as -3.
            all.trophies += std::max(-before, reward.possibleTrophiesEarned);
        }
    }
}

LeaderboardTrackingInfo H2HService::getAndResetLBTrackingInfo() { return std::exchange(leaderboardTrackingInfo, {}); }

// --- all holes that a tour may lead to

void H2HService::addHoles(std::vector<CourseHoleInfo>& holes, MatchHoleType type) const {
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    if (!gameData) return;
    const bool isTieBreaker = type == MatchHoleType::TIEBREAKER;
    for (auto& [tour, config] : gameData->h2hConfig) {
        const auto& match = config->matchConfig;
        for (auto& course : isTieBreaker ? match.tieBreakerCourseInfo : match.regulationCourseInfo) {
            // Courses without configuration and holes unknown to it are left out.
            const auto* hole = course.configItem ? course.configItem->getHoleInfo(course.hole) : nullptr;
            if (!hole) continue;
            std::vector<PinType> pins{course.pin};
            // A random pin can be any of three, so such a course yields three holes, one for each
            // pin.
            if (course.pin == PinType::random) pins = {PinType::pin1, PinType::pin2, PinType::pin3};
            for (PinType pin : pins) {
                const CourseHoleInfo info{
                    course.course, course.hole, course.tee, pin, hole->par, course.configItem->asset, isTieBreaker};
                // A hole that several tours share is listed once, at the place where it was first
                // met.
                if (std::ranges::find(holes, info) == holes.end()) holes.push_back(info);
            }
        }
    }
}
std::vector<CourseHoleInfo> H2HService::getRegulationCourseHoleInfos() {
    // The tutorial comes first and is listed even without game data; addHoles also compares the
    // tours' holes with it.
    std::vector holes{getService<FtueServiceApi>().getTutorialCourseInfo()};
    addHoles(holes, MatchHoleType::REGULATION);
    return holes;
}
std::vector<CourseHoleInfo> H2HService::getTieBreakerCourseHoleInfos() {
    std::vector<CourseHoleInfo> holes;
    addHoles(holes, MatchHoleType::TIEBREAKER);
    return holes;
}

}
