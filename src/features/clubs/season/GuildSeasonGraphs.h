#pragma once
#include "engine/interface/Label.h"
#include "engine/interface/Picture.h"
#include "features/clubs/ClubPicController.h"
#include "features/clubs/GuildRecords.h"
#include "ui/widgets/LineChart.h"
#include "ui/widgets/TextDropdown.h"

namespace Game {

// Shows where the club stands between Bronze and Diamond: by its points, and later by its rank among its opponents.
class GuildSeasonDivisionGraphWidget : public Component {
public:
    void Setup(const GuildInfo::GuildSeasonInstance& season, const GuildSeasonConfig& config);
    static void describe(Fields<GuildSeasonDivisionGraphWidget>& f);

private:
    struct Standing {  // in a cohort
        int rank = 0, clubs = 0;
        std::optional<int> cut{};  // the last rank that goes on
        GuildSeasonStage stage{};
        bool hasMissedFinals = false;
    };
    void showPoints(const GuildInfo::GuildSeasonInstance& season, const GuildSeasonConfig& config);
    void showStanding(const Standing& standing, GuildSeasonDivision division, bool isOver);
    void mark(GuildSeasonDivision division);
    void showBonus(const GuildInfo::GuildSeasonInstance& season, const GuildSeasonConfig& config);

    Ref<Element> divisionSlider, cutLineSlider;
    Ref<Graphic> divisionSliderFillImage;
    Ref<Label> headerStatus, playoffPoints, playoffRanking, bonusLevel, bonusNext;
    Ref<Node> bonusRow;
    std::vector<Ref<Graphic>> divisionRows;  // from Diamond down
    Color positiveFillColor = Palette::brass, negativeFillColor = Palette::stone;
};

// Shows the club's points during the season beside the average of all clubs: all points, or those of one way to earn
// them.
class GuildSeasonPointsGraphWidget : public Component {
public:
    enum class SeasonDivisionGraphOption {
        ovrClubPoints,
        h2hClubPoints,
        tournamentClubPoints,
        battleClubPoints,
        missionClubPoints
    };
    void setData(const GuildInfo::GuildSeasonInstance& season, const GuildSeasonConfig& config,
                 const std::string& clubLogo);
    void onSeasonPointsDropdown(int option);
    static void describe(Fields<GuildSeasonPointsGraphWidget>& f);

private:
    void showPoints();
    void showTimes(const GuildSeasonConfig& config);
    template <class Window, class Points>
    std::vector<Vec2> sumsOf(const std::vector<Window>& windows, Instant Window::*startOf, Points pointsOf) const;

    SeasonDivisionGraphOption selectedSeasonDivisionGraphOption{};
    Instant seasonStart{}, seasonEnd{};
    std::vector<GuildInfo::TimeSeriesScoreData> clubPoints;  // sorted by time, like the averages
    std::vector<SeasonScoreSnapshot> averages;
    Ref<TextDropdown> seasonPointsDropdown;
    Ref<LineChart> seasonPointsGraph;
    Ref<Element> clubMarker, averageMarker;  // at the ends of the two lines
    Ref<Label> ownPoints, averagePoints;
    Ref<ClubPicController> clubPic;
    Ref<Node> graphTimes;
    BlueprintRef graphTime;
};

}
