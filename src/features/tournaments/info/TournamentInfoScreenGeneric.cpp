/*
 * Turns the list of wanted details into pages for a scroll list, and fetches the holes of the
 * round. A derived screen calls setupWithTournamentDivision() first, since both the pages and the
 * download read the division stored there.
 */
#include "features/tournaments/info/TournamentInfoScreenGeneric.h"

#include "features/tournaments/entry/RoundPreparation.h"
#include "features/tournaments/info/TournamentFacts.h"

namespace Game {

void TournamentInfoScreenGeneric::describe(Fields<TournamentInfoScreenGeneric>& f) {
    using S = TournamentInfoScreenGeneric;
    f.inherit<MenuScreen>();
    f.optional("detailsPerPage", &S::detailsPerPage), f.optional("detailsToDisplay", &S::detailsToDisplay);
    f("tournamentDetailsList", &S::tournamentDetailsList);
    f("tournamentDetailsPageBlueprint", &S::tournamentDetailsPageBlueprint);
    f("downloadPart", &S::downloadPart), f("downloadBar", &S::downloadBar);
    // These methods are virtual, so the pointers reach the overrides of a derived screen.
    f.method("onContinueButton", &S::onContinueButton), f.method("onRestartButton", &S::onRestartButton);
    f.method("onSponsorshipButton", &S::onSponsorshipButton), f.method("onLeaders", &S::onLeaders);
    f.method("onRulesRewards", &S::onRulesRewards);
}

void TournamentInfoScreenGeneric::setupWithTournamentDivision(std::shared_ptr<TournamentInfo> event,
                                                              DivisionOf<TournamentConfigItem> division) {
    tournamentInfo = std::move(event), selectedDivision = std::move(division);
    updateDivisionInfo();
}

void TournamentInfoScreenGeneric::updateDivisionInfo() {
    std::vector<std::shared_ptr<SimpleBaseModel>> pages;
    std::shared_ptr<TournamentDetailsPageDataModel> page;
    for (const auto& wanted : detailsToDisplay) {
        // Starts a page when there is none yet or the last one is full: 23 details at 10 per page
        // give pages of 10, 10 and 3. The page is shared with the list, so items added later still
        // land in it. Without wanted details, the list is emptied.
        if (!page || int(page->detailItems.size()) >= detailsPerPage)
            pages.push_back(
                page = std::make_shared<TournamentDetailsPageDataModel>(tournamentDetailsPageBlueprint->name()));
        auto fact = factOf(wanted.type, *tournamentInfo->config, *selectedDivision, selectedDivision->stages.at(0));
        // An image set for the detail itself wins over the one that comes with the fact.
        if (!wanted.image.empty()) fact.image = wanted.image;
        page->detailItems.push_back({std::move(fact)});
    }
    tournamentDetailsList->data.ResetItems(std::move(pages));
}

Promise<> TournamentInfoScreenGeneric::downloadCourseIfNeeded() {
    // at() throws when the division has no stage, before there is a promise to reject.
    return bringHoles(selectedDivision->stages.at(0), *downloadBar, *downloadPart);
}

}
