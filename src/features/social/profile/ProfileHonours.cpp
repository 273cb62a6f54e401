/*
 * Turns a UserSummary into the badge collection and the list of played tournaments. Both
 * containers give their entries a callback, so a tap on an entry comes back to the container,
 * which fills its one tooltip and places it at a fixed anchor. Those callbacks hold a plain
 * pointer to the container, which therefore has to outlive its entries. Pictures are picked by
 * name from the text of the enum values, so renaming a value also changes the path that is looked
 * up.
 */
#include "features/social/profile/ProfileHonours.h"

#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/text/PlainText.h"
#include "models/GameDataServiceApi.h"
#include "models/TournamentConfig.h"
#include "play/ui/GolfTextUtil.h"
#include "ui/theme/GameColors.h"

namespace Game {

namespace {
const ComponentClass<ProfileBadgeItem> profileBadgeClass("ProfileBadgeItem");
const ComponentClass<ProfileBadges> profileBadgesClass("ProfileBadges");
const ComponentClass<ProfileTournamentPlace> profilePlaceClass("ProfileTournamentPlace");
const ComponentClass<ProfileTournamentsListItem> profileTournamentClass("ProfileTournamentsListItem");
const ComponentClass<ProfileTournamentsList> profileTournamentsClass("ProfileTournamentsList");
const ComponentClass<TournamentHistoryInfo> tournamentHistoryClass("TournamentHistoryInfo");
const ComponentClass<ProfileTournaments> playedTournamentsClass("ProfileTournaments");

// The last rank that still gets a picture of its own; ranks 1 to 3 have separate ones.
constexpr int lastOfTheBest = 10;

void showDivisionType(WebImage& picture, DivisionType division) {
    picture.setResourceImageDefaultOnFail("Images/divisions/type_" + std::string(enumText(division)));
}
}

// --- badges

void ProfileBadgeItem::describe(Fields<ProfileBadgeItem>& f) {
    f("image", &ProfileBadgeItem::image);
    f.method("onBadgePressed", &ProfileBadgeItem::onBadgePressed);
}
void ProfileBadgeItem::setData(AchievementBadgeType badge, bool hasEarned, Press onPress) {
    // The text form is kept because it serves twice: in the picture's path below, and as the
    // argument of the press callback, which builds a translation key from it.
    badgeId = enumText(badge), press = std::move(onPress);
    image->setResourceImageDefaultOnFail("Images/badges/" + badgeId);
    image->image->setGreyed(!hasEarned);
    image->image->setAlpha(hasEarned ? 1 : 0.5f);
}

void ProfileBadges::describe(Fields<ProfileBadges>& f) {
    using P = ProfileBadges;
    f("badgesLabelField", &P::badgesLabelField), f("badges", &P::badges), f("badgeBlueprint", &P::badgeBlueprint);
    f("badgeInfo", &P::badgeInfo), f("badgeInfoAnchor", &P::badgeInfoAnchor);
}

// Some badges are for a tour that the game may not have yet.
static bool isForMissingTour(std::string_view badge) {
    constexpr std::string_view forTour = "reachedTour";
    // A name such as reachedTour7 loses its prefix and leaves 7 as the tour. Names without the
    // prefix, or with no number after it, give no value and count as ordinary badges.
    const auto tour = badge.starts_with(forTour) ? readNumber<int>(badge.substr(forTour.size())) : std::nullopt;
    if (!tour) return false;
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    // Without game data no tour can be confirmed, so the badge counts as missing. Null entries in
    // the configuration are passed over.
    return !gameData || std::ranges::none_of(gameData->h2hConfig,
                                             [&](auto& each) { return each.second && each.second->tour == *tour; });
}

void ProfileBadges::show(const UserSummary& player) {
    // Old items go first, or a second call would add the whole set again.
    badges->destroyChildren();
    int shown = 0, earned = 0;
    for (auto& [name, value] : enumTable<AchievementBadgeType>()) {
        const auto badge = AchievementBadgeType(value);
        // Only presence matters, so a badge listed twice in the summary is still counted once.
        const bool hasEarned = std::ranges::count(player.achievementBadges, badge) > 0;
        // This badge stays out of both the display and the total until the player has it, so its
        // existence is not given away.
        const bool isSecret = badge == AchievementBadgeType::completeQSchool && !hasEarned;
        if (isSecret || isForMissingTour(name)) continue;
        // Counted after the skip, so the total matches the items on display. Of 12 badges with one
        // secret and two for missing tours, the label says 9.
        ++shown, earned += hasEarned;
        badgeBlueprint.instantiate(badges.get())
            .get<ProfileBadgeItem>()
            ->setData(badge, hasEarned, [this](const std::string& badgeId) {
                badgeInfo->setData(translate("profile", "badge.info_" + badgeId), badgeInfoAnchor.get());
            });
    }
    badgesLabelField->setText(
        translate("profile", "badges.earned", {{"current", std::to_string(earned)}, {"total", std::to_string(shown)}}));
}

// --- tournaments

void ProfileTournamentPlace::describe(Fields<ProfileTournamentPlace>& f) {
    using P = ProfileTournamentPlace;
    f("iconImage", &P::iconImage), f("placeTop10", &P::placeTop10), f("placeField", &P::placeField);
    f("divisionColorImage", &P::divisionColorImage);
    f("placeFirst", &P::placeFirst), f("placeSecond", &P::placeSecond), f("placeThird", &P::placeThird);
}
void ProfileTournamentPlace::setData(const TournamentBadge& badge) {
    placeFirst->setActive(badge.rank == 1), placeSecond->setActive(badge.rank == 2);
    placeThird->setActive(badge.rank == 3);
    // Rank 4 to 10 shows this picture. From 11 on none of the four is active and only the written
    // place remains.
    placeTop10->node().setActive(badge.rank > 3 && badge.rank <= lastOfTheBest);
    showDivisionType(*placeTop10, badge.division);
    divisionColorImage->setColor(GameColors::getThemeByName(enumText(badge.division)).backgroundColor);
    placeField->setText(toOrdinal(badge.rank, NumberFormat::Thousands));
    // Set before the address is checked, so a badge without a picture does not keep the one from
    // an earlier call.
    iconImage->setToDefaultImage();
    if (!badge.imageUrl.empty()) iconImage->setImageUrl(getTournamentBadgeUrl(badge.imageUrl)).ifPossible();
}

void ProfileTournamentsListItem::describe(Fields<ProfileTournamentsListItem>& f) {
    f("badge", &ProfileTournamentsListItem::badge);
    f.method("onBadgePress", &ProfileTournamentsListItem::onBadgePress);
}

void TournamentHistoryInfo::describe(Fields<TournamentHistoryInfo>& f) {
    using T = TournamentHistoryInfo;
    f.inherit<UIToolTipItem>();
    f("scoreInfo", &T::scoreInfo), f("divisionInfo", &T::divisionInfo);
    f("tournamentImage", &T::tournamentImage), f("divisionLogo", &T::divisionLogo);
}
void TournamentHistoryInfo::setData(const TournamentBadge& badge, Node* anchor) {
    const std::string rank = toOrdinal(badge.rank, NumberFormat::Thousands);
    const std::string division(enumText(badge.division));
    // The base class is named because setData in this class hides the inherited one.
    UIToolTipItem::setData(translate("profile", "tournaments.rank", {{"rank", rank}}), anchor);
    scoreInfo->setText(translate("profile", "tournaments.score", {{"score", toParText(badge.score)}}));
    // The division's name is translated by itself first and then put into the sentence.
    divisionInfo->setText(translate("profile", "tournaments.division", {{"division", translate("leagues", division)}}));
    showDivisionType(*divisionLogo, badge.division);
    tournamentImage->setToDefaultImage();
    if (!badge.imageUrl.empty()) tournamentImage->setImageUrl(badge.imageUrl).ifPossible();
}

void ProfileTournaments::describe(Fields<ProfileTournaments>& f) {
    using P = ProfileTournaments;
    f("tournaments", &P::tournaments), f("userNotPlacedText", &P::userNotPlacedText);
    f("tournamentHistoryInfo", &P::tournamentHistoryInfo);
    f("tournamentHistoryInfoAnchor", &P::tournamentHistoryInfoAnchor);
}
void ProfileTournaments::show(const UserSummary& player) {
    std::vector<ProfileTournament> played;
    // Each entry holds its own copy of the badge, so the rows do not depend on the summary after
    // this call.
    for (auto& badge : player.tournamentBadges)
        played.push_back({badge, [this](const TournamentBadge& chosen) {
                              tournamentHistoryInfo->setData(chosen, tournamentHistoryInfoAnchor.get());
                          }});
    // The badge that comes last in the summary goes to the top of the list.
    std::ranges::reverse(played);
    tournaments->showAll(played);
    // The list and the text for a player without tournaments are never active together.
    tournaments->scrollRect()->node().setActive(!played.empty());
    userNotPlacedText->setActive(played.empty());
}

}
