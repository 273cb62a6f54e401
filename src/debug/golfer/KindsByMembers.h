#pragma once
#include <functional>
#include <set>

#include "engine/describe/Json.h"

namespace Game {

using namespace engine;

// What differs between an object that was read and the text it came from, as "course.hole is missing"; none when
// nothing does.
std::optional<std::string> differenceBetween(const Json& read, const Json& given, const std::string& place = {});

// One kind of objects that write themselves without saying which kind they are.
template <class Base>
struct WrittenKind {
    Json members;  // of a new one
    std::function<std::shared_ptr<Base>(const Json& json)> read;
};
template <class Base, class T>
WrittenKind<Base> kindOf() {
    return {T().written(), [](const Json& json) { return std::make_shared<T>(fromJson<T>(json)); }};
}

// Reads them again: the kind is the one with the same members. Whatever is missing, unknown or of another sort than it
// was written is refused, so that nobody plays half of a test.
template <class Base>
class KindsByMembers {
public:
    KindsByMembers(std::string what, std::vector<WrittenKind<Base>> kinds)
        : what(std::move(what)), kinds(std::move(kinds)) {}

    std::shared_ptr<Base> read(const Json& json) const {  // Throws JsonError
        const auto* object = json.as<Json::Object>();
        if (!object) throw JsonError("this is no " + what);
        const WrittenKind<Base>* likest = nullptr;
        int fewest = 0;  // members that differ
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
