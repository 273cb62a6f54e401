#pragma once
#include <ranges>

#include "engine/describe/Json.h"

namespace Game {

using namespace engine;

// Returns the map's value under the key, or the default. `getOrCreate` also puts the default into the map.
template <class M>
typename M::mapped_type getOrDefault(const M& map, const typename M::key_type& key,
                                     typename M::mapped_type defaultVal = {}) {
    auto found = map.find(key);
    return found == map.end() ? defaultVal : found->second;
}
template <class M, class Provider>
typename M::mapped_type& getOrCreate(M& map, const typename M::key_type& key, Provider provider) {
    if (!map.contains(key)) map[key] = provider();
    return map.find(key)->second;
}

// Returns the object under the key, or none if there is nothing. An empty object may arrive as an empty list. Throws
// JsonError for anything else.
inline std::optional<Json::Object> getDictionary(const Json& map, std::string_view key) {
    const Json& value = map[key];
    if (value.isNull()) return std::nullopt;
    if (auto* object = value.as<Json::Object>()) return *object;
    if (auto* list = value.as<Json::List>(); list && list->empty()) return Json::Object();
    throw JsonError("GetDictionary(\"" + std::string(key) +
                    "\") -- Type is actually: " + writeJson(value).substr(0, 80));
}

// Returns the first or last element that fits, or an empty one.
template <class L>
std::ranges::range_value_t<L> FirstOrDefault(const L& list, auto checkFunction) {
    auto found = std::ranges::find_if(list, checkFunction);
    return found == std::ranges::end(list) ? std::ranges::range_value_t<L>() : *found;
}
template <class L>
std::ranges::range_value_t<L> LastOrDefault(const L& list, auto checkFunction) {
    return FirstOrDefault(std::views::reverse(list), checkFunction);
}

}
