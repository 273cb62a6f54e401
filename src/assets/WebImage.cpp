/*
 * Shows a picture from the web on a node, in two steps that each take time: the AssetManager loads
 * the texture, then the SpriteLoadManager makes a sprite of it when its turn comes. A request
 * number ties the steps together: cleanup raises it, and each handler compares the number it
 * captured with the current one, so that a late result cannot replace a newer picture. Code that
 * starts a step must therefore call cleanup first and capture the number afterwards. Sprites that
 * are at hand go to the image directly.
 */
#include "assets/WebImage.h"

#include "core/Failures.h"

namespace Game {

Promise<SpritePointer> SpriteLoadManager::createSpriteAsync(Texture2D texture, const Object* source) {
    Request request{std::move(texture), {}};
    auto queue = std::ranges::find(creatingSpritePromises, source, &Queue::source);
    // Requests without a source share the queue of the null source, so they wait behind each
    // other.
    if (queue == creatingSpritePromises.end()) queue = creatingSpritePromises.insert(queue, {source, {}});
    queue->requests.push_back(request);
    return request.promise;
}

void SpriteLoadManager::update() {
    std::vector<Request> turn;
    while (turn.size() < MAX_SPRITES_PER_FRAME && !creatingSpritePromises.empty()) {
        // The queue is taken out whole and put back only if requests are left, which keeps empty
        // queues out of the list. The call to front above relies on that.
        Queue first = std::move(creatingSpritePromises.front());
        creatingSpritePromises.pop_front();
        turn.push_back(std::move(first.requests.front()));
        first.requests.pop_front();
        if (!first.requests.empty()) creatingSpritePromises.push_back(std::move(first));  // goes behind the others
    }
    // The requests of this turn were moved to a local list first, so a handler that adds a request
    // cannot disturb this loop. What it adds waits for a later update.
    for (auto& [texture, promise] : turn) {  // handlers may ask for more sprites
        SpritePointer sprite;
        try {
            if (!texture) throw std::invalid_argument("no picture to make a sprite of");
            sprite = world().part<Pictures>().make(texture);
        } catch (...) {
            promise.reject(Failure::current());
            // One bad picture rejects its own promise only, and the rest of the turn goes on.
            continue;
        }
        promise.resolve(std::move(sprite));
    }
}

static const ComponentClass<WebImage> webImage("WebImage");
static const ComponentClass<WebImageConfigurable> webImageConfigurable("WebImageConfigurable");

void WebImage::created() {
    // The first image in a scene brings the manager with it, so scenes need not contain one.
    if (!SpriteLoadManager::instance()) Node::create("SpriteLoadManager").add<SpriteLoadManager>();
    if (!image) image = node().get<Picture>();
    if (!imageUrl.empty())
        updateImage().ifPossible();
    else if (defaultImage)
        applySprite(defaultImage);
}

Promise<> WebImage::setImageUrl(std::string url, const Object* source) {
    imageUrl = std::move(url);
    return updateImage(source);
}

Promise<> WebImage::updateImage(const Object* source) {
    cleanup();
    // Shown at once, so that the picture of an earlier address does not stand there while the new
    // one loads.
    if (defaultImage) applySprite(defaultImage);
    if (imageUrl.empty()) return Promise<>::rejected(NonFatalException("Could not find image - imageUrl is EMPTY"));
    fetching = true;
    activateUILoading(true);
    Promise<> shown("web image");
    // Taken after cleanup has raised it. Taken before, it would never match, and the result would
    // be thrown away.
    int number = request;
    AssetManager::instance()
        ->loadTexture(imageUrl)
        .then(this,
              [this, number, source, shown](const Texture2D& texture) {
                  if (number != request) return;
                  // Hides the loading indicators before the sprite waits for its turn. It also
                  // raises the number, which is harmless here because setTexture captures a new
                  // one.
                  cleanup();
                  // If no picture came, setTexture resolves without a change, and the default one
                  // stays.
                  shown.follow(setTexture(texture, source));
              })
        .catchError(this, [this, number, shown](const Failure& failure) {
            if (number != request) return;
            cleanup();
            shown.reject(NonFatalException(failure.message(), failure));
        });
    return shown;
}

Promise<> WebImage::replaceBy(const std::string& url) {
    cleanup();
    return AssetManager::instance()->loadTexture(url).then(this, [this, number = request](const Texture2D& texture) {
        // This promise is left unsettled, so the caller hears nothing about a picture that was
        // replaced.
        if (number != request) return Promise<>("a picture that is no longer wanted");
        if (!texture) throw NonFatalException("No picture came to replace the one that is shown");
        return setTexture(texture, this);
    });
}

Promise<> WebImage::setTexture(Texture2D texture, const Object* source) {
    // Returns before cleanup, so an empty picture neither changes what is shown nor cancels a
    // request that is under way.
    if (!texture) return Promise<>::resolved();
    cleanup();
    return SpriteLoadManager::instance()
        ->createSpriteAsync(std::move(texture), source)
        .then(this, [this, number = request](const SpritePointer& sprite) {
            // If cleanup made the number 6 here and setSprite makes it 7 before the sprite is
            // ready, the sprite is dropped.
            if (number == request) applySprite(sprite);
        });
}

void WebImage::setSprite(SpritePointer sprite) {
    cleanup();
    // Forgets the address, so that a later updateImage does not bring the old web picture back.
    imageUrl.clear();
    applySprite(std::move(sprite));
}

Promise<> WebImage::setResourceImageDefaultOnFail(const std::string& resourceImagePath) {
    // A picture that is already on the device is decoded on another thread.
    auto& pictures = world().part<Pictures>();
    auto sprite = pictures.exists(resourceImagePath) ? pictures.find(resourceImagePath)
                                                     : AssetManager::instance()->load<Sprite>(resourceImagePath);
    // A missing picture is no failure here: the default one takes its place, and the promise
    // resolves all the same.
    setSprite(sprite ? sprite : defaultImage);
    return Promise<>::resolved();
}

Promise<> WebImage::setImageWithDownloadSupport(const std::string& resourceImagePath,
                                                const std::string& resourceImagePath2, std::optional<std::string> url) {
    for (auto* path : {&resourceImagePath, &resourceImagePath2})
        if (auto sprite = AssetManager::instance()->load<Sprite>(*path)) {
            setSprite(sprite);
            return Promise<>::resolved();
        }
    // Without an address the shown picture stays. An empty address is different: setImageUrl shows
    // the default picture and then rejects.
    if (!url) return Promise<>::rejected(std::runtime_error("Can't find image to download."));
    return setImageUrl(*url);
}

void WebImage::activateUILoading(bool activate) {
    for (auto* indicator : {&loadingImage, &loadingAnimation})
        if (*indicator) (*indicator)->setActive(activate);
}

void WebImage::cleanup() {
    ++request;
    // Touches the indicators only if a fetch had switched them on, so a caller that uses
    // activateUILoading itself is not disturbed.
    if (std::exchange(fetching, false)) activateUILoading(false);
}

void WebImage::applySprite(SpritePointer sprite) {
    // Looked up here too, because a sprite can be set before created has run. On a node without a
    // Picture nothing happens.
    if (!image) image = node().get<Picture>();
    if (image) image->setSprite(std::move(sprite));
}

void WebImage::setDefaultImageName(PictureName name) {  // set by blueprints, before the node has a world
    defaultImage = World::current().part<Pictures>().find(name.path);
}

Promise<> WebImageConfigurable::setTexture(Texture2D texture, const Object*) {
    if (!texture) return Promise<>::resolved();
    cleanup();
    // With 200 pixels per unit the sprite gets the scale 2, and a border of 10 pixels becomes 10 *
    // 100 / 200 = 5. The border is stored as left, bottom, right, top but passed on as left, top,
    // right, bottom. The sprite is made at once, without waiting for a turn.
    const float units = 100 / pixelsPerUnit;
    applySprite(
        world().part<Pictures>().make(std::move(texture), pixelsPerUnit / 100,
                                      {border.x * units, border.w * units, border.z * units, border.y * units}));
    return Promise<>::resolved();
}

void WebImage::describe(Fields<WebImage>& f) {
    // Blueprints give a name, so the sprite is read and set through a pair of functions.
    f.property("defaultImage", &WebImage::defaultImageName, &WebImage::setDefaultImageName);
    f.optional("imageUrl", &WebImage::imageUrl);
    f.optional("loadingImage", &WebImage::loadingImage), f.optional("loadingAnimation", &WebImage::loadingAnimation);
    f.optional("image", &WebImage::image);
}
void WebImageConfigurable::describe(Fields<WebImageConfigurable>& f) {
    f.inherit<WebImage>();
    f.optional("pixelsPerUnit", &WebImageConfigurable::pixelsPerUnit),
        f.optional("border", &WebImageConfigurable::border);
}

}
