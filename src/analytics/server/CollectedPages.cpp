/*
 * Builds the HTML pages on which the makers of the game see what the collector has stored. Names
 * and values that clients have sent pass through asHtml before they enter a page. The helpers
 * return whole pieces, and those for the last start and for failures return nothing if there is
 * nothing to show, so pageOf can join them without asking. Rows, cells and list items have no end
 * tags, which HTML allows.
 */
#include <ranges>

#include "analytics/server/Collected.h"
#include "analytics/server/Journey.h"
#include "models/User.h"
#include "server/HtmlText.h"

namespace Game {

namespace {

// Properties that are no JSON object give no rows, and the sum appears only above zero.
std::string tableOf(const ProductProfile& profile) {
    std::string html = "<table>";
    if (const auto* properties = profile.properties.as<Json::Object>())
        for (auto& [name, value] : *properties)
            html += "<tr><td>" + asHtml(name) + "<td>" + asHtml(writeJson(value)) + "\n";
    if (profile.charged > 0) html += "<tr><td>charged<td>" + writeJson(Json(profile.charged)) + "\n";
    return html + "</table>";
}

std::string startTimesOf(ServerPlayer& player) {
    const auto& start = player.get<StartTimes>().results;
    if (start.results.empty()) return "";
    std::string html = "<h2>The last start</h2><p>" + asHtml(start.device) + ", " + asHtml(start.os) + "<table>";
    for (auto& step : start.results)
        html += "<tr><td>" + std::to_string(step.miliseconds) + " ms<td>" + asHtml(step.what) + "\n";
    return html + "</table>";
}

// The event's time counts seconds from Instant(). Its fraction is cut off, so 12.9 is shown as
// second 12.
std::string timeOf(const Json& event) { return toText(Instant() + seconds(std::floor(event["time"].asDouble()))); }

std::string failuresIn(const std::vector<Json>& journey) {
    std::string html;
    for (auto& event : journey | std::views::reverse)  // the latest first
        if (event["service"] == Json("failures"))
            html += "<li>" + timeOf(event) + " <b>" + asHtml(event["name"].asText()) + "</b> <small>" +
                    asHtml(writeJson(event["value"])) + "</small>\n";
    return html.empty() ? "" : "<h2>What has failed</h2><ul>" + html + "</ul>";
}

}

// Shows the id if the player is unknown or has no name yet. The id enters the address as it is,
// which is why it must be one that this server has made.
std::string linkToPlayer(GameServer& server, const std::string& playerId) {
    ServerPlayer* player = server.findPlayer(playerId);
    const std::string name = player ? player->get<User>().username : "";
    return "<a href=\"/collect/" + playerId + "\">" + asHtml(name.empty() ? playerId : name) + "</a>";
}

std::string pageOfLatelyHere(GameServer& server) {
    std::string html = pageBegins("Golf") +
                       "<ul><li><a href=/collect/steps>Steps</a>: how far newcomers come"
                       "<li><a href=/collect/reports>Reports</a>: what players find offensive</ul>"
                       "<h2>Who was here lately</h2><table>";
    for (auto& id : server.shared().get<LatelyHere>().ids) {
        ServerPlayer* player = server.findPlayer(id);
        // The list holds only ids, so one may have no player any more.
        if (!player) continue;
        const auto& when = player->get<User>().lastLoggedIn;
        html += "<tr><td>" + linkToPlayer(server, id) + "<td>" + asHtml(id) + "<td>" +
                (player->isConnected() ? "plays now"
                 : when                ? toText(*when)
                                       : "") +
                "\n";
    }
    return html + "</table>";
}

std::string pageOfSteps(GameServer& server) {
    std::string html = pageBegins("Steps") + "<ol>";
    for (auto& [people, step] : reachedSteps(server))
        html += "<li>" + std::to_string(people) + " " + asHtml(step) + "\n";
    return html + "</ol>";
}

// `person` may also be a device, since events from before a sign-in are kept under its identifier.
// Then no player is found, and the page has only the journey and the profiles.
std::string pageOf(GameServer& server, const std::string& person) {
    const auto journey = journeyOf(server, person);
    std::string name, lines, reports, lists;
    if (ServerPlayer* player = server.findPlayer(person)) {
        name = player->get<User>().username;
        // Whoever hears this fills the three strings, so it must come before the page is put
        // together.
        server.tell(server.callOf(*player), PlayerPageAsked{lines, reports, lists});
        // Puts the last start ahead of the lists that the others have added.
        lists.insert(0, startTimesOf(*player));
    }
    std::string html = pageBegins(asHtml(name.empty() ? person : name));
    if (!name.empty()) html += "<p>" + asHtml(person);
    html += lines + reports + failuresIn(journey) + lists;
    html += "<h2>All that is known</h2>" + tableOf(server.shared().get<ProductProfile>(person));
    // The platform's part is left out if it has no record of this person.
    if (const std::string platform = ProductProfile::onPlatform(person); server.shared().has<ProductProfile>(platform))
        html += "<h2>platform</h2>" + tableOf(server.shared().get<ProductProfile>(platform));
    html += "<ol>";
    for (auto& event : journey) {
        // An event that names no service is shown as one of the product analytics.
        const std::string service = event["service"].asText("product"), refused = event["refused"].asText();
        html += "<li><b>" + asHtml(event["name"].asText()) + "</b> " + timeOf(event) + " <i>" + asHtml(service) +
                "</i> " + (refused.empty() ? "" : "<mark>refused: " + asHtml(refused) + "</mark> ") + "<small>" +
                asHtml(writeJson(event["value"])) + "</small>\n";
    }
    return html + "</ol>";
}

}
