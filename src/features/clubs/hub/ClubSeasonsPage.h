#pragma once
#include "features/clubs/season/ClubTitles.h"

namespace Game {

// A season in the club's list: its cup, how it went, and the buttons to its pages. One season at a time is open.
struct ClubSeasonsListItemData : ListViewItemData {
    static constexpr float closedHeight = 208, expandedHeight = 520;
    ClubSeasonsListItemData(GuildInfo::GuildSeasonInstance season, bool isOngoing);

    GuildInfo::GuildSeasonInstance seasonScorecard;
    std::shared_ptr<const GuildSeasonConfig> seasonConfig;  // once it has been fetched
    bool isOngoing = false, isOpen = false;
    GuildSeasonDivision divisionShowing{};
    std::optional<int> rank;  // in the last stage that it has reached
    bool hasTrophy = false;
    SpritePointer award;  // a trophy, or a banner for taking part

    SeasonChallengeUsers titleUsers() const;
    std::optional<Instant> endDate() const;
};

class ClubSeasonsListItem : public ListViewItem<ClubSeasonsListItemData> {
public:
    void UpdateImmediateData() override;
    void UpdateDirtyData() override { OnUpdateComplete(); }
    void toggleExpand();
    void onSeasonBtn();
    void onChallengeBtn();
    void created() override;
    static void describe(Fields<ClubSeasonsListItem>& f);

private:
    void updateTimer();
    Ref<Label> cupLabel, yearLabel, divisionLabel, scoreboxLabel, scoreboxRank;
    Ref<Picture> awardImage;
    Ref<Node> expanded, arrow;
    Ref<GuildChallengeButtonWidget> challengeButton;
};
using ClubSeasonsList = ListViewController<ClubSeasonsListItemData, ClubSeasonsListItem>;

// All trophies of the club, the highest first, with how often it has won each.
class GuildSeasonHeaderTrophyWidget : public Component {
public:
    using Counts = std::map<GuildSeasonDivision, int, std::greater<>>;
    void setupWithTrophies(const Counts& trophies);
    static void describe(auto& f) { f("trophy", &GuildSeasonHeaderTrophyWidget::trophy); }

private:
    BlueprintRef trophy;  // a picture with a label
};

class ClubsHubScreenController;

// All seasons of the player's club, the present one first, and the trophies that it has won.
class ClubSeasonsPage final : public Component {
public:
    using Row = ClubSeasonsListItemData;
    void show(const GuildInfo& club);
    void forgetOpenSeason() { openSeasonId.reset(); }

    // --- for the rows
    void toggle(const Row& row) { open(row.isOpen ? "" : row.seasonScorecard.guildSeasonId); }
    void openSeason(const Row& row);
    void openChallenges(const Row& row);
    static void describe(Fields<ClubSeasonsPage>& f);

private:
    void add(const GuildInfo::GuildSeasonInstance& season, bool isOngoing);
    void open(std::optional<std::string> seasonId);
    void fetchAward(const std::shared_ptr<Row>& row);

    ClubSeasonsList::Data rows;
    std::optional<std::string> openSeasonId;  // empty: all are closed; none: the first one is open
    Ref<ClubSeasonsList> seasonsList;
    Ref<Node> noSeasonsText;
    Ref<GuildSeasonHeaderTrophyWidget> headerTrophyWidget;
};

}
