#pragma once
#include "features/clubs/ClubOverviewList.h"
#include "features/clubs/widgets/PlacesBefore.h"

// What the pages of one season of the player's club show, beside the graphs.
namespace Game {

struct ClubSeasonShown {
    GuildInfo::GuildSeasonInstance season;
    std::shared_ptr<const GuildSeasonConfig> config;  // none until it has been fetched
};

// Counts down to what ends next, as far as it matters to the page.
class SeasonCountdown final : public Component {
public:
    // `page`: the stage whose standings are shown.
    void show(std::shared_ptr<const GuildSeasonConfig> shown, GuildSeasonStage page);
    void created() override;
    static void describe(Fields<SeasonCountdown>& f);

private:
    void update();
    std::shared_ptr<const GuildSeasonConfig> config;
    GuildSeasonStage page{};
    Ref<Label> countdownType, countdownTime;
};

// The clubs with which the player's one competes in the play-offs or in the finals.
class SeasonStandingsPage final : public Component {
public:
    void show(const ClubSeasonShown& season, const std::string& clubId, GuildSeasonStage stage);
    static void describe(Fields<SeasonStandingsPage>& f);

private:
    void showClubs(std::vector<GuildSeasonCohort::LeaderboardEntry> entries);
    void tellWhyEmpty();
    void tell(const std::string& text);

    ClubSeasonShown shown;
    std::string ownClub;
    GuildSeasonStage stage{};
    int request = 0;  // only the latest one counts
    PlacesBefore placesBefore;
    Ref<ClubOverviewList> advancedClubList;
    Ref<Label> noAdvancedDataText;
};

}
