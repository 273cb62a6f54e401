/*
 * Formats the build's version numbers as text and points the server addresses at a single host.
 */
#include "net/services/BuildSettings.h"

#include "engine/text/PlainText.h"

#ifndef GOLF_REVISION
#define GOLF_REVISION "0000000000000000000000000000000000000000"
#endif

namespace Game {

// Passes all four numbers whatever the format says; contentText() names only three, so the build
// number drops out.
static std::string versionText(const char* format) {
    return engine::formatted(format, BuildVersion::major, BuildVersion::minor, BuildVersion::patch,
                             BuildVersion::buildNumber);
}

std::string BuildVersion::connectionText() { return versionText("%d.%d.%d.%d"); }
std::string BuildVersion::configurationText() { return versionText("%d.%02d.%02d.%d"); }
std::string BuildVersion::contentText() { return versionText("%d.%02d.%02d"); }
const char* BuildVersion::gitHash() { return GOLF_REVISION; }

void BuildSettings::useServer(const std::string& url) {
    // The suffix is appended as is, so `url` must come without a trailing slash.
    configBaseUrl = url + "/config";
    fallbackGameServerUrl = contentUrl = url;
}

}
