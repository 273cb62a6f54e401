/*
 * Checks that an object read from JSON writes the same members and values as the text it came
 * from. KindsByMembers::read calls this once it has chosen a kind, and throws the answer as a
 * JsonError.
 */
#include "debug/golfer/KindsByMembers.h"

namespace Game {

namespace {

constexpr std::string_view unreadable = "\xEF\xBF\xBD";  // stands for damaged letters

bool isNumber(const Json& json) { return json.as<std::int64_t>() || json.as<double>(); }

// Numbers are compared as floats, because fractions are stored as floats, and 5 may stand for 5.0.
bool isSameValue(const Json& read, const Json& given) {
    if (isNumber(read) && isNumber(given)) return float(read.asDouble()) == float(given.asDouble());
    return read == given;
}

std::string inside(const std::string& place, std::string_view name) {
    return place.empty() ? std::string(name) : place + "." + std::string(name);
}

}

std::optional<std::string> differenceBetween(const Json& read, const Json& given, const std::string& place) {
    const auto *ours = read.as<Json::Object>(), *theirs = given.as<Json::Object>();
    if (ours && theirs) {
        // Two loops are needed: this one finds names that only the text has, the next one names
        // that only the object writes.
        for (auto& [name, value] : *theirs)
            if (!ours->contains(name)) return inside(place, name) + " is unknown";
        for (auto& [name, value] : *ours) {
            if (!theirs->contains(name)) return inside(place, name) + " is missing";
            if (auto found = differenceBetween(value, given[name], inside(place, name))) return found;
        }
        return {};
    }
    // Anything that is not a pair of objects ends here and is compared as a whole, lists included.
    const bool isReadable = given.asText().find(unreadable) == std::string::npos;
    if (isReadable && isSameValue(read, given)) return {};
    return place + " cannot be " + writeJson(given).substr(0, 80);
}

}
