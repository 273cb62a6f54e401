/*
 * Fills the rows of a list of clubs. UpdateImmediateData starts a row anew from its data: a
 * dividing line hands its texts to ClubOverviewDividerItem and stops there, while a club shows a
 * waiting text until fill has a summary, either from the row's data or from GuildServiceApi. The
 * counter `request` ties an answer to the data it was asked for. Rank, arrows and ground colour
 * come from the row's data and do not wait for the summary.
 */
#include "features/clubs/ClubOverviewList.h"

#include "assets/AssetManager.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/interface/Pictures.h"
#include "engine/text/PlainText.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/clubs/widgets/ClubMemberList.h"

namespace Game {

namespace {
const ComponentClass<ClubOverviewItem> clubOverviewItemClass("ClubOverviewItem");
const ComponentClass<ClubOverviewDividerItem> clubOverviewDividerClass("ClubOverviewDividerItem");
const ComponentClass<ClubOverviewList> clubOverviewListClass("ClubOverviewList");
}

void showClubFlag(Picture& picture, const std::string& location) {
    auto& pictures = picture.world().part<Pictures>();
    const std::string path = "Images/flags/location-" + location;
    const bool isThere = !location.empty() && pictures.exists(path);
    picture.node().setActive(isThere);
    if (isThere) picture.setSprite(pictures.find(path));
}

// --- a club

void ClubOverviewItem::describe(Fields<ClubOverviewItem>& f) {
    using C = ClubOverviewItem;
    f.optional("nameField", &C::nameField), f.optional("membersField", &C::membersField);
    f.optional("dateField", &C::dateField), f.optional("pointsField", &C::pointsField);
    f.optional("divisionField", &C::divisionField), f.optional("rankField", &C::rankField);
    f.optional("ground", &C::ground), f.optional("rankBox", &C::rankBox), f.optional("pointsIcon", &C::pointsIcon);
    f.optional("upArrow", &C::upArrow), f.optional("downArrow", &C::downArrow);
    f.optional("flagImage", &C::flagImage), f.optional("clubPic", &C::clubPic), f.optional("button", &C::button);
    f.event("onHideLastDivisionColumn", &C::onHideLastDivisionColumn);
    f.event("onHideClubPointsSprite", &C::onHideClubPointsSprite);
    f.method("onRowClicked", &C::onRowClicked);
}

static void show(const Ref<Node>& node, bool isShown) {
    if (node) node->setActive(isShown);
}
static void show(const Ref<Label>& label, const std::optional<std::string>& text) {
    if (!label) return;
    label->node().setActive(text.has_value());
    if (text) label->setText(*text);
}

void ClubOverviewItem::UpdateImmediateData() {
    const ClubOverviewItemData& club = *data();
    // Raised before anything else, so that an answer still on its way for the former data is
    // dropped even if this row is now a line or has its summary already.
    const int number = ++request;
    // Until there is a new summary, onRowClicked finds none and does nothing, so a click cannot
    // report the former club.
    guildSummary.reset();
    if (button) button->setInteractable(bool(club.onClickAction));
    if (club.isDividerRow) {
        if (auto* divider = node().get<ClubOverviewDividerItem>())
            divider->setData(club.dividerPoints, club.dividerTitle, club.dividerUpDir);
        return;
    }
    showFetching();
    if (club.guildSummary) {
        guildSummary = club.guildSummary;
        fill();
    } else if (!club.guildId.empty()) {
        getService<GuildServiceApi>()
            .getGuildSummary(club.guildId)
            .then(this,
                  [this, number](const GuildSummary& found) {
                      // If the row asked as number 4 and has since been given other data, request
                      // is 5 or more and the answer to 4 ends here.
                      if (number != request) return;
                      guildSummary = found;
                      fill();
                  })
            .ifPossible();
    }
    // An empty rankMovement equals neither true nor false, so both arrows are hidden then.
    show(upArrow, club.rankMovement == true), show(downArrow, club.rankMovement == false);
    show(rankBox, club.rank.has_value());
    if (club.rank && rankField)
        rankField->setText(club.showRankOrdinal ? toOrdinal(*club.rank, NumberFormat::Thousands)
                                                : toText(std::int64_t(*club.rank), NumberFormat::Plain));
    if (ground)
        ground->setColor(club.isUserGuild       ? Palette::dew
                         : club.isSelectedGuild ? Palette::lightBrass
                         : club.isOddRow        ? Palette::paper
                                                : Palette::cream);
    if (!club.showLastDivisionColumn) onHideLastDivisionColumn();
    if (!club.showClubPointsIcon) onHideClubPointsSprite();
}

void ClubOverviewItem::showFetching() {
    show(nameField, translate("common", "retrieving"));
    if (clubPic) clubPic->reset();
    for (auto* label : {&membersField, &dateField, &pointsField, &divisionField}) show(*label, std::nullopt);
    if (flagImage) flagImage->node().setActive(false);
    show(pointsIcon, false);
}

// Needs guildSummary to be set, which UpdateImmediateData does just before each call. Numbers
// given in the row's data go before those of the summary. Without participatingMembers, 12 members
// and a maximum of 50 read as 12/50.
void ClubOverviewItem::fill() {
    const ClubOverviewItemData& club = *data();
    show(nameField, guildSummary->name);
    show(membersField,
         club.participatingMembers
             ? translate("guilds", "participating-members", {{"memCount", std::to_string(*club.participatingMembers)}})
             : std::to_string(guildSummary->memberCount) + "/" +
                   std::to_string(getService<GuildServiceApi>().getGuildMaxMembers()));
    show(dateField, translate("guilds", "est") + " " + shortDate(guildSummary->createdTime));
    // Tests whether points were given, not their value, so a given 0 is shown rather than the
    // summary's points.
    show(pointsField, clubPointsText(club.guildPoints ? *club.guildPoints : guildSummary->points()));
    show(divisionField,
         translate("guilds", "season-division-" + inLowerCase(enumText(guildSummary->lastSeasonDivision))));
    show(pointsIcon, club.showClubPointsIcon);
    if (clubPic) clubPic->setImageUrl(guildSummary->logo).ifPossible();
    if (flagImage) showClubFlag(*flagImage, guildSummary->location);
}

void ClubOverviewItem::Cleanup() {
    // Makes a pending answer stale, so that fill does not run on a row that has been given up.
    ++request;
    ListViewItem::Cleanup();
}
void ClubOverviewItem::onRowClicked() {
    if (guildSummary && data() && data()->onClickAction)
        data()->onClickAction(*guildSummary, data()->clubPointSortType, data()->seasonId);
}

// --- the line

void ClubOverviewDividerItem::describe(Fields<ClubOverviewDividerItem>& f) {
    using C = ClubOverviewDividerItem;
    f.optional("pointsField", &C::pointsField), f.optional("divisionField", &C::divisionField);
    f.optional("arrows", &C::arrows), f.optional("upColor", &C::upColor), f.optional("downColor", &C::downColor);
}
void ClubOverviewDividerItem::setData(const std::string& pointsText, const std::string& divisionText, bool up) {
    auto shown = [](const std::string& text) { return text.empty() ? std::nullopt : std::optional(text); };
    show(pointsField, shown(pointsText)), show(divisionField, shown(divisionText));
    if (divisionField) divisionField->setColor(up ? upColor : downColor);
    for (auto& arrow : arrows) {
        arrow->setColor(up ? upColor : downColor);
        // Scaling the height by -1 turns the arrow over, so one picture serves both directions.
        arrow->node().setLocalScale({1, up ? 1 : -1, 1});
    }
}

// --- the list

void ClubOverviewList::jumpTo(const std::function<bool(const ClubOverviewItemData&)>& isWanted) {
    UpdateItems();  // before this, new rows have no position
    float position = 0;
    // Dividing lines are tested too, so isWanted must cope with rows that have no club.
    for (auto& row : clubOverviewItemDataList)
        if (isWanted(*row)) position = row->position;
    // Puts the row's position at the middle of the window: position 900 in a window 400 high
    // scrolls to 700, while position 100 would give -100 and is held at 0.
    verticalScrollTo(std::max(0.f, position - scrollRect()->window().height() / 2), Scrolling::AtOnce);
}

}
