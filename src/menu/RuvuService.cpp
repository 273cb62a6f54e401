/*
 * Puts together mailto links and has the device open them. The address is read from the cached
 * game data each time, so it is empty until that data is there and has the setting. The send
 * methods do not check this themselves; `hasAddress` answers it beforehand.
 */
#include "menu/RuvuService.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "engine/device/Device.h"
#include "models/GameDataServiceApi.h"

namespace Game {

// Already encoded for a link: %20 is a blank, %0A a line break. It ends with the label of the user
// id, so the id has to be appended directly after it.
static constexpr const char* helpRequest =
    "?subject=*[Erase%20this%20message%20and%20state%20your%20issue%20here]*&body=Describe%20Your%20Problem:%0A%0A"
    "Please%20do%20not%20forget%20to%20type%20in%20your%20subject%20above%20otherwise%20it%20will%20take%20us%20longer"
    "%20to%20analyze.%0A%0A%0A%0AuserId:%20";

// Works without a user service and without an id, so that a player who is not logged in can still
// write.
static std::string playerId() {
    const auto* users = serviceIfAny<UserServiceApi>();
    const auto id = users ? users->getUserId() : std::nullopt;
    return id.value_or("no_player_found");
}

static std::string address() {
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    return gameData ? gameData->getSetting("supportMail").value_or("") : "";
}
static std::string letter() { return "mailto:" + address(); }

bool RuvuService::hasAddress() const { return !address().empty(); }
void RuvuService::sendHelpRequest() { engine::Device::current().openLink(letter() + helpRequest + playerId()); }

// Only encodes blanks, because these texts contain neither "&" nor "#".
void RuvuService::sendAccountDeletionRequest(const std::string& emailAddress) {
    const std::string text =
        translate("auth", "delete-account.email.body", {{"userId", playerId()}, {"emailAddress", emailAddress}});
    std::string link;
    // The whole link passes through here, address included: "Delete me" becomes "Delete%20me".
    for (char sign : letter() + "?subject=" + translate("auth", "delete-account.email.subject") + "&body=" + text)
        sign == ' ' ? link += "%20" : link += sign;
    engine::Device::current().openLink(link);
}

}
