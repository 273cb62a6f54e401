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
    void useCloseDetail(bool close);
    void setFarFade(float fade);
    void setCloseZoom(bool isOn);
    bool isZoomWanted(const HoleCameraApi& cameras, const CourseArtData& course);

    float groundReference;
    std::optional<bool> isClose, isZoomed;  // as they were written last
    std::optional<float> farFade;
    std::optional<Vec3> lastZoomPlace;
};

}
