/*
 * Lets the face of one board join the manager's list, take a picture and tell whether a camera
 * sees it. A face without a renderer, or one made while the channel is closed, destroys its
 * parent, which is the whole board, and does not join the list.
 */
#include "features/ads/boards/BannerAd.h"

#include "camera/CameraGround.h"
#include "engine/files/Content.h"
#include "engine/math/Functions.h"
#include "engine/picture/GraphicsDevice.h"
#include "features/ads/boards/BannerAdsManager.h"

namespace Game {

static const ComponentClass<BannerAd> bannerAdClass("BannerAd");

void BannerAd::created() {
    auto* manager = BannerAdsManager::instance();
    if (!manager) return;  // a preview
    auto* face = node().get<MeshRenderer>();
    if (!face || !manager->isCurrentAdChannelEnabled()) return node().parent()->destroy();
    face->values.set("_AdColorTint", inLight(adColorTint));
    manager->addAd(*this);
}

void BannerAd::destroyed() {
    if (auto* manager = BannerAdsManager::instance()) manager->removeAd(*this);
}

void BannerAd::show(const std::string& picture) {
    const auto file = world().part<Content>().read("pictures/" + picture + ".png");
    if (!file) return;
    shown = picture;
    auto& graphics = world().part<Graphics>();
    // The name is already kept here, so without a screen picture() still answers and only the
    // texture is left out.
    if (!graphics.hasDevice()) return;
    auto& values = node().get<MeshRenderer>()->values;
    values.set("_MainTex", graphics.device().texture(decodeImage(*file), Filter::Mipmaps));
    values.set("color", inLight(adColorTint));
}

bool BannerAd::isSeenBy(const Camera& camera) const {
    constexpr float farthest = 600;  // feet; beyond, nobody can tell what is on it
    const Vec3 eye = camera.node().position(), place = node().position(), way = place - eye;
    const float distance = glm::length(way);
    // A distance of zero also ends here, since the dot product is then 0, so the division below is
    // never by zero.
    if (distance > farthest || glm::dot(way, node().up()) >= 0) return false;  // from behind: up() points out of it
    const Vec3 ahead = camera.node().forward();
    const float halfField = std::cos(camera.field / 2 * degrees);
    return glm::dot(way / distance, ahead) > halfField && !CameraGround::hides(eye, place);
}

}
