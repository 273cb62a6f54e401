/*
 * Takes in what games report to several analytics services and files it by person, as events in a
 * journey or as properties in a profile. A posted batch passes refusalOf, then take, which checks
 * its form and number, then apply for each record. Events are gathered in a Batch and reach the
 * journeys only at the end, so that a sign-in in the same batch can still move them to the player.
 * Other requests to the same addresses get the pages that show the result. When a player is gone,
 * the page removes what it has stored and tells the others which devices to forget.
 */
#include "analytics/Collector.h"
#include "analytics/CollectorCommands.h"
#include "analytics/InstallEvents.h"
#include "analytics/server/Collected.h"
#include "analytics/server/Journey.h"
#include "engine/text/Digest.h"
#include "models/User.h"
#include "server/GameDataPage.h"
#include "server/HtmlText.h"

namespace Game {

namespace {

// `player` is set by join(). It decides whose events those are that come without an id, and which
// devices are forgotten with an account.
struct CollectedDevice {                     // stored by the device's identifier
    std::int64_t batch = 0;                  // the last one received from the product analytics
    Map<std::string, std::int64_t> batches;  // the same for the other services
    std::string player;                      // the last player known on it
    static void describe(Fields<CollectedDevice>& f) {
        f("batch", &CollectedDevice::batch), f("batches", &CollectedDevice::batches);
        f("player", &CollectedDevice::player);
    }
};
struct Service {
    std::string name, key, secret;
};
// "telemetry" stands here twice, because production and staging have keys of their own. A lookup
// must therefore compare the key as well as the name.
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
// Goes byte by byte. The bytes are unsigned because std::isalnum is undefined for negative values.
bool isPlain(const std::string& name) {
    return !name.empty() &&
           std::ranges::all_of(name, [](unsigned char letter) { return std::isalnum(letter) || letter == '_'; });
}
// Gives the first reason found, or an empty text if the event is accepted. For example, "level-up"
// fails for its name, and 26 parameters are one too many. Parameters that are no JSON object count
// as none.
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
    explicit CollectorPage(GameServer& gameServer) : server(gameServer) {
        server.serve("/collect/", [this](const HttpRequest& request) {
            const std::string what = request.url.substr(std::string_view("/collect/").size());
            if (request.method == HttpMethod::POST) return take(what, request);
            return htmlPage(what.empty()      ? pageOfLatelyHere(server)
                            : what == "steps" ? pageOfSteps(server)
                                              : pageOf(server, what));
        });
        // Also for who types only what the terminal and the lock tell, or leaves out the last slash.
        for (const std::string address : {"/", "/collect"})
            server.serve(address, [this, address](const HttpRequest& request) {
                // This address also receives longer ones that begin with it. "/?a=1" gets the
                // page, but "/other" must get 404.
                const bool isIt = request.url.substr(0, request.url.find('?')) == address;
                return isIt ? htmlPage(pageOfLatelyHere(server)) : HttpResponse{.status = 404};
            });
        server.on<PostAnalyticCommand>([this](ServerCall& call, const PostAnalyticCommand::Params& told) {
            addToJourney(server, call.player.id, "command", told.eventName, told.parameters);
            return Empty();
        });
        server.on<ClientTimingInfoCommand>([](ServerCall& call, const ClientTimingInfoCommand::Params& told) {
            // A report beyond the limits is dropped as a whole and the one before it stays. The
            // game gets the same answer either way.
            const auto isTooLong = [](auto& step) { return step.what.size() > StartTimes::longest; };
            const auto& [device, os, steps] = told.results;
            if (device.size() + os.size() <= StartTimes::longest && steps.size() <= StartTimes::most &&
                std::ranges::none_of(steps, isTooLong))
                call.player.change<StartTimes>().results = told.results;
            return Empty();
        });
        server.when(PlayerMoment::LoggedIn, [this](ServerPlayer& player) {
            auto& lately = state().change<LatelyHere>().ids;
            // Taking the id out first keeps it in the list once, and moves a returning player to
            // the front.
            std::erase(lately, player.id);
            lately.insert(lately.begin(), player.id);
            if (lately.size() > LatelyHere::most) lately.pop_back();
        });
        server.when(PlayerMoment::Gone, [this](ServerPlayer& player) {
            std::erase(state().change<LatelyHere>().ids, player.id);
            for (auto& device : state().names<CollectedDevice>()) {
                // A device that somebody else has used since then stays, because it now belongs to
                // that player.
                if (state().get<CollectedDevice>(device).player != player.id) continue;
                state().remove<CollectedDevice>(device);
                server.tell(server.callOf(player), DeviceForgotten{device});
            }
            forgetJourney(server, player.id);
            for (auto& person : {player.id, ProductProfile::onPlatform(player.id)})
                if (state().has<ProductProfile>(person)) state().remove<ProductProfile>(person);
        });
        // Also soon after the start, because the server may never run for a whole day.
        server.later(1min, [this] { forgetOldJourneys(server); });
        server.every(24h, [this] { forgetOldJourneys(server); });
    }

private:
    using Events = std::map<std::string, Json::List>;  // by the person's id
    // What one request has gathered so far, and how much it may still do.
    struct Batch {
        Events events{};
        std::set<std::string> people{};
        int signIns = 0;
        // Admits up to four different people; after that, only those already admitted. An id with
        // a space is refused because ProductProfile::onPlatform makes its keys with one: a person
        // called "ada platform" would share the record of Ada's platform analytics.
        bool mayName(const std::string& person) {
            if (person.find(' ') != person.npos || person.size() > longestId) return false;
            return people.size() < mostPeople ? people.insert(person), true : people.contains(person);
        }
    };
    ServerState& state() const { return server.shared(); }

    // The status with which a batch is turned away: too large, for no service of ours, or without its key. 0 for others.
    static int refusalOf(const std::string& name, const HttpRequest& request) {
        // The size comes first, so that no signature is computed over a huge body.
        if (request.body.size() > largestBatch) return 413;
        const auto all = services();
        if (std::ranges::find(all, name, &Service::name) == all.end()) return 404;
        const std::string key = headerOf(request, "Collect-Key");
        // Name and key must fit the same entry. By name alone, "telemetry" would always find
        // production, and staging would be turned away.
        const auto service =
            std::ranges::find_if(all, [&](const Service& each) { return each.name == name && each.key == key; });
        if (service == all.end()) return 403;
        // Only a service with a secret needs a signature, which covers the body exactly as it was
        // sent.
        const bool isSigned = service->secret.empty() ||
                              headerOf(request, "Collect-Signature") == hmacSha256(service->secret, request.body);
        return isSigned ? 0 : 403;
    }

    // "telemetry" takes a numbered batch, "telemetry/now" an event that is only sent once.
    HttpResponse take(const std::string& target, const HttpRequest& request) {
        constexpr std::string_view now = "/now";
        const bool isAlone = target.ends_with(now);
        const std::string name = isAlone ? target.substr(0, target.size() - now.size()) : target;
        if (const int refusal = refusalOf(name, request)) return {.status = refusal};
        const std::string device = headerOf(request, "Collect-Device");
        // A missing or unreadable number becomes 0, which is refused below unless the event is
        // sent alone.
        const std::int64_t number = std::atoll(headerOf(request, "Collect-Batch").c_str());
        if (device.empty() || (number <= 0 && !isAlone)) return {.status = 400};
        // Asked before change() below adds the device to the store.
        if (!hasRoomFor<CollectedDevice>(device)) return {.status = 429};
        Json records;
        try {
            records = readJson(request.body);
            // Looks at all records before anything is stored, so a malformed batch leaves no half
            // of itself behind.
            for (std::size_t i = 0; i < records.size(); ++i)
                if (!std::as_const(records)[i].as<Json::Object>()) return {.status = 400};
        } catch (const JsonError&) {
            return {.status = 400};
        }
        auto& known = state().change<CollectedDevice>(device);
        // Numbers must rise for each device and service, but may leave gaps. If the last one was
        // 7, then 7 and 5 are answered without being applied, while 8 or 10 is taken and becomes
        // the last. After 10, a late 9 counts as a repeat.
        std::int64_t& last = name == "product" ? known.batch : known.batches[name];
        if (number <= last && !isAlone) return {.status = 200};  // a repeated batch, whose answer was lost
        if (!isAlone) last = number;
        Batch batch;
        for (std::size_t i = 0; i < records.size(); ++i) apply(name, device, records[i], batch);
        // Comes after the loop, because an "identify" record may move events that stood before it
        // in the batch.
        for (auto& [person, sent] : batch.events) addToJourney(server, person, device, std::move(sent));
        return {.status = 200, .body = "{}"};
    }

    template <class Record>
    bool hasRoomFor(const std::string& id) const {
        // A known id always finds room. The limit on their number only stops new ones.
        return id.size() <= longestId && (state().has<Record>(id) || state().names<Record>().size() < mostKnown);
    }

    // Sorts one record by its "what": "track" is an event, "identify" a sign-in, and the rest goes
    // to the profile. In a sign-in "id" is the person until now and "name" the player. Records
    // that name too many people are dropped silently.
    void apply(const std::string& service, const std::string& device, Json record, Batch& batch) {
        const std::string what = record["what"].asText(), name = record["name"].asText();
        std::string person = record["id"].asText();
        if (person.empty()) {  // this service only knows the device
            // Read anew for each record, because a sign-in earlier in the batch may have changed
            // it.
            const std::string& player = state().get<CollectedDevice>(device).player;
            person = player.empty() ? device : player;
        }
        if (!batch.mayName(person)) return;
        if (what == "track") {
            batch.events[person].push_back(tracked(service, name, std::move(record)));
        } else if (what == "identify") {
            // The order matters: a sign-in is counted only if it has a name and that name is
            // admitted. The third one in a batch is ignored.
            const bool isPossible = !name.empty() && batch.mayName(name) && ++batch.signIns <= mostSignIns;
            if (isPossible) join(device, person, name, batch.events);
        } else if (!changeProfile(service, person, what, name, std::as_const(record)["value"])) {
            // The refused property becomes an entry in the journey, where the person's page marks
            // it with this reason.
            record["service"] = service, record["refused"] = "more than 20 properties, or characters in its name";
            batch.events[person].push_back(std::move(record));
        }
    }

    // Completes an event for the journey. An install event arrives with a token as its name and
    // gets a readable description instead. An event that the platform would refuse is kept, with
    // the reason beside it.
    Json tracked(const std::string& service, const std::string& name, Json event) const {
        event["service"] = service;
        if (service == "installs")
            event["name"] = getDescriptionByAdjustEvent(adjustEventTypeOfToken(name), &gameDataOf(server));
        if (service == "platform")
            if (const std::string why = whyRefused(name, event["value"]); !why.empty()) event["refused"] = why;
        return event;
    }

    // False if the platform's analytics would refuse the property, which its developers want to know.
    bool changeProfile(const std::string& service, const std::string& person, const std::string& what,
                       const std::string& name, const Json& value) {
        const bool isOfPlatform = service == "platform";
        const std::string whose = isOfPlatform ? ProductProfile::onPlatform(person) : person;
        // True means that there is nothing to report, not that the property was stored. What
        // exceeds the collector's own limits is dropped in silence.
        if (!hasRoomFor<ProductProfile>(whose) || name.size() + writeJson(value).size() > longestProperty) return true;
        auto& profile = state().change<ProductProfile>(whose);
        // Must be found out before the property is opened for writing below. The const access only
        // looks and adds no entry.
        const bool isNew = std::as_const(profile.properties)[std::string_view(name)].isNull();
        if (isOfPlatform && isNew && (profile.properties.size() >= mostProperties || !isPlain(name))) return false;
        if (isNew && profile.properties.size() >= mostOfProfile) return true;
        Json& property = profile.properties[std::string_view(name)];
        // "set" overwrites, "once" fills only what is still null, and "add" makes 7 of 4 and 3.
        // "charge" adds to the person's dollars instead.
        if (what == "set" || (what == "once" && property.isNull())) property = value;
        if (what == "add") property = property.asDouble() + value.asDouble();
        if (what == "charge") profile.charged += value.asDouble();
        return true;
    }

    // Gives the player what was known under the earlier id and under the device: first the events
    // waiting in this batch, then the stored journeys. From now on, records from this device
    // without an id are the player's too.
    void join(const std::string& device, const std::string& person, const std::string& player, Events& events) {
        state().change<CollectedDevice>(device).player = player;
        for (auto& from : {person, device}) {
            // The player may have been known by this id already; then there is nothing to move.
            if (from == player) continue;
            if (auto found = events.find(from); found != events.end()) {
                auto moved = std::move(found->second);
                // Without this, take() would also write an entry under the old id at the end of
                // the batch.
                events.erase(found);
                for (auto& event : moved) events[player].push_back(std::move(event));
            }
            joinJourneys(server, from, player);
        }
    }

    GameServer& server;
};
const ServerPageClass<CollectorPage> collectorPage;

}

}
