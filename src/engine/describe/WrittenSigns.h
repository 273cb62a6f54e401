#pragma once
#include "engine/describe/Written.h"

namespace engine::detail {

// The text with all quotes, brackets and commas that it needs. None where hardly any is right: that is no JSON.
std::optional<std::string> mendSigns(std::string_view text, const std::string& file, WrittenMistakes& mistakes);

}
