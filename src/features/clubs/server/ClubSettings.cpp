#include "features/clubs/server/ClubSettings.h"

#include "core/tasks/ZipUtils.h"
#include "core/text/PlayerText.h"
#include "engine/text/PlainText.h"
#include "features/social/server/SocialPage.h"
#include "server/GameDataPage.h"
#include "server/MessageSizes.h"

namespace Game {

namespace {

constexpr std::string_view pngBeginning = "\x89PNG\r\n\x1a\n", uploadedLogos = "/images/clubs/";
constexpr int longestDescription = 200, longestLocation = 20;  // units

struct UploadedLogo {
    std::string base64;
    static void describe(Fields<UploadedLogo>& f) { f("png", &UploadedLogo::base64); }
};

}

ClubSettings::ClubSettings(GameServer& server, Clubs& clubs) : server(server), clubs(clubs) {
    server.serve(std::string(uploadedLogos), [&server](const HttpRequest& request) {
        std::string name = request.url.substr(uploadedLogos.size());
        name = name.substr(0, name.find('.'));
        auto& logo = server.shared().get<UploadedLogo>(name).base64;
        if (logo.empty()) return HttpResponse{.status = 404};
        return HttpResponse{
            .status = 200, .headers = {{"Content-Type", "image/png"}}, .body = ZipUtils::decodeStringToBytes(logo)};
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
    if (!wanted.logoBytes.empty() &&
        (wanted.logoBytes.size() > largestPicture || !wanted.logoBytes.starts_with(pngBeginning)))
        throw ClubRefusal("INVALID_IMAGE");
    if (wanted.logoBytes.empty() && !wanted.stockLogoId.empty() &&
        !gameDataOf(server).stockClubLogos.get(wanted.stockLogoId))
        throw ClubRefusal("INVALID_IMAGE");
}

void ClubSettings::apply(StoredClub& club, const GuildSettings& wanted) {
    const auto& data = gameDataOf(server);
    club.name = withoutBlanksAround(wanted.name);
    club.description = oneLine(wanted.description, longestDescription);
    club.location = oneLine(wanted.location, longestLocation);
    club.joinMode = wanted.joinMode;
    club.minimumDivisionId = std::clamp(wanted.minimumJoinDivisionId, 1, std::max(1, int(data.leagueDivisions.size())));
    if (const auto* stock = data.stockClubLogos.get(wanted.stockLogoId); stock && wanted.logoBytes.empty()) {
        removeLogo(club.logo), removeLogo(std::exchange(club.pendingLogo, {}));
        club.logo = "/images/STOCK_LOGO_" + stock->baseUrl + ".png";
    }
}

bool ClubSettings::takeLogo(const std::string& clubId, const GuildSettings& wanted) {
    if (wanted.logoBytes.empty()) return false;
    StoredClub& club = clubs.change(clubId);
    removeLogo(club.pendingLogo);
    const std::string name = club.id + "-" + std::to_string(server.random.next());
    server.shared().change<UploadedLogo>(name).base64 = ZipUtils::encodeBytesToString(wanted.logoBytes);
    club.pendingLogo = std::string(uploadedLogos) + name + ".png";
    return true;
}
void ClubSettings::removeLogo(const std::string& path) {
    if (!path.starts_with(uploadedLogos)) return;
    const std::string name = path.substr(uploadedLogos.size());
    server.shared().remove<UploadedLogo>(name.substr(0, name.find('.')));
}

}
