/*
 * Answers what clients ask about golfers, for players and residents alike, and lets players change
 * their own name and picture. golferOf turns an id into one or the other. socialInfoOf and
 * summaryOf start from what that golfer's own data gives, then tell the server's listeners, and
 * summaryOf adds the badges last because they depend on the finished summary. Uploaded pictures
 * are kept in the state of their player, under a name that starts with the player's id, so that a
 * web request can find the owner from the path alone.
 */
#include "features/social/server/SocialPage.h"

#include "account/PlayerName.h"
#include "account/UserCommands.h"
#include "account/server/AccountPage.h"
#include "core/tasks/ZipUtils.h"
#include "core/text/PlayerText.h"
#include "engine/text/PlainText.h"
#include "features/social/service/SocialUserCommands.h"
#include "features/tournaments/Challenge.h"
#include "server/CommandAsked.h"
#include "server/GameDataPage.h"
#include "server/SentPictures.h"

namespace Game {

namespace {

constexpr const char* starsFrame = "battleFeatured.1";
// Does three jobs that must agree: it starts the stored path of an upload, it is the address under
// which uploads are served, and it tells uploads from stock pictures when one is to be removed.
constexpr std::string_view uploadedPictures = "/images/players/";

// Just enough words to show what the game does when a name is refused. Some stand in good names, such as Marseille,
// Yoshitaka and Scunthorpe, and so count only from where a word of the name begins to where one ends.
constexpr struct {
    // Has to be in lower case and without blanks, hyphens or digits, since it is searched for in
    // letters that have been reduced in the same way.
    std::string_view text;
    bool isPartOfNames = false;
} profaneWords[] = {{"arsch", true}, {"arse", true}, {"bastard", true}, {"bitch", true}, {"cunt", true},
                    {"fick", true},  {"hure", true}, {"nazi", true},    {"shit", true},  {"arschloch"},
                    {"arsehole"},    {"bullshit"},   {"fuck"},          {"hurensohn"},   {"scheiß"},
                    {"scheiss"},     {"wichs"},      {"ちんこ"},        {"くそ"}};

// Searches the name without its separators, so that "sh-it" is found as well, and uses the word
// borders to spare harmless names. In "Marseille", "arse" runs from 1 to 5 but the borders are 0
// and 9, so it passes.
bool isProfane(const std::string& name) {
    std::string letters;
    std::set<std::size_t> borders;  // of the words: "Ann-Lee", "AnnLee" and "Ann4Lee" have two
    char before = 0;
    const auto isCapital = [](char c) { return c >= 'A' && c <= 'Z'; };
    for (char c : name) {
        const bool isBetween = c == ' ' || c == '_' || c == '-' || c == '\'' || (c >= '0' && c <= '9');
        // Borders are offsets into `letters`, not into the name. "Ann-Lee" gives "annlee" with 3
        // from the hyphen and 3 again from the capital, which the set keeps once. In a run of
        // capitals only the first begins a word.
        if (isBetween || (isCapital(c) && !isCapital(before))) borders.insert(letters.size());
        if (!isBetween) letters += inLowerCase(c);
        before = c;
    }
    // The end has to be among the borders: it guarantees that upper_bound below finds one for
    // every match.
    borders.insert({0, letters.size()});
    for (auto& [text, isPartOfNames] : profaneWords)
        for (auto at = letters.find(text); at != letters.npos; at = letters.find(text, at + 1)) {
            // A rejected match doesn't end the search. In "Marseille Arse" the one at 1 passes,
            // and the one from 9 to 13 is still caught.
            const std::size_t end = at + text.size();
            if (borders.contains(at) && borders.contains(end)) return true;
            // The next border after the start must not come before the end. "Wolf Uckermann" has
            // "fuck" from 3 to 7, but a border at 4, so it is allowed.
            if (!isPartOfNames && *borders.upper_bound(at) >= end) return true;  // within one word
        }
    return false;
}

struct UploadedPicture {
    std::string base64;
    static void describe(Fields<UploadedPicture>& f) { f("png", &UploadedPicture::base64); }
};

// Needs a player who has a User, which golferOf ensures. Parts of the User that are missing leave
// their fields at the defaults. The highest division and the battle wins are not filled in here.
UserSummary careerOf(ServerPlayer& player) {
    const User& user = player.get<User>();
    UserSummary summary;
    summary.dateJoined = user.dateJoined;
    if (user.h2hUserData) {
        summary.tourEntries = user.h2hUserData->entries;
        summary.h2hGamesWon = user.h2hUserData->getTotalWins();
        summary.h2hGamePlayed = summary.h2hGamesWon + user.h2hUserData->getTotalLosses();
    }
    if (user.inventory)
        for (auto& [id, ball] : user.inventory->balls) summary.ballCollection.ballsAcquired[id] = ball->quantity;
    // Without client settings, the player counts as not allowing invitations.
    summary.allowGuildInvitations = user.clientSettings && user.clientSettings->allowGuildInvitations;
    // A player's gems and tickets are nobody else's business.
    if (user.globalProgress) summary.globalProgress = GlobalProgress{.virtualCoins = user.globalProgress->virtualCoins};
    return summary;
}

// Adds the badges that follow from all that the pages have told about a golfer.
void addBadges(GameServer& server, UserSummary& summary) {
    using enum AchievementBadgeType;
    const auto earned = [&summary](bool isEarned, AchievementBadgeType badge) {
        if (isEarned) summary.achievementBadges.push_back(badge);
    };
    // Leap days are not counted, so the badge for three years comes after 1095 days.
    constexpr auto year = std::chrono::hours(24) * 365;
    // A golfer without a joining date gets an age of zero, and so none of the badges for years.
    const auto age = summary.dateJoined ? server.now() - *summary.dateJoined : Duration();
    earned(age >= year, playedgamefor1year), earned(age >= 2 * year, playedgamefor2years);
    earned(age >= 3 * year, playedgamefor3years);
    earned(summary.h2hGamesWon >= 500, _500H2HWins), earned(summary.h2hGamesWon >= 1000, _1000H2HWins);
    earned(summary.h2hGamesWon >= 2000, _2000H2HWins);
    earned(summary.battleWins > 0, battleRoyale1stplacewin);
    // Badges add up: a higher division also earns those below it. This relies on the order of the
    // values in DivisionType.
    for (auto& division : gameDataOf(server).leagueDivisions) {
        if (division.id != summary.maxDivisionReached) continue;
        earned(division.divisionType >= DivisionType::Veteran, reachedVeteranDivision);
        earned(division.divisionType >= DivisionType::Pro, reachedProDivision);
        earned(division.divisionType >= DivisionType::TourPro, reachedTourProDivision);
    }
    int highest = 0;
    // A tour that has been entered but has no finished match doesn't count as reached.
    for (auto& [tour, entry] : summary.tourEntries)
        if (entry.wins + entry.losses > 0) highest = std::max(highest, tour);
    // Counts on from reachedTour4, so the badges for tours 4 to 12 must have consecutive values.
    // With 6 as the highest tour, those at offsets 0, 1 and 2 are earned.
    for (int tour = 4; tour <= 12; ++tour) earned(highest >= tour, AchievementBadgeType(int(reachedTour4) + tour - 4));
}

// At most one of the two pointers is set. Both are null for an unknown id and for a player who has
// no User yet, and callers must check for that before they use either.
GolferShown golferOf(GameServer& server, const std::string& id) {
    if (const Resident* resident = findResident(server, id)) return {.resident = resident};
    ServerPlayer* player = server.findPlayer(id);
    return {.player = player && player->has<User>() ? player : nullptr};
}

// Names, pictures and summaries, the player's own and those of the others.
class SocialPage : public ServerPage {
public:
    explicit SocialPage(GameServer& gameServer) : server(gameServer) {
        (void)allResidents(server);  // mistakes in their names and faces are told now
        server.on<GetCurrentSocialUserInfoCommand>([](ServerCall& call, const Empty&) {
            return GetCurrentSocialUserInfoCommand::Result{socialInfoOf(call, call.player.id), identityOf(call)};
        });
        // Ids that belong to nobody are left out of the result instead of failing the whole
        // request.
        server.on<GetSocialUserInfoCommand>([](ServerCall& call, const GetSocialUserInfoCommand::Params& params) {
            GetSocialUserInfoCommand::Result result;
            for (auto& id : once(params.userIds))
                if (auto info = socialInfoOf(call, id)) result.socialUsers[id] = *info;
            return result;
        });
        server.on<UserSummaryCommand>([](ServerCall& call, const UserSummaryCommand::Params& params) {
            UserSummaryCommand::Result result;
            for (auto& id : once(params.userIds))
                if (auto summary = summaryOf(call, id)) result.userSummaries[id] = *summary;
            return result;
        });
        server.on<UpdateUserNameCommand>([](ServerCall& call, const UpdateUserNameCommand::Params& params) {
            if (const char* refusal = refusalOfName(params.name)) return refused(refusal);
            // Stored without the blanks around it, which is also how refusalOfName has measured
            // its length.
            call.player.change<User>().username = withoutBlanksAround(params.name);
            return updated(call);
        });
        server.on<UpdateUserProfileImageCommand>(
            [this](ServerCall& call, const UpdateUserProfileImageCommand::Params& params) {
                return changePicture(call, params);
            });
        server.on<GetFriendUserIdsCommand>([this](ServerCall&, const GetFriendUserIdsCommand::Params& params) {
            GetFriendUserIdsCommand::Result result;
            for (auto& id : once(params.friendNetworkUserIds)) {
                auto& login = server.shared().get<NetworkLogin>(loginName(params.snid, id));
                // An empty playerId means that no player belongs to this login, so the friend is
                // left out.
                if (!login.playerId.empty()) result.friendUserIds[id] = login.playerId;
            }
            return result;
        });
        server.when(PlayerMoment::Gone,
                    [this](ServerPlayer& player) { removeUploaded(player.get<User>().profilePicURL); });
        server.serve(std::string(uploadedPictures), [this](const HttpRequest& request) {
            const std::string name = nameOfPicture(request.url);
            return answerWithPicture(placeOf(name).get<UploadedPicture>(name).base64);
        });
    }

private:
    using Result = UpdateUserNameCommand::Result;

    // The sign-in as the client has named it. The client recognises itself by this.
    static NetworkIdentity identityOf(const ServerCall& call) {
        // A missing or unknown network falls back to the default SNID, and a missing user to an
        // empty id.
        const std::string *network = call.client.find("network-id"), *user = call.client.find("network-user-id");
        return {network ? enumValue<SNID>(*network).value_or(SNID()) : SNID(), user ? *user : ""};
    }
    static Result refused(const char* code) { return {.exception = ServiceException{"", code, "social"}}; }
    static Result updated(ServerCall& call) {
        return {.updatedSocialInfo = socialInfoOf(call, call.player.id), .networkIdentity = identityOf(call)};
    }

    // Uploaded bytes win over a stock picture when both are sent; with neither, the path stays
    // empty and the picture is cleared. Both refusals return before anything has changed, so the
    // old picture survives them.
    Result changePicture(ServerCall& call, const UpdateUserProfileImageCommand::Params& params) {
        std::string path;
        if (params.pngBytes) {
            if (!canBeShown(*params.pngBytes)) return refused("INVALID_IMAGE");
            // placeOf cuts the name at its last hyphen to get the player's id back, so keep this
            // form. The number gives each upload a name of its own, which lets the new picture be
            // stored before the old one is removed.
            const std::string name = call.player.id + "-" + std::to_string(server.random.next());
            call.player.change<UploadedPicture>(name).base64 = ZipUtils::encodeBytesToString(*params.pngBytes);
            path = std::string(uploadedPictures) + name + ".png";
        } else if (params.stockImage) {
            auto* stock = gameDataOf(server).stockUserLogos.get(*params.stockImage);
            if (!stock) return refused("INVALID_IMAGE");
            path = "/images/STOCK_USER_" + stock->baseUrl + ".png";
        }
        // Has to come before the new path is set, because the old path is the only record of which
        // upload to remove.
        removeUploaded(call.player.get<User>().profilePicURL);
        call.player.change<User>().profilePicURL = path;
        return updated(call);
    }

    void removeUploaded(const std::string& picture) {
        // Stock pictures and an empty path have nothing stored for them.
        if (!picture.starts_with(uploadedPictures)) return;
        const std::string name = nameOfPicture(picture);
        placeOf(name).remove<UploadedPicture>(name);
    }

    // Pictures lie with their players, and so leave the memory with them. Older ones lie with what all share.
    ServerState& placeOf(const std::string& picture) {
        // The last hyphen counts, so an id may contain hyphens itself: "a-b-17" belongs to player
        // "a-b".
        ServerPlayer* player = server.findPlayer(picture.substr(0, picture.rfind('-')));
        return player && player->has<UploadedPicture>(picture) ? *player : server.shared();
    }

    GameServer& server;
};
const ServerPageClass<SocialPage> socialPage;

}

// Returns the code of the first rule that the name breaks, or null when it may be used. Length is
// measured without the blanks around the name, while the later checks see the name as it was sent.
const char* refusalOfName(const std::string& name) {
    const int length = lengthOf(withoutBlanksAround(name));
    if (length < PlayerName::shortest) return "INVALID_MIN_SIZE_NOT_REACHED";
    if (length > PlayerName::longest) return "INVALID_MAX_SIZE_EXCEEDED";
    if (!PlayerName::hasOnlyAllowedCharacters(name)) return "INVALID_CHARACTERS";
    return isProfane(name) ? "INVALID_PROFANE" : nullptr;
}

std::optional<UserSummary> summaryOf(ServerCall& call, const std::string& id) {
    const GolferShown golfer = golferOf(call.server, id);
    if (!golfer.player && !golfer.resident) return std::nullopt;
    UserSummary summary =
        golfer.resident ? golfer.resident->summary(call.server, call.server.now()) : careerOf(*golfer.player);
    summary.userId = id;
    // Listeners get the summary after the golfer's own data is in it, and before addBadges reads
    // it.
    call.server.tell(call, SummaryAsked{golfer, summary});
    addBadges(call.server, summary);
    return summary;
}

// Gives nothing for an id that belongs to neither a resident nor a player. Only residents can be
// shown as celebrities here, and only players get a guild, which is empty when they have none.
std::optional<SocialUserInfo> socialInfoOf(ServerCall& call, const std::string& id) {
    const GolferShown golfer = golferOf(call.server, id);
    if (!golfer.player && !golfer.resident) return std::nullopt;
    SocialUserInfo info;
    if (golfer.resident) {
        info.name = golfer.resident->name;
        info.imageUrl = pictureAddress(call, golfer.resident->picture);
        info.celebrity = isStar(call.server, *golfer.resident);
        if (info.celebrity) info.frameId = starsFrame;
    } else {
        const User& user = golfer.player->get<User>();
        info.name = user.username;
        info.imageUrl = pictureAddress(call, user.profilePicURL);
        info.guildId = user.guildUserData ? user.guildUserData->activeGuild : "";
    }
    call.server.tell(call, SocialInfoAsked{golfer, info});
    return info;
}

// Nothing needs to be stored for this: the resident's chance for "star" is the same at every call.
// Residents featured in a challenge's tournament are stars whatever that chance says.
bool isStar(GameServer& server, const Resident& resident) {
    constexpr int oneIn = 40;  // so that each division has some
    return resident.chance("star").between(0, oneIn) == 0 ||
           std::ranges::any_of(gameDataOf(server).challenges, [&](auto& each) {
               return each.second->challengeTournament.featuredUserResults.contains(resident.id);
           });
}

}
