#pragma once
#include <string_view>

namespace Game {

// The host publishes configuration and content for each package (BuildSettings::packageId). Testers' games ask under
// this name: they get the newest content, also while players are held on another release.
inline constexpr std::string_view testersPackage = "golf.client.testers";

}
