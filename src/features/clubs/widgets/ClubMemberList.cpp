/*
 * Turns a club into ordered list rows and draws each member's row. rowsOfClub makes the data for
 * current and former members as two groups, each sorted by rankMembers, and joins them so that a
 * former member never stands above a current one. ClubMemberItem then writes one row's data into
 * its labels, colors and buttons, and its tap handlers read that same data. A tap on the titles
 * goes back through the callback that was given to rowsOfClub.
 */
#include "features/clubs/widgets/ClubMemberList.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "features/clubs/GuildRoles.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/social/FriendWindows.h"
#include "features/social/ProfilePicController.h"
#include "ui/views/UIManager.h"

namespace Game {

namespace {
const ComponentClass<ClubMemberItem> clubMemberItemClass("ClubMemberItem");
const ComponentClass<ClubMemberDividerItem> clubMemberDividerClass("ClubMemberDividerItem");
const ComponentClass<ClubMemberList> clubMemberListClass("ClubMemberList");
constexpr int longestMemberName = 14;
constexpr std::int64_t mostWholePoints = 999'999;
}

std::string clubPointsText(std::int64_t points) {
    // The limit is inclusive: 999,999 is still written in full, and 1,000,000 is the first to be
    // rounded.
    return points <= mostWholePoints ? toText(points, NumberFormat::Thousands)
                                     : toBigRounded(points, NumberFormat::Thousands);
}

void rankMembers(ClubMemberList::Data& rows) {
    // The comparison has to stay strict. With >= two equal rows would each come before the other,
    // which the sort does not allow.
    std::ranges::stable_sort(rows, [](auto& a, auto& b) { return a->points > b->points; });
    for (int rank = 0; auto& row : rows) {
        // Reads the rank before it is raised, so it counts from 0 here: the first row is plain
        // with rank 1, the second striped with rank 2.
        row->showZebraStripe = rank % 2 == 1;
        row->rank = ++rank;
    }
}

ClubMemberList::Data rowsOfClub(const GuildInfo& club, const PointsOfMember& pointsOf, bool withFormerMembers,
                                const std::function<void(const ClubMemberItemData::TitleCounts&)>& openTitles) {
    const int benchWarmers = getService<GuildServiceApi>().getGuildBenchWarmerThreshold();
    const auto ownId = getService<UserServiceApi>().getUserId();
    auto rowsOf = [&](const std::vector<GuildInfo::GuildMember>& members, bool areFormer) {
        ClubMemberList::Data rows;
        for (auto& member : members) {
            const int points = pointsOf(member.userId);
            // Drops former members with zero or negative points; current members stay in the list
            // even with 0.
            if (areFormer && points <= 0) continue;
            // Refers to the row object itself, not to the pointer's slot in the vector, which may
            // move as the vector grows.
            auto& row = *rows.emplace_back(std::make_shared<ClubMemberItemData>(member));
            row.isLocalPlayer = ownId == member.userId, row.isFormerMember = areFormer;
            row.points = points;
            row.pointsSpecialization = club.getActiveSeasonSpecializationForUser(member.userId, benchWarmers);
            row.titleCounts = club.getAllTitleCountsForUser(member.userId);
            // Each row keeps its own copy of the callback, so whatever it captures must live as
            // long as the rows do.
            row.openTitles = openTitles;
        }
        rankMembers(rows);
        return rows;
    };
    auto rows = rowsOf(club.members, false);
    if (!withFormerMembers) return rows;
    for (auto& row : rowsOf(club.formerMembers, true)) {
        // Replaces the rank from the former members' own sorting. After 30 current members the
        // first former one gets 31 and no stripe, the next 32 and a stripe. Both lines need the
        // size from before push_back.
        row->rank = int(rows.size()) + 1;
        row->showZebraStripe = rows.size() % 2 == 1;
        rows.push_back(row);
    }
    return rows;
}

void ClubMemberItem::describe(Fields<ClubMemberItem>& f) {
    using C = ClubMemberItem;
    f("userNameField", &C::userNameField), f("roleField", &C::roleField), f("classField", &C::classField);
    f("pointsField", &C::pointsField), f("rankField", &C::rankField), f("titlesField", &C::titlesField);
    f("roleImage", &C::roleImage), f("ground", &C::ground), f("titles", &C::titles);
    f("upArrow", &C::upArrow), f("downArrow", &C::downArrow), f("profilePic", &C::profilePic);
    f("roleButton", &C::roleButton);
    f.method("onTitlesBtn", &C::onTitlesBtn), f.method("onRoleBtn", &C::onRoleBtn);
    f.method("onRowClicked", &C::onRowClicked);
}

// Needs the row's data to be set, as it is read here without the check that the tap handlers make.
void ClubMemberItem::UpdateImmediateData() {
    const ClubMemberItemData& member = *data();
    // The player's own color wins over the stripe.
    ground->setColor(member.isLocalPlayer ? Palette::dew : member.showZebraStripe ? Palette::cream : Palette::paper);
    roleImage->setColor(roleColor(member.memberInfo.role, member.isLocalPlayer));
    roleField->setText(member.isFormerMember ? translate("guilds", "role.former-member")
                                             : roleName(member.memberInfo.role));
    classField->setText(translate("guilds", guildClassKey(member.pointsSpecialization)));
    pointsField->setText(clubPointsText(member.points));
    rankField->setText(toOrdinal(member.rank, NumberFormat::Thousands));
    // An empty rankMovement equals neither true nor false, so both arrows are hidden.
    upArrow->setActive(member.rankMovement == true), downArrow->setActive(member.rankMovement == false);
    int count = 0;
    // Adds up how often each title was won: one title twice and another once shows 3. A sum of 0
    // hides the titles.
    for (auto& [title, times] : member.titleCounts) count += times;
    titlesField->setText(std::to_string(count));
    titles->setActive(count > 0);
    roleButton->setActive(member.canChangeRole);
    showPlayer(*profilePic, userNameField, member.memberInfo.userId, longestMemberName);
}

void ClubMemberItem::onTitlesBtn() {
    // The callback may be empty, and calling an empty std::function throws.
    if (data() && data()->openTitles) data()->openTitles(data()->titleCounts);
}
void ClubMemberItem::onRoleBtn() {
    if (!data()) return;
    // The role is not changed here; the profile window opens at its role section for this member.
    openWindow(userProfileModal,
               {.userId = data()->memberInfo.userId, .startingSection = UserProfileLoadData::Section::EDIT_GUILD_ROLE});
}
void ClubMemberItem::onRowClicked() {
    // Without a ProfileButton on the picture's node the tap does nothing.
    if (auto* profile = profilePic->node().get<ProfileButton>()) profile->openProfile();
}

}
