/*
 * Names the fields of the season records and works out what they mean for a player: the current
 * rank, what can be claimed, the points earned so far. An entry holds only what the player did
 * with each rank, while the points a rank needs come from the config linked to that entry. The
 * current rank is the first locked one in the list, and the point total builds on its place.
 */
#include "features/progression/RewardSeasonUserData.h"

#include "engine/describe/Fields.h"
#include "features/progression/AchievementUserData.h"

namespace Game {

using Season = RewardSeasonConfig;
using SeasonEntry = RewardSeasonUserData::Entry;

void Season::Stage::describe(Fields<Stage>& f) {
    f("stage", &Stage::stage), f("pointsRequired", &Stage::pointsRequired);
    f("standardRewardId", &Stage::standardRewardId), f("premiumRewardId", &Stage::premiumRewardId);
    f("metadata", &Stage::metadata);
}
void Season::MetaData::describe(Fields<MetaData>& f) {
    using M = MetaData;
    f("name", &M::name), f("headerImageUrl", &M::headerImageUrl), f("logoImageUrl", &M::logoImageUrl);
    f("buttonImageUrl", &M::buttonImageUrl), f("headerLogoImageUrl", &M::headerLogoImageUrl);
    f("storeImageUrl", &M::storeImageUrl), f("storeBundleImageUrl", &M::storeBundleImageUrl);
    f("storeButtonColor1", &M::storeButtonColor1), f("storeButtonColor2", &M::storeButtonColor2);
    // The key says Bundles and the member says Bundle, so a search for one does not find the
    // other.
    f("reverseOrderBundlesInStore", &M::reverseOrderBundleInStore);
}
void Season::describe(Fields<Season>& f) {
    f("id", &Season::id), f("startTime", &Season::startTime), f("duration", &Season::length);
    f("passPriceStoreItemId", &Season::passPriceStoreItemId);
    f("passPriceBonusStoreItemId", &Season::passPriceBonusStoreItemId);
    f("stages", &Season::stages), f("vaultIndex", &Season::vaultIndex);
    f("pcPerPointRate", &Season::pcPerPointRate), f("metadata", &Season::metadata);
}
void RewardSeasonData::describe(Fields<RewardSeasonData>& f) {
    using D = RewardSeasonData;
    f("prevConfig", &D::prevConfig), f("currentConfig", &D::currentConfig);
    f("nextSeasonStartTime", &D::nextSeasonStartTime), f("pinPerkMult", &D::pinPerkMult);
    f("openBagPerkMult", &D::openBagPerkMult), f("preSeasonHeaderImageUrl", &D::preSeasonHeaderImageUrl);
}
void SeasonEntry::Stage::describe(Fields<Stage>& f) {
    f("unlocked", &Stage::unlocked), f("collectedStandardReward", &Stage::collectedStandardReward);
    f("collectedPremiumReward", &Stage::collectedPremiumReward), f("stage", &Stage::stage);
}
void SeasonEntry::describe(Fields<SeasonEntry>& f) {
    f("seasonId", &SeasonEntry::seasonId), f("stages", &SeasonEntry::stages);
    // `config` is not listed, so these fields alone do not bring it; code that uses an entry must
    // expect it to be null.
    f("boughtSeasonPass", &SeasonEntry::boughtSeasonPass);
}
void RewardSeasonUserData::describe(Fields<RewardSeasonUserData>& f) {
    using D = RewardSeasonUserData;
    f("points", &D::points), f("activeEntry", &D::activeEntry), f("completedEntries", &D::completedEntries);
}

// Finds a rank by its number, not by its place in the list; the first match wins, and null means
// there is none. As a template it gives a const pointer for a const list. The pointer goes into
// the vector, so it must not be kept once the vector changes.
template <class Stages>
static auto* stageOf(Stages& stages, int number) {
    const auto found = std::ranges::find(stages, number, &Stages::value_type::stage);
    return found == stages.end() ? nullptr : &*found;
}

// --- the track

Instant Season::expirationTime() const { return startTime + exactLength(length); }
const Season::Stage* Season::getStage(int stage) const { return stageOf(stages, stage); }
int Season::pointsBefore(int index) const {
    int points = 0;
    // The index is cut to the size of the list, and 0 or less gives 0. If the ranks need 0, 100
    // and 150 points, index 2 gives 100, and 3 or more gives 250.
    for (int i = 0; i < std::min(index, int(stages.size())); ++i) points += stages[std::size_t(i)].pointsRequired;
    return points;
}

// --- the player's way along it

const SeasonEntry::Stage* SeasonEntry::getStage(int stage) const { return stageOf(stages, stage); }
SeasonEntry::Stage* SeasonEntry::getStage(int stage) { return stageOf(stages, stage); }
const Season::Stage* SeasonEntry::getStageConfig(int stage) const { return config ? config->getStage(stage) : nullptr; }

int SeasonEntry::getCurrentStageIndex() const {
    const auto found = std::ranges::find(stages, false, &Stage::unlocked);
    return found == stages.end() ? -1 : int(found - stages.begin());
}
const SeasonEntry::Stage* SeasonEntry::getCurrentStage() const {
    const int index = getCurrentStageIndex();
    return index < 0 ? nullptr : &stages[std::size_t(index)];
}
bool SeasonEntry::isRewardSeasonComplete() const {
    const bool hasVault = config && config->vaultIndex >= 0;
    // `config` is read only behind `hasVault`, which is false without one. With a `vaultIndex` of
    // 9, ranks 0 to 9 must be unlocked and a locked rank 10 does not matter. Without a vault every
    // rank counts.
    return std::ranges::none_of(
        stages, [&](const Stage& each) { return !each.unlocked && (!hasVault || each.stage <= config->vaultIndex); });
}
int SeasonEntry::getNumberOfStagesUntilCompletion() const {
    const bool hasVault = config && config->vaultIndex >= 0;
    return (hasVault ? config->vaultIndex + 2 : int(stages.size()) - 1) - getCurrentStageIndex();
}
bool SeasonEntry::hasUnclaimedStandardRewards() const {
    return std::ranges::any_of(stages,
                               [](const Stage& each) { return each.unlocked && !each.collectedStandardReward; });
}
bool SeasonEntry::hasUnclaimedPremiumRewards() const {
    return std::ranges::any_of(stages, [](const Stage& each) { return each.unlocked && !each.collectedPremiumReward; });
}
int SeasonEntry::rewardsToClaim() const {
    int count = 0;
    for (const Stage& each : stages)
        for (SeasonReward which : seasonRewards) count += each.canClaim(which, boughtSeasonPass);
    return count;
}

// `Season` is the template's own name here and hides the alias above: it stands for the player's
// data, const or not. The active entry is tried first, so it wins over a completed one with the
// same id.
template <class Season>
static auto* entryOf(Season& season, const std::string& seasonId) {
    if (season.activeEntry && season.activeEntry->seasonId == seasonId) return &*season.activeEntry;
    const auto found = std::ranges::find(season.completedEntries, seasonId, &SeasonEntry::seasonId);
    return found == season.completedEntries.end() ? nullptr : &*found;
}
const SeasonEntry* RewardSeasonUserData::getEntry(const std::string& seasonId) const {
    return entryOf(*this, seasonId);
}
SeasonEntry* RewardSeasonUserData::getEntry(const std::string& seasonId) { return entryOf(*this, seasonId); }

int RewardSeasonUserData::getTotalSeasonPoints() const {
    // `points` only counts towards the current rank, so the ranks before it are added from the
    // config. With 30 points, and 100 needed before the current rank, the total is 130. Entries
    // without a config add nothing.
    int total = points;
    const auto add = [&](const Entry& entry) {
        if (entry.config) total += entry.config->pointsBefore(entry.getCurrentStageIndex());
    };
    for (const Entry& entry : completedEntries) add(entry);
    if (activeEntry) add(*activeEntry);
    return total;
}

}
