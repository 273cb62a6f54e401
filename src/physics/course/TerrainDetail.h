#pragma once
#include "engine/picture/Scenery.h"
#include "physics/course/ArtData.h"

namespace Game {

struct HoleCameraApi;

// Keeps the detail of the ground's surface in step with the camera: fine from close by, plain from high above.
class TerrainDetail {
public:
    static constexpr float cCAMERA_HEIGHT_LOD_START = 150, cCAMERA_HEIGHT_LOD_WIDTH = 100;  // feet above the ground

    explicit TerrainDetail(float groundReference);  // the height from which the camera's is counted
    void follow(const HoleCameraApi& cameras, const CourseArtData& course, const HoleArtData* hole);

private:
    enum class Write { WhenChanged, Always };
    void useCloseDetail(bool isClose, Write write);
    void setFarFade(float fade, Write write);
    void setCloseZoom(bool isOn, Write write);
    bool isZoomWanted(const HoleCameraApi& cameras, const CourseArtData& course);

    float groundReference;
    bool isClose = false, isZoomed = false;
    float farFade = 0;
    std::optional<Vec3> lastZoomPlace;
};

}
