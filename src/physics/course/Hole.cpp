/*
 * Readies a hole for play and writes its light into shader values shared by the scene, so the last
 * writer wins. On creation the sun is settled first, because the lighting reads its direction. The
 * start adds cloud shadows, cup boxes and the terrain detail that each update then moves along
 * with the cameras. Placing the flag opens one cup lid at a time and sets the current pin, by
 * which the aimer points are sorted.
 */
#include "physics/course/Hole.h"

#include "engine/physics/ColliderComponents.h"
#include "engine/world/World.h"
#include "physics/ground/GolfGameLayers.h"
#include "physics/ground/GolfPhysicsUtils.h"
#include "physics/shots/GolfGameSettings.h"

namespace Game {

static const ComponentClass<Hole> holeClass("Hole");
static const ComponentClass<VirtualLight> virtualLightClass("VirtualLight");

static Properties& shaderValues() { return World::current().part<Scenery>().shared; }
static Vec4 withoutFourth(const Vec3& v) { return {v, 0}; }

void VirtualLight::setLightDirection(const Vec3& direction) {
    // Callers may pass a direction of another length than 1, since it is normalized here.
    shaderValues().set("_WaterSunDirection", Vec4(normalized(direction), 1));
}

void HoleArtData::applySettingsToScene() const {
    // A fresh fog is the measure: one whose three values all equal the defaults counts as not
    // written, and the scene keeps what it has. One differing value is enough to replace the whole
    // fog.
    const CourseFog plain;
    const bool isWritten = Fog && (Fog->FogTint != plain.FogTint || Fog->FogStartDistance != plain.FogStartDistance ||
                                   Fog->FogFalloff != plain.FogFalloff);
    if (isWritten) World::current().part<SceneSurroundings>().fog = *Fog;  // else there is the haze of the course
    Properties& values = shaderValues();
    values.set("_GlobalDynamicShadowIntensity", DynamicShadowIntensity);
    values.set("_GlobalAmbientLightIntensity", AmbientLighting);
    values.set("_GlobalTerrainAmbientLightIntensity", TerrainAmbientLighting);
    values.set("_GlobalFoliageAmbientLightIntensity", FoliageAmbientLighting);
    values.set("_GlobalLightmapBoost", LightmapBoost);
}

void Hole::describe(Fields<Hole>& f) {
    f.optional("CourseData", &Hole::CourseData);
    f.optional("HoleData", &Hole::HoleData);
    f.optional("TreesRoot", &Hole::TreesRoot);
    f.optional("TerrainRoot", &Hole::TerrainRoot);
    f.optional("Sun", &Hole::Sun);
    f.optional("MowLineDirection", &Hole::MowLineDirection);
    f.optional("VirtualWaterLight", &Hole::VirtualWaterLight);
    f("Pins", &Hole::Pins);
    f("Cuplids", &Hole::Cuplids);
    f("Tees", &Hole::Tees);
    f.optional("FairwayCamLocators", &Hole::FairwayCamLocators);
    f.optional("GreenCamLocators", &Hole::GreenCamLocators);
    f.optional("HoleLightParams", &Hole::HoleLightParams);
    f.optional("HoleCloudParams", &Hole::HoleCloudParams);
    f.optional("BirdBoundaries", &Hole::BirdBoundaries);
    f.optional("BirdRoot", &Hole::BirdRoot);
    f.optional("flyByAnimator", &Hole::flyByAnimator);
    f.optional("HoleLensFlare", &Hole::HoleLensFlare);
    f("HoleBoundaryManager", &Hole::HoleBoundaryManager);
    f.optional("aimerLocatorPoints", &Hole::AimerLocatorPoints);
    f.optional("AimerCurveStartIndex", &Hole::AimerCurveStartIndex);
}

void Hole::created() {
    node().setPosition(Vec3(0));
    // Must come before applyLighting(): until theSun is set, sunDirection() answers with the
    // engine's forward.
    resolveSun();
    setupMowLines();
    // Without pins the division below would be by zero. Pins at x = 0, 3 and 6 give a center at x
    // = 3.
    if (!Pins.empty()) {
        pinsCenter = Vec3(0);
        for (const auto& pin : Pins) pinsCenter += pin->position();
        pinsCenter /= float(Pins.size());
    }
    if (Node* edge =
            CourseParts::current().assets->instantiateBlueprint("Blueprints/GolfAssets/CupGrassEdge/CupGrassEdge")) {
        // The edge gets no parent here, so destroyed() has to remove it through this reference.
        CupGrassEdgeObject = edge;
        edge->setActive(false);
    }
    applyLighting();
}

// Tries the blueprint's sun, then a node named "Sun" in the world, and at last makes one below the
// hole. The result goes into theSun; the field Sun stays as the blueprint set it.
void Hole::resolveSun() {
    theSun = Sun;
    if (!theSun) theSun = world().findNode("Sun");
    if (!theSun) theSun = Node::create("Sun(HoleCreated)", &node());
}

void Hole::setupMowLines() const {
    constexpr float secondPattern = 45;  // degrees
    // A node of its own comes first, then the first tee. If neither is there, the engine's axes
    // serve.
    const Node* lines = MowLineDirection ? MowLineDirection.get() : Tees.empty() ? nullptr : Tees[0].get();
    const Vec3 ahead = lines ? lines->forward() : engine::forward, beside = lines ? lines->right() : engine::right;
    // Both axes turn by the same angle, so the second pattern's pair stands at right angles just
    // as the first does.
    const Quat turn = rotation(secondPattern, engine::up);
    Properties& values = shaderValues();
    values.set("_GlobalMowLineForward", withoutFourth(ahead));
    values.set("_GlobalMowLineRight", withoutFourth(beside));
    values.set("_GlobalMowLineForward2", withoutFourth(turn * ahead));
    values.set("_GlobalMowLineRight2", withoutFourth(turn * beside));
}

// Can be called again after the art data changed. Without HoleData the sky and fog stay as they
// are, and only the values that depend on the sun are written.
void Hole::applyLighting() {
    if (HoleData) {
        auto& surroundings = world().part<SceneSurroundings>();
        if (!HoleData->SkyBoxOverride.empty())
            surroundings.skyBox = HoleData->SkyBoxOverride;
        else if (CourseData.Lighting)
            surroundings.skyBox = CourseData.Lighting->SkyBox;
        HoleData->applySettingsToScene();
    }
    // This is the way the light travels, from the sun to the ground. The atmosphere wants the way
    // to the sun, hence the minus below.
    const Vec3 light = sunDirection();
    world().part<Scenery>().atmosphere.sun = -light;
    shaderValues().set("_GlobalSunDirection", withoutFourth(light));
    // How far a shade reaches over the ground for each foot of height, and which way.
    constexpr float level = -0.01f;
    // A light of (0.6, -0.8, 0) gives along (0.6, 0) and reach 0.6 / 0.8 = 0.75: something 10 feet
    // high throws a shade of 7.5 feet. When the light is nearly level or comes from below,
    // dividing would give endless or reversed shades, so along is taken as it is.
    const Vec2 along(light.x, light.z), reach = light.y < level ? along / -light.y : along, way = normalized(along);
    shaderValues().set("_GlobalSunYScaledDirection", Vec4(reach.x, reach.y, way.x, way.y));
    if (VirtualWaterLight)
        VirtualWaterLight->applySettings();
    else
        VirtualLight::setLightDirection(light);
}

void Hole::SetupLensFlare(LensFlare* lensFlare) {
    if (!lensFlare) return;
    HoleLensFlare = lensFlare;
    // Only the parent changes; the flare stays where it was in the world.
    lensFlare->node().setParent(&node(), Node::Keep::WorldPlace);
}

void Hole::started() {
    setupCloudShadows();
    createCupColliders();
    // Starts from the first point and not from 0, so that a route wholly below zero gives its true
    // top: heights -5 and -2 give -2.
    float highest = AimerLocatorPoints.empty() ? 0 : AimerLocatorPoints[0].y;
    for (const Vec3& point : AimerLocatorPoints) highest = std::max(highest, point.y);
    terrainDetail.emplace(highest);
}

void Hole::setupCloudShadows() const {
    const CourseClouds& clouds = CourseData.Clouds;
    float intensity = clouds.UseShadows ? clouds.RelativeIntensity : 0;
    // The factors multiply, so a zero in one of them turns the cloud shadows off. A course at 0.8
    // with 0.5 and 0.5 from the hole gives 0.2.
    if (HoleData) intensity *= HoleData->RelativeCloudShadowIntensity * HoleData->DynamicShadowIntensity;
    Properties& values = shaderValues();
    values.set("_CloudShadowIntensity", intensity);
    values.set("_CloudShadowScale", HoleCloudParams.ShadowScale);
    values.set("_CloudShadowBaseSpeed", HoleCloudParams.ShadowBaseSpeed);
    values.set("_CloudShadowWindSensitivity", HoleCloudParams.ShadowWindSensitivity);
}

// A pin that comes without a cup gets a box that catches the ball.
void Hole::createCupColliders() {
    // Compared with the squared length of the difference, which saves a root: it allows a
    // deviation of 0.00001.
    constexpr float sameScale = 1e-10f;  // squared
    const Vec3 below(0, CUP_COLLIDER_BOX_OFFSETY, 0);
    for (const auto& pin : Pins) {
        if (!pin) continue;
        const Vec3 off = pin->localScale() - Vec3(1);
        // The box and the safety cup are placed in the pin's own measure, so another scale would
        // shift and stretch them.
        if (glm::dot(off, off) >= sameScale) pin->setLocalScale(Vec3(1));
        // Pins from buildHole() carry their own floor and are passed over here.
        if (pin->get<BoxCollider>()) continue;
        Node& box = Node::create("CupBox", pin.get());
        box.layer = layerNamed(GolfGameLayers::LAYER_CUP);
        box.setLocalPosition(below);
        box.setLocalScale(Vec3(2, 1, 2));
        box.add<BoxCollider>();
        if (Node* safety = CourseParts::current().assets->instantiateBlueprint(
                "Blueprints/GolfAssets/Courses/Common/SafetyCupBox")) {
            safety->setParent(pin.get());
            safety->setLocalPosition(below);
        }
    }
}

void Hole::update() {
    auto& cameras = CourseParts::current().cameras;
    // The detail exists only after started(). Hole data that is absent is handed on as null.
    if (cameras && terrainDetail) terrainDetail->follow(*cameras, CourseData, HoleData ? &*HoleData : nullptr);
}

void Hole::destroyed() {
    if (CupGrassEdgeObject) CupGrassEdgeObject->destroy();
    if (BirdRoot) BirdRoot->destroy();
}

Node* Hole::CurrentPin() const {
    // The cast turns a negative index into a huge one, so a single comparison catches both ends.
    // An empty list gives null as well.
    return std::size_t(currentPinIndex) < Pins.size() ? Pins[std::size_t(currentPinIndex)].get() : nullptr;
}

const std::vector<Vec3>& Hole::pinPositions() const {
    // Filled at the first call and kept: later calls return the same list, with the positions the
    // pins had then.
    if (!cachedPinPositions) {
        cachedPinPositions.emplace();
        for (const auto& pin : Pins) cachedPinPositions->push_back(pin->position());
    }
    return *cachedPinPositions;
}

Vec3 Hole::GetNorth() const {
    if (Tees.empty() || Pins.empty() || !Tees[0] || !Pins[0]) return Vec3(0);
    return normalized(Pins[0]->position() - Tees[0]->position());
}

std::vector<Vec3> Hole::getAimerLocatorPoints() const {
    std::vector<Vec3> points = AimerLocatorPoints;
    // Points equally far from the pin keep their order along the route, as the sort is stable.
    // Without a current pin the route's order remains.
    if (const Node* pin = CurrentPin())
        std::ranges::stable_sort(points, {}, [&](const Vec3& p) { return glm::distance(p, pin->position()); });
    return points;
}
std::vector<int> Hole::getAimerCurveStartIndices() const {
    std::vector<int> indices = AimerCurveStartIndex;
    std::ranges::sort(indices);
    return indices;
}

void Hole::PlaceFlagAtPin(int pinIndex, Node* flag) {
    const auto index = std::size_t(pinIndex);
    // Both lists are checked since they may differ in length: with three pins and two lids, index
    // 2 does nothing.
    if (pinIndex < 0 || index >= Pins.size() || index >= Cuplids.size()) return;
    PlaceFlagAtPin(Pins[index].get(), Cuplids[index].get(), flag, pinIndex);
}

void Hole::PlaceFlagAtPin(Node* pin, Node* cupLid, Node* flag, int pinIndex) {
    if (!flag || !pin || !cupLid) return;
    // A flag without this component still opens the lid and changes the current pin.
    if (auto* cloth = flag->get<FlagApi>()) {
        cloth->placeAtPin(*pin);
        cloth->updateMaterialsForHole(*this);
        startRoutine(cloth->setFlagTexture(GolfGameSettings::instance()->currentCourseAssetName));
    }
    auto moveTo = [](Node& lid, int layer) {
        lid.layer = layer;
        // The layer is set on the lid's node alone, so the colliders below it are refreshed
        // afterwards.
        for (auto* collider : lid.findAllBelow<ColliderComponent>()) collider->refresh();
    };
    auto show = [](const Node& lid, bool isShown) {
        for (auto* renderer : lid.findAllBelow<Renderer>(Inactive::Include)) renderer->setEnabled(isShown);
    };
    // The old lid is restored before the new one's layer is read. When the same lid is opened
    // twice, its layer would otherwise be remembered as that of an open lid, and its own would be
    // lost.
    if (openCupLid) {
        show(*openCupLid, true);
        moveTo(*openCupLid, openCupLidLayer);
    }
    // Only the drawing stops; the colliders stay and move to the layer for open lids.
    show(*cupLid, false);
    openCupLid = cupLid;
    openCupLidLayer = cupLid->layer;
    moveTo(*cupLid, layerNamed(GolfGameLayers::LAYER_CUP_LID));
    currentPinIndex = pinIndex;
}

}
