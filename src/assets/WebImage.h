#pragma once
#include <deque>

#include "assets/AssetManager.h"
#include "assets/StreamedAssets.h"
#include "core/services/SceneBehaviourSingleton.h"
#include "engine/interface/Picture.h"

namespace Game {

// Makes sprites from pictures, a few in each frame. Each request names a source, and the sources take turns, so that a
// screen with dozens of pictures does not hold up another one.
class SpriteLoadManager : public SceneBehaviourSingleton<SpriteLoadManager> {
public:
    static constexpr int MAX_SPRITES_PER_FRAME = 2;

    Promise<SpritePointer> createSpriteAsync(Texture2D texture, const Object* source = nullptr);
    void update() override;

private:
    struct Request {
        Texture2D texture;
        Promise<SpritePointer> promise;
    };
    struct Queue {
        const Object* source;
        std::deque<Request> requests;  // never empty
    };
    std::deque<Queue> creatingSpritePromises;  // in the order of their turns
};

// Shows a picture from the web on the Image of its node. At first it shows the default picture, then the real one,
// unless another one was asked for meanwhile. In a blueprint:
//     Image portrait  size=112,112
//       + WebImage  defaultImage=player-1
class WebImage : public Component {
public:
    SpritePointer defaultImage;
    std::string imageUrl;
    Ref<Node> loadingImage, loadingAnimation;  // shown while a picture is loading
    Ref<Picture> image;                        // the one on this node unless another is named
    std::string resourceImagePathWaitingOn;    // for calling code: the picture that it asked for last

    void created() override;

    // Resolves when the picture is shown, or when there is none. Rejected with a NonFatalException if there is no
    // address. If another picture replaces it, the promise never settles. `source` names the group in which the picture
    // waits for its turn (SpriteLoadManager).
    Promise<> setImageUrl(std::string url, const Object* source = nullptr);
    Promise<> updateImage(const Object* source = nullptr);
    // The picture that is shown stays until the one from the web is there. If none comes, it stays for good, and the
    // promise is rejected.
    Promise<> replaceBy(const std::string& url);
    virtual Promise<> setTexture(Texture2D texture, const Object* source = nullptr);
    void setSprite(SpritePointer sprite);
    void setToDefaultImage() { setSprite(defaultImage); }
    Promise<> setResourceImageDefaultOnFail(const std::string& resourceImagePath);
    // Shows the first of the two pictures that came with the game, otherwise the one from the web.
    Promise<> setImageWithDownloadSupport(const std::string& resourceImagePath, const std::string& resourceImagePath2,
                                          std::optional<std::string> url);
    bool isFetching() const { return fetching; }
    void activateUILoading(bool activate);
    void cleanup();

    static void describe(Fields<WebImage>& f);

protected:
    void applySprite(SpritePointer sprite);

private:
    PictureName defaultImageName() const { return {defaultImage ? defaultImage->path : ""}; }
    void setDefaultImageName(PictureName name);
    int request = 0;  // results of an older one are ignored
    bool fetching = false;
};

// A WebImage that also sets how large the picture is, and where it sits.
class WebImageConfigurable : public WebImage {
public:
    float pixelsPerUnit = 100;
    Vec4 border{0};  // left, bottom, right, top, in pixels: these edges are not stretched

    Promise<> setTexture(Texture2D texture, const Object* source = nullptr) override;
    static void describe(Fields<WebImageConfigurable>& f);
};

}
