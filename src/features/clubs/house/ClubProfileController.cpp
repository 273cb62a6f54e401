/*
 * Fills the view of one club and decides what its main button offers. setupClubProfile() keeps the
 * club, the button and the club house, writes the labels, has showMembers() build the rows and
 * ends in updateMainButton(), which picks one case and applies it through offer(). Joining and
 * asking both run under a lock and come back to updateMainButton() whether they succeed or fail.
 * Leaving takes one question, or two for the president. The button is worked out from the player's
 * guild data and the club given at setup, so it must be updated again when either changes.
 */
#include "features/clubs/house/ClubProfileController.h"

#include "account/UserServiceApi.h"
#include "core/Log.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/clubs/house/ClubHouseScreenController.h"
#include "features/clubs/house/ClubPickers.h"
#include "features/clubs/season/ClubSeasonTexts.h"
#include "features/leaderboards/DivisionPicture.h"
#include "features/leaderboards/LeagueUserData.h"
#include "net/commands/RequestException.h"
#include "ui/modals/TellFailure.h"
#include "ui/theme/UISounds.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<ClubProfileController> clubProfileClass("ClubProfileController");
// Joining and asking to join use the same lock name.
static const std::string applyLock = "APPLY_TO_CLUB_LOCK";
static std::string ofClubs(const char* key) { return translate("guilds", key); }

void ClubProfileController::describe(Fields<ClubProfileController>& f) {
    using C = ClubProfileController;
    f("clubLogo", &C::clubLogo), f("clubName", &C::clubName), f("clubDescription", &C::clubDescription);
    f("clubEst", &C::clubEst), f("clubLocation", &C::clubLocation), f("clubTrophies", &C::clubTrophies);
    f("clubMinRank", &C::clubMinRank), f("clubMembers", &C::clubMembers), f("clubType", &C::clubType);
    f("clubLocationImage", &C::clubLocationImage), f("clubRetiredText", &C::clubRetiredText);
    f("minRankRow", &C::minRankRow), f("clubMinRankImage", &C::clubMinRankImage);
    f("clubMemberList", &C::clubMemberList);
}

// The club must not be null, as it is read at once. The club house may be: it is checked wherever
// it is used. Without a button the profile is still filled, and updateMainButton() does nothing.
void ClubProfileController::setupClubProfile(GuildInfoPointer newClubInfo, Button* mainButton,
                                             ClubHouseScreenController* clubHouse, ClubPointSortTypes clubPointSortType,
                                             const std::string& seasonViewingId) {
    clubInfo = std::move(newClubInfo);
    clubHouseScreenController = clubHouse;
    profileButton = mainButton;
    sortType = clubPointSortType;
    const GuildInfo& club = *clubInfo;
    clubLogo->setImageUrl(club.logo).ifPossible();
    clubName->setText(club.name), clubDescription->setText(club.description);
    clubDescription->node().setActive(!club.description.empty());
    clubEst->setText(ofClubs("est") + " " + shortDate(club.createdTime));
    clubLocation->setText(ClubLocations::nameOf(club.location));
    showClubFlag(*clubLocationImage, club.location);
    // A minimum of 1 or less keeps nobody out, so the row is shown from division 2 upwards.
    const bool hasLeast = club.minimumJoinDivisionId > 1;
    minRankRow->setActive(hasLeast);
    if (hasLeast) {
        clubMinRank->setText(divisionNameOf(club.minimumJoinDivisionId));
        showDivision(*clubMinRankImage, club.minimumJoinDivisionId);
    }
    // Reads as members out of the maximum: 12 members where 50 are allowed give "12/50".
    clubMembers->setText(std::to_string(club.members.size()) + "/" +
                         std::to_string(getService<GuildServiceApi>().getGuildMaxMembers()));
    // The key is made from the name of the join mode, so a new mode needs its own "type-" text.
    clubType->setText(translate("guilds", "type-" + inLowerCase(enumText(club.joinMode))));
    // A club without members counts as retired. updateMainButton() offers nothing for it either.
    clubRetiredText->setActive(club.members.empty());
    clubTrophies->setText(std::to_string(countTrophies(club.completedSeasons)));
    showMembers(seasonViewingId);
    updateMainButton();
}

void ClubProfileController::showMembers(const std::string& seasonId) {
    const GuildInfo& club = *clubInfo;
    // Three sources for the points: all seasons together, the active season when no id is given,
    // or the season with that id. The sort type is tested first, so with allTime the id has no
    // influence on the points.
    auto pointsOf = [&](const std::string& userId) {
        return sortType == ClubPointSortTypes::allTime ? club.getAllSeasonPointsForUser(userId)
               : seasonId.empty()                      ? club.getActiveSeasonPointsForUser(userId)
                                                       : club.getSpecifiedSeasonPointsForUser(userId, seasonId);
    };
    const bool isThisSeason = club.activeSeason && club.activeSeason->guildSeasonId == seasonId;
    // The callback keeps its own reference to the club house and tests it when it is called,
    // because that can be long after this method has returned.
    clubMemberList->setData(rowsOfClub(club, pointsOf, isThisSeason, [house = clubHouseScreenController](auto& counts) {
        if (house) house->openTitlesPreview(counts);
    }));
}

// --- the button

bool ClubProfileController::isQualified() const {
    // Reaching the minimum exactly is enough: a club that asks for division 3 takes a player whose
    // maximum is 3, but not one with 2.
    return player().leagueUserData->maxDivisionIdReached >= clubInfo->minimumJoinDivisionId;
}

// Sets everything about the button anew, so that nothing remains from the case before: it is
// visible again, has its normal look and has lost its old action.
void ClubProfileController::offer(const std::string& text, const std::function<void()>& action) {
    profileButton->node().setActive(true);
    profileButton->node().findBelow<Label>(Inactive::Include)->setText(text);
    profileButton->setInteractable(action != nullptr);
    profileButton->setLook({});
    // The button outlives many updates. Without this each update would add one more action, and a
    // single click would run them all.
    profileButton->onClick.unsubscribe(this);
    if (action) profileButton->onClick.subscribe(this, action);
}

// The order of the cases matters. The player's own club comes first, so they can leave it even
// when it is full or closed. A full club is reported before membership elsewhere and before the
// division, since neither would help there.
void ClubProfileController::updateMainButton() {
    if (!profileButton || !clubInfo) return;
    const auto& membership = player().guildUserData;
    const std::string& active = membership->activeGuild;
    if (active == clubInfo->id) return offer(translate("common", "leave"), [this] { leaveClubBtn(); });
    // A closed club hides the button only from players without a club. Those who are in another
    // one get the explanation further down.
    if (clubInfo->members.empty() || (active.empty() && clubInfo->joinMode == GuildJoinMode::CLOSED))
        return profileButton->node().setActive(false);
    if (int(clubInfo->members.size()) >= getService<GuildServiceApi>().getGuildMaxMembers())
        return offer(ofClubs("full"), nullptr);
    // The button only looks disabled. It still takes clicks, which open a window with the reason.
    // The look has to be set after offer(), which resets it.
    if (!active.empty()) {
        offer(ofClubs("join"), alreadyInClubPopup);
        return profileButton->setLook(ButtonState::disabled);
    }
    // Where the player cannot join yet, the button names the division that is needed.
    if (!isQualified())
        return offer(translate("guilds", "join-from", {{"division", divisionNameOf(clubInfo->minimumJoinDivisionId)}}),
                     nullptr);
    if (clubInfo->joinMode == GuildJoinMode::PUBLIC) return offer(ofClubs("join"), [this] { joinClubBtn(); });
    // What is left is neither public nor closed, so the player has to ask.
    offer(ofClubs("send-join-request"), [this] { applyClubBtn(); });
}

void ClubProfileController::joinClubBtn() {
    // Keeps a second click from sending another request. The update in finally makes the button
    // usable again, also after a failure.
    profileButton->setInteractable(false);
    lockedWhile(applyLock, getService<GuildServiceApi>().joinGuild(clubInfo->id))
        .then(this,
              [this](const GuildInfoPointer& club) {
                  if (clubHouseScreenController) clubHouseScreenController->gotoCongratsScreen(false, club, club->id);
              })
        .catchError(this, [this](const Failure& failure) { dealWithJoinFailedMessage(failure); })
        .finally(this, [this] { updateMainButton(); });
}

void ClubProfileController::applyClubBtn() {
    const auto& applications = player().guildUserData->applications;
    // Somebody who has already asked this club is told so from the player's own data, without a
    // request to the server.
    if (std::ranges::count(applications, clubInfo->id, &GuildUserData::PendingMembership::guildId)) {
        openWindow(clubsPopupModal, {.titleText = ofClubs("already-applied-title"),
                                     .positiveButtonText = translate("common", "ok"),
                                     .costPreviewText = ofClubs("already-applied-body")});
        return;
    }
    profileButton->setInteractable(false);
    lockedWhile(applyLock, getService<GuildServiceApi>().submitGuildApplication(clubInfo->id))
        .then(
            this,
            [] { UIManager::instance()->openGenericPopup(translate("common", "alert"), ofClubs("request-join-sent")); })
        .catchError(this, [this](const Failure& failure) { dealWithJoinFailedMessage(failure); })
        .finally(this, [this] { updateMainButton(); });  // the player counts as having asked only after success
}

std::optional<std::string> ClubProfileController::textOfRefusal(const Failure& failure) {
    static const std::map<std::string, const char*> texts = {
        {"USER_DOES_NOT_MEET_GUILD_DIVISION_REQUIREMENT", "join-error.requirements-not-met"},
        {"GUILD_FULL", "join-error.guild-full"},
        {"USER_ALREADY_IN_GUILD", "join-error.already-in-guild"},
        {"CANNOT_JOIN_GUILD_KICKED", "join-error.cannot-join-guild-kicked"},
        {"CANNOT_JOIN_GUILD_NOT_PUBLIC", "join-error.cannot-join-guild-private"}};
    // The server's refusals carry an error code. For other failures the message itself is looked
    // up, so a code that arrives as plain text is found as well.
    const auto* said = failure.as<ServiceApiException>();
    const auto found = texts.find(said ? said->errorCode : failure.message());
    return found == texts.end() ? std::nullopt : std::optional(ofClubs(found->second));
}
void ClubProfileController::dealWithJoinFailedMessage(const Failure& failure) {
    const auto text = textOfRefusal(failure);
    // Without a text of its own the failure is logged and shown in the general way, so the player
    // hears of it in either case.
    if (!text) {
        LOG_ERROR("Unhandled join club error -> ex = " + failure.message());
        return tellFailure(failure);
    }
    UIManager::instance()->openGenericPopup(translate("common", "alert"), *text);
}

// --- leaving

void ClubProfileController::leaveClubBtn() {
    // The button for leaving is the window's negative one, so Negative is the answer that goes on.
    // The window also shows all the points that the player earned for this club.
    askInClubs(
        this,
        {.titleText = ofClubs("leave-title"),
         .bodyText = ofClubs("leave-body"),
         .negativeButtonText = translate("common", "leave"),
         .costPreviewText = wholePoints(clubInfo->getAllSeasonPointsForUser(player().id)) + " " + clubPointsSign},
        CountryClubsPopupModal::Resolution::Negative, &ClubProfileController::checkIfPresident);
}
void ClubProfileController::checkIfPresident() {
    // Ordinary members have confirmed once and leave now. The president gets a second question,
    // and only its Negative answer leads to leave().
    if (clubInfo->getGuildMemberRole(player().id) != GuildRole::PRESIDENT) return leave();
    askInClubs(this,
               {.titleText = ofClubs("leave-president-title"),
                .bodyText = ofClubs("leave-president-body"),
                .negativeButtonText = translate("common", "leave"),
                .neutralButtonText = translate("common", "cancel")},
               CountryClubsPopupModal::Resolution::Negative, &ClubProfileController::leave);
}
void ClubProfileController::leave() {
    // Only a failure is dealt with here. Neither the profile nor its button is changed after a
    // success.
    lockedWhile("LEAVE_CLUB_LOCK", getService<GuildServiceApi>().leaveGuild(clubInfo->id)).catchError(tellFailure);
}

// Needs no profile, so it is static and can be handed to offer() directly as an action.
void ClubProfileController::alreadyInClubPopup() {
    UISounds::playSfx("sfx_UI_MissionsNotification_WipeOn");
    openWindow(clubsPopupModal,
               {.titleText = ofClubs("already-in-club-title"), .costPreviewText = ofClubs("already-in-club-body")});
}

}
