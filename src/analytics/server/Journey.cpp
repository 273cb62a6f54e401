#include "analytics/server/Journey.h"

namespace Game {

namespace {

constexpr Duration isKept = std::chrono::weeks(13);

// Of a batch: "person time device". Its name is of the days when there was one service.
struct ProductEvents {
    Json events = Json::list();
    static void describe(Fields<ProductEvents>& f) { f("events", &ProductEvents::events); }
};

// Names of records are words.
std::string asWord(std::string text) {
    std::ranges::replace(text, ' ', '_');
    return text;
}
std::string personOf(const std::string& name) { return name.substr(0, name.find(' ')); }

}

void addToJourney(GameServer& server, const std::string& person, const std::string& device, Json::List events) {
    if (person.empty() || events.empty()) return;
    const std::string name = asWord(person) + " " + toText(server.now()) + " " + asWord(device);
    Json& there = server.shared().change<ProductEvents>(name).events;
    if (there.isNull()) there = Json::list();
    for (auto& event : events) there.as<Json::List>()->push_back(std::move(event));
}

void addToJourney(GameServer& server, const std::string& person, const std::string& service, const std::string& name,
                  Json value) {
    const double time = toSeconds(server.now().time_since_epoch());
    addToJourney(
        server, person, "server",
        Json::List{Json::object({{"time", time}, {"service", service}, {"name", name}, {"value", std::move(value)}})});
}

void joinJourneys(GameServer& server, const std::string& person, const std::string& player) {
    const std::string from = asWord(person), to = asWord(player);
    if (from.empty() || to.empty() || from == to) return;
    auto& state = server.shared();
    for (auto& name : state.names<ProductEvents>()) {
        if (personOf(name) != from) continue;
        const Json events = state.get<ProductEvents>(name).events;
        Json& his = state.change<ProductEvents>(to + name.substr(from.size())).events;
        if (his.isNull()) his = Json::list();
        for (std::size_t i = 0; i < events.size(); ++i) his.as<Json::List>()->push_back(events[i]);
        state.remove<ProductEvents>(name);
    }
}

std::vector<Json> journeyOf(GameServer& server, const std::string& person) {
    std::vector<Json> all;
    for (auto& name : server.shared().names<ProductEvents>()) {
        if (personOf(name) != asWord(person)) continue;
        const Json& events = server.shared().get<ProductEvents>(name).events;
        for (std::size_t i = 0; i < events.size(); ++i) all.push_back(events[i]);
    }
    std::ranges::stable_sort(all, {}, [](const Json& event) { return event["time"].asDouble(); });
    return all;
}

void forgetJourney(GameServer& server, const std::string& person) {
    for (auto& name : server.shared().names<ProductEvents>())
        if (personOf(name) == asWord(person)) server.shared().remove<ProductEvents>(name);
}

void forgetOldJourneys(GameServer& server) {
    for (auto& name : server.shared().names<ProductEvents>()) {
        const std::size_t time = name.find(' ') + 1;
        const auto came = readInstant(name.substr(time, name.find(' ', time) - time));
        if (!came || server.now() - *came > isKept) server.shared().remove<ProductEvents>(name);
    }
}

std::vector<std::pair<std::size_t, std::string>> reachedSteps(GameServer& server) {
    std::map<std::string, std::set<std::string>> reached;  // who has come to each step
    for (auto& name : server.shared().names<ProductEvents>()) {
        const Json& events = server.shared().get<ProductEvents>(name).events;
        for (std::size_t i = 0; i < events.size(); ++i) {
            const std::string event = events[i]["name"].asText(), service = events[i]["service"].asText("product");
            if (service != "product") continue;
            if (event.starts_with("ftue") || event == "new-user" || event == "start-h2h" || event == "exit-h2h")
                reached[event + " " + events[i]["value"]["WHAT"].asText()].insert(personOf(name));
        }
    }
    std::vector<std::pair<std::size_t, std::string>> order;
    for (auto& [step, people] : reached) order.push_back({people.size(), step});
    std::ranges::sort(order, std::greater());
    return order;
}

}
