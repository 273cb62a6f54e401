#pragma once
#include <functional>
#include <set>

#include "engine/describe/Json.h"

namespace Game {

using namespace engine;

// Compares an object that was read with the text it came from. Gives the difference as "course.hole is missing", or
// none.
std::optional<std::string> differenceBetween(const Json& read, const Json& given, const std::string& place = {});

// One kind of objects whose text does not say which kind they are.
template <class Base>
struct WrittenKind {
    Json members;  // the members that a new object writes
    std::function<std::shared_ptr<Base>(const Json& json)> read;
};
template <class Base, class T>
WrittenKind<Base> kindOf() {
    return {T().written(), [](const Json& json) { return std::make_shared<T>(fromJson<T>(json)); }};
}

// Reads such objects again. The kind is the one with the same members. Text with a missing, unknown or different member
// is refused, so that no test is played by half.
template <class Base>
class KindsByMembers {
public:
    KindsByMembers(std::string what, std::vector<WrittenKind<Base>> kinds)
        : what(std::move(what)), kinds(std::move(kinds)) {}

    std::shared_ptr<Base> read(const Json& json) const {  // Throws JsonError
        const auto* object = json.as<Json::Object>();
        if (!object) throw JsonError("this is no " + what);
        const WrittenKind<Base>* likest = nullptr;
        int fewest = 0;  // number of different members
        for (const auto& kind : kinds) {
            const auto& own = *kind.members.template as<Json::Object>();
            int differing = 0;
            for (auto& [name, value] : own) differing += !object->contains(name);
            for (auto& [name, value] : *object) differing += !own.contains(name);
            if (!likest || differing < fewest) likest = &kind, fewest = differing;
        }
        auto found = likest->read(json);
        if (const auto difference = differenceBetween(found->written(), json)) throw JsonError(*difference);
        return found;
    }

private:
    std::string what;
    std::vector<WrittenKind<Base>> kinds;
};

}
