#pragma once
#include "core/services/SceneBehaviourSingleton.h"
#include "engine/picture/Renderer.h"
#include "physics/ball/BallParts.h"

namespace Game {

class BallBlueprintDataContainer;

// Holds one hidden model of each ball design; all views that show a ball take its material from there. A design that is
// not on the device yet shows a placeholder, until the real one has come.
class BallTemplates : public SceneBehaviourSingleton<BallTemplates>, public BallModelsApi {
public:
    MeshRenderer* getMeshRenderer(const std::string& ballId) override;        // or none
    BallBlueprintDataContainer* getBlueprintData(const std::string& ballId);  // or none
    void preload(const std::string& ballId) override;
    void clearCachedData();
    void clearCachedDataForBallId(const std::string& ballId);

    static std::string buildMeshBlueprintName(const std::string& ballId);

    void created() override;

private:
    std::map<std::string, Ref<MeshRenderer>> ballIdMeshRenderers;
    std::set<std::string> preloaded;
};

}
