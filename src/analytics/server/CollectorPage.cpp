#include "analytics/ClientTimingInfoCommand.h"
#include "analytics/CollectorKeys.h"
#include "analytics/InstallEvents.h"
#include "analytics/PostAnalyticCommand.h"
#include "analytics/server/Journey.h"
#include "analytics/server/PlayerPage.h"
#include "engine/text/Digest.h"
#include "models/User.h"
#include "server/GameDataPage.h"
#include "server/HtmlText.h"

namespace Game {

namespace {

struct CollectedDevice {                     // stored by the device's identifier
    std::int64_t batch = 0;                  // the last one received from the product analytics
    Map<std::string, std::int64_t> batches;  // the same for the other services
    std::string player;                      // the last player known on it
    static void describe(Fields<CollectedDevice>& f) {
        f("batch", &CollectedDevice::batch), f("batches", &CollectedDevice::batches);
        f("player", &CollectedDevice::player);
    }
};
struct ProductProfile {  // by the person's id; for the platform's analytics a word follows the id
    Json properties = Json::object();
    double charged = 0;  // dollars
    static void describe(Fields<ProductProfile>& f) {
        f("properties", &ProductProfile::properties), f("charged", &ProductProfile::charged);
    }
};

// How long the player's game has taken to start the last time.
struct StartTimes {
    static constexpr std::size_t most = 100, longest = 200;  // steps; bytes
    TimingManager::TimingResults results;
    static void describe(Fields<StartTimes>& f) { f("results", &StartTimes::results); }
};

// Who has signed in lately, the latest first. To look through all players would take too long.
struct LatelyHere {
    static constexpr std::size_t most = 100;
    std::vector<std::string> ids;
    static void describe(Fields<LatelyHere>& f) { f("ids", &LatelyHere::ids); }
};

struct Service {
    std::string name, key, secret;
};
std::vector<Service> services() {
    const CollectorKeys keys;
    return {{"product", keys.product, ""},
            {"installs", keys.installs, ""},
            {"campaigns", keys.campaigns, ""},
            {"platform", keys.storeId, ""},
            {"failures", keys.failures, ""},
            {"telemetry", keys.production.apiKey, keys.production.hmacKey},
            {"telemetry", keys.staging.apiKey, keys.staging.hmacKey}};
}

// Limits, because any client may invent devices and persons.
constexpr std::size_t mostKnown = 10'000, longestId = 100;           // number of each; bytes
constexpr std::size_t mostOfProfile = 200, longestProperty = 2'000;  // properties; bytes
// Of one batch. A device tells of itself, of its player and of the one before.
constexpr std::size_t largestBatch = 256 << 10, mostPeople = 4;  // bytes; people
constexpr int mostSignIns = 2;

// The limits of the analytics of a device's maker. It silently drops everything beyond them.
constexpr std::size_t mostParameters = 25, mostProperties = 20, longestValue = 100;  // letters
bool isPlain(const std::string& name) {
    return !name.empty() &&
           std::ranges::all_of(name, [](unsigned char letter) { return std::isalnum(letter) || letter == '_'; });
}
std::string whyRefused(const std::string& name, const Json& parameters) {
    if (!isPlain(name)) return "characters in its name";
    const auto* all = parameters.as<Json::Object>();
    if (!all) return "";
    if (all->size() > mostParameters) return "more than 25 parameters";
    for (auto& [key, value] : *all)
        if (!isPlain(key) || value.asText().size() > longestValue) return "its parameter " + key;
    return "";
}

// Collects what players do, for the people who make the game. /collect/PLAYER shows one player, and /collect/steps how
// far new players come.
class CollectorPage : public ServerPage {
public:
    explicit CollectorPage(GameServer& server) : server(server) {
        server.serve("/collect/", [this](const HttpRequest& request) {
            const std::string what = request.url.substr(std::string_view("/collect/").size());
            if (request.method == HttpMethod::POST) return take(what, request);
            HttpResponse page{.status = 200, .body = "<!doctype html><meta charset=utf-8><title>Golf</title>"};
            page.headers.add("Content-Type", "text/html; charset=utf-8");
            page.body += what.empty() ? start() : what == "steps" ? steps() : pageOf(what);
            return page;
        });
        server.on<PostAnalyticCommand>([&server](ServerCall& call, const PostAnalyticCommand::Params& told) {
            addToJourney(server, call.player.id, "command", told.eventName, told.parameters);
            return Empty();
        });
        server.on<ClientTimingInfoCommand>([](ServerCall& call, const ClientTimingInfoCommand::Params& told) {
            const auto isTooLong = [](auto& step) { return step.what.size() > StartTimes::longest; };
            const auto& [device, os, steps] = told.results;
            if (device.size() + os.size() <= StartTimes::longest && steps.size() <= StartTimes::most &&
                std::ranges::none_of(steps, isTooLong))
                call.player.change<StartTimes>().results = told.results;
            return Empty();
        });
        server.when(PlayerMoment::LoggedIn, [this](ServerPlayer& player) {
            auto& lately = state().change<LatelyHere>().ids;
            std::erase(lately, player.id);
            lately.insert(lately.begin(), player.id);
            if (lately.size() > LatelyHere::most) lately.pop_back();
        });
        server.when(PlayerMoment::Gone, [this](ServerPlayer& player) {
            std::erase(state().change<LatelyHere>().ids, player.id);
            for (auto& device : state().names<CollectedDevice>()) {
                if (state().get<CollectedDevice>(device).player != player.id) continue;
                state().remove<CollectedDevice>(device);
                this->server.tell(this->server.callOf(player), DeviceForgotten{device});
            }
            forgetJourney(this->server, player.id);
            for (auto& person : {player.id, player.id + " platform"})
                if (state().has<ProductProfile>(person)) state().remove<ProductProfile>(person);
        });
        // Also soon after the start, because the server may never run for a whole day.
        server.later(1min, [&server] { forgetOldJourneys(server); });
        server.every(24h, [&server] { forgetOldJourneys(server); });
    }

private:
    using Events = std::map<std::string, Json::List>;  // by the person's id
    struct Batch {
        Events events{};
        std::set<std::string> people{};
        int signIns = 0;
        bool mayName(const std::string& person) {
            if (person.find(' ') != person.npos || person.size() > longestId) return false;
            return people.size() < mostPeople ? people.insert(person), true : people.contains(person);
        }
    };
    ServerState& state() const { return server.shared(); }

    // "telemetry" takes a numbered batch, "telemetry/now" an event that is only sent once.
    HttpResponse take(const std::string& target, const HttpRequest& request) {
        const bool isAlone = target.ends_with("/now");
        const std::string name = isAlone ? target.substr(0, target.size() - 4) : target;
        auto said = [&](const char* header) {
            const std::string* value = request.headers.find(header);
            return value ? *value : "";
        };
        if (request.body.size() > largestBatch) return {.status = 413};
        const auto all = services();
        if (std::ranges::find(all, name, &Service::name) == all.end()) return {.status = 404};
        const auto service = std::ranges::find_if(
            all, [&](const Service& each) { return each.name == name && each.key == said("Collect-Key"); });
        if (service == all.end()) return {.status = 403};
        if (!service->secret.empty() && said("Collect-Signature") != hmacSha256(service->secret, request.body))
            return {.status = 403};
        const std::string device = said("Collect-Device");
        const std::int64_t number = std::atoll(said("Collect-Batch").c_str());
        if (device.empty() || (number <= 0 && !isAlone)) return {.status = 400};
        if (!hasRoomFor<CollectedDevice>(device)) return {.status = 429};
        Json records;
        try {
            records = readJson(request.body);
        } catch (const JsonError&) {
            return {.status = 400};
        }
        auto& known = state().change<CollectedDevice>(device);
        std::int64_t& last = name == "product" ? known.batch : known.batches[name];
        if (number <= last && !isAlone) return {.status = 200};  // a repeated batch, whose answer was lost
        if (!isAlone) last = number;
        Batch batch;
        for (std::size_t i = 0; i < records.size(); ++i) apply(name, device, records[i], batch);
        for (auto& [person, sent] : batch.events) addToJourney(server, person, device, std::move(sent));
        return {.status = 200, .body = "{}"};
    }

    template <class Record>
    bool hasRoomFor(const std::string& id) const {
        return id.size() <= longestId && (state().has<Record>(id) || state().names<Record>().size() < mostKnown);
    }

    void apply(const std::string& service, const std::string& device, Json record, Batch& batch) {
        const std::string what = record["what"].asText(), name = record["name"].asText();
        std::string person = record["id"].asText();
        if (person.empty()) {  // this service only knows the device
            const std::string& player = state().get<CollectedDevice>(device).player;
            person = player.empty() ? device : player;
        }
        if (!batch.mayName(person)) return;
        if (what == "track") {
            record["service"] = service;
            if (service == "installs")
                record["name"] = getDescriptionByAdjustEvent(adjustEventTypeOfToken(name), &gameDataOf(server));
            if (service == "platform")
                if (const std::string why = whyRefused(name, record["value"]); !why.empty()) record["refused"] = why;
            return batch.events[person].push_back(std::move(record));
        }
        if (what == "identify") {
            const bool isPossible = !name.empty() && batch.mayName(name) && ++batch.signIns <= mostSignIns;
            return isPossible ? join(device, person, name, batch.events) : void();
        }
        const bool isOfPlatform = service == "platform";
        const std::string whose = isOfPlatform ? person + " platform" : person;
        const Json& value = std::as_const(record)["value"];
        if (!hasRoomFor<ProductProfile>(whose) || name.size() + writeJson(value).size() > longestProperty) return;
        auto& profile = state().change<ProductProfile>(whose);
        const bool isNew = std::as_const(profile.properties)[std::string_view(name)].isNull();
        if (isOfPlatform && isNew && (profile.properties.size() >= mostProperties || !isPlain(name))) {
            record["service"] = service, record["refused"] = "more than 20 properties, or characters in its name";
            return batch.events[person].push_back(std::move(record));
        }
        if (isNew && profile.properties.size() >= mostOfProfile) return;
        Json& property = profile.properties[std::string_view(name)];
        if (what == "set" || (what == "once" && property.isNull())) property = value;
        if (what == "add") property = property.asDouble() + value.asDouble();
        if (what == "charge") profile.charged += value.asDouble();
    }

    void join(const std::string& device, const std::string& person, const std::string& player, Events& events) {
        state().change<CollectedDevice>(device).player = player;
        for (auto& from : {person, device}) {
            if (from == player) continue;
            if (auto found = events.find(from); found != events.end()) {
                auto moved = std::move(found->second);
                events.erase(found);
                for (auto& event : moved) events[player].push_back(std::move(event));
            }
            joinJourneys(server, from, player);
        }
    }

    static std::string tableOf(const ProductProfile& profile) {
        std::string html = "<table>";
        if (const auto* properties = profile.properties.as<Json::Object>())
            for (auto& [name, value] : *properties)
                html += "<tr><td>" + asHtml(name) + "<td>" + asHtml(writeJson(value)) + "\n";
        if (profile.charged > 0) html += "<tr><td>charged<td>" + writeJson(Json(profile.charged)) + "\n";
        return html + "</table>";
    }

    std::string start() const {
        std::string html =
            "<h1>Golf</h1><ul><li><a href=/collect/steps>Steps</a>: how far newcomers come"
            "<li><a href=/collect/reports>Reports</a>: what players find offensive</ul>"
            "<h2>Who was here lately</h2><table>";
        for (auto& id : state().get<LatelyHere>().ids) {
            ServerPlayer* player = server.findPlayer(id);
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

    static std::string startTimesOf(ServerPlayer& player) {
        const auto& [device, os, steps] = player.get<StartTimes>().results;
        if (steps.empty()) return "";
        std::string html = "<h2>The last start</h2><p>" + asHtml(device) + ", " + asHtml(os) + "<table>";
        for (auto& step : steps)
            html += "<tr><td>" + std::to_string(step.miliseconds) + " ms<td>" + asHtml(step.what) + "\n";
        return html + "</table>";
    }

    static std::string failuresIn(const std::vector<Json>& journey) {
        std::string html;
        for (auto& event : journey)
            if (event["service"] == Json("failures"))
                html = "<li>" + timeOf(event) + " <b>" + asHtml(event["name"].asText()) + "</b> <small>" +
                       asHtml(writeJson(event["value"])) + "</small>\n" + html;
        return html.empty() ? "" : "<h2>What has failed</h2><ul>" + html + "</ul>";
    }
    static std::string timeOf(const Json& event) {
        return toText(Instant() + seconds(std::floor(event["time"].asDouble())));
    }

    std::string pageOf(const std::string& person) const {
        const auto journey = journeyOf(server, person);
        std::string html = "<h1>" + asHtml(person) + "</h1>" + failuresIn(journey);
        if (ServerPlayer* player = server.findPlayer(person)) {
            server.tell(server.callOf(*player), PlayerPageAsked{html});
            html += startTimesOf(*player);
        }
        html += "<h2>All that is known</h2>" + tableOf(state().get<ProductProfile>(person));
        if (state().has<ProductProfile>(person + " platform"))
            html += "<h2>platform</h2>" + tableOf(state().get<ProductProfile>(person + " platform"));
        html += "<ol>";
        for (auto& event : journey) {
            const std::string service = event["service"].asText("product"), refused = event["refused"].asText();
            html += "<li><b>" + asHtml(event["name"].asText()) + "</b> " + timeOf(event) + " <i>" + asHtml(service) +
                    "</i> " + (refused.empty() ? "" : "<mark>refused: " + asHtml(refused) + "</mark> ") + "<small>" +
                    asHtml(writeJson(event["value"])) + "</small>\n";
        }
        return html + "</ol>";
    }

    std::string steps() const {
        std::string html = "<h1>Steps</h1><ol>";
        for (auto& [people, step] : reachedSteps(server))
            html += "<li>" + std::to_string(people) + " " + asHtml(step) + "\n";
        return html + "</ol>";
    }

    GameServer& server;
};
const ServerPageClass<CollectorPage> collectorPage;

}

std::string linkToPlayer(GameServer& server, const std::string& playerId) {
    ServerPlayer* player = server.findPlayer(playerId);
    const std::string name = player ? player->get<User>().username : "";
    return "<a href=\"/collect/" + playerId + "\">" + asHtml(name.empty() ? playerId : name) + "</a>";
}

}
