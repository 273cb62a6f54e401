#pragma once
#include "assets/WebImage.h"
#include "ui/modals/SmallInfoPopup.h"
#include "ui/views/Window.h"

namespace Game {

// Explains an attribute of a ball or a pin. Its icon is the first of these three that is set.
struct BallAttributeInfoLoadData : SmallInfoPopup::LoadData {
    std::string iconSpriteUrl;
    SpritePointer iconSprite;
    std::string iconSpritePath;
};
inline constexpr Window<BallAttributeInfoLoadData> ballAttributeInfo{
    "Blueprints/Screens/BallCollection/BallAttributeInfo"};

class BallAttributeInfo : public SmallInfoPopup {
public:
    using LoadData = BallAttributeInfoLoadData;
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<BallAttributeInfo>& f);

private:
    Ref<WebImage> attributeWebImage;
};

}
