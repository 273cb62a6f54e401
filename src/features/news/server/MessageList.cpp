/*
 * Turns the entries of a content file into messages for a moment or a span of time, and judges the
 * rules that say whom an offer is for. The constructor gives the calendar a check that reads each
 * entry as it will be read later, and throws where a name, rule, player or picture is wrong. For a
 * query, between() reads the entries anew, fills in id, times and version, and sorts them.
 */
#include "features/news/server/MessageList.h"

#include <sstream>

#include "engine/math/ContentHash.h"
#include "features/news/service/MessagingCommands.h"
#include "features/store/server/Rewards.h"
#include "server/GameDataDocument.h"
#include "server/GameDataPage.h"
#include "server/WrittenContent.h"

namespace Game {

namespace {

// The comparison is strict on both sides: "tour > 2" fails at 2 and holds at 3.
struct Rule {
    std::int64_t (*of)(const ServerCall& call);
    bool isAbove;  // or below
    std::int64_t border;
};

// Needs a player who has a User with a globalProgress; neither is checked here.
std::int64_t walletOf(const ServerCall& call, std::int64_t GlobalProgress::*currency) {
    return (*call.player.get<User>().globalProgress).*currency;
}

// Splits at commas, then at blanks: "tour > 2, gems < 50" gives two rules, and an empty text gives
// none. The signs need blanks around them, as "tour>2" would be read as one name and refused.
std::vector<Rule> rulesIn(const std::string& text) {
    using Call = ServerCall;
    static const std::map<std::string, std::int64_t (*)(const Call&)> questions{
        {"coins", [](const Call& call) { return walletOf(call, &GlobalProgress::virtualCoins); }},
        {"gems", [](const Call& call) { return walletOf(call, &GlobalProgress::premium); }},
        {"tour", [](const Call& call) { return std::int64_t(highestTourOf(call)); }},
        {"days",
         [](const Call& call) { return std::int64_t(daysSinceJoining(call.player.get<User>(), call.server.now())); }},
    };
    std::vector<Rule> rules;
    std::istringstream parts(text);
    for (std::string part; std::getline(parts, part, ',');) {
        std::istringstream words(part);
        std::string name, sign, more;
        std::int64_t border = 0;
        words >> name >> sign >> border;
        const auto found = questions.find(name);
        // Whatever is left after the number is a mistake: "tour > 2.5" reads 2 and then finds
        // ".5".
        if (!words || words >> more || found == questions.end() || (sign != "<" && sign != ">"))
            throw std::runtime_error("eligibilityRules: expected rules such as \"tour > 2, gems < 50\"");
        rules.push_back({found->second, sign == ">", border});
    }
    return rules;
}

// --- the list

constexpr const char* file = "messages.json";

// None for an empty entry, which stands for a time without a message.
std::shared_ptr<MessageItem> read(const Json& written) {
    if (!written.as<Json::Object>()) throw std::runtime_error("expected an object");
    if (written.size() == 0) return nullptr;
    // A copy, because texts given by language are packed into one string of JSON each before the
    // item is read from it.
    Json message = written;
    for (const char* text : {"header", "description", "body", "modalButtonText"})
        if (written[text].as<Json::Object>()) message[text] = writeJson(written[text]);
    auto item = fromJson<std::shared_ptr<MessageItem>>(message);
    if (!item) throw std::runtime_error("there is no such type of message: " + written["type"].asText());
    const auto* gift = dynamic_cast<const RewardMessageItem*>(item.get());
    // A gift without a reward could be shown but not claimed.
    if (gift && gift->rewardId.empty()) throw std::runtime_error("rewardId is missing");
    return item;
}

// Such an entry is a BannerConfig, too. False if it has nothing for this division.
bool showTo(int divisionId, const Json& written, MessageItem& message) {
    // Changes the message itself: picture and link of the division replace the general ones. On
    // false the message is as it was.
    auto* event = dynamic_cast<EventMessageItem*>(&message);
    if (!event || !written["divisions"].as<Json::Object>()) return false;
    const auto banners = fromJson<BannerConfig>(written);
    const auto* own = banners.divisions.get(divisionId);
    if (own) event->toasterImage = own->imageUrl, event->link = own->linkUrl;
    return own;
}

// Also for one time of the series, such as "cup-12".
bool isSeriesOf(GameServer& server, const char* file, const std::string& name) {
    const auto series = shareContent<Map<std::string, Empty>>(server, file);
    // The full name is tried first, so a series may have a "-" in its own name. Only then is
    // "cup-12" cut to "cup".
    return series->contains(name) || series->contains(name.substr(0, name.rfind('-')));
}

// The names that only messages use.
WrittenReferences namesIn(GameServer& server) {
    WrittenReferences names = referencesTo(gameDataOf(server));
    names[typeid(EventName)] = [&server](auto& id, auto&) {
        // An empty name is fine, as is the one that stands for no target.
        const bool isKnown = id.empty() || id == leadsNowhere || gameDataOf(server).challenges.contains(id) ||
                             isSeriesOf(server, "events/tournaments.json", id) ||
                             isSeriesOf(server, "events/battles.json", id);
        return isKnown ? std::string() : "there is no tournament, battle or challenge " + id;
    };
    names[typeid(OfferName)] = [&server](auto& id, auto&) {
        static const std::string special = "store.specialOffer.";
        // Only ids with this prefix are checked: of "store.specialOffer.spring" the name "spring"
        // is looked up, while other ids leave the name empty and pass.
        const std::string name = id.starts_with(special) ? id.substr(special.size()) : "";
        const Json own = readContent<Map<std::string, Json>>(server, "store/goods.json")["ownOffers"];
        bool isKnown = name.empty() || isSeriesOf(server, "events/offers.json", name);
        for (std::size_t i = 0; i < own.size(); ++i) isKnown |= own[i]["name"] == Json(name);
        return isKnown ? std::string() : "there is no offer " + id;
    };
    return names;
}

// Takes the names by value, since it puts its own check for strings into them.
void expectSound(GameServer& server, const std::shared_ptr<MessageItem>& message, WrittenReferences names) {
    const auto picture = [&server](auto& text, auto&) { return missingPicture(server, text); };
    bool lacksPicture = false;
    // Reports nothing yet, only remembers that a picture is missing. So a wrong name is thrown
    // first, and a missing picture becomes a SmallMistake only when all else is in order.
    names[typeid(std::string)] = [&](auto& text, auto& record) {
        lacksPicture |= !picture(text, record).empty();
        return std::string();
    };
    expectNamed(mistakeIn(message, names));
    // Without its picture, a message is still of use.
    if (lacksPicture) throw SmallMistake(mistakeIn(message, {{typeid(std::string), picture}}));
}

}

// With no rules the answer is true, so an offer without any is for all.
bool areMetBy(const std::string& eligibilityRules, const ServerCall& call) {
    return std::ranges::all_of(rulesIn(eligibilityRules), [&](const Rule& rule) {
        const std::int64_t value = rule.of(call);
        return rule.isAbove ? value > rule.border : value < rule.border;
    });
}

MessageList::MessageList(GameServer& server) : calendar(server, file, allSeries) {
    calendar.tryAll([&server, names = namesIn(server)](const Calendar<WrittenMessage>::Run& run) {
        const auto message = read(*run.entry);
        if (!message) return;
        const auto* motd = dynamic_cast<const MOTDMessageItem*>(message.get());
        // Called just for what it throws on a mistake in the rules.
        if (motd && motd->contextualOffer) (void)rulesIn(motd->contextualOffer->eligibilityRules);
        expectSound(server, message, names);
        expectPlayers(server, message->users, "users");
        // Each division's picture and link are written into the message in turn and checked like
        // the general ones.
        for (auto& division : gameDataOf(server).leagueDivisions)
            if (showTo(division.id, *run.entry, *message)) expectSound(server, message, names);
    });
}

MessageList::Messages MessageList::on(Instant when, std::optional<int> divisionId) const {
    return between(when, when, divisionId);
}

MessageList::Messages MessageList::between(Instant from, Instant to, std::optional<int> divisionId) const {
    Messages messages;
    auto runs = calendar.between(from, to);
    // The newest time of an entry has to come first, since the set below lets the first one
    // through and drops the later ones.
    std::ranges::reverse(runs);
    std::set<const WrittenMessage*> said;  // by its newest time alone; a gift comes with each
    for (auto& run : runs) {
        // Each call makes new items, so callers may change what they get without touching the list
        // or each other.
        auto message = read(*run.entry);
        if (!message) continue;
        if (!said.insert(run.entry).second && !dynamic_cast<const RewardMessageItem*>(message.get())) continue;
        message->id = run.id();
        message->startDate = run.start();
        message->purgeTime = run.end();
        // Clients take a text that was changed while it shows for a new one.
        message->updateVersion = int(ContentHash().add(writeJson<Json>(*run.entry)).value() % 1'000'000'000);
        // A player who moves to another division gets another version, and so the new picture: 500
        // becomes 503 for division 3. The hash is kept below a billion, which leaves room in an
        // int for this sum.
        if (divisionId && showTo(*divisionId, *run.entry, *message)) message->updateVersion += *divisionId;
        messages.push_back(std::move(message));
    }
    // Has to be stable, so that messages with the same order stay sorted from newest to oldest.
    std::ranges::stable_sort(messages, {}, &MessageItem::order);
    return messages;
}

}
