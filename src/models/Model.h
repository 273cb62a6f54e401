#pragma once
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/object/OrderedMap.h"
#include "engine/time/Time.h"

// The headers that all records of the server need. Members in a `describe` list are sent under the names given there;
// other members only exist on this side. The server's objects have an order, so maps are OrderedMap.
namespace engine {
template <class T>
class Fields;
}

namespace Game {

using namespace engine;

template <class K, class V>
using Map = OrderedMap<K, V>;

// A record without members.
struct Empty {
    static void describe(Fields<Empty>&) {}
};

}
