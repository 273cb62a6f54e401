#pragma once
#include "engine/describe/Written.h"

// The steps in which mistakes are mended.
namespace engine::detail {

// The text with all quotes, brackets and commas that it needs. None where hardly any is right: that is no JSON.
std::optional<std::string> mendSigns(std::string_view text, const std::string& file, WrittenMistakes& mistakes);
void writeTablesOut(Written& written, WrittenMistakes& mistakes);

// What is missing in a text, or was left out as a mistake, is like what stands beside it.
struct Neighbour {
    std::string key;  // in the list or map that all of them are in
    Written* written;
};
void fillGaps(const std::vector<Neighbour>& all);
// Likewise for the members of records: each is like that of the others.
void fillRecords(const std::vector<Neighbour>& all, const Type& type, WrittenMistakes& mistakes);

}
