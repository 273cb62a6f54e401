/*
 * Keeps one stored club's records in step: its members, open requests, and the points and titles
 * of each season. A request lives both in a list and as a message on the board, and the two are
 * ended together. The season in progress has its own scores and firsts, one more season may lie in
 * other, and forgetting a player goes through both as well as the completed seasons.
 */
#include "features/clubs/server/Club.h"

namespace Game {

namespace {

constexpr std::string_view channelBegins = "chat-club-";
constexpr const char* gone = "gone";  // in place of a player whose account has ended

// These say whether the user was there.
template <class List>
bool removeUser(List& list, const std::string& userId) {
    return std::erase_if(list, [&](auto& each) { return each.userId == userId; }) > 0;
}

// Takes down the messages of this kind that name the user.
template <class Kind>
bool takeDown(StoredClub& club, std::string Kind::*who, const std::string& userId) {
    return std::erase_if(club.messages, [&](auto& message) {
        const auto* found = dynamic_cast<const Kind*>(message.get());
        return found && found->*who == userId;
    });
}
bool renameToGone(Map<std::string, StoredClub::Points>& scores, const std::string& userId) {
    const auto* scored = scores.get(userId);
    if (!scored) return false;
    // This is a copy because scored points into the entry erased next. Points are added to what is
    // there: two ended accounts with 30 and 12 in a category leave 42 under the one shared name.
    const StoredClub::Points points = *scored;
    scores.erase(userId);
    for (auto& [category, sum] : points) scores[gone][category] += sum;
    return true;
}

}

StoredClub::Member* StoredClub::member(const std::string& userId) {
    const auto found = std::ranges::find(members, userId, &Member::userId);
    return found == members.end() ? nullptr : &*found;
}
const StoredClub::Member* StoredClub::president() const {
    // Among equal roles max_element gives the first in the list, and null comes back for an empty
    // club.
    const auto highest = std::ranges::max_element(members, {}, &Member::role);
    return highest == members.end() ? nullptr : &*highest;
}
void StoredClub::choosePresident() {
    if (const Member* first = president()) member(first->userId)->role = GuildRole::PRESIDENT;
}
void StoredClub::plan(Plan::What what, Instant when, std::string userId, std::string text) {
    plans.push_back({what, when, std::move(userId), std::move(text)});
}

bool StoredClub::hasApplied(const std::string& userId) const {
    return std::ranges::count(applications, userId, &Request::userId) > 0;
}
bool StoredClub::endApplication(const std::string& userId) {
    takeDown(*this, &GuildApplicationMessage::applicantId, userId);
    return removeUser(applications, userId);
}
bool StoredClub::endInvitation(const std::string& userId) {
    takeDown(*this, &GuildInvitationMessage::invitedUserId, userId);
    return removeUser(invitations, userId);
}

void StoredClub::beginSeason(int number) {
    if (season == number) return;
    OtherSeason before{std::exchange(season, number), std::exchange(scores, {}), std::exchange(firsts, {})};
    if (other.season == number) {
        scores = std::move(other.scores), firsts = std::move(other.firsts);
        other = {};
    }
    // Going from season 7 to 8 puts 7 aside; if the clock falls back to 7, its points return and
    // those of 8 wait here. Of two candidates the later season stays, and one without scores is
    // not kept.
    if (before.season > other.season && !before.scores.empty()) other = std::move(before);
}

bool StoredClub::forget(const std::string& userId) {
    const auto isTheirs = [&](auto& title) { return title.second.userId == userId; };
    std::size_t found = firsts.eraseIf(isTheirs) + std::erase(kickedMembers, userId);
    found += other.firsts.eraseIf(isTheirs);
    for (auto* its : {&scores, &other.scores})
        for (auto& window : *its) found += renameToGone(window, userId);
    for (auto& [id, completed] : completedSeasons) {
        for (auto& [stage, windows] : completed.seasonScores)
            for (auto& window : windows) found += renameToGone(window.userScores, userId);
        found += completed.titles.eraseIf(isTheirs);
    }
    // Joined with + so that each call runs; || would stop at the first success and leave the rest
    // in place.
    found += endApplication(userId) + endInvitation(userId) + takeDown(*this, &GuildMessage::senderId, userId);
    found += removeUser(formerMembers, userId) + removeUser(plans, userId);
    return found > 0;
}

std::string clubOfChannel(const std::string& channelId) {
    // Only "chat-" is cut off, since "club-" is part of the id: "chat-club-7" gives "club-7".
    return channelId.starts_with(channelBegins) ? channelId.substr(std::string_view("chat-").size()) : "";
}

std::string pathOf(const StockClubLogo& logo) { return "/images/STOCK_LOGO_" + logo.baseUrl + ".png"; }

}
