#pragma once
#include "engine/describe/Json.h"

// JSON as the publisher's telemetry writes it: ASCII only, without blanks, and with members that are null.
namespace Tarnwick {

std::string Serialize(const engine::Json& value);
engine::Json Deserialize(std::string_view json);  // an empty text gives null; throws engine::JsonError

}
