#include "server/GameDataDocument.h"

#include "engine/math/ContentHash.h"
#include "models/GlobalGameData.h"
#include "server/UsualFigures.h"

namespace Game {

using namespace engine;

namespace {

using Kind = Written::Kind;

constexpr const char* anyBall = "mystery";  // in the rewards of bags: one that is drawn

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

bool isText(const Written& written) { return written.plain.as<std::string>(); }

bool isAlike(const Written& written, const Written& usual) {
    return written.kind == usual.kind && isText(written) == isText(usual);
}

// Figures that nothing stands beside: where one is missing or is of another kind, the usual one counts. Where the usual
// list has a single entry, all entries are like that one.
void followUsual(Written& written, const Written& usual, WrittenMistakes& mistakes) {
    const auto expected = [](const Written& figure) { return "expected something like " + writeJson(figure.json()); };
    for (auto& [name, figure] : usual.members) {
        Written* own = written.member(name);
        if (!own) {
            mistakes.add(written, name, "is missing");
            written.members.emplace_back(name, figure);
        } else if (!isAlike(*own, figure)) {
            mistakes.add(*own, name, expected(figure));
            *own = figure;
        } else {
            followUsual(*own, figure, mistakes);
        }
    }
    if (usual.elements.size() != 1) return;
    const Written& entry = usual.elements.front();
    std::erase_if(written.elements, [&](Written& each) {
        if (!isAlike(each, entry)) return mistakes.add(each, "", expected(entry)), true;
        return followUsual(each, entry, mistakes), false;
    });
}

// Rounds are counted by the number and the par of each hole.
void completeHole(Written& hole, std::int64_t number, WrittenMistakes& mistakes) {
    constexpr std::int64_t usualPar = 4;
    if (hole.kind != Kind::Object) return;
    for (const auto& [name, usual] : {std::pair("hole", number), std::pair("par", usualPar)}) {
        if (!hole.member(name)) hole.members.emplace_back(name, Written{.kind = Kind::Plain, .plain = Json(0)});
        Json& figure = hole.member(name)->plain;
        if (!figure.as<std::int64_t>() || figure.asInt() > 0) continue;
        mistakes.add(hole, name, "expected a number above 0");
        figure = Json(usual);
    }
}

// A course whose files are not found is played from those that are called like itself.
void completeCourses(Written& document, const Folder& files, WrittenMistakes& mistakes) {
    Written* courses = document.member("courseConfig");
    if (!courses) return;
    for (auto& [id, course] : courses->members) {
        if (course.kind != Kind::Object) continue;
        Written* asset = course.member("asset");
        const std::string name = asset ? asset->plain.asText() : "";
        if (files.exists(id) && (name.empty() || !files.exists(name))) {
            mistakes.add(asset ? *asset : course, "asset", "there are no files of a course " + name);
            std::erase_if(course.members, [](auto& member) { return member.first == "asset"; });
            course.members.emplace_back("asset", Written{.kind = Kind::Plain, .plain = Json(id)});
        }
        if (Written* holes = course.member("holeInfo"))
            for (std::size_t i = 0; i < holes->elements.size(); ++i)
                completeHole(holes->elements[i], std::int64_t(i) + 1, mistakes);
    }
}

// Tours count from 1, and each leads to the next one. One that is lost is like that beside it.
void completeTours(Written& tours, WrittenMistakes& mistakes) {
    std::size_t last = 2 * tours.members.size();  // more can't be lost
    while (last > 0 && !tours.member(std::to_string(last))) --last;
    for (std::size_t i = 0; i < last; ++i) {
        const std::string id = std::to_string(i + 1);
        if (tours.member(id)) continue;
        mistakes.add(tours, id, "is missing");
        tours.members.emplace(tours.members.begin() + std::ptrdiff_t(std::min(i, tours.members.size())), id, Written());
    }
}
// Otherwise newcomers could play nowhere.
void openFirstTour(Written& tours, WrittenMistakes& mistakes) {
    constexpr const char* trophies = "trophiesRequiredToUnlock";
    Written* first = tours.member("1");
    Written* needed = first ? first->member(trophies) : nullptr;
    if (!needed || needed->plain == Json(0)) return;
    mistakes.add(*needed, trophies, "the first tour is open to all");
    *needed = Written{.kind = Kind::Plain, .plain = Json(0)};
}

// A ball meets each of the usual grounds, and each way to swing has its figures, once.
void completeTunings(Written& tunings, const Written& usual) {
    for (const auto& [list, kind] :
         {std::pair("terrainTunings", "terrainType"), std::pair("swingTypeTunings", "swingType")}) {
        Written* own = tunings.member(list);
        if (!own) continue;
        own->kind = Kind::List;
        std::set<std::string> known;
        std::erase_if(own->elements, [&](const Written& each) {
            const Written* its = each.member(kind);
            return each.kind == Kind::Missing || !its || !known.insert(its->plain.asText()).second;
        });
        for (auto& each : usual.member(list)->elements)
            if (known.insert(each.member(kind)->plain.asText()).second) own->elements.push_back(each);
    }
}

Json withHash(Json document) {
    document["shaHash"] = ContentHash().add(writeJson(document)).text();
    return document;
}

void writeSettingsAsTexts(Written& document) {
    if (Written* settings = document.member("settings"))
        for (auto& [name, value] : settings->members)
            if (value.kind != Kind::Missing && !value.plain.as<std::string>()) {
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
    if (!mistakes.all.empty()) throw std::runtime_error(mistakes.all.front());
    writeSettingsAsTexts(document);
    return withHash(document.json());
}

Json readGameData(const Folder& folder, const std::string& name, WrittenMistakes& mistakes) {
    Written document = assembleWritten(folder, name, mistakes);
    if (document.members.empty()) return withHash(Json::object());  // the content of a test
    WrittenMistakes none;
    const Written usual = parseWritten(usualFigures, "", none);
    followUsual(document, usual, mistakes);
    completeCourses(document, Folder(folder.at("").parent_path() / "courses"), mistakes);
    if (Written* tours = document.member("h2hConfig")) completeTours(*tours, mistakes);
    writeSettingsAsTexts(document);
    Written sound = document;  // its names are what those in the document must lead to
    const auto names = fromWritten<GlobalGameData>(std::move(sound), none);
    engine::detail::mendWritten(document, typeOf<GlobalGameData>(), mistakes, referencesTo(names));
    if (Written* tours = document.member("h2hConfig")) openFirstTour(*tours, mistakes);
    completeTunings(*document.member("physicsTuningsData"), *usual.member("physicsTuningsData"));
    return withHash(document.json());
}

WrittenReferences referencesTo(const GlobalGameData& data) {
    return [&data](const std::type_info& type, std::string_view member, const Written& value,
                   Written& record) -> std::string {
        const std::string name = value.plain.asText();
        const auto expect = [&](const char* what, const auto&... known) {
            const bool isKnown = name.empty() || (known.empty() && ...) || (known.contains(name) || ...);
            return isKnown ? std::string() : "there is no " + (what + (" " + name));
        };
        if (member == "rewardId" || member == "standardRewardId" || member == "premiumRewardId" ||
            member == "rewardIds" || member == "rewards")
            return expect("reward", data.rewards);
        const bool isCategory = type == typeid(BallProgressionItem::CategoryInfo);
        if (member == "ball" || (member == "ballId" && !isCategory && name != anyBall))
            return expect("ball", data.ballProgressionConfig, data.miniGolfBallProgressionConfig);
        if (member == "clubId") return expect("club", data.clubProgressionConfig, data.miniGolfClubProgressionConfig);
        if (member == "clubBagId" || member == "lockedBagId") return expect("bag", data.clubBags);
        if (member == "course") return expect("course", data.courseConfig);
        Written* course = member == "hole" ? record.member("course") : nullptr;
        const auto* known = course ? data.courseConfig.get(course->plain.asText()) : nullptr;
        if (!known || (*known)->holeInfos.empty() || (*known)->getHoleInfo(int(value.plain.asInt()))) return "";
        course->kind = Kind::Missing;  // the hole that stands in for this one may be on another course
        return (*known)->id + " has no hole " + std::to_string(value.plain.asInt());
    };
}

}
