#include "features/clubs/server/Club.h"

namespace Game {

static constexpr std::string_view channelBegins = "chat-club-";

StoredClub::Member* StoredClub::member(const std::string& userId) {
    const auto found = std::ranges::find(members, userId, &Member::userId);
    return found == members.end() ? nullptr : &*found;
}
const StoredClub::Member* StoredClub::president() const {
    const auto highest = std::ranges::max_element(members, {}, &Member::role);
    return highest == members.end() ? nullptr : &*highest;
}
void StoredClub::plan(Plan::What what, Instant when, std::string userId, std::string text) {
    plans.push_back({what, when, std::move(userId), std::move(text)});
}

std::string clubOfChannel(const std::string& channelId) {
    return channelId.starts_with(channelBegins) ? channelId.substr(std::string_view("chat-").size()) : "";
}

void StoredClub::Member::describe(Fields<Member>& f) {
    f("userId", &Member::userId), f("role", &Member::role), f("since", &Member::since);
}
void StoredClub::Request::describe(Fields<Request>& f) {
    f("userId", &Request::userId), f("byUserId", &Request::byUserId);
    f("expiresAt", &Request::expiresAt);
}
void StoredClub::Plan::describe(Fields<Plan>& f) {
    f("what", &Plan::what), f("when", &Plan::when), f("userId", &Plan::userId), f("text", &Plan::text);
}
void StoredClub::describe(Fields<StoredClub>& f) {
    f("id", &StoredClub::id), f("name", &StoredClub::name), f("description", &StoredClub::description),
        f("location", &StoredClub::location);
    f("language", &StoredClub::language), f("logo", &StoredClub::logo), f("pendingLogo", &StoredClub::pendingLogo);
    f("joinMode", &StoredClub::joinMode), f("minimumDivisionId", &StoredClub::minimumDivisionId);
    f("founded", &StoredClub::founded), f("lastActivity", &StoredClub::lastActivity),
        f("members", &StoredClub::members);
    f("formerMembers", &StoredClub::formerMembers), f("kickedMembers", &StoredClub::kickedMembers);
    f("applications", &StoredClub::applications), f("invitations", &StoredClub::invitations),
        f("messages", &StoredClub::messages);
    f("lastMessage", &StoredClub::lastMessage), f("season", &StoredClub::season), f("scores", &StoredClub::scores);
    f("firsts", &StoredClub::firsts), f("completedSeasons", &StoredClub::completedSeasons),
        f("plans", &StoredClub::plans);
    f("arrivals", &StoredClub::arrivals), f("said", &StoredClub::said);
}

}
