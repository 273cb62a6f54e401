#pragma once
#include "engine/picture/Renderer.h"
#include "physics/ball/BallParts.h"
#include "physics/course/GolfTee.h"

namespace Game {

// Levels of detail of a small thing, the nearest first. Feet, for a camera that sees 60 degrees.
class GolfLODObjectSettings : public Component {
public:
    struct Level {
        float distance = 0;         // farthest camera for this level; the last one takes what is left
        bool requireInView = true;  // before the camera
        bool requireMinDotForward = false;
        float minDotForward = 0.95f;  // cosine between the camera's way and the thing
        std::string shaderKeyword;
        bool enableRenderer = true, enableShadows = true;

        static void describe(Fields<Level>& f);
    };
    std::vector<Level> lods;
    static void describe(auto& f) { f("lods", &GolfLODObjectSettings::lods); }
};

// Balls and tees are seen in the hand and from the far end of a drive: chooses in each frame how they are drawn.
class GolfLODObject : public Component, public BallDetailApi, public DetailLevelsApi {
public:
    Ref<GolfLODObjectSettings> settings;
    Ref<MeshRenderer> meshRenderer;
    std::vector<Ref<MeshRenderer>> otherRenderers;  // that are seen as long as it is
    Ref<Node> projectedShadow;

    void applySettings(Object* newSettings) override;
    void forceLODOverride(int level) override;  // holds until it is cleared
    void clearForcedLOD(bool recalculateNewLOD) override;

    void update() override { checkLOD(); }
    static void describe(Fields<GolfLODObject>& f);

private:
    void checkLOD();
    int levelFor(const Node& camera) const;
    void applyNewLOD(int level);

    int lod = -1;
    bool forcedLOD = false;
    bool hidesShadow = false;      // a ball on its tee has none of its own, and gets none here
    MaterialPointer seenMaterial;  // another part may give the renderer a new one
    std::string keyword;           // that is on
};

}
