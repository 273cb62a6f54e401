#pragma once
#include <set>

#include "engine/describe/Json.h"
#include "server/GameServer.h"

// What has begun beside a mistake in its file goes on with what the host mends there. All that could be read stays as it was
// promised, whatever else the host has written meanwhile.
namespace Game {

// Where mistakes were told: "entries/0/rules". A place that ends in "/" is an object or a list that may lack something.
using MistakenPlaces = std::set<std::string>;

// In a file, or in one member of it. `read` is the JSON of what the game has read there.
MistakenPlaces mistakenPlaces(const GameServer& server, const std::string& file, const std::string& read,
                              const std::string& member = {});

// The JSON of what has begun, with what the present one has in those of its mistaken places where no mistake is told any
// more: they leave `places`. Empty if there are none.
std::string withMended(MistakenPlaces& places, const std::string& begun, const std::string& present,
                       const MistakenPlaces& presentPlaces);

}
