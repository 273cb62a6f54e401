/*
 * Fills the club's member list with rows ranked by one of four point counts that the player picks
 * in a dropdown. show keeps the club and fills the dropdown; both it and the dropdown's handler
 * end in showRows, which rebuilds the whole list from the kept club and the kept choice. As
 * showRows dereferences the club, show has to come before the first change of the dropdown.
 */
#include "features/clubs/hub/ClubMembersPage.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/clubs/house/ClubHouseScreenController.h"

namespace Game {

static const ComponentClass<ClubMembersPage> clubMembersPageClass("ClubMembersPage");

void ClubMembersPage::describe(Fields<ClubMembersPage>& f) {
    f("memberSortDropdown", &ClubMembersPage::memberSortDropdown);
    f("clubMemberList", &ClubMembersPage::clubMemberList);
    f.method("onClubMemberDropdown", &ClubMembersPage::onClubMemberDropdown);
}

void ClubMembersPage::show(const GuildInfoPointer& shown) {
    club = shown;
    std::vector<std::string> sorts;
    // The order must match MemberSortBy, because the index of the dropdown is cast straight to
    // that enum and back: index 2 is "playoffs" here and MemberSortBy::playoffs there.
    for (const char* sort : {"currentseason", "alltime", "playoffs", "finals"})
        sorts.push_back(translate("guilds", std::string("member-sort-") + sort));
    memberSortDropdown->setOptions(sorts, int(memberSortBy));
    showRows();
}
void ClubMembersPage::onClubMemberDropdown(int value) {
    memberSortBy = MemberSortBy(value);
    showRows();
}

void ClubMembersPage::showRows() {
    const bool isAllTime = memberSortBy == MemberSortBy::allTime;
    // Stays empty for the current season, whose points are asked for without a stage, and for all
    // time, where the lambda below does not read it.
    const auto stage = memberSortBy == MemberSortBy::playoffs ? std::optional(GuildSeasonStage::PLAYOFFS)
                       : memberSortBy == MemberSortBy::finals ? std::optional(GuildSeasonStage::FINALS)
                                                              : std::nullopt;
    auto rows = rowsOfClub(
        *club,
        [&](const std::string& userId) {
            return isAllTime ? club->getAllSeasonPointsForUser(userId)
                             : club->getActiveSeasonPointsForUser(userId, stage);
        },
        !isAllTime, [this](auto& counts) { node().findAbove<ClubHouseScreenController>()->openTitlesPreview(counts); });
    // Places are compared only within one club and one season, hence the key made of both ids. The
    // other sorts rank the same members by other points, so mixing them in would show movements
    // that never happened.
    if (memberSortBy == MemberSortBy::currentSeason && club->activeSeason) {
        std::vector<PlacesBefore::Place> places;
        for (auto& row : rows) places.push_back({row->memberInfo.userId, row->rank, row->rankMovement});
        placesBefore.mark("members", club->id + "." + club->activeSeason->guildSeasonId, places);
    }
    // Null when the user is not among the members; the && chain below then leaves every row
    // without the right to change a role.
    const auto* own = club->findMember(getService<UserServiceApi>().getUserId().value_or(""));
    for (auto& row : rows)
        row->canChangeRole =
            own && !row->isLocalPlayer && !row->isFormerMember && own->mayGive(GuildRole::MEMBER, row->memberInfo);
    const int most = getService<GuildServiceApi>().getGuildMaxMembers();
    const bool hasStageEnded = club->activeSeason && club->activeSeason->stagesProcessedThrough;
    // Marks where the club's limit falls. With a limit of 50 and 53 rows, the divider goes in at
    // index 50, right after the 50th member; with exactly 50 rows there is none. It comes after
    // the loops above because they read memberInfo, which only makes sense for the row of a
    // member.
    if (!isAllTime && hasStageEnded && int(rows.size()) > most)
        rows.insert(rows.begin() + most, std::make_shared<ClubMemberItemData>(translate(
                                             "guilds", "member-top-divider", {{"val", std::to_string(most)}})));
    clubMemberList->setData(std::move(rows));
}

}
