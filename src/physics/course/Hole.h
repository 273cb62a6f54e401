#pragma once
#include "engine/picture/Renderer.h"
#include "physics/course/ArtData.h"
#include "physics/course/CourseParts.h"
#include "physics/course/TerrainDetail.h"
#include "physics/ground/BoundaryManager.h"
#include "physics/ground/Cup.h"

namespace Game {

// A light that only says where it comes from: the water's sun, when a hole wants another one than the real.
class VirtualLight : public Component {
public:
    void applySettings() const { setLightDirection(node().forward()); }
    static void setLightDirection(const Vec3& direction);
    static void describe(Fields<VirtualLight>&) {}
};

class LensFlare : public Component {
public:
    static void describe(Fields<LensFlare>&) {}
};

// The root of a hole: knows its tees, pins, borders and art, and puts the scene into the hole's light. Feet.
class Hole : public Component {
public:
    static constexpr float CUP_LID_RADIUS = Cup::lidRadius, INNER_CUP_LIP_RADIUS_IN_FEET = Cup::innerLip,
                           OUTER_CUP_LIP_RADIUS_IN_FEET = Cup::outerLip;
    static constexpr float CUP_COLLIDER_BOX_OFFSETY = -1.05f;

    // --- set by the blueprint; lists of unequal length are possible
    CourseArtData CourseData;
    std::optional<HoleArtData> HoleData = HoleArtData();
    Ref<Node> TreesRoot, TerrainRoot, Sun, MowLineDirection;
    Ref<VirtualLight> VirtualWaterLight;
    std::vector<Ref<Node>> Pins, Cuplids, Tees;
    std::vector<Ref<Node>> FairwayCamLocators, GreenCamLocators;
    LightingParams HoleLightParams;
    CloudParams HoleCloudParams;
    Game::BirdBoundaries BirdBoundaries;
    Ref<Component> flyByAnimator;
    Ref<LensFlare> HoleLensFlare;
    Ref<BoundaryManager> HoleBoundaryManager;
    std::vector<Vec3> AimerLocatorPoints;  // along the route
    // Into them, by their distance to the pin: 0, and each that is aimed at directly, as nothing but water lies beyond.
    std::vector<int> AimerCurveStartIndex{0};

    Ref<Node> CupGrassEdgeObject, BirdRoot;
    Vec3 pinsCenter;

    Node* CurrentPin() const;
    int CurrentPinIndex() const { return currentPinIndex; }
    const std::vector<Vec3>& pinPositions() const;
    Vec3 GetNorth() const;  // from the first tee to the first pin, of length 1; zero when one of them is missing
    Vec3 sunDirection() const { return theSun ? theSun->forward() : engine::forward; }  // that of the light
    Node* sun() const { return theSun.get(); }

    // Copies, nearest to the current pin first.
    std::vector<Vec3> getAimerLocatorPoints() const;
    std::vector<int> getAimerCurveStartIndices() const;
    void setAimerLocatorPoints(std::vector<Vec3> points) { AimerLocatorPoints = std::move(points); }
    void setAimerCurveStartIndices(std::vector<int> values) { AimerCurveStartIndex = std::move(values); }
    void setAimerCurveStartIndex(int index, int value) { AimerCurveStartIndex.at(std::size_t(index)) = value; }

    float getFogStartDistance() const { return HoleData && HoleData->Fog ? HoleData->Fog->getFogStartDistance() : 0; }
    float getFogEndDistance() const { return HoleData && HoleData->Fog ? HoleData->Fog->getFogEndDistance() : 0; }

    // Does nothing for a pin without a cup lid.
    void PlaceFlagAtPin(int pinIndex, Node* flag);
    void PlaceFlagAtPin(Node* pin, Node* cupLid, Node* flag, int pinIndex);

    void applyLighting();
    void SetupLensFlare(LensFlare* lensFlare);

    static void describe(Fields<Hole>& f);

private:
    void created() override;
    void started() override;
    void update() override;
    void destroyed() override;

    void resolveSun();
    void setupMowLines() const;
    void setupCloudShadows() const;
    void createCupColliders();

    Ref<Node> theSun;
    int currentPinIndex = 0;
    Ref<Node> openCupLid;
    int openCupLidLayer = 0;  // that it had before
    mutable std::optional<std::vector<Vec3>> cachedPinPositions;
    std::optional<TerrainDetail> terrainDetail;
};

}
