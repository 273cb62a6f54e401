#pragma once

namespace Game {

// The `linkedId` of an event's picture that leads nowhere.
inline constexpr const char* leadsNowhere = "NONE";

}
