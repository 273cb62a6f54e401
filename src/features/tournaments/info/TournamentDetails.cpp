/*
 * Fills the lines of a page from its model in order, hiding lines beyond the data, and restarts
 * the cycle of each used line at its first value, with four seconds between turns.
 */
#include "features/tournaments/info/TournamentDetails.h"

namespace Game {

static const ComponentClass<TournamentDetailsPage> tournamentDetailsPageClass("TournamentDetailsPage");

void TournamentDetailsPage::describe(Fields<TournamentDetailsPage>& f) {
    f("detailItems", &TournamentDetailsPage::detailItems);
}

void TournamentDetailsPage::show(TournamentDetailsPageDataModel& page) {
    for (std::size_t i = 0; i < detailItems.size(); ++i) {
        const bool isUsed = i < page.detailItems.size();
        detailItems[i]->node().setActive(isUsed);
        if (isUsed) detailItems[i]->setupItem(page.detailItems[i], Seconds(4), true);
    }
}

}
