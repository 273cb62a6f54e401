#pragma once
#include "features/clubs/season/ClubSeasonsList.h"

namespace Game {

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
