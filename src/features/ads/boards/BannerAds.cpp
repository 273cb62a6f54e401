/*
 * Puts boards beside a hole and adds up how long their pictures are seen. When a hole is loaded,
 * the manager places its boards, the faces add themselves to the manager's list, and the server's
 * answer gives them pictures. On every 15th frame update() credits time to the pictures that the
 * registered camera sees. A changed channel or a new list of switches runs follow(), which on the
 * step from running to paused forgets the camera and sends the collected times.
 */
#include "features/ads/boards/BannerAds.h"

#include "camera/CameraGround.h"
#include "camera/GolfCameraSequence.h"
#include "core/CrashManager.h"
#include "core/Log.h"
#include "core/events/Hear.h"
#include "core/time/TimeUtil.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/files/Content.h"
#include "engine/math/Functions.h"
#include "engine/net/Network.h"
#include "engine/picture/GraphicsDevice.h"
#include "engine/picture/PictureFile.h"
#include "engine/text/PlainText.h"
#include "features/ads/BannerAdsChannel.h"
#include "models/UserEvents.h"
#include "net/services/BuildSettings.h"
#include "net/services/DivoServiceApi.h"
#include "net/services/SignIn.h"
#include "physics/course/CourseManager.h"
#include "physics/shots/GolfGameSettings.h"

namespace Game {

static const ComponentClass<BannerAd> bannerAdClass("BannerAd");
static const ComponentClass<BannerAdsManager> bannerAdsManagerClass("Game.BannerAdsManager");

static constexpr const char *switchKey = "bannerAdsChannelsDisabledV2", *allOff = "disable_system";

void BannerAd::created() {
    auto* manager = BannerAdsManager::instance();
    if (!manager) return;  // a preview
    auto* face = node().get<MeshRenderer>();
    // The parent is destroyed because the face is only a node inside the board. It returns before
    // addAd, so such a board is never counted or given a picture.
    if (!face || !manager->isCurrentAdChannelEnabled()) return node().parent()->destroy();
    face->values.set("_AdColorTint", inLight(adColorTint));
    manager->addAd(*this);
}

void BannerAd::destroyed() {
    if (auto* manager = BannerAdsManager::instance()) manager->removeAd(*this);
}

void BannerAd::show(const std::string& picture) {
    const Image read = readPicture(world().part<Content>(), picture);
    // A picture that cannot be had leaves the board with what it showed before, and picture()
    // keeps the old name, so seen time is not credited to something that never appeared.
    if (read.isEmpty()) return;
    shown = picture;
    auto& graphics = world().part<Graphics>();
    if (!graphics.hasDevice()) return;
    auto& values = node().get<MeshRenderer>()->values;
    values.set("_MainTex", graphics.device().texture(read, Filter::Mipmaps));
    values.set("color", inLight(adColorTint));
}

bool BannerAd::isSeenBy(const Camera& camera) const {
    constexpr float farthest = 600;  // feet; beyond, nobody can tell what is on it
    const Vec3 eye = camera.node().position(), place = node().position(), way = place - eye;
    const float distance = glm::length(way);
    if (distance > farthest || glm::dot(way, node().up()) >= 0) return false;  // from behind: up() points out of it
    const Vec3 ahead = camera.node().forward();
    // This is the cosine of half the field, not an angle. With a field of 60 degrees it is about
    // 0.87, and a board passes when its direction is less than 30 degrees from straight ahead,
    // because a smaller angle has a larger cosine. Only the board's centre is tested.
    const float halfField = std::cos(camera.field / 2 * degrees);
    return glm::dot(way / distance, ahead) > halfField && !CameraGround::hides(eye, place);
}

// --- all of them

void BannerAdsManager::created() {
    SceneBehaviourSingleton::created();
    auto& channel = world().part<BannerAdsChannel>();
    // The channel is a part of the world and ends after all nodes, so it outlives this component.
    // The Ref lets the function answer false once the manager is gone.
    channel.areSeen = [self = Ref<BannerAdsManager>(this)] { return self && self->hasAds(); };
    channel.changed.subscribe(this, [this] { follow(); });
    hear<UserLoginEvent>(this, [this](const UserLoginEvent& event) { user = event.user; });
    hear<DivoUpdatedEvent>(this, [this](const DivoUpdatedEvent& event) {
        // A missing switch is read as an empty list, which closes no channel.
        const DivoConfig* config = event.configs ? event.configs->get(switchKey) : nullptr;
        readSwitches(config ? config->stringVal : "[]");
    });
    hear<CameraCutToSequenceEvent>(this, [this](const CameraCutToSequenceEvent& event) {
        Camera* camera = event.cutCameraSequence ? event.cutCameraSequence->Camera() : nullptr;
        registerCamera(camera ? camera : Camera::main());
    });
    hear<CourseManager::HoleLoadedEvent>(this, [this](const CourseManager::HoleLoadedEvent&) { bringBoards(); });
}

// --- whether boards are allowed

// A list that cannot be read counts as empty.
void BannerAdsManager::readSwitches(const std::string& text) {
    try {
        disabledChannels = readJson<std::set<std::string>>(text.empty() ? "[]" : text);
    } catch (const JsonError& error) {
        LOG_ERROR("BannerAdsManager: " + std::string(error.what()));
        // An empty set replaces the old list, so channels closed by an earlier list open again.
        disabledChannels.emplace();
    }
    follow();
}

bool BannerAdsManager::isDisabledForUser() const {
    if (disabledChannels && disabledChannels->contains(allOff)) return true;
    // The player's date is an end: boards stay away before it and are allowed from that very
    // moment on. A player without a date is not held back.
    return user && user->bannerAdsDisabled && TimeUtil::now() < *user->bannerAdsDisabled;
}

bool BannerAdsManager::isCurrentAdChannelEnabled() const {
    const std::string& channel = world().part<BannerAdsChannel>().name;
    // A list holding only "tournament" closes that one channel, while "disable_system" closes all
    // of them through isDisabledForUser(). Until a list has come, no channel is closed by it.
    return !isDisabledForUser() && !channel.empty() && !(disabledChannels && disabledChannels->contains(channel));
}

void BannerAdsManager::follow() {
    const bool wasPaused = std::exchange(isPaused, !isCurrentAdChannelEnabled());
    // Only the step from running to paused goes on. On the way back the camera stays empty, so no
    // time is counted until registerCamera() is called again.
    if (wasPaused || !isPaused) return;
    registeredCamera = nullptr;
    tellSeen();
}

bool BannerAdsManager::hasAds() const { return !isPaused && !boards.empty(); }

// --- the boards of a hole

void BannerAdsManager::bringBoards() {
    const auto* courses = world().find<CourseManager>();
    const auto* settings = GolfGameSettings::instance();
    if (!courses || !courses->CurrentHole || !settings || !isCurrentAdChannelEnabled()) return;
    // Hole 7 gives a path ending in "/Hole07Boards".
    const std::string path = "Courses/" + settings->currentCourseAssetName + "/Hole" +
                             formatted("%02d", settings->currentHoleNumber) + "Boards";
    if (!world().part<Blueprints>().exists(path)) return;  // lanes of mini golf have none
    Blueprint::load(world(), path)->instantiate(&courses->CurrentHole->node());
    isPaused = false;
    registerCamera(Camera::main());
    // Must come after the boards are made, because the request tells the server how many are in
    // the list.
    choosePictures();
}

void BannerAdsManager::addAd(BannerAd& board) { boards.push_back(&board); }
void BannerAdsManager::removeAd(BannerAd& board) {
    // References to boards that are already gone are dropped along with the given one. The others
    // keep their order, which choosePictures() relies on.
    std::erase_if(boards, [&board](const Ref<BannerAd>& each) { return !each || each.get() == &board; });
}

void BannerAdsManager::registerCamera(Camera* camera) {
    if (!isDisabledForUser()) registeredCamera = camera;
}

void BannerAdsManager::choosePictures() {
    const auto* settings = GolfGameSettings::instance();
    const Json question = Json::object({{"course", settings->currentCourseAssetName}, {"boards", boards.size()}});
    HttpRequest request{.method = HttpMethod::POST,
                        .url = world().part<BuildSettings>().fallbackGameServerUrl + "/boards",
                        .body = writeJson(question),
                        .timeout = 10s};
    world()
        .part<Network>()
        .send(std::move(request))
        .then(this,
              [this](const HttpResponse& answer) {
                  if (answer.status != 200) return;
                  const Json pictures = readJson(answer.body);
                  // Pictures go to boards by position. With five boards and three pictures, the
                  // last two boards stay as they are; surplus pictures are ignored.
                  for (std::size_t i = 0; i < boards.size() && i < pictures.size(); ++i)
                      if (boards[i]) boards[i]->show(pictures[i].asText());
              })
        .ifPossible();
}

// --- how long they are seen

void BannerAdsManager::update() {
    constexpr int lookEvery = 15;  // frames
    if (isPaused || boards.empty() || !registeredCamera || world().time.frame % lookEvery != 0) return;
    for (auto& board : boards)
        if (board && !board->picture().empty() && board->isSeenBy(*registeredCamera))
            seen[board->picture()] += world().time.realDelta * lookEvery;
}

void BannerAdsManager::tellSeen() {
    // Taking the sums out and leaving an empty map keeps the same seconds from being sent twice.
    const Json told = toJson(std::exchange(seen, {}));
    if (told.size() == 0) return;
    HttpRequest request{.method = HttpMethod::POST,
                        .url = world().part<BuildSettings>().fallbackGameServerUrl + "/boards/seen",
                        .body = writeJson(Json::object({{"seen", told}})),
                        .timeout = 10s};
    world().part<SignIn>().addTo(request.headers);
    world().part<Network>().send(std::move(request));
}

void BannerAdsManager::destroyed() {
    // The list is emptied before the loop because a destroyed face calls removeAd(), which would
    // otherwise erase from the vector being walked.
    for (auto& board : std::exchange(boards, {}))
        if (board && board->node().parent()) board->node().parent()->destroy();
    SceneBehaviourSingleton::destroyed();
}

}
