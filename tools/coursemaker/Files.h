#pragma once
#include <map>
#include <string>

#include "Survey.h"

namespace Game::coursemaker {

// Everything that a hole consists of, as files: their names below the content folder, and what stands in them.
std::map<std::string, std::string> makeFiles(const std::string& course, int hole, const Survey& survey);

}
