#include "net/services/BuildSettings.h"

#include <cstdio>

#ifndef GOLF_REVISION
#define GOLF_REVISION "0000000000000000000000000000000000000000"
#endif

namespace Game {

static std::string versionText(const char* format) {
    char text[64];
    std::snprintf(text, sizeof text, format, BuildVersion::major, BuildVersion::minor, BuildVersion::patch,
                  BuildVersion::buildNumber);
    return text;
}

std::string BuildVersion::connectionText() { return versionText("%d.%d.%d.%d"); }
std::string BuildVersion::configurationText() { return versionText("%d.%02d.%02d.%d"); }
std::string BuildVersion::contentText() { return versionText("%d.%02d.%02d"); }
const char* BuildVersion::gitHash() { return GOLF_REVISION; }

void BuildSettings::useServer(const std::string& url) {
    configBaseUrl = url + "/config";
    fallbackGameServerUrl = contentUrl = url;
}

}
