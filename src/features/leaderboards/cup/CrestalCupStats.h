/*
 * Declares the list of cups with their battle or tournament figures. The view scrolls to one cup
 * and opens it; a row sends its request on opening and draws the contents when the answer is
 * there. The two kinds of row share the request, the input lock and the handling of late answers
 * through CrestalCupStatsRow, and differ in what they ask for and what they draw.
 */
#pragma once
#include "features/leaderboards/cup/CrestalCupListView.h"
#include "ui/scrolling/PageTurner.h"

namespace Game {

// What one part of each cup has brought: tournaments, or battles. `part` says which.
class CrestalCupStatsViewController final : public CrestalCupListView {
public:
    // Waits for the list to be populated before it goes to the starting cup, as the rows do not
    // exist earlier.
    void afterLoad() override;
    static void describe(Fields<CrestalCupStatsViewController>& f) { f.inherit<CrestalCupListView>(); }

private:
    void gotoSection(const std::string& id);
    // Shares ownership of the row's data, because it is suspended several times while the list may
    // change.
    Routine openInView(std::shared_ptr<CrestalCupItemData> row);
};

// Asks the server each time that it is opened.
class CrestalCupStatsRow : public CrestalCupAccordionItem {
public:
    void Cleanup() override;
    static void describe(Fields<CrestalCupStatsRow>& f) { f.inherit<CrestalCupAccordionItem>(); }

protected:
    // `place` points to the member of the cup's data that receives the answer, so its type must
    // match what the promise delivers.
    template <class Trophies>
    void ask(const char* lockName, const Promise<Trophies>& asked, Trophies CrestalCupItemData::*place);

private:
    // Has to be released in Cleanup as well, since the row can be reused before the answer comes.
    InputLock lock;
};

class RoyaleStatsRow final : public CrestalCupStatsRow {
public:
    void openCrestalCupLeaderboards() { openLeaders(CrestalCupLeaderboardType::ROYALE); }
    static void describe(Fields<RoyaleStatsRow>& f);

private:
    void onExpand() override;
    void showInside() override;

    Ref<WebImage> trophyBadgeImage;
    Ref<Label> royalePlacement, royalePoints, tieBreakerPoints, firstPlaceFinishes, topTenFinishes,
        finalRoundAppearances, avgFinishPosition, avgBattlesDay, royalesPlayedTotal, avgScore;
};

// One tournament of a cup.
class TournamentRowController final : public Component {
public:
    void setData(const CrestalCupLeaderboard::Entry::TournamentEntry& tournamentEntry);
    static void describe(Fields<TournamentRowController>& f);

private:
    Ref<Label> placementLabel, tournamentNameLabel, cupPointsLabel, tiebreakerScoreLabel;
    Ref<WebImage> tournamentImage;
    Ref<SelectPageSlot> rounds;
};

class TournamentStatsRow final : public CrestalCupStatsRow {
public:
    void openCrestalCupLeaderboards() { openLeaders(CrestalCupLeaderboardType::TOURNAMENT); }
    void Cleanup() override;
    static void describe(Fields<TournamentStatsRow>& f);

private:
    void onExpand() override;
    void showInside() override;
    void cleanUpTournamentRows();

    Ref<WebImage> trophyBadgeImage;
    Ref<Label> tournamentPlacementLabel, tournamentPointsLabel;
    Ref<Node> content;
    BlueprintRef tournamentRow;
    // The lines made for the current contents; they are destroyed and made anew at each drawing.
    std::vector<Ref<TournamentRowController>> tournamentRowControllers;
};

}
