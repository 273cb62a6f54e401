#pragma once
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/object/OrderedMap.h"
#include "engine/time/Time.h"

// What all records of the server need. Members of a `describe` list are on the wire under the names given there; the
// others are the client's own. Objects of the server keep their order, so maps are OrderedMap.
namespace engine {
template <class T>
class Fields;
}

namespace Game {

using namespace engine;

template <class K, class V>
using Map = OrderedMap<K, V>;

}
