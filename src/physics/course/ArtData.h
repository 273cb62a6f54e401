#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/describe/Fields.h"
#include "engine/picture/Scenery.h"
#include "engine/world/Node.h"

// How artists light a course and its holes. Feet.
namespace Game {

using namespace engine;

// Shaders to make ready while a hole loads, so that none has to be made in play.
struct ShaderVariantCollection {
    virtual ~ShaderVariantCollection() = default;
    virtual void WarmUp() = 0;
};

struct CourseFog {
    Color FogTint;
    float FogStartDistance = 200, FogFalloff = 2300;

    float getFogStartDistance() const { return FogStartDistance; }
    float getFogEndDistance() const { return FogStartDistance + FogFalloff; }
    static void describe(auto& f) {
        f("FogTint", &CourseFog::FogTint);
        f("FogStartDistance", &CourseFog::FogStartDistance);
        f("FogFalloff", &CourseFog::FogFalloff);
    }
};

struct CourseClouds {
    bool UseShadows = false;  // shades of clouds drift over the ground
    float RelativeIntensity = 1;
    static void describe(auto& f) {
        f("UseShadows", &CourseClouds::UseShadows);
        f("RelativeIntensity", &CourseClouds::RelativeIntensity);
    }
};

struct CourseLighting {
    std::string SkyBox;  // name of a sky; empty for none
    static void describe(auto& f) { f("SkyBox", &CourseLighting::SkyBox); }
};

struct CourseCommonArtData {
    std::vector<std::shared_ptr<ShaderVariantCollection>> shaderVariants;
};

struct CourseArtData {
    std::optional<CourseCommonArtData> sharedData;
    std::optional<CourseLighting> Lighting;
    CourseClouds Clouds;
    float CloseLODDistance = 25;
    std::vector<std::shared_ptr<ShaderVariantCollection>> shaderVariants;
    static void describe(auto& f) {
        f("Lighting", &CourseArtData::Lighting);
        f("Clouds", &CourseArtData::Clouds);
        f("CloseLODDistance", &CourseArtData::CloseLODDistance);
    }
};

struct HoleArtData {
    std::shared_ptr<ShaderVariantCollection> shaderVariants;
    std::optional<CourseFog> Fog = CourseFog();
    float DynamicShadowIntensity = 0.5f, RelativeCloudShadowIntensity = 1;
    float AmbientLighting = 0.5f, TerrainAmbientLighting = 0.5f, FoliageAmbientLighting = 0.5f, LightmapBoost = 0;
    std::string SkyBoxOverride;
    float OffsetLOD = 0, FadeWidthLODMult = 1;

    // Fog and the intensities that all shaders know.
    void applySettingsToScene() const;
    static void describe(auto& f) {
        f("Fog", &HoleArtData::Fog);
        f("DynamicShadowIntensity", &HoleArtData::DynamicShadowIntensity);
        f("RelativeCloudShadowIntensity", &HoleArtData::RelativeCloudShadowIntensity);
        f("AmbientLighting", &HoleArtData::AmbientLighting);
        f("TerrainAmbientLighting", &HoleArtData::TerrainAmbientLighting);
        f("FoliageAmbientLighting", &HoleArtData::FoliageAmbientLighting);
        f("LightmapBoost", &HoleArtData::LightmapBoost);
        f("SkyBoxOverride", &HoleArtData::SkyBoxOverride);
        f("OffsetLOD", &HoleArtData::OffsetLOD);
        f("FadeWidthLODMult", &HoleArtData::FadeWidthLODMult);
    }
};

struct LightingParams {
    Ref<Node> TerrainProbe, BunkerProbe;  // places whose surroundings are mirrored
    static void describe(auto& f) {
        f.optional("TerrainProbe", &LightingParams::TerrainProbe);
        f.optional("BunkerProbe", &LightingParams::BunkerProbe);
    }
};

struct CloudParams {
    float ShadowBaseSpeed = 0.5f, ShadowWindSensitivity = 0.5f, ShadowScale = 1;
    static void describe(auto& f) {
        f("ShadowBaseSpeed", &CloudParams::ShadowBaseSpeed);
        f("ShadowWindSensitivity", &CloudParams::ShadowWindSensitivity);
        f("ShadowScale", &CloudParams::ShadowScale);
    }
};

// Where birds fly: an upright cylinder around the origin. Heights are above the water.
struct BirdBoundaries {
    float Radius = 1200, MinSuggestedAltitude = 100, MaxSuggestedAltitude = 250;
    static void describe(auto& f) {
        f("Radius", &BirdBoundaries::Radius);
        f("MinSuggestedAltitude", &BirdBoundaries::MinSuggestedAltitude);
        f("MaxSuggestedAltitude", &BirdBoundaries::MaxSuggestedAltitude);
    }
};

// What surrounds the scene. A part of the world; empty between holes.
struct SceneSurroundings {
    std::string skyBox;
    std::optional<CourseFog> fog;
};

// The light of a hole. The course maker writes it into a file of its own: how balls fly does not depend on it.
struct HoleDay {
    float light = 1;               // how much of the sun comes through; at 0.4 the day is dull
    float gold = 0;                // 1: all is in the light of the evening
    float plants = 1;              // brightness of all plants
    float stripes = 0;             // degrees by which those of the fairway are turned
    std::string shades;            // a picture below "clouds/": where the shades of clouds lie; empty: as they come
    std::string sky;               // a material below "skies/" with its colours; empty: a morning's
    std::optional<CourseFog> fog;  // none: the haze of the course

    bool isUsual() const {  // plants and shades aside
        return light == 1 && gold == 0 && stripes == 0 && sky.empty() && !fog;
    }

    static void describe(auto& f) {
        f("light", &HoleDay::light);
        f("gold", &HoleDay::gold);
        f("plants", &HoleDay::plants);
        f("stripes", &HoleDay::stripes);
        f("shades", &HoleDay::shades);
        f("sky", &HoleDay::sky);
        f("fog", &HoleDay::fog);
    }
};

}
