/*
 * Writes a player's figures into the labels and bars of the profile. Callers pass plain numbers to
 * SetData, which formats them and overwrites what was shown, so it can be called again for another
 * player or season. The references listed in describe must be bound by then, since they are used
 * without a check. The club graph adds up its four kinds of points and hands the sum to its four
 * bars, which work out their own shares.
 */
#include "features/social/profile/ProfileFigures.h"

#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "features/clubs/GuildClass.h"
#include "play/ui/GolfTextUtil.h"

namespace Game {

namespace {
const ComponentClass<UserProfileGeneralInfoWidget> generalInfoClass("UserProfileGeneralInfoWidget");
const ComponentClass<UserProfileBattleWidget> battleFiguresClass("UserProfileBattleWidget");
const ComponentClass<UserProfileGameplayStatsWidget> gameplayStatsClass("UserProfileGameplayStatsWidget");
const ComponentClass<UserProfileBarGraph> profileBarClass("UserProfileBarGraph");
const ComponentClass<UserProfileGuildGraphWidget> guildGraphClass("UserProfileGuildGraphWidget");

// Takes 64 bits so that the int counts and the larger totals can share one way of grouping
// thousands.
void showNumber(const Ref<Label>& label, std::int64_t number) {
    label->setText(toText(number, NumberFormat::Thousands));
}
void showCoins(const Ref<Label>& label, std::int64_t coins) {
    // The coin is a sprite tag inside the text, hence Marks::Read, which the plain numbers above
    // do without.
    label->setText(toText(coins, NumberFormat::Thousands) + " <sprite name=\"coins\">", Marks::Read);
}
}

void UserProfileGeneralInfoWidget::describe(Fields<UserProfileGeneralInfoWidget>& f) {
    using W = UserProfileGeneralInfoWidget;
    f("softField", &W::softField), f("totalEarnedField", &W::totalEarnedField);
    f("winsField", &W::winsField), f("winsPercentField", &W::winsPercentField);
}
void UserProfileGeneralInfoWidget::SetData(std::int64_t soft, std::int64_t totalEarned, int wins, float winsPercent) {
    showCoins(softField, soft), showCoins(totalEarnedField, totalEarned);
    showNumber(winsField, wins);
    // The value is not scaled here, only cut to one decimal and given its percent sign.
    winsPercentField->setText(inPercent(GolfTextUtil::getDecimalText(winsPercent, 1)));
}

void UserProfileBattleWidget::describe(Fields<UserProfileBattleWidget>& f) {
    f("winsField", &UserProfileBattleWidget::winsField);
    f("finalRoundsField", &UserProfileBattleWidget::finalRoundsField);
}
void UserProfileBattleWidget::SetData(int wins, int finalRounds) {
    showNumber(winsField, wins), showNumber(finalRoundsField, finalRounds);
}

void UserProfileGameplayStatsWidget::describe(Fields<UserProfileGameplayStatsWidget>& f) {
    using W = UserProfileGameplayStatsWidget;
    f("longestDriveField", &W::longestDriveField), f("longestPuttField", &W::longestPuttField);
    f("holesInOneField", &W::holesInOneField), f("albatrossesField", &W::albatrossesField);
    f("birdiesField", &W::birdiesField), f("eaglesField", &W::eaglesField);
}
void UserProfileGameplayStatsWidget::SetData(float longestDrive, float longestPutt, int holesInOne, int albatrosses,
                                             int birdies, int eagles) {
    const std::string none = "–";  // somebody who has not played yet
    // Zero or less counts as no record and shows the dash. The counts below have no such case and
    // show 0.
    longestDriveField->setText(longestDrive > 0 ? GolfTextUtil::getFormattedDistance(longestDrive, true) : none);
    longestPuttField->setText(longestPutt > 0 ? GolfTextUtil::getPuttingFormattedDistance(longestPutt, true) : none);
    showNumber(holesInOneField, holesInOne), showNumber(albatrossesField, albatrosses);
    showNumber(birdiesField, birdies), showNumber(eaglesField, eagles);
}

void UserProfileBarGraph::describe(Fields<UserProfileBarGraph>& f) {
    f("percentValue", &UserProfileBarGraph::percentValue), f("pointsValue", &UserProfileBarGraph::pointsValue);
    f("bar", &UserProfileBarGraph::bar);
}
void UserProfileBarGraph::SetData(int points, int totalPoints) {
    // A total below 1 gives 0 and avoids a division by zero. Otherwise the share is rounded to a
    // whole number: 1 of 3 points gives 33, 2 of 3 gives 67. Shares are rounded one by one, so
    // three equal ones add up to 99, not 100.
    const long percent = totalPoints < 1 ? 0 : std::lround(100.f * float(points) / float(totalPoints));
    percentValue->setText(inPercent(std::to_string(percent)));
    showNumber(pointsValue, points);
    // Uses the rounded percentage, so the bar agrees with its label: 1 of 3 fills 0.33.
    bar->setShare(float(percent) / 100);
}

void UserProfileGuildGraphWidget::describe(Fields<UserProfileGuildGraphWidget>& f) {
    using W = UserProfileGuildGraphWidget;
    f("seasonTitle", &W::seasonTitle), f("classTitle", &W::classTitle);
    f("barH2H", &W::barH2H), f("barTournaments", &W::barTournaments);
    f("barBattle", &W::barBattle), f("barMission", &W::barMission);
    f("leftArrow", &W::leftArrow), f("rightArrow", &W::rightArrow);
}
void UserProfileGuildGraphWidget::SetData(const std::string& title, int h2hPoints, int tournamentPoints,
                                          int battlePoints, int missionPoints,
                                          GuildInfo::PointsSpecialization specialization) {
    seasonTitle->setText(title);
    classTitle->setText(translate("guilds", guildClassKey(specialization)));
    // All four bars must get the same total to be comparable. Points of 30, 10, 10 and 0 make 50,
    // and the bars show 60, 20, 20 and 0 percent.
    const int total = h2hPoints + tournamentPoints + battlePoints + missionPoints;
    barH2H->SetData(h2hPoints, total), barTournaments->SetData(tournamentPoints, total);
    barBattle->SetData(battlePoints, total), barMission->SetData(missionPoints, total);
}
void UserProfileGuildGraphWidget::showArrowButtons(bool areShown) {
    // The list holds pointers to the members, so the loop works on the references themselves. The
    // whole node is switched, which hides the arrow and not just its reaction to a press.
    for (auto* arrow : {&leftArrow, &rightArrow}) (*arrow)->node().setActive(areShown);
}

}
