/*
 * Stands the flag at the pin, shows the cloth that suits the wind, lifts the flag when the watched
 * ball comes near and works out how tall it looks on the screen. `GolfShadowManager` uses that
 * height to switch the flag's shade on and off. Placing the flag forgets the ball, so
 * `resetBallToMonitor` has to come after `placeAtPin`.
 */
#include "presentation/effects/Flag.h"

#include "assets/AssetManager.h"
#include "engine/math/Functions.h"
#include "engine/object/LoadedThing.h"
#include "engine/picture/Camera.h"
#include "physics/course/CourseManager.h"
#include "presentation/ball/GroundLight.h"

namespace Game {

static const ComponentClass<Flag> flagClass("Flag");
static const ComponentClass<GolfShadowManager> golfShadowManager("GolfShadowManager");

static constexpr float raisedBy = 2, raisedWithin = 15;  // feet
static constexpr Seconds raiseTime = 0.5s;
static constexpr float measuredHeight = 6;  // feet: how high it counts on the screen

Flag* Flag::current() { return CourseManager::partOf<Flag>(&CourseManager::flag); }

// The place in the list is the wind speed, so at most one cloth is active, and none while the flag
// is hidden.
void Flag::showCloth() {
    for (std::size_t i = 0; i < animatedFlagRenderers.size(); ++i)
        if (auto& cloth = animatedFlagRenderers[i]) cloth->node().setActive(isVisible && int(i) == windSpeed);
}

void Flag::setIsVisible(bool isShown) {
    isVisible = isShown;
    showCloth();
    if (flagPoleRenderer) flagPoleRenderer->setEnabled(isShown);
    if (ferruleRenderer) ferruleRenderer->setEnabled(isShown);
    if (flagPoleCollider) flagPoleCollider->setEnabled(isShown);
}

void Flag::setWind(const Wind& newWind) {
    wind = newWind;
    // The speed is cut to a whole number and held to the last cloth: with six of them 7.8 becomes
    // 5. An empty list gives -1, which matches none.
    windSpeed = std::min(int(newWind.speed), int(animatedFlagRenderers.size()) - 1);
    showCloth();
}

void Flag::placeAtPin(Node& pin) {
    placeAtPosition(pin.position());
    OnFlagPlaced()(*this);
    setIsVisible(true);
}

void Flag::placeAtPosition(const Vec3& position) {
    node().setPosition(position);
    initialFlagPosition = position;
    // A raise still under way would otherwise go on moving the flag from its old place.
    flagAnimationTween.kill();
    isRaised = false;
    ballRefToRaiseFlag = nullptr;
}

void Flag::resetBallToMonitor(Ball* ball) {
    constexpr float samePlace = 0.01f;
    flagAnimationTween.kill();
    isRaised = false;
    if (glm::distance(node().position(), initialFlagPosition) > samePlace) placeAtPosition(initialFlagPosition);
    // Comes last, because `placeAtPosition` clears the ball.
    ballRefToRaiseFlag = ball;
}

void Flag::update() {
    if (wind && animatedFlagRoot) {
        // The cloth turns by this part of the remaining angle at each update: a damping of 20
        // gives 0.05. Values of 1 or less turn it at once, and the lower bound avoids a division
        // by zero.
        const float share = std::min(1 / std::max(windDamping, 0.001f), 1.0f);
        animatedFlagRoot->setRotation(glm::slerp(animatedFlagRoot->rotation(), lookRotation(wind->dir), share));
    }
    raiseNearBall();
}

void Flag::raiseNearBall() {
    if (!isVisible || isRaised || !ballRefToRaiseFlag) return;
    if (ballRefToRaiseFlag->distanceToHole() > overrideVisibilityDistanceInFeet.value_or(raisedWithin)) return;
    // Keeps the lift to one for each reset; otherwise every update near the hole would start a new
    // tween.
    isRaised = true;
    const Vec3 from = node().localPosition();
    flagAnimationTween = tween(this, from, from + engine::up * (raisedBy * node().localScale().y), raiseTime,
                               [this](const Vec3& place) { node().setLocalPosition(place); });
    flagAnimationTween.ease(Ease::inCubic);
}

int Flag::getFlagHeightInPixels() const {
    auto& cameras = CourseParts::current().cameras;
    const Node* camera = cameras ? cameras->currentCamera() : nullptr;
    if (!camera || !isVisible || !animatedFlagRoot) return 0;
    const Camera* lens = camera->get<Camera>();
    const Node* foot = animatedFlagRoot->parent();
    const float far = glm::distance(camera->position(), foot->toWorld({0, measuredHeight / 2, 0}));
    // The height in feet that the view covers at this distance. At 100 feet with a field of 60
    // degrees it is about 115.5, so 6 feet on a screen 1080 high make 56 pixels. The lower bound
    // avoids a division by zero.
    const float seen = std::max(2 * far * tangent((lens ? lens->field : 60) / 2 * degrees), 0.001f);
    return int(std::nearbyint(measuredHeight / seen * world().part<Scenery>().screenSize().y));
}

void Flag::updateMaterialsForHole(const Hole& hole) {
    const Vec3 light = groundLight(hole, TerrainType::Green);
    for (const auto& renderer : animatedFlagRenderers)
        if (renderer) renderer->values.set("groundLight", light);
    for (const auto& renderer : {flagPoleRenderer, ferruleRenderer})
        if (renderer) renderer->values.set("groundLight", light);
}

// The name is taken by value, since the routine outlives the caller's statement.
Routine Flag::setFlagTexture(std::string courseName) {
    auto* assets = AssetManager::instance();
    if (!assets || animatedFlagRenderers.empty() || !world().part<Graphics>().hasDevice()) co_return;
    auto* courses = CourseManager::instance();
    const std::string path =
        assets->constructAssetPath(courses && courses->bypassAssetBundles,
                                   "Blueprints/Courses/" + courseName + "/FlagTextures/" + courseName + "Flag", ".tga");
    // Shared with the callback, so both stay valid if the loading ends after the routine has gone.
    auto isDone = std::make_shared<bool>(false);
    auto picture = std::make_shared<Texture2D>();
    std::function<void(Texture2D)> complete = [isDone, picture](Texture2D loaded) {
        *picture = std::move(loaded);
        *isDone = true;
    };
    assets->loadAsync<Image>(path, std::move(complete));
    auto isLoaded = [isDone] { return *isDone; };
    co_await until(isLoaded);
    if (*picture) showSign(**picture);  // else the cloth of before stays
}

void Flag::showSign(const Image& picture) {
    TexturePointer texture = world().part<Graphics>().device().texture(picture, Filter::Mipmaps);
    LoadedThing::isCalled(texture.get(), "sign of a flag");
    for (const auto& cloth : animatedFlagRenderers) {
        if (!cloth) continue;
        cloth->values.set("_MainTex", texture);
        cloth->values.set("color", Vec4(1));  // the picture brings the red
    }
}

void GolfShadowManager::created() {
    SceneBehaviourSingleton::created();
    CourseParts::current().shadows = this;
}

void GolfShadowManager::initializeForHole() {
    auto* courses = CourseManager::instance();
    if (!enableRealtimeShadow || !courses || !courses->flag) return;
    // The shade may be inactive at this point, hence the wider search. It starts switched off
    // until `update` has measured the flag.
    flagShade = courses->flag->findBelow<Shade>(Inactive::Include);
    if (flagShade) flagShade->setEnabled(false);
}

void GolfShadowManager::setEnableRealtimeShadow(bool isOn) {
    enableRealtimeShadow = isOn;
    // If the shadows were off when the hole was set up, the shade hasn't been looked for yet.
    if (isOn && !flagShade) initializeForHole();
    // Switching off must happen here, as `update` returns early from then on.
    if (flagShade) flagShade->setEnabled(isOn && isFlagLarge);
}

void GolfShadowManager::update() {
    if (!flagShade || !enableRealtimeShadow) return;
    const Flag* flag = Flag::current();
    isFlagLarge = flag && flag->getFlagHeightInPixels() > shadowTransitionFlagHeightInPixels;
    flagShade->setEnabled(isFlagLarge);
}

}
