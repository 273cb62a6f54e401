/*
 * Answers questions about a tournament's configuration: its times, stages, costs and rewards. The
 * time checks rest on the start and end of the stages, which must be in order of time because the
 * first gives the start and the last the end. Methods that take a stage accept activeStage and
 * resolve it through getActiveStageIndex, which reads the clock on every call. After reading,
 * afterRead turns the optional periods into the durations that isAccessible needs. The describe
 * methods tie the members to their keys.
 */
#include "models/TournamentConfig.h"

#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "engine/describe/Fields.h"

namespace Game {

using T = TournamentConfigItem;

// The base comes first, then the kinds of rule that an entry requirement can be. A new rule has to
// be added to this list.
static const SubtypesOf<T::EntryRequirement, T::UserListRule, T::CrestalPassRule, T::TournamentFinishesRule,
                        T::CrestalCupFinishesRule, T::RealMoneyPurchaseRule, T::PromoCodeRule>
    entryRules;

// Adds the pars of the holes before currentHoleIndex, without that hole itself. For pars 4, 3, 5
// an index of 2 gives 7, and an index of 9 is capped at the number of holes and gives 12. An index
// of 0 gives 0.
int T::DivisionStageConfig::getParOfHoles(int currentHoleIndex) const {
    int par = 0;
    for (int i = 0; i < std::min(currentHoleIndex, numHoles()); ++i) par += holeInfo[std::size_t(i)].par;
    return par;
}

// Picks the tier with the highest minTier that the cohort reaches, whatever the order of the list.
// With minTier 0, 3 and 5, cohort tier 4 gets the one with 3. Of equal tiers the later wins. The
// result is null if none is reached, and it points into rewardTiers, so it must not outlive that
// list.
const T::RewardTierConfig* T::DivisionConfig::getRewardForCohortTier(int cohortTier) const {
    const RewardTierConfig* best = nullptr;
    for (auto& tier : rewardTiers)
        if (tier.minTier <= cohortTier && (!best || tier.minTier >= best->minTier)) best = &tier;
    return best;
}

bool T::DivisionConfig::hasVCReward() const {
    // The scaled preview replaces the plain one entirely: if it has no coins, the plain one is not
    // asked.
    auto& preview = scaledRewardPreview ? scaledRewardPreview : rewardPreview;
    return preview && preview->hasCoins();
}

std::string T::localizedRules() const { return localizedText(rules); }

// Without stages, both the start and the end are the current moment, so callers need no special
// case for an empty list.
Instant T::getStartTime() const { return stages.empty() ? TimeUtil::now() : stages.front().startTime; }
Instant T::getEndTime() const { return stages.empty() ? TimeUtil::now() : stages.back().endTime; }

Instant T::getStageStartTime(int stage) const {
    // Resolved first, because activeStage is a marker and not an index. Any other stage must be 0
    // or more, since only the upper bound is tested. An index past the last stage falls back to
    // the time of the whole tournament.
    if (stage == activeStage) stage = getActiveStageIndex();
    return stage < int(stages.size()) ? stages[std::size_t(stage)].startTime : getStartTime();
}
Instant T::getStageEndTime(int stage) const {
    if (stage == activeStage) stage = getActiveStageIndex();
    return stage < int(stages.size()) ? stages[std::size_t(stage)].endTime : getEndTime();
}

// Finds the stage that is running, or else the last one that has begun. It is 0 before the start
// or without stages, and the last index after the end. For stages from 10 to 12 and from 14 to 16,
// time 13 gives 0, because the second has not begun, and time 15 gives 1.
int T::getActiveStageIndex() const {
    if (stages.empty()) return 0;
    // Relies on getEndTime and not on a stage method, which could call back into this one.
    if (hasEnded()) return int(stages.size()) - 1;
    int active = 0;
    Instant now = TimeUtil::now();
    for (int i = 0; i < int(stages.size()); ++i) {
        auto& stage = stages[std::size_t(i)];
        if (stage.startTime > now) continue;
        active = i;
        // Stops at the first stage still running, so that of two overlapping stages the earlier
        // one wins.
        if (stage.endTime > now) break;
    }
    return active;
}

// Null if there are no stages. Otherwise it points into stages, and a later call may return
// another stage as time passes.
const T::BaseStageConfig* T::getActiveStageBaseConfig() const {
    return stages.empty() ? nullptr : &stages[std::size_t(getActiveStageIndex())];
}
bool T::hasStarted() const { return getStartTime() <= TimeUtil::now(); }
bool T::hasEnded() const { return TimeUtil::now() > getEndTime(); }
bool T::hasStageStarted(int stage) const { return getStageStartTime(stage) <= TimeUtil::now(); }
bool T::hasStageEnded(int stage) const { return TimeUtil::now() > getStageEndTime(stage); }
// The end is exclusive here but not in hasStageEnded. At the exact end time a stage is no longer
// playable and has not ended yet either.
bool T::isPlayable() const { return getStageStartTime() <= TimeUtil::now() && getStageEndTime() > TimeUtil::now(); }
bool T::isAccessible() const {
    // Widens the tournament's time on both sides. From 10:00 to 12:00, with an openDuration of 1
    // hour and a closeDuration of 30 minutes, it is accessible from 9:00 until just before 12:30.
    return TimeUtil::now() >= getStartTime() - openDuration && TimeUtil::now() < getEndTime() + closeDuration;
}

// Empty both if there is no such division and if the division has no such cost. Of several
// divisions of one type, the first counts.
std::optional<CurrencyPrice> T::getUnqualifiedCost(DivisionType divisionType) const {
    auto found = std::ranges::find(divisions, divisionType, &DivisionConfig::divisionType);
    return found == divisions.end() ? std::nullopt : found->unqualifiedCost;
}

// Takes the first cost in the order of the divisions, which need not be the lowest.
std::optional<CurrencyPrice> T::getAnyUnqualifiedCost() const {
    for (auto& division : divisions)
        if (division.unqualifiedCost) return division.unqualifiedCost;
    return std::nullopt;
}

bool T::hasRewardsDefined() const {
    // Looks only at the first division and its plain preview. The scaled preview, which
    // hasVCReward prefers, plays no part.
    return !divisions.empty() && divisions.front().rewardPreview && !divisions.front().rewardPreview->rewards.empty();
}

std::string T::getPinTypeName(PinType pinType) {
    // Must stay in the order of the PinType enumerators, since the value selects the key.
    static constexpr std::string_view keys[] = {"Front-tee-name", "Middle-tee-name", "Back-tee-name", "Mixed-tee-name"};
    return translate("common", entryFor(pinType, keys));
}

// Must run before isAccessible is used. A missing period gives a duration of zero, so that side of
// the time window is not widened.
void T::afterRead() {
    openDuration = _openPeriod ? _openPeriod->duration() : Duration();
    closeDuration = _closePeriod ? _closePeriod->duration() : Duration();
}

void T::RewardTierConfig::describe(Fields<RewardTierConfig>& f) {
    using R = RewardTierConfig;
    f("minTier", &R::minTier), f("virtualRewardPercentAdjust", &R::virtualRewardPercentAdjust),
        f("ballRewardPercentAdjusts", &R::ballRewardPercentAdjusts),
        f("guildPointsPercentAdjust", &R::guildPointsPercentAdjust);
}
void T::DivisionStageConfig::describe(Fields<DivisionStageConfig>& f) {
    using S = DivisionStageConfig;
    f("cutLine", &S::cutLine), f("windMin", &S::windMin), f("windMax", &S::windMax),
        f("practiceWindVaryMin", &S::practiceWindVaryMin), f("practiceWindVaryMax", &S::practiceWindVaryMax),
        f("practiceWindVaryAngleMin", &S::practiceWindVaryAngleMin),
        f("practiceWindVaryAngleMax", &S::practiceWindVaryAngleMax), f("windAngleJitter", &S::windAngleJitter),
        f("windSpeedJitter", &S::windSpeedJitter), f("holeInfo", &S::holeInfo), f("rebuyPrice", &S::rebuyPrice);
}
void T::DivisionConfig::describe(Fields<DivisionConfig>& f) {
    using D = DivisionConfig;
    f("divisionType", &D::divisionType), f("maxParticipants", &D::maxParticipants), f("needleSpeed", &D::needleSpeed),
        f("teeType", &D::teeType), f("sponsorshipCost", &D::sponsorshipCost), f("cost", &D::cost),
        f("unqualifiedCost", &D::unqualifiedCost), f("replayCost", &D::replayCost), f("maxReplays", &D::maxReplays),
        f("rewardPreview", &D::rewardPreview), f("rewardTiers", &D::rewardTiers),
        f("maxDivisionsOver", &D::maxDivisionsOver), f("maxDivisionsUnder", &D::maxDivisionsUnder),
        f("stages", &D::stages), f("guildPointsPercentAdjust", &D::guildPointsPercentAdjust),
        f("metadata", &D::metadata);
}
void T::TournamentFinishesRule::describe(Fields<TournamentFinishesRule>& f) {
    using R = TournamentFinishesRule;
    f("quantity", &R::quantity), f("maxFinalRank", &R::maxFinalRank), f("startTime", &R::startTime),
        f("endTime", &R::endTime), f("tournamentIds", &R::tournamentIds);
}
void T::CrestalCupFinishesRule::describe(Fields<CrestalCupFinishesRule>& f) {
    using R = CrestalCupFinishesRule;
    f("quantity", &R::quantity), f("maxFinalRank", &R::maxFinalRank), f("crestalCupIds", &R::crestalCupIds);
}

void T::describe(Fields<TournamentConfigItem>& f) {
    // The keys openDuration and closeDuration fill the periods, not the members of the same names,
    // which afterRead calculates.
    f("name", &T::name), f("openDuration", &T::_openPeriod), f("closeDuration", &T::_closePeriod),
        f("displayName", &T::displayName), f("zcPointsEnabled", &T::zcPointsEnabled),
        f("guildPointsEnabled", &T::guildPointsEnabled), f("practicePinsEnabled", &T::practicePinsEnabled),
        f("divisions", &T::divisions), f("rules", &T::rules), f("imageUrl", &T::imageUrl),
        f("tiebreakerPoints", &T::tiebreakerPoints), f("rewardTableHash", &T::rewardTableHash), f("stages", &T::stages),
        f("resetStageScores", &T::resetStageScores), f("accumulateTiebreaker", &T::accumulateTiebreaker),
        f("scoreless", &T::scoreless), f("clubBagId", &T::clubBagId), f("metadata", &T::metadata),
        f("entryRequirements", &T::entryRequirements), f("featuredUserIds", &T::featuredUserIds),
        f("spectatorUserIds", &T::spectatorUserIds);
}

// Only looks for a file ending in the last part of the address, because host names have dots too.
std::string getTournamentBadgeUrl(const std::string& url) {
    std::size_t dot = url.rfind('.'), slash = url.rfind('/');
    // A dot before the last slash belongs to a host or folder and does not begin a file ending. So
    // v1.2/gold becomes v1.2/gold_icon, while cups/gold.png becomes cups/gold_icon.png through the
    // line below.
    if (dot == url.npos || (slash != url.npos && dot < slash)) return url + "_icon";
    return url.substr(0, dot) + "_icon" + url.substr(dot);
}

}
