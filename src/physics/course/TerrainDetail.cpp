/*
 * Adapts the look of the ground to the current camera's height above a reference level, through
 * one scenery keyword and two shared scenery values. On each call of follow the height picks the
 * detail, the far fade and the close zoom. The setters remember what they wrote last and return
 * early when nothing changes, so follow can be called over and over without rewriting the scenery.
 */
#include "physics/course/TerrainDetail.h"

#include "engine/text/PlainText.h"
#include "engine/world/World.h"
#include "physics/ball/Ball.h"
#include "physics/course/CourseParts.h"

namespace Game {

static const std::string closeKeyword = "_GLOBAL_TERRAIN_LOD_0";

TerrainDetail::TerrainDetail(float groundReference) : groundReference(groundReference) {
    // The remembered values start out empty, so these three calls do write and give the scenery a
    // known state.
    useCloseDetail(true);
    setFarFade(0);
    setCloseZoom(false);
}

void TerrainDetail::useCloseDetail(bool close) {
    if (isClose == close) return;
    isClose = close;
    auto& scenery = World::current().part<Scenery>();
    close ? scenery.enable(closeKeyword) : scenery.disable(closeKeyword);
}
void TerrainDetail::setFarFade(float fade) {
    if (farFade == fade) return;
    farFade = fade;
    World::current().part<Scenery>().shared.set("_TerrainFarLODFade", fade);
}
void TerrainDetail::setCloseZoom(bool isOn) {
    if (isZoomed == isOn) return;
    isZoomed = isOn;
    World::current().part<Scenery>().shared.set("_GlobalTerrainZoom", isOn ? 1.0f : 0.0f);
}

void TerrainDetail::follow(const HoleCameraApi& cameras, const CourseArtData& course, const HoleArtData* hole) {
    const Node* camera = cameras.currentCamera();
    if (!camera) return;
    const float height = camera->position().y - groundReference + (hole ? hole->OffsetLOD : 0);
    // The floor of 1 keeps the division below from dividing by zero. With no hole the band runs
    // from 150 to 250 feet, so a height of 200 gives a fade of 0.5.
    const float width = std::max((hole ? hole->FadeWidthLODMult : 1) * cCAMERA_HEIGHT_LOD_WIDTH, 1.0f);
    if (height >= cCAMERA_HEIGHT_LOD_START + width) {
        useCloseDetail(false);
        setFarFade(1);
        setCloseZoom(false);
        return;
    }
    useCloseDetail(true);
    setFarFade(std::clamp((height - cCAMERA_HEIGHT_LOD_START) / width, 0.0f, 1.0f));
    // Without a ball in view the zoom stays as it was; isZoomWanted dereferences the ball, so this
    // check must come first.
    if (!cameras.ballInView()) return;
    const bool isWanted = isZoomWanted(cameras, course);
    setCloseZoom(isWanted);
    if (isWanted) lastZoomPlace = camera->position();
}

bool TerrainDetail::isZoomWanted(const HoleCameraApi& cameras, const CourseArtData& course) {
    constexpr float samePlace = 2, farthestGround = 20, longestAge = 0.5f;  // feet, feet, seconds
    const Node& camera = *cameras.currentCamera();
    Ball& ball = *cameras.ballInView();
    const Vec3 place = camera.position();
    if (glm::dot(place, place) > 0.0001f) {
        // The place is renewed on each call that wants the zoom, so a camera that moves by two
        // feet or less between calls keeps it on without a look at the ball.
        if (lastZoomPlace && glm::distance(place, *lastZoomPlace) <= samePlace) return true;
        if (place.y - ball.position().y < course.CloseLODDistance * 1.75f) {
            auto toGround = ball.getDistanceFromGround(longestAge, farthestGround);
            if (toGround && *toGround < farthestGround) return true;
        }
    }
    return isSameWord(camera.name(), "SwingCamera") || isSameWord(camera.name(), "PuttingSwingCamera");
}

}
