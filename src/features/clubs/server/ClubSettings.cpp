/*
 * Checks the settings wanted for a club, writes them into it, and keeps uploaded logos, which it
 * also serves as pictures. check() and checkName() only refuse, while apply() takes the values
 * over without these checks, so checking has to come first. An uploaded logo goes through
 * takeLogo(), which stores it as pending and leaves the shown logo alone.
 */
#include "features/clubs/server/ClubSettings.h"

#include "core/tasks/ZipUtils.h"
#include "core/text/PlayerText.h"
#include "engine/text/PlainText.h"
#include "features/social/server/SocialPage.h"
#include "server/GameDataPage.h"
#include "server/SentPictures.h"

namespace Game {

namespace {

constexpr std::string_view uploadedLogos = "/images/clubs/";
constexpr int longestDescription = 200, longestLocation = 20;  // units

struct UploadedLogo {
    std::string base64;
    static void describe(Fields<UploadedLogo>& f) { f("png", &UploadedLogo::base64); }
};

}

ClubSettings::ClubSettings(GameServer& server, Clubs& clubs) : server(server), clubs(clubs) {
    server.serve(std::string(uploadedLogos), [&server](const HttpRequest& request) {
        return answerWithPicture(server.shared().get<UploadedLogo>(nameOfPicture(request.url)).base64);
    });
}

void ClubSettings::checkName(const std::string& name, const std::string& ownClub) {
    if (const char* why = refusalOfName(name)) throw ClubRefusal(why);
    for (const StoredClub* club : clubs.all())
        if (club->id != ownClub && isSameWord(club->name, withoutBlanksAround(name)))
            throw ClubRefusal("GUILD_NAME_TAKEN");
}

void ClubSettings::check(const GuildSettings& wanted, const std::string& ownClub) {
    checkName(wanted.name, ownClub);
    // An uploaded picture goes before a stock one, so the stock id is not looked at when both are
    // given. With neither, the logo raises no objection.
    const bool hasOwnLogo = !wanted.logoBytes.empty(), hasStockLogo = !hasOwnLogo && !wanted.stockLogoId.empty();
    if (hasOwnLogo && !canBeShown(wanted.logoBytes)) throw ClubRefusal("INVALID_IMAGE");
    if (hasStockLogo && !gameDataOf(server).stockClubLogos.get(wanted.stockLogoId)) throw ClubRefusal("INVALID_IMAGE");
}

void ClubSettings::apply(StoredClub& club, const GuildSettings& wanted) {
    const auto& data = gameDataOf(server);
    club.name = withoutBlanksAround(wanted.name);
    club.description = oneLine(wanted.description, longestDescription);
    club.location = oneLine(wanted.location, longestLocation);
    club.joinMode = wanted.joinMode;
    // The inner max keeps the upper bound at 1 or more, as clamp needs a range that is not
    // reversed, even without any divisions.
    club.minimumDivisionId = std::clamp(wanted.minimumJoinDivisionId, 1, std::max(1, int(data.leagueDivisions.size())));
    const auto& logos = data.stockClubLogos;
    // A stock logo replaces the shown one at once and also discards an upload that is still
    // pending. The old paths must be removed before they are overwritten, or their pictures would
    // stay stored.
    if (const auto* stock = logos.get(wanted.stockLogoId); stock && wanted.logoBytes.empty()) {
        removeLogo(club.logo), removeLogo(std::exchange(club.pendingLogo, {}));
        club.logo = pathOf(*stock);
    }
    if (club.logo.empty() && !logos.empty()) club.logo = pathOf(logos.begin()->second);
}

bool ClubSettings::takeLogo(const std::string& clubId, const GuildSettings& wanted) {
    if (wanted.logoBytes.empty()) return false;
    StoredClub& club = clubs.change(clubId);
    removeLogo(club.pendingLogo);
    // The random number gives a new upload another path than the one before it.
    const std::string name = club.id + "-" + std::to_string(server.random.next());
    server.shared().change<UploadedLogo>(name).base64 = ZipUtils::encodeBytesToString(wanted.logoBytes);
    club.pendingLogo = std::string(uploadedLogos) + name + ".png";
    return true;
}
void ClubSettings::removeLogo(const std::string& path) {
    // Stock logos and empty paths lack this prefix and are left alone.
    if (path.starts_with(uploadedLogos)) server.shared().remove<UploadedLogo>(nameOfPicture(path));
}

}
