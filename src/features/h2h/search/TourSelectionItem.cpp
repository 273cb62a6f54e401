/*
 * Fills the card of one tour and leads from its buttons to the choice of that tour. setData writes
 * what belongs to the tour itself and has to come first, as the other methods read the tour it
 * stores. refresh then adds what depends on the player: lock, trophies, stakes, club points and
 * tickets, and can be repeated as these change. Both enter buttons differ only in their fee and
 * meet in enter, which downloads the holes before it calls onTourSelected.
 */
#include "features/h2h/search/TourSelectionItem.h"

#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/interface/Face.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/h2h/H2HServiceApi.h"
#include "features/h2h/MatchScreens.h"
#include "features/h2h/MatchStart.h"
#include "features/h2h/TourRules.h"
#include "features/store/StoreUIUtil.h"
#include "models/GameDataServiceApi.h"
#include "models/GearAttributes.h"

namespace Game {

static const ComponentClass<TourSelectionItem> tourSelectionItemClass("TourSelectionItem");

static std::string number(std::int64_t value) { return toText(value, NumberFormat::Thousands); }

// A friend's challenge has a price of its own, so this is right only after setData has stored
// isFriendTour.
CurrencyPrice TourSelectionItem::coinFee() const {
    return {float(isFriendTour ? tour->friendChallengeCoinCost : tour->coinCost), CurrencyType::Virtual};
}
CurrencyPrice TourSelectionItem::ticketFee() const {
    return {float(tour->sponsorshipCost), CurrencyType::SponsorshipTicketsH2H};
}

void TourSelectionItem::setData(std::shared_ptr<const H2HConfigItem> newTour, bool isForFriends) {
    // Both are stored before the labels are filled, because coinFee, ticketFee and the purse below
    // depend on them.
    tour = std::move(newTour);
    isFriendTour = isForFriends;
    nameLabel->setText(tour->getName());
    courseLabel->setText(tour->getRegion());
    windLabel->setText(translate("menu", "tour.wind",
                                 {{"least", std::to_string(tour->matchConfig.displayWindMin)},
                                  {"most", std::to_string(tour->matchConfig.displayWindMax)}}));
    teeLabel->setText(translate(
        "common", "tee-bold",
        {{"tee", translate("common", std::string(enumText(tour->matchConfig.displayTeeType)) + "-tee-name")}}));
    needlePart->setActive(tour->matchConfig.needleSpeed > 0);  // the usual speed is nothing to know
    needleLabel->setText(getNeedleSpeedText(tour->matchConfig.needleSpeed));
    prizeLabel->setText(number(tour->getPurse(isFriendTour)));
    coinPrice->setCosts({coinFee()});
    flagLabel->setText(translate("menu", "play") + " " + StoreUIUtil::priceOnButton(coinFee()), Marks::Read);
    ticketPrice->setCosts({ticketFee()});
    ground->setColor(tour->getColor1());
    tourLogo->setResourceImageDefaultOnFail(tourLogoOf(*tour));
}

void TourSelectionItem::refresh(const User& user, bool isLocked) {
    openPart->setActive(!isLocked);
    lockedPart->setActive(isLocked);
    winPart->setActive(!isLocked);
    unlockText->setText(whatOpensIt(user));
    // Without an entry for this tour the player counts as having 0 trophies on it.
    const TourEntry* entry = user.h2hUserData->entries.get(tour->tour);
    const int trophies = entry ? entry->trophies : 0;
    trophiesLabel->setText(number(trophies) + " / " + number(tour->maxTrophies));
    // The trophies that still fit on this tour, never below zero, even if the player has more than
    // the maximum.
    const int room = std::max(tour->maxTrophies - trophies, 0);
    mostSign->setActive(room == 0);
    const bool isSafe = H2HServiceApi::isZeroTrophiesLostInEffect();
    // Nobody loses more than they have, nor wins more than fits. With 190 of 200 trophies, 20 for
    // a win and 15 for a defeat, the card says 10 and –15. With only 5 trophies a defeat shows –5,
    // and with none a plain 0.
    const int atRisk = isSafe ? 0 : std::min(tour->trophiesLost, trophies);
    const Replacements stakes{{"won", number(std::min(tour->trophiesEarned, room))},
                              {"lost", (atRisk > 0 ? "–" : "") + number(atRisk)}};
    stakesLabel->setText(isFriendTour ? translate("friends", "challenge-not-counted")
                                      : translate("menu", room > 0 ? "tour.stakes" : "tour.stakes-full", stakes));
    // Worth a note only where a defeat would otherwise cost something: not on locked tours, in
    // friends' challenges, or where trophiesLost is zero.
    safeNote->setActive(!isFriendTour && !isLocked && isSafe && tour->trophiesLost > 0);
    const bool isForClub = !isFriendTour && !isLocked && getService<GuildServiceApi>().isUserInGuild();
    clubPart->setActive(isForClub);  // at once, so that nothing below it moves when the points come
    if (isForClub) showClubPoints();
    // Players without a ticket see it, too: a tap says how to win one.
    ticketPart->setActive(tour->sponsorshipCost > 0);
    ticketCount->setText(number(balanceOf(user, CurrencyType::SponsorshipTicketsH2H)));
}

std::string TourSelectionItem::whatOpensIt(const User& user) const {
    if (isFriendTour) return translate("menu", "tour.label.unlock-friend-challenge");
    const std::string trophies = number(tour->trophiesRequiredToUnlock);
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    // Without game data, or without a number of matches for this tour, the text names the trophies
    // alone.
    const auto matches = gameData ? matchesForTour(*gameData, *tour) : std::nullopt;
    if (!matches) return translate("menu", "tour.label.unlock", {{"value", trophies}});
    // Wins and defeats both count towards opening the tour: if it takes 50 matches, 20 wins and 15
    // defeats leave 15.
    const int left = *matches - user.h2hUserData->getTotalWins() - user.h2hUserData->getTotalLosses();
    return translate("menu", "tour.label.unlock-or-matches", {{"matches", number(left)}, {"value", trophies}});
}

// For club members: the points that the match brings their club, from a defeat to a win.
void TourSelectionItem::showClubPoints() {
    // Needs no branch for failures, as clubPointsOfTour turns them into an empty value. That hides
    // the part again, which refresh has shown ahead of the answer.
    clubPointsOfTour(tour->tour).then(this, [this](const ClubPointsOfTour& points) {
        clubPart->setActive(points.has_value());
        if (points)
            clubPointsLabel->setText(translate("menu", "tour.club-points",
                                               {{"least", number(points->loss)}, {"most", number(points->win)}}));
    });
}

void TourSelectionItem::markAsNext(bool isNext) {
    // The flag takes the place of the coin price and loses nothing by it: setData has written the
    // same fee on its label.
    playFlag->node().setActive(isNext);
    coinPrice->node().setActive(!isNext);
}

// First downloads all holes to which the match may lead.
void TourSelectionItem::enter(const CurrencyPrice& fee) {
    std::vector<DownloadBarController::CourseHoleInfo> holes;
    // A tie can lead on to the tie-break holes, so both lists are needed before the match. Courses
    // without a configItem have no asset to name and are passed over.
    for (auto* list : {&tour->matchConfig.regulationCourseInfo, &tour->matchConfig.tieBreakerCourseInfo})
        for (auto& course : *list)
            if (course.configItem) holes.push_back({course.configItem->asset, course.hole});
    bool isDownloadRequired = false;
    downloadBar->downloadCoursesIfNeeded(holes, isDownloadRequired)
        .then(this,
              [this, fee] {
                  // The callback is optional, and it is called only after the download has
                  // succeeded, so no fee is asked for holes that could not be loaded.
                  if (onTourSelected) onTourSelected(tour, fee);
              })
        .orTold();  // the player was told
}

static const ComponentClass<TourSign> tourSignClass("TourSign");

}
