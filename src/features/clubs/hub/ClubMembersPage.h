#pragma once
#include "features/clubs/widgets/ClubMemberList.h"
#include "features/clubs/widgets/PlacesBefore.h"
#include "ui/widgets/TextDropdown.h"

namespace Game {

// The members of the player's club, by the points that they have earned.
class ClubMembersPage final : public Component {
public:
    void show(const GuildInfoPointer& shown);  // also when the club has changed
    void onClubMemberDropdown(int value);
    static void describe(Fields<ClubMembersPage>& f);

private:
    void showRows();

    enum class MemberSortBy { currentSeason, allTime, playoffs, finals } memberSortBy{};
    GuildInfoPointer club;
    PlacesBefore placesBefore;
    Ref<TextDropdown> memberSortDropdown;
    Ref<ClubMemberList> clubMemberList;
};

}
