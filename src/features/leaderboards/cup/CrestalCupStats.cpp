/*
 * Builds the list in which each cup is a row that opens to show its battle or tournament figures.
 * After a load the view goes to the wanted cup and opens it. Opening a row calls onExpand, which
 * sends the request through ask; the answer is stored in the cup's shared data, and showInside
 * draws from there. That data also holds the state of the answer, awaited, there or missing, so a
 * recycled row can draw whatever cup it is given.
 */
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "features/leaderboards/cup/CrestalCupListView.h"
#include "features/leaderboards/cup/CrestalCupUtils.h"
#include "models/TournamentConfig.h"
#include "ui/scrolling/PageTurner.h"

namespace Game {

namespace {

// In turn: the pause before a row opens, the pause before its growth is first checked, and the
// interval between the checks after that.
constexpr Seconds beforeOpening = 0.2s, beforeFollowing = 0.3s, betweenSteps = 0.1s;

// Groups the thousands and adds the translated unit in smaller type; `unit` is a key in the
// "common" texts.
std::string withUnit(std::int64_t number, const char* unit) {
    return toText(number, NumberFormat::Thousands) + " <size=34>" + translate("common", unit) + "</size>";
}

// What one part of each cup has brought: tournaments, or battles. `part` says which.
class CrestalCupStatsViewController final : public CrestalCupListView {
public:
    void afterLoad() override {
        CrestalCupListView::afterLoad();
        // Drops a handler left from an earlier load whose list was never populated, so gotoSection
        // does not run twice.
        list->onListViewPopulated.unsubscribe(this);
        list->onListViewPopulated.subscribe(this, [this](auto&) {
            // One shot: later fillings of the list must not scroll the player back to the starting
            // cup.
            list->onListViewPopulated.unsubscribe(this);
            gotoSection(loadData.idStartPosition);
        });
        list->resetScroll();
        // Comes after the subscription, or the event of this filling could pass unheard.
        showRows();
    }

    static void describe(Fields<CrestalCupStatsViewController>& f) { f.inherit<CrestalCupListView>(); }

private:
    void gotoSection(const std::string& id) {
        const auto& rows = list->getData();
        if (rows.empty()) return;
        // With no cup asked for, the first row is opened without scrolling. A row with
        // defaultExpandRow is left alone, here and below, as it opens by itself.
        if (id.empty()) {
            auto* first = list->rowOf(*rows.front());
            if (first && !rows.front()->defaultExpandRow) first->expand(CrestalCupAccordionItem::Motion::Animated);
            return;
        }
        const auto row = std::ranges::find(rows, id, [](auto& each) { return each->id(); });
        // An id that is not in the list leaves the view where it is.
        if (row == rows.end()) return;
        // Scrolls first, because rowOf yields a row only for data that is on show, and openInView
        // needs one to expand. The data is captured as a shared pointer, so it lives on until the
        // scrolling is done.
        list->verticalScrollTo((*row)->position, Scrolling::AtOnce).then(this, [this, row = *row] {
            if (!row->defaultExpandRow) startRoutine(openInView(row));
        });
    }

    // Opens a row and follows it as it grows: it grows again when its tournaments have come.
    Routine openInView(std::shared_ptr<CrestalCupItemData> row) {
        float height = row->size();
        co_await wait(beforeOpening);
        if (auto* shown = list->rowOf(*row)) shown->expand(CrestalCupAccordionItem::Motion::Animated);
        co_await wait(beforeFollowing);
        // Scrolls again as long as the row is higher than at the last check. For example, 100
        // before opening and 180 after it leads to one scroll; if it has become 220 by then, a
        // second follows; still 220 at the next check ends the loop.
        while (row->size() > height) {
            height = row->size();
            co_await wait(betweenSteps);
            (void)list->verticalScrollTo(row->position);
        }
    }
};
const ComponentClass<CrestalCupStatsViewController> statsViewClass("CrestalCupStatsViewController");

// Asks the server each time that it is opened.
class CrestalCupStatsRow : public CrestalCupAccordionItem {
public:
    void Cleanup() override {
        lock.release();  // the list may glide on meanwhile
        CrestalCupAccordionItem::Cleanup();
    }

    static void describe(Fields<CrestalCupStatsRow>& f) { f.inherit<CrestalCupAccordionItem>(); }

protected:
    // The answer belongs to the cup, not to the row: by the time it comes, another row may show that cup, or none.
    template <class Trophies>
    void ask(const char* lockName, const Promise<Trophies>& asked, Trophies CrestalCupItemData::*place) {
        using Answer = CrestalCupItemData::Answer;
        // The shared pointer keeps the cup's data alive until the answer comes, even if the list
        // has dropped it.
        const auto cup = sharedData();
        // Marks the wait before the callbacks are attached, since show ignores an answer for a cup
        // that is not awaited.
        cup->answer = Answer::Awaited;
        lock = InputLock(lockName, false);
        const auto show = [this, cup](Answer answer) {
            // If the row has moved on to another cup, the lock it holds now belongs to that cup
            // and must stay.
            if (data() == cup.get()) lock.release();
            if (cup->answer != Answer::Awaited) return;  // closed since
            cup->answer = answer;
            // Looks up the row that shows the cup now, which need not be the one that asked. With
            // no row, or one that is closed, the stored answer is enough and nothing is drawn.
            auto* row = dynamic_cast<CrestalCupStatsRow*>(cup->item());
            if (!row || !row->isOpenOrOpening()) return;
            // The contents come before the new size, because the tournament rows made by
            // showInside change the height.
            row->showInside();
            row->resizeExpand();
        };
        // Both callbacks are tied to this row, and both end in show, so a failure also releases
        // the lock and replaces the waiting texts.
        asked
            .then(this,
                  [cup, place, show](const Trophies& trophies) {
                      (*cup).*place = trophies;
                      show(Answer::There);
                  })
            .catchError(this, [show](const Failure&) { show(Answer::Missing); });
    }

private:
    // Held from the request until the answer, or until the row is cleaned up.
    InputLock lock;
};

class RoyaleStatsRow final : public CrestalCupStatsRow {
public:
    void openCrestalCupLeaderboards() { openLeaders(CrestalCupLeaderboardType::ROYALE); }

    static void describe(Fields<RoyaleStatsRow>& f) {
        using R = RoyaleStatsRow;
        f.inherit<CrestalCupStatsRow>();
        f("trophyBadgeImage", &R::trophyBadgeImage), f("royalePlacement", &R::royalePlacement);
        f("royalePoints", &R::royalePoints), f("tieBreakerPoints", &R::tieBreakerPoints);
        f("firstPlaceFinishes", &R::firstPlaceFinishes), f("topTenFinishes", &R::topTenFinishes);
        f("finalRoundAppearances", &R::finalRoundAppearances), f("avgFinishPosition", &R::avgFinishPosition);
        f("avgBattlesDay", &R::avgBattlesDay), f("royalesPlayedTotal", &R::royalesPlayedTotal);
        f("avgScore", &R::avgScore);
        f.method("openCrestalCupLeaderboards", &R::openCrestalCupLeaderboards);
    }

private:
    // The request starts while the arguments are evaluated, so ask receives a promise that is
    // already under way.
    void onExpand() override {
        ask("ROYALE_CUP_ITEM_LOCK",
            getService<CrestalCupServiceApi>().getCrestalCupBattleTrophies(data()->userId, data()->id()),
            &CrestalCupItemData::battleTrophies);
    }

    // Can run more than once for one opening, so it sets every label anew instead of relying on
    // what was there.
    void showInside() override {
        const bool isAwaited = data()->answer == CrestalCupItemData::Answer::Awaited;
        // Default trophies stand in while the answer is awaited or when it is missing. The labels
        // below tell the two apart by isAwaited; the badge does not.
        const CrestalCupBattleTrophies trophies =
            data()->answer == CrestalCupItemData::Answer::There ? data()->battleTrophies : CrestalCupBattleTrophies();
        using namespace CrestalCupUtils;
        royalePlacement->setText(isAwaited ? "..." : placementOrdinalFormatter(trophies.crestalCupBattleRank),
                                 Marks::Read);
        royalePoints->setText(isAwaited ? "..." : crestalCupPointsFormatter(trophies.crestalCupBattleScore),
                              Marks::Read);
        showCupBadge(trophyBadgeImage, determineRoyaleBadgeSprite(trophies.crestalCupBattleRank));
        // Counts are written with grouped thousands, averages with two decimals; both show the
        // waiting text until the answer comes.
        const auto whole = [&](const Ref<Label>& label, std::int64_t number) {
            label->setText(isAwaited ? translate("common", "awaiting") : toText(number, NumberFormat::Thousands));
        };
        const auto average = [&](const Ref<Label>& label, double number) {
            label->setText(isAwaited ? translate("common", "awaiting") : twoDecimals(number));
        };
        whole(tieBreakerPoints, trophies.tiebreakerScore), whole(firstPlaceFinishes, trophies.firstPlaceFinishes);
        whole(topTenFinishes, trophies.topTenFinishes), whole(royalesPlayedTotal, trophies.totalBattles.value_or(0));
        average(finalRoundAppearances, trophies.avgZCPoints), average(avgFinishPosition, trophies.avgFinishPosition);
        average(avgBattlesDay, trophies.avgBattlesPerDay), average(avgScore, trophies.avgScore);
    }

    Ref<WebImage> trophyBadgeImage;
    Ref<Label> royalePlacement, royalePoints, tieBreakerPoints, firstPlaceFinishes, topTenFinishes,
        finalRoundAppearances, avgFinishPosition, avgBattlesDay, royalesPlayedTotal, avgScore;
};
const ComponentClass<RoyaleStatsRow> royaleRowClass("RoyaleStatsRow");

// One tournament of a cup.
class TournamentRowController final : public Component {
public:
    void setData(const CrestalCupLeaderboard::Entry::TournamentEntry& tournamentEntry) {
        tournamentNameLabel->setText(localizedText(tournamentEntry.displayName));
        // Without an address the picture is left as it is. A picture that fails to load does not
        // stop the rest of the line from showing.
        if (!tournamentEntry.imageUrl.empty())
            tournamentImage->setImageUrl(getTournamentBadgeUrl(tournamentEntry.imageUrl)).ifPossible();
        placementLabel->setText(CrestalCupUtils::placementOrdinalFormatter(tournamentEntry.rank), Marks::Read);
        cupPointsLabel->setText(withUnit(tournamentEntry.tournamentCrestalCupPoints, "points-abbreviation"),
                                Marks::Read);
        tiebreakerScoreLabel->setText(withUnit(tournamentEntry.tiebreakerPoints, "tiebreaker-abbreviation"),
                                      Marks::Read);
        const int stages = tournamentEntry.numStages;
        rounds->node().setActive(stages > 1);
        // Keeps the marked page within the stages: with 3 stages, index 5 becomes 2 and -1 becomes
        // 0. The test for more than one stage also keeps the upper bound from falling below 0,
        // which clamp does not allow.
        if (stages > 1) rounds->setData(std::clamp(tournamentEntry.stageIndex, 0, stages - 1), stages);
    }

    static void describe(Fields<TournamentRowController>& f) {
        using R = TournamentRowController;
        f("placementLabel", &R::placementLabel), f("tournamentNameLabel", &R::tournamentNameLabel);
        f("cupPointsLabel", &R::cupPointsLabel), f("tiebreakerScoreLabel", &R::tiebreakerScoreLabel);
        f("tournamentImage", &R::tournamentImage), f("rounds", &R::rounds);
    }

private:
    Ref<Label> placementLabel, tournamentNameLabel, cupPointsLabel, tiebreakerScoreLabel;
    Ref<WebImage> tournamentImage;
    Ref<SelectPageSlot> rounds;
};
// Registers the line for one tournament; tournamentRowClass further down registers the row of a
// whole cup, despite the similar names.
const ComponentClass<TournamentRowController> tournamentLineClass("TournamentRowController");

class TournamentStatsRow final : public CrestalCupStatsRow {
public:
    void openCrestalCupLeaderboards() { openLeaders(CrestalCupLeaderboardType::TOURNAMENT); }

    // Removes the lines before the base class cleans up, so a reused row does not show the
    // tournaments of another cup.
    void Cleanup() override {
        cleanUpTournamentRows();
        CrestalCupStatsRow::Cleanup();
    }

    static void describe(Fields<TournamentStatsRow>& f) {
        using R = TournamentStatsRow;
        f.inherit<CrestalCupStatsRow>();
        f("trophyBadgeImage", &R::trophyBadgeImage), f("tournamentPlacementLabel", &R::tournamentPlacementLabel);
        f("tournamentPointsLabel", &R::tournamentPointsLabel), f("content", &R::content);
        f("tournamentRow", &R::tournamentRow);
        f.method("openCrestalCupLeaderboards", &R::openCrestalCupLeaderboards);
    }

private:
    void cleanUpTournamentRows() {
        // The exchange empties the member before any node is destroyed, so no stale references
        // remain in it. A line that has already gone is an empty Ref and is skipped.
        for (auto& line : std::exchange(tournamentRowControllers, {}))
            if (line) line->node().destroy();
    }

    void onExpand() override {
        ask("TOURNAMENT_CUP_ITEM_LOCK",
            getService<CrestalCupServiceApi>().getCrestalCupTournamentTrophies(data()->userId, data()->id()),
            &CrestalCupItemData::tournamentTrophies);
    }

    void showInside() override {
        const bool isAwaited = data()->answer == CrestalCupItemData::Answer::Awaited;
        const CrestalCupTournamentTrophies trophies = data()->answer == CrestalCupItemData::Answer::There
                                                          ? data()->tournamentTrophies
                                                          : CrestalCupTournamentTrophies();
        using namespace CrestalCupUtils;
        tournamentPlacementLabel->setText(
            isAwaited ? "..." : placementOrdinalFormatter(trophies.crestalCupTournamentRank), Marks::Read);
        tournamentPointsLabel->setText(
            isAwaited ? "..." : crestalCupPointsFormatter(trophies.crestalCupTournamentScore), Marks::Read);
        showCupBadge(trophyBadgeImage, determineTournamentBadgeSprite(trophies.crestalCupTournamentRank));
        // Clears first, since this runs again when the answer arrives and the new lines would
        // otherwise be added below the old ones.
        cleanUpTournamentRows();
        for (auto& each : trophies.tournamentEntries) {
            // Each line is made from the blueprint as a child of content and remembered, so that
            // cleanUpTournamentRows can destroy it later.
            auto* line = tournamentRow.instantiate(content.get()).get<TournamentRowController>();
            line->setData(each);
            tournamentRowControllers.emplace_back(line);
        }
    }

    Ref<WebImage> trophyBadgeImage;
    Ref<Label> tournamentPlacementLabel, tournamentPointsLabel;
    Ref<Node> content;
    BlueprintRef tournamentRow;
    std::vector<Ref<TournamentRowController>> tournamentRowControllers;
};
const ComponentClass<TournamentStatsRow> tournamentRowClass("TournamentStatsRow");

}

}
