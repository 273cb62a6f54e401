/*
 * Fills the help screen with expandable topics and writes the mails to the support team.
 * beginLoad() picks the list of topics by the wanted HelpType, makes a row for each, and hides
 * what the game data has no address for. The version text comes later from its own request, so the
 * screen doesn't wait for it. Both the screen and its rows send help requests through
 * RuvuServiceApi, whose letters are "mailto:" links built from the cached game data and the
 * player's id.
 */
#include "menu/HelpScreenController.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "engine/device/Device.h"
#include "features/news/WebPages.h"
#include "menu/SettingsScreenController.h"
#include "models/GameDataServiceApi.h"
#include "net/services/BuildVersionsService.h"
#include "ui/localization/LocManager.h"

namespace Game {

static const ComponentClass<HelpScreenController> helpScreenClass("HelpScreenController");
static const ComponentClass<HelpRowItem> helpRowClass("HelpRowItem");

// This topic is about writing to the team. Its row is left out when there is no mail address, and
// it alone shows the contact button.
static constexpr const char* contactHelpId = "Help14";

// --- letters

static constexpr const char* helpRequest =
    "?subject=*[Erase%20this%20message%20and%20state%20your%20issue%20here]*&body=Describe%20Your%20Problem:%0A%0A"
    "Please%20do%20not%20forget%20to%20type%20in%20your%20subject%20above%20otherwise%20it%20will%20take%20us%20longer"
    "%20to%20analyze.%0A%0A%0A%0AuserId:%20";

// Works without a user service or a signed-in player too: the letter then says "no_player_found"
// in place of an id.
static std::string playerId() {
    const auto* users = serviceIfAny<UserServiceApi>();
    const auto id = users ? users->getUserId() : std::nullopt;
    return id.value_or("no_player_found");
}

// Empty while no game data is cached, and also when the data has no "supportMail". hasAddress()
// relies on this.
static std::string address() {
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    return gameData ? gameData->getSetting("supportMail").value_or("") : "";
}
static std::string letter() { return "mailto:" + address(); }

bool RuvuService::hasAddress() const { return !address().empty(); }
// The id has to come last, because helpRequest ends with the blank line "userId: " that it
// completes. The request is already encoded, so it is appended as it is.
void RuvuService::sendHelpRequest() { engine::Device::current().openLink(letter() + helpRequest + playerId()); }

// Only encodes blanks, because these texts contain neither "&" nor "#".
void RuvuService::sendAccountDeletionRequest(const std::string& emailAddress) {
    // The id and the mail address go into the translated text before the encoding below, so that
    // blanks in them are encoded as well.
    const std::string text =
        translate("auth", "delete-account.email.body", {{"userId", playerId()}, {"emailAddress", emailAddress}});
    std::string link;
    // Goes through the whole link sign by sign: "a b" becomes "a%20b".
    for (char sign : letter() + "?subject=" + translate("auth", "delete-account.email.subject") + "&body=" + text)
        sign == ' ' ? link += "%20" : link += sign;
    engine::Device::current().openLink(link);
}

// --- the screen

void HelpScreenController::describe(Fields<HelpScreenController>& f) {
    using H = HelpScreenController;
    f.inherit<UIScreen>();
    f("helpIds", &H::helpIds), f("modeHelpIds", &H::modeHelpIds), f("liveHelpIds", &H::liveHelpIds);
    f("letterCard", &H::letterCard), f("siteRow", &H::siteRow);
    f("helpRow", &H::helpRow), f("helpContent", &H::helpContent), f("supportInfoField", &H::supportInfoField);
    f.method("getHelp", &H::getHelp), f.method("goToSite", &H::goToSite);
    f.method("goToPrivacy", &H::goToPrivacy), f.method("goToTerms", &H::goToTerms);
}

// Rows are made once. Whether the letter card and the site row are visible is decided again on
// each load, since the cached game data may have changed by then.
void HelpScreenController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                     const ViewData& restoreState) {
    // Without load data the screen shows the generic topics.
    const auto* wanted = data.as<LoadData>();
    const HelpType type = wanted ? wanted->helpType : HelpType::GENERIC;
    const bool hasMail = getService<RuvuServiceApi>().hasAddress();
    if (helpContent->children().empty())  // else the screen comes back
        for (auto& id : type == HelpType::MODE ? modeHelpIds : type == HelpType::LIVE ? liveHelpIds : helpIds)
            if (id != contactHelpId || hasMail) createHelpRow(id);
    letterCard->setActive(hasMail);
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    // The row depends on the same setting that goToSite() opens, so it is hidden when there is no
    // page to open.
    siteRow->setActive(gameData && gameData->getSetting("siteURL"));
    fetchBuildInfo();
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

// The title and the body must exist as texts, while the subtitle may be missing. It is then empty,
// and the row hides its label.
void HelpScreenController::createHelpRow(const std::string& helpId) {
    helpRow.instantiate(helpContent.get())
        .get<HelpRowItem>()
        ->setData(translate("help", helpId), textOr("help", helpId + "-subtitle", ""),
                  translate("help", helpId + "-body"), helpId == contactHelpId);
}

// Information for the support team, which reads it in English.
void HelpScreenController::fetchBuildInfo() {
    getService<BuildVersionsServiceApi>()
        .getBuildVersions()
        .then(this,
              [this](const BuildVersions& all) {
                  // The id is read when the versions arrive, not when the screen opens. Without a
                  // player it stays empty here, unlike in the letters.
                  const std::string id = getService<UserServiceApi>().getUserId().value_or("");
                  supportInfoField->setText(
                      "USER ID: " + id + "\n\n" +  //
                      "Client Version : " + all.clientMajorVersion + "." + all.clientMinorVersion + "." +
                      all.clientBuildNumber + "\nClient GitHash : " + all.clientGitHash + "\n\n" +  //
                      "Server Version : " + all.serverMajorVersion + "." + all.serverMinorVersion + "." +
                      all.serverBuildNumber + "\nServer GitHash : " + all.serverGitHash + "\n");
              })
        .ifPossible();
}

void HelpScreenController::getHelp() { getService<RuvuServiceApi>().sendHelpRequest(); }
void HelpScreenController::goToPrivacy() { SettingsScreenController::goToPrivacy(); }
void HelpScreenController::goToTerms() { SettingsScreenController::goToTerms(); }

void HelpScreenController::goToSite() { openPageOfSetting("siteURL"); }

void HelpRowItem::describe(Fields<HelpRowItem>& f) {
    f("titleField", &HelpRowItem::titleField), f("subtitleField", &HelpRowItem::subtitleField);
    // A row blueprint may come without this button, so setData() checks for it before use.
    f("bodyField", &HelpRowItem::bodyField), f.optional("contactUsButton", &HelpRowItem::contactUsButton);
    f.method("goToContactUs", &HelpRowItem::goToContactUs);
}

void HelpRowItem::setData(const std::string& title, const std::string& subtitle, const std::string& body,
                          bool showContactUs) {
    titleField->setText(title);
    subtitleField->setText(subtitle);
    // Switches off the whole node, not just the text, so that an empty subtitle doesn't remain as
    // an active element.
    subtitleField->node().setActive(!subtitle.empty());
    bodyField->setText(body);
    if (contactUsButton) contactUsButton->setActive(showContactUs);
}

void HelpRowItem::goToContactUs() { getService<RuvuServiceApi>().sendHelpRequest(); }

}
