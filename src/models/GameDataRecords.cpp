/*
 * Ties the members of several smaller records of the game data to their names in JSON: the
 * qualifying item, mastery pins, league divisions, rewards of mini games and trophy statistics.
 * The descriptions do not depend on each other, except that both kinds of mini-game rewards take
 * over the fields of `MiniGameReward`.
 */
#include "models/GameDataRecords.h"

#include "core/text/Translation.h"
#include "engine/describe/Fields.h"

namespace Game {

void QSchoolItem::describe(Fields<QSchoolItem>& f) {
    using T = QSchoolItem;
    f("id", &T::id), f("h2hRequired", &T::h2hRequired), f("unlocks", &T::unlocks), f("rewardId", &T::rewardId),
        f("metadata", &T::metadata);
}
void CourseMasteryPin::describe(Fields<CourseMasteryPin>& f) {
    using P = CourseMasteryPin;
    f("threshold", &P::threshold), f("guildPointsBoostPercent", &P::guildPointsBoostPercent),
        f("virtualBoostPercent", &P::virtualBoostPercent);
}
// The key is the division type's text followed directly by the id, with nothing between them: id 3
// adds "3" to the text. Every pair of type and id in the data therefore needs its own entry in
// "leagues".
std::string LeagueDivisionDefn::getDivisionName() const {
    return translate("leagues", std::string(enumText(divisionType)) + std::to_string(id));
}
void LeagueDivisionDefn::describe(Fields<LeagueDivisionDefn>& f) {
    using T = LeagueDivisionDefn;
    f("id", &T::id), f("divisionType", &T::divisionType), f("maxParticipants", &T::maxParticipants),
        f("promotionPercent", &T::promotionPercent), f("relegationPercent", &T::relegationPercent),
        f("bonusCardPrct", &T::bonusCardPrct), f("metadata", &T::metadata), f("rewards", &T::rewards);
}
void MiniGameReward::describe(Fields<MiniGameReward>& f) {
    using T = MiniGameReward;
    f("id", &T::id), f("ringIndex", &T::ringIndex), f("difficultyLevel", &T::difficultyLevel),
        f("shotType", &T::shotType), f("rewardDefn", &T::rewardDefn);
}
// Has no fields beyond the inherited ones, so a field added to `MiniGameReward` appears here by
// itself.
void LuckyShotRewardItem::describe(Fields<LuckyShotRewardItem>& f) { f.inherit<MiniGameReward>(); }
void MiniGamesRewardItem::describe(Fields<MiniGamesRewardItem>& f) {
    // Brings in `id`, `ringIndex`, `difficultyLevel`, `shotType` and `rewardDefn`; the next line
    // adds only what this kind has besides. Listing an inherited field again would describe it
    // twice.
    f.inherit<MiniGameReward>();
    f("holeIndex", &MiniGamesRewardItem::holeIndex), f("repeatable", &MiniGamesRewardItem::repeatable);
}
void BattleTrophyStats::describe(Fields<BattleTrophyStats>& f) {
    using T = BattleTrophyStats;
    f("firstPlaceFinishes", &T::firstPlaceFinishes), f("topTenFinishes", &T::topTenFinishes),
        f("finalRoundAppearances", &T::finalRoundAppearances), f("secondRoundAppearances", &T::secondRoundAppearances),
        f("avgFinishPosition", &T::avgFinishPosition), f("avgBattlesPerDay", &T::avgBattlesPerDay),
        f("avgScore", &T::avgScore), f("totalBattles", &T::totalBattles);
}
// Shares some names with the statistics of battles, such as `firstPlaceFinishes` and `avgScore`,
// but no description. A change to a common field has to be made in both.
void TournamentTrophyStats::describe(Fields<TournamentTrophyStats>& f) {
    using T = TournamentTrophyStats;
    f("totalTournaments", &T::totalTournaments), f("firstPlaceFinishes", &T::firstPlaceFinishes),
        f("avgFinishPosition", &T::avgFinishPosition), f("avgScore", &T::avgScore),
        f("cupPointsEarned", &T::cupPointsEarned);
}

}
