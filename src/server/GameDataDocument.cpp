/*
 * Joins the .json files of a folder into one document and makes of it the JSON that clients get,
 * with a hash over it. assembleGameData gives up at the first mistake, while readGameData collects
 * them and repairs the document in a fixed order: fillGaps, settings as texts, mendWritten,
 * fillLastGaps and at last the hash. mendWritten checks names with the functions from
 * referencesTo, which look them up in an earlier reading of the same document.
 */
#include "server/GameDataDocument.h"

#include "engine/math/ContentHash.h"
#include "engine/text/PlainText.h"
#include "models/GameDataVocabulary.h"
#include "models/GlobalGameData.h"
#include "models/StoreSection.h"

namespace Game {

using namespace engine;

namespace {

using Kind = Written::Kind;

constexpr const char* anyBall = "mystery";  // in the rewards of bags: one that is drawn

// Joins objects one level deep. What came first stays and the later one is told as a mistake, so
// the order of the files decides.
void add(Written& document, const std::string& name, Written&& member, WrittenMistakes& mistakes) {
    Written* present = document.member(name);
    if (!present) return void(document.members.emplace_back(name, std::move(member)));
    if (present->kind != Kind::Object || member.kind != Kind::Object)
        return mistakes.add(member, name, "stands in " + present->place() + ", too");
    for (auto& [key, value] : member.members)
        if (const Written* known = present->member(key))
            mistakes.add(value, key, "stands in " + known->place() + ", too");
        else
            present->members.emplace_back(key, std::move(value));
}

Json withHash(Json document) {
    // The right side is evaluated first, so the hash is taken before this member is set and does
    // not depend on itself.
    document["shaHash"] = ContentHash().add(writeJson(document)).text();
    return document;
}

void writeSettingsAsTexts(Written& document) {
    if (Written* settings = document.member("settings"))
        for (auto& [name, value] : settings->members)
            if (value.kind != Kind::Missing && !value.plain.as<std::string>()) {
                // The number 10 becomes the text "10", and a list becomes one text with its JSON.
                // Values that are texts already are passed over, as they would gain a second pair
                // of quotes.
                value.plain = Json(writeJson(value.json()));
                value.kind = Kind::Plain;
            }
}

}

Written assembleWritten(const Folder& folder, const std::string& name, WrittenMistakes& mistakes) {
    Written document;
    document.kind = Kind::Object;
    document.file = std::make_shared<const std::string>(name);
    for (const std::string& file : folder.files()) {
        if (!file.ends_with(".json")) continue;
        // A file that can't be read counts as an empty text.
        Written written = parseWritten(folder.read(file).value_or(""), name + "/" + file, mistakes);
        if (written.kind == Kind::Object)
            for (auto& [member, value] : written.members) add(document, member, std::move(value), mistakes);
        else if (written.kind != Kind::Missing)
            mistakes.add(written, "", "expected an object");
    }
    return document;
}

Json assembleGameData(const Folder& folder) {
    WrittenMistakes mistakes;
    Written document = assembleWritten(folder, "gamedata", mistakes);
    // Nothing is repaired on this way, so a single mistake must keep the data from going out.
    if (!mistakes.all.empty()) throw std::runtime_error(mistakes.all.front());
    writeSettingsAsTexts(document);
    return withHash(document.json());
}

Json readGameData(const Folder& folder, const std::string& name, WrittenMistakes& mistakes, const Folder& notes) {
    Written document = assembleWritten(folder, name, mistakes);
    if (document.members.empty()) return withHash(Json::object());  // the content of a test
    // Takes the mistakes of the first reading below, which are dropped; mendWritten gets the list
    // that is told.
    WrittenMistakes none;
    fillGaps(document, Folder(folder.at("").parent_path() / "courses"), notes, mistakes);
    // Has to come after fillGaps, which compares the settings with the usual numbers and lists. As
    // texts, those would count as being of another kind.
    writeSettingsAsTexts(document);
    Written sound = document;  // its names are what those in the document must lead to
    const auto names = fromWritten<GlobalGameData>(std::move(sound), none);
    // The checks hold pointers into `names`, so it has to live until this call is over.
    engine::detail::mendWritten(document, typeOf<GlobalGameData>(), mistakes, referencesTo(names));
    for (const Field& each : static_cast<const RecordType&>(typeOf<GlobalGameData>()).get().fields)
        if (each.name != "shaHash" && !document.member(each.name)) mistakes.add(document, each.name, "is missing");
    fillLastGaps(document, mistakes);
    return withHash(document.json());
}

std::string missingLink(const GlobalGameData& data, const std::string& link) {
    // As features add them to InAppLinks.
    static const std::set<std::string> places{"bag",    "friends", "battles", "news",  "clubs",    "pins",
                                              "season", "store",   "h2h",     "modes", "nosocial", "tournaments"};
    // The link "store/coins" has the parts "store" and "coins". A web address has "https:" or
    // "http:" as its first part.
    const auto parts = partsOfLink(link);
    const std::string& place = parts[0];
    if (link.empty() || place == "https:" || place == "http:") return "";
    bool isKnown = places.contains(place);
    if (place == "store" && parts.size() > 1) isKnown = storeInternalLinks().contains(parts[1]);
    const auto isLinked = [&](auto& challenge) { return isSameWord(challenge.first, parts[2]); };
    // "tournaments" alone leads somewhere, and so does "tournaments/vip_categories".
    // "tournaments/challenge" needs the name of a known challenge as its third part, and the test
    // of the size comes before isLinked reads that part.
    if (place == "tournaments" && parts.size() > 1)
        isKnown = parts[1] == "vip_categories" ||
                  (parts[1] == "challenge" && parts.size() > 2 && std::ranges::any_of(data.challenges, isLinked));
    return isKnown ? "" : "no link leads to " + link;
}

// The functions keep pointers and references to `data`, which therefore has to outlive them. Each
// returns what is wrong, or an empty text.
WrittenReferences referencesTo(const GlobalGameData& data) {
    const auto oneOf = [](const char* what, const auto&... known) {
        return [what, ... known = &known](const std::string& name, Written&) -> std::string {
            // An empty name is accepted. So is any name if all the maps are empty, since one lost
            // part of the data would otherwise make each name that leads there a mistake. With two
            // maps, one that knows the name is enough.
            const bool isKnown = name.empty() || (known->empty() && ...) || (known->contains(name) || ...);
            return isKnown ? std::string() : "there is no " + (what + (" " + name));
        };
    };
    const auto ball = oneOf("ball", data.ballProgressionConfig, data.miniGolfBallProgressionConfig);
    const auto course = [&data, known = oneOf("course", data.courseConfig)](const std::string& name, Written& record) {
        const Written* hole = record.member("hole");
        const auto* its = hole && hole->plain.as<std::int64_t>() ? data.courseConfig.get(name) : nullptr;
        // The hole is looked at only if its number is whole and the course is known and lists
        // holes. In other cases the name of the course decides alone.
        if (!its || (*its)->holeInfos.empty() || (*its)->getHoleInfo(int(hole->plain.asInt())))
            return known(name, record);
        record.member("hole")->kind = Kind::Missing;  // the one that stands in for this may be on another course
        // Only the kind was changed above, so the number can still be read here.
        return name + " has no hole " + std::to_string(hole->plain.asInt());
    };
    return {{typeid(RewardName), oneOf("reward", data.rewards)},
            {typeid(BallName), ball},
            {typeid(PossibleBall),
             [ball](auto& name, Written& record) { return name == anyBall ? std::string() : ball(name, record); }},
            {typeid(ClubName), oneOf("club", data.clubProgressionConfig, data.miniGolfClubProgressionConfig)},
            {typeid(PinName), oneOf("pin", data.pinProgressionConfig)},
            {typeid(BagName), oneOf("bag", data.clubBags)},
            {typeid(CourseName), course},
            {typeid(GameLink), [&data](auto& link, Written&) { return missingLink(data, link); }}};
}

}
