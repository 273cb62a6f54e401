/*
 * Turns the attributes of a ball into rows of text and icon, and explains one of them in a popup.
 * `setBallProgressionItem` keeps the ball and calls `refreshUI`, which asks `getAttribute` for
 * each row and hides those without a level. Other code can use the static methods for a ball that
 * no controller holds. The popup gets the path of an icon rather than a picture, and `beginLoad`
 * picks the source to load it from.
 */
#include "features/equipment/balls/BallAttributesController.h"

#include "features/equipment/AttributeStats.h"
#include "ui/views/UIManager.h"
#include "ui/views/ViewExample.h"
#include "ui/widgets/GolfUIUtil.h"

namespace Game {

static const ComponentClass<AttributeItem> attributeItemClass("AttributeItem");

void AttributeItem::describe(Fields<AttributeItem>& f) {
    f.optional("attributeLabel", &AttributeItem::attributeLabel);
    f.optional("attributeImage", &AttributeItem::attributeImage);
    f.optional("attributeWebImage", &AttributeItem::attributeWebImage);
}

void AttributeItem::setData(const std::string& label, const SpritePointer& sprite) {
    if (attributeLabel) attributeLabel->setText(label);
    // The label has changed by now, so without a sprite the new text stands beside the icon of the
    // previous call.
    if (!sprite) return;
    // The web image goes first: where both exist, they may sit on the same node, as the overload
    // below arranges it.
    if (attributeWebImage)
        attributeWebImage->setSprite(sprite);
    else if (attributeImage)
        attributeImage->setSprite(sprite);
}

void AttributeItem::setData(const std::string& label, const std::string& imageUrl) {
    if (attributeLabel) attributeLabel->setText(label);
    if (imageUrl.empty()) return;
    // The `WebImage` is added at the first address that needs it and kept in the field, so later
    // sprites go through it as well.
    if (!attributeWebImage && attributeImage) attributeWebImage = attributeImage->node().getOrAdd<WebImage>();
    if (attributeWebImage) attributeWebImage->setImageUrl(imageUrl).ifPossible();
}

static const ComponentClass<BallAttributeInfo> ballAttributeInfoClass("BallAttributeInfo");

void BallAttributeInfo::describe(Fields<BallAttributeInfo>& f) {
    f.inherit<SmallInfoPopup>();
    f("attributeWebImage", &BallAttributeInfo::attributeWebImage);
}

void BallAttributeInfo::beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) {
    // Data of another type skips the icon, but the base class still loads.
    if (const auto* shown = data.as<LoadData>()) {
        if (!shown->iconSpriteUrl.empty())
            attributeWebImage->setImageUrl(shown->iconSpriteUrl).ifPossible();
        else if (shown->iconSprite)
            attributeWebImage->setSprite(shown->iconSprite);
        else
            attributeWebImage->setResourceImageDefaultOnFail(shown->iconSpritePath);
    }
    SmallInfoPopup::beginLoad(loadPromise, data, restoreState);
}

static const ComponentClass<BallAttributesController> ballAttributesControllerClass("BallAttributesController");
static const ViewExample ballAttributeExample(ballAttributeInfo, [] {
    BallAttributeInfoLoadData wind;
    wind.title = getLabelForBallAttribute(BallAttributes::WindResistence, false);
    wind.description = getBallAttributeDefinition(BallAttributes::WindResistence);
    return ViewData(wind);
});

void BallAttributesController::BallAttributeItem::describe(Fields<BallAttributeItem>& f) {
    f("attributeItem", &BallAttributeItem::attributeItem);
    f("ballAttribute", &BallAttributeItem::ballAttribute);
}
void BallAttributesController::describe(Fields<BallAttributesController>& f) {
    f("descriptionFormat", &BallAttributesController::descriptionFormat);
    f("attributesContainer", &BallAttributesController::attributesContainer);
    f("ballAttributeItems", &BallAttributesController::ballAttributeItems);
    // Blueprints call this by its name in text, so the name here has to match theirs.
    f.method("onGetMoreInfo", &BallAttributesController::onGetMoreInfo);
}

// The parts are joined without a separator: the folder path, the name of the enum value, then the
// level. Renaming an enum value therefore changes which picture is found.
std::string BallAttributesController::iconPath(BallAttributes attribute, int level) {
    return std::string(GolfUIUtil::ballStatPath) + std::string(enumText(attribute)) + std::to_string(level);
}

std::optional<BallAttributesController::Shown> BallAttributesController::getAttribute(BallAttributes attribute,
                                                                                      const BallProgressionItem& ball) {
    const float value = valueOf(ball, attribute);
    const int level = levelOf(attribute, value);
    // Level 0 means no better than a plain ball. Callers take the empty result as the sign to hide
    // the row.
    if (level < 1) return std::nullopt;
    auto& pictures = World::current().part<Pictures>();
    const std::string icon = iconPath(attribute, level);
    // A missing picture gives a null icon, and `AttributeItem::setData` then keeps the one it had.
    return Shown{attribute == BallAttributes::NeedleSpeed ? 0 : value,  // the number says nothing about the ball
                 pictures.exists(icon) ? pictures.find(icon) : nullptr};
}

// A null ball changes nothing: the rows keep showing the last ball, although the result is false.
bool BallAttributesController::setBallProgressionItem(const std::shared_ptr<const BallProgressionItem>& newBall) {
    if (!newBall) return false;
    ball = newBall;
    return refreshUI();
}

bool BallAttributesController::refreshUI() {
    bool hasStatToDisplay = false;
    for (const BallAttributeItem& row : ballAttributeItems) {
        // Before the first ball is set, all rows and their container are hidden.
        const auto shown = ball ? getAttribute(row.ballAttribute, *ball) : std::nullopt;
        row.attributeItem->node().setActive(shown.has_value());
        if (!shown) continue;
        hasStatToDisplay = true;
        row.attributeItem->setData(getLabelFormatForBallAttribute(row.ballAttribute, descriptionFormat, shown->value),
                                   shown->icon);
    }
    attributesContainer->setActive(hasStatToDisplay);
    return hasStatToDisplay;
}

int BallAttributesController::getNumberOfStats() const {
    if (!ball) return 0;
    int count = 0;
    // Each comparison adds 1 or 0. This counts by the ball alone, whether or not the blueprint has
    // a row for the attribute.
    for (auto attribute : {BallAttributes::Power, BallAttributes::WindResistence, BallAttributes::BounceSideSpin})
        count += levelOf(attribute, valueOf(*ball, attribute)) > 0;
    return count;
}

Picture* BallAttributesController::getAttributeImage(BallAttributes attribute) const {
    auto row = std::ranges::find(ballAttributeItems, attribute, &BallAttributeItem::ballAttribute);
    // `refreshUI` switches off the rows of attributes that the ball lacks, so the state of the
    // node tells whether the ball has it. The result can still be null for a row that has no plain
    // picture.
    const bool isShown = row != ballAttributeItems.end() && row->attributeItem->node().isActive();
    return isShown ? row->attributeItem->getAttributeImage() : nullptr;
}

void BallAttributesController::onGetMoreInfo(int attributeIndex) {
    if (ball) onGetMoreInfoWithBall(attributeIndex, *ball);
}

void BallAttributesController::onGetMoreInfoWithBall(int attributeIndex, const BallProgressionItem& ball) {
    // The number is cast unchecked, so it has to be a value of `BallAttributes`, not the place of
    // a row.
    const auto attribute = BallAttributes(attributeIndex);
    BallAttributeInfoLoadData data;
    data.title = getLabelForBallAttribute(attribute, false);
    data.description = getBallAttributeDefinition(attribute);
    // Only the path is set, so the popup falls through to its third choice of icon.
    data.iconSpritePath = iconPath(attribute, levelOf(attribute, valueOf(ball, attribute)));
    openWindow(ballAttributeInfo, std::move(data));
}

}
