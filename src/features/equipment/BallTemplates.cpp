/*
 * Makes the hidden models of balls on demand, as children of this node, and hands out their
 * renderers by ball id. getMeshRenderer does the work: getBlueprintData and preload both go
 * through it, so either can create a model. The two clearing methods destroy the models, and the
 * next request builds them anew.
 */
#include "features/equipment/BallTemplates.h"

#include "assets/AssetManager.h"
#include "core/services/ServiceLocator.h"
#include "models/GameDataServiceApi.h"
#include "presentation/ball/BallBlueprintData.h"
#include "ui/widgets/GolfUIUtil.h"

namespace Game {

namespace {

const ComponentClass<BallTemplates> ballTemplatesClass("BallTemplates");
constexpr const char* placeholder = "ball_selected_loading";

// Also false while the game data is not loaded or does not know the ball; getMeshRenderer then
// tries the ball's own blueprint.
bool isInBundles(const std::string& ballId) {
    const auto* service = serviceIfAny<GameDataServiceApi>();
    const auto gameData = service ? service->getCachedGlobalGameData() : nullptr;
    if (!gameData) return false;
    auto ball = gameData->ballProgressionConfig.find(ballId);
    return ball != gameData->ballProgressionConfig.end() && ball->second && ball->second->foundInBundles();
}

}

void BallTemplates::created() {
    SceneBehaviourSingleton::created();
    world().part<BallModels>().api = this;
}

std::string BallTemplates::buildMeshBlueprintName(const std::string& ballId) {
    return AssetManager::instance()->constructAssetPath(!isInBundles(ballId),
                                                        "Blueprints/GolfBalls/" + ballId + "/ball", ".blueprint");
}

MeshRenderer* BallTemplates::getMeshRenderer(const std::string& ballId) {
    // An entry whose renderer is gone does not count, and a new model takes its place.
    if (auto found = ballIdMeshRenderers.find(ballId); found != ballIdMeshRenderers.end() && found->second)
        return found->second.get();
    const bool isHere = !isInBundles(ballId) || GolfUIUtil::hasBallAssets(ballId);
    Node* model =
        AssetManager::instance()->instantiateBlueprint(buildMeshBlueprintName(isHere ? ballId : placeholder), &node());
    MeshRenderer* renderer = model ? model->get<MeshRenderer>() : nullptr;
    if (!renderer) return nullptr;
    const auto* container = model->get<BallBlueprintDataContainer>();
    // Unless the blueprint's data asks for its own mesh, the ball gets the common shape, also when
    // there is no such data.
    if (!container || !container->Data.useCustomMesh) renderer->setMeshName({"shapes/ball"});
    model->setActive(false);
    model->rename(ballId);
    // A placeholder is not remembered under the ball's id, so a later call checks again and finds
    // the real model once its assets are there.
    if (isHere) ballIdMeshRenderers[ballId] = renderer;
    return renderer;
}

BallBlueprintDataContainer* BallTemplates::getBlueprintData(const std::string& ballId) {
    MeshRenderer* model = getMeshRenderer(ballId);
    return model ? model->node().get<BallBlueprintDataContainer>() : nullptr;
}

void BallTemplates::preload(const std::string& ballId) {
    // The insert tells whether the id is new, so repeated calls for a ball return at once.
    if (!preloaded.insert(ballId).second || !world().part<Graphics>().hasDevice()) return;
    if (auto* model = getMeshRenderer(ballId)) model->makeReady();
}

void BallTemplates::clearCachedData() {
    // The map is emptied before the first node is destroyed, so the loop runs over a list that
    // nobody else can reach or change.
    for (auto& [ballId, model] : std::exchange(ballIdMeshRenderers, {}))
        if (model) model->node().destroy();
}

void BallTemplates::clearCachedDataForBallId(const std::string& ballId) {
    auto found = ballIdMeshRenderers.find(ballId);
    if (found == ballIdMeshRenderers.end()) return;
    if (found->second) found->second->node().destroy();
    ballIdMeshRenderers.erase(found);
}

}
