/*
 * Declares the widgets that show a player's money, wins, records and club points. They keep
 * references to labels and bars but not the numbers, so a change in the figures shows only after
 * another SetData. UserProfileGuildGraphWidget is built from four UserProfileBarGraph parts and
 * fills them itself.
 */
#pragma once
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "engine/interface/Look.h"
#include "features/clubs/GuildInfo.h"

// The figures of a player's profile.
namespace Game {

class UserProfileGeneralInfoWidget : public Component {
public:
    // The two amounts are 64 bits wide and are shown with a coin; wins is a plain count.
    void SetData(std::int64_t soft, std::int64_t totalEarned, int wins, float winsPercent);
    static void describe(Fields<UserProfileGeneralInfoWidget>& f);

private:
    Ref<Label> softField, totalEarnedField, winsField, winsPercentField;
};

class UserProfileBattleWidget : public Component {
public:
    void SetData(int wins, int finalRounds);
    static void describe(Fields<UserProfileBattleWidget>& f);

private:
    Ref<Label> winsField, finalRoundsField;
};

class UserProfileGameplayStatsWidget : public Component {
public:
    void SetData(float longestDrive, float longestPutt, int holesInOne, int albatrosses, int birdies,
                 int eagles);  // distances in feet
    static void describe(Fields<UserProfileGameplayStatsWidget>& f);

private:
    Ref<Label> longestDriveField, longestPuttField, holesInOneField, albatrossesField, birdiesField, eaglesField;
};

// Shows one of several shares as a bar.
class UserProfileBarGraph : public Component {
public:
    // A totalPoints below 1 is allowed and shows an empty bar with 0 percent.
    void SetData(int points, int totalPoints);
    static void describe(Fields<UserProfileBarGraph>& f);

private:
    Ref<Label> percentValue, pointsValue;
    Ref<BarLook> bar;
};

// Shows where a member's points of a club season come from.
class UserProfileGuildGraphWidget : public Component {
public:
    // The total is not passed in, as it is the sum of the four kinds of points.
    void SetData(const std::string& title, int h2hPoints, int tournamentPoints, int battlePoints, int missionPoints,
                 GuildInfo::PointsSpecialization specialization);
    // Separate from SetData, which leaves the arrows as they are.
    void showArrowButtons(bool areShown);
    static void describe(Fields<UserProfileGuildGraphWidget>& f);

private:
    Ref<Label> seasonTitle, classTitle;
    Ref<UserProfileBarGraph> barH2H, barTournaments, barBattle, barMission;
    Ref<Button> leftArrow, rightArrow;
};

}
