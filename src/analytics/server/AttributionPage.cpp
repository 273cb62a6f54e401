/*
 * Remembers the latest click on a game link and gives it to the next device that begins a new run
 * of the game. There is one click for the whole server, not one for each visitor, so a later click
 * replaces it and the first device to ask uses it up. Both start addresses share start(), which
 * checks the request, and meet(), which changes the stored device. They differ in the key they
 * expect and in the form of their answer.
 */
#include "analytics/Collector.h"
#include "analytics/server/Collected.h"
#include "server/HtmlText.h"

namespace Game {

namespace {

// A click from 10:00 still counts at 10:00 on the next day, but not later.
constexpr Duration clickCounts = 24h;
constexpr std::size_t mostInstalled = 10'000;                  // devices: any client may invent some
constexpr std::size_t longestName = 100, longestLink = 1'000;  // bytes

// The latest click on a game link, until a player comes from it.
struct CampaignClick {
    std::string campaign, link;
    Instant time{};
    static void describe(Fields<CampaignClick>& f) {
        f("campaign", &CampaignClick::campaign), f("link", &CampaignClick::link), f("time", &CampaignClick::time);
    }
};
struct InstalledDevice {    // stored by the device's identifier
    std::string campaign;   // campaign of its first start; empty: none
    std::string link, run;  // the last link that led here, and the run of the game that gets it
    bool isFirstRun = true;
    static void describe(Fields<InstalledDevice>& f) {
        f("campaign", &InstalledDevice::campaign), f("link", &InstalledDevice::link), f("run", &InstalledDevice::run);
        f("isFirstRun", &InstalledDevice::isFirstRun);
    }
};

// Finds out which links bring players. For example, /go/spring/store/balls?rid=ada belongs to the campaign "spring" and
// was sent by Ada. Anybody who clicks it and then starts the game comes to the balls in the store.
class AttributionPage : public ServerPage {
public:
    explicit AttributionPage(GameServer& gameServer) : server(gameServer) {
        // Told when an account ends, so that what is stored here about its devices goes as well.
        server.hear<DeviceForgotten>(
            [this](ServerCall&, const DeviceForgotten& forgotten) { forget(forgotten.device); });
        server.serve("/go/", [this](const HttpRequest& request) {
            // A picture on somebody's page would be a click that nobody has made.
            const std::string opensAs = headerOf(request, "Sec-Fetch-Dest");  // older browsers don't tell
            if (!opensAs.empty() && opensAs != "document") return HttpResponse{.status = 403};
            return click(request.url.substr(std::string_view("/go/").size()));
        });
        server.serve("/collect/installs/start", [this](const HttpRequest& request) {
            return start(request, CollectorKeys().installs, [](const std::string& device, const InstalledDevice& from) {
                Json answer = Json::object({{"adid", device}});
                if (from.campaign.empty()) return answer;
                answer["trackerName"] = "link::" + from.campaign, answer["network"] = "link";
                answer["campaign"] = from.campaign, answer["clickLabel"] = from.campaign;
                // The link of a first run is told here, and that of a later run by the campaigns'
                // answer below. So the game gets a link from one of the two services, not from
                // both.
                if (from.isFirstRun) answer["link"] = from.link;
                return answer;
            });
        });
        server.serve("/collect/campaigns/start", [this](const HttpRequest& request) {
            return start(
                request, CollectorKeys().campaigns, [](const std::string& device, const InstalledDevice& from) {
                    Json conversion = Json::object({{"af_status", from.campaign.empty() ? "Organic" : "Non-organic"},
                                                    {"is_first_launch", from.isFirstRun}});
                    if (!from.campaign.empty()) conversion["campaign"] = from.campaign;
                    Json answer = Json::object({{"id", device}, {"conversion", conversion}});
                    if (!from.isFirstRun && !from.link.empty()) answer["link"] = from.link;
                    return answer;
                });
        });
        server.serve("/collect/forget_device", [this](const HttpRequest& request) {
            const std::string ofApp = "app_token=" + CollectorKeys().installs, adid = "adid=";
            const std::size_t at = request.url.find(adid);
            if (request.url.find(ofApp) == request.url.npos || at == request.url.npos)
                return HttpResponse{.status = 403};
            // Without a '&' after the identifier the length becomes huge, and substr stops at the
            // end of the address.
            const std::string device =
                request.url.substr(at + adid.size(), request.url.find('&', at) - at - adid.size());
            forget(device);
            return HttpResponse{.status = 200, .body = "forgotten"};
        });
    }

private:
    void forget(const std::string& device) {
        if (server.shared().has<InstalledDevice>(device)) server.shared().remove<InstalledDevice>(device);
    }

    HttpResponse click(const std::string& target) {
        // Without '/' or '?' the search gives npos, with which the second substr would throw. The
        // minimum makes the link empty instead.
        const std::size_t end = std::min(target.find_first_of("/?"), target.size());
        const std::string campaign = target.substr(0, end);
        std::string link = target.substr(end);
        if (campaign.empty() || target.size() > longestLink) return {.status = 404};
        if (link.starts_with("?")) link = "/mainmenu" + link;
        auto& click = server.shared().change<CampaignClick>();
        click = {campaign, link.size() < 2 ? "" : "golf:/" + link, server.now()};
        return htmlPage(pageBegins("The first tee is yours.") + "<p>Start the game: it leads you on.");
    }

    // Answers 403 for a wrong key, 400 for a bad identifier or body, and 429 if there is no room.
    // `answer` builds the service's own form from what meet() returns.
    template <class F>
    HttpResponse start(const HttpRequest& request, const std::string& expected, F answer) {
        const std::string device = headerOf(request, "Collect-Device");
        if (headerOf(request, "Collect-Key") != expected) return {.status = 403};
        if (device.empty() || device.size() > longestName) return {.status = 400};
        auto& state = server.shared();
        // Only new devices are turned away when the store is full; known ones go on as before.
        if (!state.has<InstalledDevice>(device) && state.names<InstalledDevice>().size() >= mostInstalled)
            return {.status = 429};
        try {
            const std::string run = readJson(request.body)["run"].asText();
            if (run.size() > longestName) return {.status = 400};
            return {.status = 200, .body = writeJson(answer(device, meet(device, run)))};
        } catch (const JsonError&) {
            return {.status = 400};
        }
    }

    // Both services ask in each run of the game. The first question of a run decides the answer.
    const InstalledDevice& meet(const std::string& device, const std::string& run) {
        auto& state = server.shared();
        // Must be asked before change(), after which the device has a record.
        const bool isNew = !state.has<InstalledDevice>(device);
        // The second service to ask in a run gets the same facts, and no click is used up for it.
        if (!isNew && state.get<InstalledDevice>(device).run == run) return state.get<InstalledDevice>(device);
        auto& known = state.change<InstalledDevice>(device);
        // A new run begins without a link, so a link is handed to one run only. The campaign
        // stays, because it belongs to the first start.
        known.run = run, known.link.clear(), known.isFirstRun = isNew;
        if (!state.has<CampaignClick>()) return known;
        // A copy, because the stored click is removed next. It goes even if it turns out to be too
        // old.
        const CampaignClick click = state.get<CampaignClick>();
        state.remove<CampaignClick>();
        if (server.now() - click.time > clickCounts) return known;
        known.link = click.link;
        // A known device that comes by another link follows it, but keeps the campaign that first
        // brought it, or none.
        if (isNew) known.campaign = click.campaign;
        return known;
    }

    GameServer& server;
};
const ServerPageClass<AttributionPage> attributionPage;

}

}
