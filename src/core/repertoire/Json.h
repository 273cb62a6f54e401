#pragma once
#include "engine/describe/Json.h"

// JSON as the publisher's telemetry writes it: ASCII only, without blanks; null members are kept.
namespace Tarnwick {

std::string Serialize(const engine::Json& value);
engine::Json Deserialize(std::string_view json);  // null for an empty text; throws engine::JsonError

}
