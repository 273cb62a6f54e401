/*
 * Sets the icon of the attribute popup from the load data and leaves the rest of the loading to
 * `SmallInfoPopup`.
 */
#include "features/equipment/balls/BallAttributeInfo.h"

namespace Game {

static const ComponentClass<BallAttributeInfo> ballAttributeInfoClass("BallAttributeInfo");

void BallAttributeInfo::describe(Fields<BallAttributeInfo>& f) {
    f.inherit<SmallInfoPopup>();
    f("attributeWebImage", &BallAttributeInfo::attributeWebImage);
}

void BallAttributeInfo::beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) {
    // Data of another type leaves the icon as it is; the base class gets its call either way,
    // since it has to handle the promise.
    if (const auto* shown = data.as<LoadData>()) {
        if (!shown->iconSpriteUrl.empty())
            attributeWebImage->setImageUrl(shown->iconSpriteUrl).ifPossible();
        else if (shown->iconSprite)
            attributeWebImage->setSprite(shown->iconSprite);
        else
            (void)attributeWebImage->setResourceImageDefaultOnFail(shown->iconSpritePath);
    }
    SmallInfoPopup::beginLoad(loadPromise, data, restoreState);
}

}
