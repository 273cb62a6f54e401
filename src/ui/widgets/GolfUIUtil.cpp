#include "ui/widgets/GolfUIUtil.h"

#include "core/services/ServiceLocator.h"
#include "models/GameDataServiceApi.h"
#include "models/Pins.h"
#include "ui/views/UIManager.h"

namespace Game::GolfUIUtil {

namespace {

constexpr double iconStep = 0.1, flightTime = 0.7, restTime = 0.4;  // seconds

std::shared_ptr<const BallProgressionItem> ballOf(const std::string& ballId) {
    auto data = getService<GameDataServiceApi>().getCachedGlobalGameData();
    if (!data) return nullptr;
    auto found = data->ballProgressionConfig.find(ballId);
    return found == data->ballProgressionConfig.end() ? nullptr : found->second;
}

bool isInBundle(const std::string& ballId) {
    auto ball = ballOf(ballId);
    return ball && ball->foundInBundles();
}

bool needsDownload(const std::string& path) {
    return AssetManager::instance()->downloads().downloadRequiredForAssets({path});
}

// Moves one icon, from its appearance to its end.
void fly(Node& icon, Vec3 to, double start, double fadeScale) {
    auto at = [&icon, start](double later, std::function<void()> call) {
        callLater(&icon, Seconds(start + later), std::move(call)).onRealTime();
    };
    auto* image = icon.findBelow<Picture>(Inactive::Include);
    auto fade = [image](float alpha, double duration) {
        if (image) image->fadeTo(alpha, Seconds(duration));
    };
    at(0, [&icon, to, fade] {
        fade(1, 0.01);
        tween(&icon, icon.position(), to, Seconds(flightTime), [&icon](const Vec3& now) { icon.setPosition(now); })
            .ease(Ease::outCubic)
            .onRealTime();
    });
    at(fadeScale * 0.4, [&icon, fadeScale] {
        tween(&icon, icon.localScale(), Vec3(0.5f), Seconds(fadeScale * 0.2),
              [&icon](const Vec3& now) { icon.setLocalScale(now); })
            .ease(Ease::inCubic)
            .onRealTime();
    });
    at(fadeScale * 0.5, [fade, fadeScale] { fade(0, fadeScale * 0.1); });
}

}

std::string getBallImagePath(bool bypassAssetBundles, const std::string& ballId) {
    return AssetManager::instance()->constructAssetPath(bypassAssetBundles,
                                                        "Blueprints/GolfBalls/" + ballId + "/Images/ball", ".png");
}

bool hasBallAssets(const std::string& ballId) {
    return !isInBundle(ballId) || !needsDownload(getBallImagePath(false, ballId));
}

void showPinImage(const PinProgressionItem& pin, WebImage& image) {
    image.setResourceImageDefaultOnFail(pin.getSpritePath());
    if (!pin.metadata.overrideImageUrl.empty()) image.replaceBy(pin.metadata.overrideImageUrl).ifPossible();
}

Promise<std::string> loadBallImageSetDefaultOnFail(const std::string& ballId, WebImage* webImage) {
    bool isBundled = isInBundle(ballId);
    std::string path = getBallImagePath(!isBundled, ballId);
    if (!webImage) return Promise<std::string>::resolved(path);
    webImage->resourceImagePathWaitingOn = path;
    if (!isBundled || !needsDownload(path)) {
        webImage->setResourceImageDefaultOnFail(path);
        webImage->activateUILoading(false);
        return Promise<std::string>::resolved(path);
    }
    webImage->setToDefaultImage();
    webImage->activateUILoading(true);
    Promise<std::string> shown;
    auto end = [image = Ref<WebImage>(webImage), shown, path](bool hasArrived) {
        if (image && image->resourceImagePathWaitingOn == path) {  // the image may show another ball by now
            if (hasArrived) image->setResourceImageDefaultOnFail(path);
            image->activateUILoading(false);
        }
        shown.resolve(path);
    };
    AssetManager::instance()
        ->downloads()
        .downloadBundlesForAssets({path})
        .then(detached([end](const std::string&) { end(true); }))
        .catchError(detached([end](const Failure&) { end(false); }));
    return shown;
}

void playAnimationAndDismiss(std::optional<Promise<>> animationPromise, SpritePointer imageSprite,
                             const BlueprintRef& animImageTemplate, Vec3 startPosition, Vec3 endPosition,
                             int numberOfIcons, float fadeDurationScale, Node* container) {
    UILayer* hud = UIManager::instance() ? UIManager::instance()->getUILayer(LayerType::HUD) : nullptr;
    if (!container && hud && hud->getCurrentView(false)) container = &hud->getCurrentView(false)->node();
    std::vector<Ref<Node>> icons;
    double length = 0;
    if (container && imageSprite && animImageTemplate)
        for (int i = 0; i < numberOfIcons; ++i) {
            Node& icon = animImageTemplate.instantiate(container);
            icon.setPosition(startPosition);
            icon.setActive(true);
            if (auto* image = icon.findBelow<Picture>(Inactive::Include))
                image->setSprite(imageSprite), image->setAlpha(0);
            fly(icon, endPosition, i * iconStep, double(fadeDurationScale));
            length = i * iconStep + std::max(flightTime, double(fadeDurationScale) * 0.6) + restTime;
            icons.emplace_back(icon);
        }
    const Promise<> ended = animationPromise ? *animationPromise : Promise<>();
    auto end = [icons, ended] {
        for (auto& icon : icons)
            if (icon) icon->destroy();
        ended.resolveIfPending();
    };
    if (icons.empty()) return World::current().post(end);
    // The manager owns the timer, because the container may be gone before the icons have arrived.
    Object* owner = UIManager::instance() ? static_cast<Object*>(UIManager::instance()) : container;
    callLater(owner, Seconds(length), end).onRealTime();
}

std::optional<std::string> getTournamentImage(const TournamentConfigItem* config, const std::string& imageSuffix) {
    if (!config || config->imageUrl.empty()) return {};
    const std::string& url = config->imageUrl;
    std::size_t dot = url.rfind('.'), slash = url.rfind('/');
    std::string ending = dot == std::string::npos || (slash != std::string::npos && dot < slash) ? "" : url.substr(dot);
    return url.substr(0, url.find(ending)) + "_" + imageSuffix + ending;
}

}
