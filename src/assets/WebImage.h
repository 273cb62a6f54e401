#pragma once
#include "assets/AssetManager.h"
#include "engine/interface/Picture.h"

namespace Game {

// Shows a picture from the web on the Image of its node: the default one at first, then the real one, unless another
// was asked for meanwhile. In a blueprint:
//     Image portrait  size=112,112
//       + WebImage  defaultImage=player-1
class WebImage : public Component {
public:
    SpritePointer defaultImage;
    std::string imageUrl;
    Ref<Node> loadingImage, loadingAnimation;  // shown while a picture is on its way
    Ref<Picture> image;                        // that of this node unless another is named
    std::string resourceImagePathWaitingOn;    // for callers: which picture they asked for last

    void created() override;

    // Resolves when the picture is shown, or when there is none; rejected with a NonFatalException without an address.
    // The promise of a picture that was replaced never settles. `source` groups the pictures that are made a few a
    // frame.
    Promise<> setImageUrl(std::string url, const Object* source = nullptr);
    Promise<> updateImage(const Object* source = nullptr);
    virtual Promise<> setTexture(Texture2D texture, const Object* source = nullptr);
    void setSprite(SpritePointer sprite);
    void setToDefaultImage() { setSprite(defaultImage); }
    Promise<> setResourceImageDefaultOnFail(const std::string& resourceImagePath);
    // The first of two pictures that came with the game, else one from the web.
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
    int request = 0;  // what belongs to an older one comes too late
    bool fetching = false;
};

// The same with a say in how large and where the picture sits.
class WebImageConfigurable : public WebImage {
public:
    float pixelsPerUnit = 100;
    Vec4 border{0};  // left, bottom, right, top, in pixels: these edges are not stretched

    Promise<> setTexture(Texture2D texture, const Object* source = nullptr) override;
    static void describe(Fields<WebImageConfigurable>& f);
};

}
