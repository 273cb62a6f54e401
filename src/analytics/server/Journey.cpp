#include "analytics/server/Journey.h"

namespace Game {

namespace {

constexpr Duration isKept = std::chrono::weeks(13);
constexpr std::size_t mostOfOne = 4 << 20, mostOfAll = 100 << 20;  // bytes; beyond them the oldest half is deleted
constexpr std::string_view everybody = "all people";               // two words, so that nobody can have this name

struct JourneySize {  // of one person, or of everybody
    std::int64_t bytes = 0;
    static void describe(Fields<JourneySize>& f) { f("bytes", &JourneySize::bytes); }
};

// The steps of the tutorial and of the first day that a person has reached. They lie apart from the events, so that
// counting them reads nothing else. A person with events has such a record, even without a step.
struct JourneySteps {
    static constexpr std::size_t most = 100, longest = 100;  // steps; bytes: clients may invent them
    std::set<std::string> steps;
    static void describe(Fields<JourneySteps>& f) { f("steps", &JourneySteps::steps); }
};

// The events of one batch. The record's name is "person time device". The type's name comes from the time when there
// was only one service.
struct ProductEvents {
    Json events;        // only in records from that time
    std::string lines;  // a line for each event; text needs a tenth of the memory
    static void describe(Fields<ProductEvents>& f) {
        f("events", &ProductEvents::events), f("lines", &ProductEvents::lines);
    }

    void add(const Json& event) { lines += writeJson(event) + "\n"; }
    void add(const ProductEvents& others) {
        for (std::size_t i = 0; i < others.events.size(); ++i) add(others.events[i]);
        lines += others.lines;
    }
    void forEach(const std::function<void(const Json&)>& use, bool (*isWanted)(std::string_view line) = nullptr) const {
        for (std::size_t i = 0; i < events.size(); ++i) use(events[i]);
        for (std::size_t at = 0, end; (end = lines.find('\n', at)) != lines.npos; at = end + 1)
            if (const std::string_view line(lines.data() + at, end - at); !isWanted || isWanted(line))
                use(readJson(line));
    }
};

// Replaces what a word cannot have, because names of records consist of words.
std::string asWord(std::string text) {
    std::ranges::replace(text, ' ', '_');
    return text;
}
std::string personOf(const std::string& name) { return name.substr(0, name.find(' ')); }

// The names of all batches, by person. This is never saved, but worked out once: going over all names for one person
// would take the longer, the more others there are.
struct BatchesByPerson {
    std::map<std::string, std::set<std::string>> names;
    bool isKnown = false;
    static void describe(Fields<BatchesByPerson>&) {}
};
std::map<std::string, std::set<std::string>>& batchesByPerson(ServerState& state) {
    auto& all = state.change<BatchesByPerson>();
    if (!std::exchange(all.isKnown, true))
        for (auto& name : state.names<ProductEvents>()) all.names[personOf(name)].insert(name);
    return all.names;
}
std::set<std::string> batchesOf(ServerState& state, const std::string& person) {
    auto& all = batchesByPerson(state);
    const auto found = all.find(asWord(person));
    return found == all.end() ? std::set<std::string>() : found->second;
}

void count(ServerState& state, const std::string& person, std::int64_t added) {
    for (std::string_view whose : {std::string_view(person), everybody}) {
        auto& size = state.change<JourneySize>(whose);
        size.bytes += added;
        if (size.bytes <= 0) state.remove<JourneySize>(whose);
    }
}
// All changes of batches go through these two functions, which keep count of the bytes.
template <class AddEvents>
void addToBatch(ServerState& state, const std::string& name, AddEvents addEvents) {
    batchesByPerson(state)[personOf(name)].insert(name);
    auto& batch = state.change<ProductEvents>(name);
    const std::size_t before = batch.lines.size();
    addEvents(batch);
    count(state, personOf(name), std::int64_t(batch.lines.size() - before));
}
void removeBatch(ServerState& state, const std::string& name) {
    const auto bytes = std::int64_t(state.get<ProductEvents>(name).lines.size());
    state.remove<ProductEvents>(name);
    count(state, personOf(name), -bytes);
    auto& all = batchesByPerson(state);
    const auto found = all.find(personOf(name));
    if (found == all.end() || !found->second.erase(name) || !found->second.empty()) return;
    all.erase(found);
    state.remove<JourneySteps>(personOf(name));
}

void removeOldestBeyond(ServerState& state, std::size_t most, std::string_view whose) {
    const auto bytes = [&] { return std::size_t(state.get<JourneySize>(whose).bytes); };
    if (bytes() <= most) return;
    std::vector<std::pair<std::string, std::string>> byTime;
    const auto add = [&](const std::set<std::string>& names) {
        for (auto& name : names) byTime.emplace_back(name.substr(name.find(' ')), name);
    };
    if (whose != everybody) add(batchesOf(state, std::string(whose)));
    if (whose == everybody)
        for (auto& [person, names] : batchesByPerson(state)) add(names);
    std::ranges::sort(byTime);
    for (auto& [time, name] : byTime)
        if (bytes() > most / 2) removeBatch(state, name);
}

// --- steps

bool mayBeAStep(std::string_view line) {  // faster than reading every line
    return std::ranges::any_of(std::array{"new-user", "start-h2h", "exit-h2h", "ftue"},
                               [&](auto* name) { return line.find(name) != line.npos; });
}
std::string stepOf(const Json& event) {  // empty if it tells of none
    const std::string what = event["name"].asText();
    const bool isOne = what.starts_with("ftue") || what == "new-user" || what == "start-h2h" || what == "exit-h2h";
    return isOne && event["service"].asText("product") == "product" ? what + " " + event["value"]["WHAT"].asText() : "";
}

void reach(ServerState& state, const std::string& person, std::set<std::string> steps) {
    steps.erase("");
    if (state.has<JourneySteps>(person) && std::ranges::includes(state.get<JourneySteps>(person).steps, steps)) return;
    auto& reached = state.change<JourneySteps>(person).steps;
    for (auto& step : steps)
        if (step.size() <= JourneySteps::longest && reached.size() < JourneySteps::most) reached.insert(step);
}

// For states from before steps lay apart.
void findSteps(ServerState& state, const std::string& person) {
    std::set<std::string> steps;
    for (auto& name : batchesOf(state, person))
        state.get<ProductEvents>(name).forEach([&](const Json& event) { steps.insert(stepOf(event)); }, mayBeAStep);
    reach(state, person, std::move(steps));
}

}

void addToJourney(GameServer& server, const std::string& person, const std::string& device, Json::List events) {
    if (person.empty() || events.empty()) return;
    const std::string name = asWord(person) + " " + toText(server.now()) + " " + asWord(device);
    std::set<std::string> steps;
    addToBatch(server.shared(), name, [&](ProductEvents& batch) {
        for (auto& event : events) batch.add(event), steps.insert(stepOf(event));
    });
    reach(server.shared(), asWord(person), std::move(steps));
    removeOldestBeyond(server.shared(), mostOfOne, asWord(person));
    removeOldestBeyond(server.shared(), mostOfAll, everybody);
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
    const auto batches = batchesOf(state, from);
    if (!batches.empty()) reach(state, to, state.get<JourneySteps>(from).steps);
    for (auto& name : batches) {
        const ProductEvents batch = state.get<ProductEvents>(name);
        addToBatch(state, to + name.substr(from.size()), [&](ProductEvents& joined) { joined.add(batch); });
        removeBatch(state, name);
    }
    removeOldestBeyond(state, mostOfOne, to);
}

std::vector<Json> journeyOf(GameServer& server, const std::string& person) {
    std::vector<Json> all;
    for (auto& name : batchesOf(server.shared(), person))
        server.shared().get<ProductEvents>(name).forEach([&](const Json& event) { all.push_back(event); });
    std::ranges::stable_sort(all, {}, [](const Json& event) { return event["time"].asDouble(); });
    return all;
}

void forgetJourney(GameServer& server, const std::string& person) {
    for (auto& name : batchesOf(server.shared(), person)) removeBatch(server.shared(), name);
}

void forgetOldJourneys(GameServer& server) {
    for (auto& name : server.shared().names<ProductEvents>()) {
        const std::size_t time = name.find(' ') + 1;
        const auto came = readInstant(name.substr(time, name.find(' ', time) - time));
        if (!came || server.now() - *came > isKept) removeBatch(server.shared(), name);
    }
    // In states from before steps lay apart, they are found one person after the other, so that nobody has to wait.
    auto& state = server.shared();
    const auto names = state.names<JourneySteps>();
    const std::set<std::string> known(names.begin(), names.end());
    Duration wait{};
    for (auto& [person, batches] : batchesByPerson(state))
        if (!known.contains(person))
            server.later(wait += 100ms, [&server, person = person] { findSteps(server.shared(), person); });
}

std::vector<std::pair<std::size_t, std::string>> reachedSteps(GameServer& server) {
    std::map<std::string, std::size_t> people;  // who have reached each step
    for (auto& person : server.shared().names<JourneySteps>())
        for (auto& step : server.shared().get<JourneySteps>(person).steps) ++people[step];
    std::vector<std::pair<std::size_t, std::string>> order;
    for (auto& [step, count] : people) order.push_back({count, step});
    std::ranges::sort(order, std::greater());
    return order;
}

}
