/*
 * Shows who holds or leads each title of a club season, at three levels of detail. titleUsersOf
 * reduces a season to a map from title to player, in which titles without a holder are absent. The
 * button on a season's card rotates through that map, the rows widget shows a row per title from
 * it, and the leaderboard screen lists the club's members for a single title. The button and the
 * leaderboard screen are driven by the periodic ping: one to change the leader shown, the other to
 * refresh the time left.
 */
#include "features/clubs/season/ClubChallenges.h"

#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/clubs/season/ClubSeasonTexts.h"
#include "features/clubs/widgets/GuildRoles.h"
#include "features/social/ProfilePicController.h"
#include "net/PeriodicPing.h"

namespace Game {

namespace {
const ComponentClass<GuildChallengeButtonWidget> challengeButtonClass("GuildChallengeButtonWidget");
const ComponentClass<ClubChallengeRow> challengeRowClass("ClubChallengeRow");
const ComponentClass<GuildChallengeRowsWidget> challengeRowsClass("GuildChallengeRowsWidget");
const ComponentClass<ClubChallengeLeaderboardController> challengeBoardClass("ClubChallengeLeaderboardController");
// Counted in pings received while the button is active.
constexpr int secondsForLeader = 4;
}

// An awarded title takes precedence over the current leader and brings its own timestamp. A leader
// is entered as not complete, with the season's end as the date, and needs at least 1 point:
// someone leading with 0 leaves the title out of the map, and it is then shown as un-owned.
SeasonChallengeUsers titleUsersOf(const GuildInfo::GuildSeasonInstance& season, Instant seasonEnd) {
    SeasonChallengeUsers users;
    for (const auto title : allGuildSeasonTitles) {
        const auto* award = season.titles.get(title);
        if (award && !award->userId.empty()) {
            users[title] = {award->userId, season.getTitlePointsForUser(award->userId, title), award->timestamp, true};
        } else if (const auto leader = season.getTitleLeader(title)) {
            const int points = season.getTitlePointsForUser(*leader, title);
            if (points >= 1) users[title] = {*leader, points, seasonEnd, false};
        }
    }
    return users;
}

std::string titleDescription(GuildSeasonTitle title, int requiredPoints) {
    const std::string key = "challenge-desc-" + inLowerCase(enumText(title));
    // Zero or less means that there is no amount to name; setup passes -1 when it has no config.
    return requiredPoints > 0 ? translate("guilds", key, {{"amt", wholePoints(requiredPoints)}})
                              : translate("guilds", key);
}
void showTitlePicture(Picture& picture, GuildSeasonTitle title) {
    getService<GuildServiceApi>()
        .getGuildChallengeSprite(title)
        .then(&picture, [&picture](const SpritePointer& sprite) { picture.setSprite(sprite); })
        .ifPossible();
}

// --- on a season's card

void GuildChallengeButtonWidget::describe(Fields<GuildChallengeButtonWidget>& f) {
    using C = GuildChallengeButtonWidget;
    f("membersField", &C::membersField), f("membersDescField", &C::membersDescField);
    f("challengeLeaderText", &C::challengeLeaderText), f("challengeBadgeImage", &C::challengeBadgeImage);
    f("challengeLeaderPic", &C::challengeLeaderPic);
}
void GuildChallengeButtonWidget::created() {
    hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) {
        // The test for isActive comes first, so a hidden button does not count. Pings one to three
        // return here and the fourth moves on; showLeaderFrom sets the count back to 0.
        if (!isActive() || ++secondsShown < secondsForLeader) return;
        showLeaderFrom(currentTitle + 1);
    });
}
void GuildChallengeButtonWidget::SetData(SeasonChallengeUsers users, bool isOngoing) {
    titleUsers = std::move(users);
    // A set, because one player may hold several titles: three titles held by two players count as
    // 2.
    std::set<std::string> holders;
    for (auto& [title, holder] : titleUsers) holders.insert(holder.userId);
    membersField->setText(translate("guilds", "challenge.titleholders", {{"value", std::to_string(holders.size())}}));
    membersDescField->setText(translate("guilds", isOngoing ? "season-challenge-leaders" : "season-challenge-holders"));
    // Starting at the current title keeps the rotation where it was when new data comes; it moves
    // on only if that title has no holder.
    showLeaderFrom(currentTitle);
}
// Passes over the titles that nobody has, unless nobody has any.
void GuildChallengeButtonWidget::showLeaderFrom(std::size_t first) {
    constexpr std::size_t count = std::size(allGuildSeasonTitles);
    secondsShown = 0;
    currentTitle = first % count;
    // With six titles, a start at 4 and only title 1 held, the index goes 4, 5, 0, 1. The limit on
    // `i` ends the search when nobody holds any, with the index back where it started.
    for (std::size_t i = 0; i < count && !titleUsers.contains(allGuildSeasonTitles[currentTitle]); ++i)
        currentTitle = (currentTitle + 1) % count;
    const auto title = allGuildSeasonTitles[currentTitle];
    showTitlePicture(*challengeBadgeImage, title);
    const auto* holder = titleUsers.get(title);
    showPlayer(*challengeLeaderPic, challengeLeaderText, holder ? holder->userId : "");
    // Must follow showPlayer, which is handed the same label.
    if (!holder) challengeLeaderText->setText(translate("guilds", "season-challenge-un-owned"));
}

// --- all six titles

void ClubChallengeRow::describe(Fields<ClubChallengeRow>& f) {
    using C = ClubChallengeRow;
    f("rowTitle", &C::rowTitle), f("topPlayerName", &C::topPlayerName), f("topPlayerRole", &C::topPlayerRole);
    f("pointsField", &C::pointsField), f("dateField", &C::dateField), f("checkmark", &C::checkmark);
    f("challengeImage", &C::challengeImage), f("topPlayerProfilePic", &C::topPlayerProfilePic);
    f.method("onRowClicked", &C::onRowClicked);
}
// A row has three states. Without an owner, role, points and date are blank and the profile
// picture is hidden. A leader who has not completed the title gets points but no date, and the
// image is grey. A completed title gets the checkmark and a date instead of points, the date only
// once it is no longer in the future.
void ClubChallengeRow::SetData(GuildSeasonTitle title, int requiredPoints, const SeasonChallengeUser* owner,
                               GuildRole role) {
    const bool isComplete = owner && owner->isComplete;
    rowTitle->setText(titleDescription(title, requiredPoints));
    showTitlePicture(*challengeImage, title);
    challengeImage->setGreyed(!isComplete);
    checkmark->setActive(isComplete);
    topPlayerRole->setText(owner ? roleName(role) : "");
    pointsField->setText(owner && !isComplete ? wholePoints(owner->points) : "");
    dateField->setText(isComplete && owner->dateAchieved <= TimeUtil::now() ? shortDate(owner->dateAchieved) : "");
    topPlayerProfilePic->node().setActive(owner != nullptr);
    showPlayer(*topPlayerProfilePic, topPlayerName, owner ? owner->userId : "");
    if (!owner) topPlayerName->setText(translate("guilds", "season-challenge-un-owned"));
}

void GuildChallengeRowsWidget::setup(const SeasonChallengeUsers& users, const GuildSeasonConfig* config,
                                     const GuildInfo& club, const Action& action) {
    // Row and title share the index, so the number of rows must not exceed that of the titles.
    for (std::size_t i = 0; i < rows.size(); ++i) {
        const auto title = allGuildSeasonTitles[i];
        const auto* owner = users.get(title);
        const std::string holder = owner ? owner->userId : "";
        rows[i]->SetData(title, config ? config->getRequiredPointsForTitle(title) : -1, owner,
                         club.getGuildMemberRole(holder));
        // The values are copied into the function because it runs on a later click, when these
        // locals are gone. For a title without an owner the action receives an empty holder.
        rows[i]->action = [action, title, holder] { action(title, holder); };
    }
}

// --- one title

void ClubChallengeLeaderboardController::describe(Fields<ClubChallengeLeaderboardController>& f) {
    using C = ClubChallengeLeaderboardController;
    f.inherit<UIScreen>();
    f("title", &C::title), f("description", &C::description), f("timeRemaining", &C::timeRemaining);
    f("challengeIcon", &C::challengeIcon), f("clubMemberList", &C::clubMemberList);
}

void ClubChallengeLeaderboardController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                                   const ViewData& restoreState) {
    if (const auto* given = data.as<LoadData>()) loadData = *given;
    UIScreen::beginLoad(loadPromise, data, restoreState);
    // Leaving here also skips the ping subscription, so showTime, which reads the config without a
    // check, does not run without one.
    if (!loadData.guildInfo || !loadData.guildSeasonConfig) return;
    const GuildPointsCategory category = categoryOf(loadData.type);
    title->setText(translate("guilds", category == GuildPointsCategory::H2H          ? "challenge.h2h-title"
                                       : category == GuildPointsCategory::TOURNAMENT ? "challenge.tournament-title"
                                                                                     : "challenge.battle-title"));
    const int required = loadData.guildSeasonConfig->getRequiredPointsForTitle(loadData.type);
    // A title with required points is a milestone to reach; otherwise it goes to whoever has the
    // most.
    description->setText(
        required > 0 ? translate("guilds", "challenge.leaderboard.milestone", {{"value", std::to_string(required)}})
                     : translate("guilds", "challenge.leaderboard.most-points"));
    showTitlePicture(*challengeIcon, loadData.type);
    showTime();
    hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) { showTime(); });
    clubMemberList->setData(rows());
}

void ClubChallengeLeaderboardController::showTime() {
    const Instant end = loadData.guildSeasonConfig->seasonEnd, now = TimeUtil::now();
    timeRemaining->setText(end <= now
                               ? shortDate(end)
                               : translate("common", "timeRemaining-formatted",
                                           {{"timeRemaining", TimeUtilFormatter::timeRemainingFormat(end - now)}}));
}

ClubMemberList::Data ClubChallengeLeaderboardController::rows() const {
    const GuildInfo& club = *loadData.guildInfo;
    const auto* season = club.getGuildSeasonInstance(loadData.seasonId);
    const int required = loadData.guildSeasonConfig->getRequiredPointsForTitle(loadData.type);
    auto rows = rowsOfClub(club,
                           [&](const std::string& userId) {
                               const int points = season ? season->getTitlePointsForUser(userId, loadData.type) : 0;
                               // Points beyond the goal are cut off: with 500 required, 620 counts
                               // as 500. Without a goal they stay as they are.
                               return required > 0 ? std::clamp(points, 0, required) : points;
                           },
                           false, {});
    const auto holder =
        std::ranges::find_if(rows, [&](auto& row) { return row->memberInfo.userId == loadData.titleHolder; });
    if (holder == rows.end()) return rows;
    // Moves the holder to the top and keeps the others in order: A, B, H, C becomes H, A, B, C.
    // Ranks and stripes were set for the old order, so the loop below renumbers them from 1 and
    // stripes the second, fourth and so on. If the holder is not among the members, the rows stay
    // as rowsOfClub made them.
    std::rotate(rows.begin(), holder, holder + 1);
    for (int rank = 0; auto& row : rows) {
        row->showZebraStripe = rank % 2 == 1;
        row->rank = ++rank;
    }
    return rows;
}

}
