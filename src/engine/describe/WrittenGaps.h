#pragma once
#include "engine/describe/Written.h"

// What is missing in a text, or was left out as a mistake, is like what stands beside it.
namespace engine::detail {

struct Neighbour {
    std::string key;  // in the list or map that all of them are in
    Written* written;
};

void fillGaps(const std::vector<Neighbour>& all);
// Likewise for the members of records: each is like that of the others.
void fillRecords(const std::vector<Neighbour>& all, const Type& type, WrittenMistakes& mistakes);

}
