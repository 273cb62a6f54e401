/*
 * Puts a short text and an icon into whichever parts the blueprint supplies. One overload takes a
 * ready sprite, the other an image address, and with neither given the last icon stays.
 */
#include "features/equipment/collection/AttributeItem.h"

namespace Game {

static const ComponentClass<AttributeItem> attributeItemClass("AttributeItem");

void AttributeItem::describe(Fields<AttributeItem>& f) {
    f.optional("attributeLabel", &AttributeItem::attributeLabel);
    f.optional("attributeImage", &AttributeItem::attributeImage);
    f.optional("attributeWebImage", &AttributeItem::attributeWebImage);
}

void AttributeItem::setData(const std::string& label, const SpritePointer& sprite) {
    if (attributeLabel) attributeLabel->setText(label);
    if (!sprite) return;
    if (attributeWebImage)
        attributeWebImage->setSprite(sprite);
    else if (attributeImage)
        attributeImage->setSprite(sprite);
}

void AttributeItem::setData(const std::string& label, const std::string& imageUrl) {
    if (attributeLabel) attributeLabel->setText(label);
    if (imageUrl.empty()) return;
    // An item with just a plain picture gets a web image on that picture's node at its first
    // address. The reference is kept, so later sprites go through the web image as well.
    if (!attributeWebImage && attributeImage) attributeWebImage = attributeImage->node().getOrAdd<WebImage>();
    if (attributeWebImage) attributeWebImage->setImageUrl(imageUrl).ifPossible();
}

}
