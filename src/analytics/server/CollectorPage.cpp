#include "analytics/CollectorKeys.h"
#include "server/GameServer.h"

namespace Game {

namespace {

constexpr Duration isKept = std::chrono::weeks(13);

struct CollectedDevice {     // by its identifier
    std::int64_t batch = 0;  // the last one that has come
    static void describe(Fields<CollectedDevice>& f) { f("batch", &CollectedDevice::batch); }
};
struct ProductProfile {  // by the person
    Json properties = Json::object();
    double charged = 0;  // dollars
    static void describe(Fields<ProductProfile>& f) {
        f("properties", &ProductProfile::properties), f("charged", &ProductProfile::charged);
    }
};
struct ProductEvents {  // of a batch: "person time device"
    Json events = Json::list();
    static void describe(Fields<ProductEvents>& f) { f("events", &ProductEvents::events); }
};

std::string asHtml(const std::string& text) {
    std::string html;
    for (char letter : text)
        html += letter == '&' ? "&amp;" : letter == '<' ? "&lt;" : letter == '>' ? "&gt;" : std::string(1, letter);
    return html;
}

std::string personOf(const std::string& name) { return name.substr(0, name.find(' ')); }

// What players do, for those who make the game: /collect/PLAYER shows one of them, /collect/steps how far newcomers
// come.
class CollectorPage : public ServerPage {
public:
    explicit CollectorPage(GameServer& server) : server(server) {
        server.serve("/collect/", [this](const HttpRequest& request) {
            const std::string what = request.url.substr(std::string_view("/collect/").size());
            if (request.method == HttpMethod::POST)
                return what == "product" ? take(request) : HttpResponse{.status = 404};
            HttpResponse page{.status = 200, .body = "<!doctype html><meta charset=utf-8><title>Golf</title>"};
            page.headers.add("Content-Type", "text/html; charset=utf-8");
            page.body += what == "steps" ? steps() : journeyOf(what);
            return page;
        });
        server.when(PlayerMoment::Gone, [this](ServerPlayer& player) { forget(player.id); });
        server.every(24h, [this] { forgetOld(); });
    }

private:
    ServerState& state() const { return server.shared(); }

    HttpResponse take(const HttpRequest& request) {
        const std::string *key = request.headers.find("Collect-Key"), *device = request.headers.find("Collect-Device"),
                          *batch = request.headers.find("Collect-Batch");
        if (!key || *key != CollectorKeys().product) return {.status = 403};
        const std::int64_t number = batch ? std::atoll(batch->c_str()) : 0;
        if (!device || device->empty() || number <= 0) return {.status = 400};
        Json records;
        try {
            records = readJson(request.body);
        } catch (const JsonError&) {
            return {.status = 400};
        }
        auto& seen = state().change<CollectedDevice>(*device);
        if (number <= seen.batch) return {.status = 200};  // its answer was lost
        seen.batch = number;
        std::map<std::string, Json::List> events;  // by the person
        for (std::size_t i = 0; i < records.size(); ++i) apply(records[i], events);
        const std::string time = toText(server.now());
        for (auto& [person, his] : events)
            state().change<ProductEvents>(person + " " + time + " " + *device).events = std::move(his);
        return {.status = 200};
    }

    void apply(const Json& record, std::map<std::string, Json::List>& events) {
        const std::string what = record["what"].asText(), person = record["id"].asText(),
                          name = record["name"].asText();
        const Json& value = record["value"];
        if (person.empty() || person.find(' ') != person.npos) return;
        if (what == "track") return events[person].push_back(record);
        if (what == "identify") return join(person, name, events);
        auto& profile = state().change<ProductProfile>(person);
        Json& property = profile.properties[std::string_view(name)];
        if (what == "set" || (what == "once" && property.isNull())) property = value;
        if (what == "add") property = property.asDouble() + value.asDouble();
        if (what == "charge") profile.charged += value.asDouble();
    }

    // Somebody without a name has become a player: what he did is the player's.
    void join(const std::string& person, const std::string& player, std::map<std::string, Json::List>& events) {
        if (player.empty() || player.find(' ') != player.npos) return;
        auto& his = events[player];
        for (auto& event : std::exchange(events[person], {})) his.push_back(std::move(event));
        events.erase(person);
        for (auto& name : state().names<ProductEvents>()) {
            if (personOf(name) != person) continue;
            state().change<ProductEvents>(player + name.substr(person.size())) = state().get<ProductEvents>(name);
            state().remove<ProductEvents>(name);
        }
        if (his.empty()) events.erase(player);
    }

    void forget(const std::string& person) {
        for (auto& name : state().names<ProductEvents>())
            if (personOf(name) == person) state().remove<ProductEvents>(name);
        if (state().has<ProductProfile>(person)) state().remove<ProductProfile>(person);
    }
    void forgetOld() {
        for (auto& name : state().names<ProductEvents>()) {
            const std::size_t time = name.find(' ') + 1;
            const auto came = readInstant(name.substr(time, name.find(' ', time) - time));
            if (!came || server.now() - *came > isKept) state().remove<ProductEvents>(name);
        }
    }

    // In the order of time.
    std::vector<Json> eventsOf(const std::string& person) const {
        std::vector<Json> all;
        for (auto& name : state().names<ProductEvents>()) {
            if (personOf(name) != person) continue;
            const Json& events = state().get<ProductEvents>(name).events;
            for (std::size_t i = 0; i < events.size(); ++i) all.push_back(events[i]);
        }
        std::ranges::stable_sort(all, {}, [](const Json& event) { return event["time"].asDouble(); });
        return all;
    }

    std::string journeyOf(const std::string& person) const {
        std::string html = "<h1>" + asHtml(person) + "</h1><table>";
        const auto& profile = state().get<ProductProfile>(person);
        if (const auto* properties = profile.properties.as<Json::Object>())
            for (auto& [name, value] : *properties)
                html += "<tr><td>" + asHtml(name) + "<td>" + asHtml(writeJson(value)) + "\n";
        html += "</table><ol>";
        for (auto& event : eventsOf(person))
            html += "<li><b>" + asHtml(event["name"].asText()) + "</b> " +
                    toText(Instant() + seconds(std::floor(event["time"].asDouble()))) + " <small>" +
                    asHtml(writeJson(event["value"])) + "</small>\n";
        return html + "</ol>";
    }

    std::string steps() const {
        std::map<std::string, std::set<std::string>> reached;  // who has come to each step
        for (auto& name : state().names<ProductEvents>()) {
            const Json& events = state().get<ProductEvents>(name).events;
            for (std::size_t i = 0; i < events.size(); ++i) {
                const std::string event = events[i]["name"].asText();
                if (event.starts_with("ftue") || event == "new-user" || event == "start-h2h" || event == "exit-h2h")
                    reached[event + " " + events[i]["value"]["WHAT"].asText()].insert(personOf(name));
            }
        }
        std::vector<std::pair<std::size_t, std::string>> order;
        for (auto& [step, people] : reached) order.push_back({people.size(), step});
        std::ranges::sort(order, std::greater());
        std::string html = "<h1>Steps</h1><ol>";
        for (auto& [people, step] : order) html += "<li>" + std::to_string(people) + " " + asHtml(step) + "\n";
        return html + "</ol>";
    }

    GameServer& server;
};
const ServerPageClass<CollectorPage> collectorPage;

}

}
