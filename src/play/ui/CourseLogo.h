/*
 * Builds the web address of a course's logo from the image host and the course's asset name, as a
 * PNG.
 */
#pragma once
#include "core/ContentHost.h"
#include "physics/shots/GolfGameSettings.h"

namespace Game {

inline std::string courseLogoUrl(const std::string& courseAssetName) {
    return imageHost() + "/courseLogo_" + courseAssetName + ".png";
}
// The logo of the course being played.
inline std::string courseLogoUrl() { return courseLogoUrl(GolfGameSettings::instance()->currentCourseAssetName); }

}
