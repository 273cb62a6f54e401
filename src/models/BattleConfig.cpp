/*
 * Works out par, rewards and durations from a battle's data, and names the keys under which its
 * fields and those of its divisions are read.
 */
#include "models/BattleConfig.h"

#include "engine/describe/Fields.h"

namespace Game {

// Clamped to the holes there are: with pars 4, 3 and 5, index 2 gives 4 + 3 = 7, index 9 gives 12,
// and 0 or less gives 0.
int BattleConfig::DivisionConfig::getParOfHoles(int currentHoleIndex) const {
    int par = 0;
    for (int i = 0; i < std::min(currentHoleIndex, numHoles()); ++i) par += stages[std::size_t(i)].holeInfo.par;
    return par;
}

bool BattleConfig::hasRewardsDefined() const {
    // Only the first division is asked. The order of the checks matters: front needs a division,
    // and the preview is optional.
    return !divisions.empty() && divisions.front().rewardPreview && !divisions.front().rewardPreview->rewards.empty();
}

// Has to run after the periods are filled; one that is absent gives a zero duration.
void BattleConfig::afterRead() {
    openDuration = _openPeriod ? _openPeriod->duration() : Duration();
    closeDuration = _closePeriod ? _closePeriod->duration() : Duration();
    joinDuration = _joinPeriod ? _joinPeriod->duration() : Duration();
}

void BattleConfig::DivisionConfig::describe(Fields<DivisionConfig>& f) {
    using D = DivisionConfig;
    f("divisionType", &D::divisionType), f("maxParticipants", &D::maxParticipants), f("windMin", &D::windMin),
        f("windMax", &D::windMax), f("needleSpeed", &D::needleSpeed), f("sponsorshipCost", &D::sponsorshipCost),
        f("cost", &D::cost), f("stages", &D::stages), f("rewardPreview", &D::rewardPreview),
        f("tiebreakerPoints", &D::tiebreakerPoints), f("metadata", &D::metadata);
}

void BattleConfig::describe(Fields<BattleConfig>& f) {
    using B = BattleConfig;
    // The three duration keys fill the optional periods, not the members of the same name, which
    // afterRead computes from them.
    f("name", &B::name), f("startTime", &B::startTime), f("openDuration", &B::_openPeriod),
        f("closeDuration", &B::_closePeriod), f("joinDuration", &B::_joinPeriod),
        f("zcPointsEnabled", &B::zcPointsEnabled), f("guildBonusEnabled", &B::guildBonusEnabled),
        f("divisions", &B::divisions), f("stages", &B::stages), f("rewardTableHash", &B::rewardTableHash),
        f("featuredUserIds", &B::featuredUserIds), f("spectatorUserIds", &B::spectatorUserIds),
        f("accumulateScores", &B::accumulateScores), f("topScoreCount", &B::topScoreCount),
        f("scoreMultiplier", &B::scoreMultiplier), f("chatEnabled", &B::chatEnabled);
}

}
