#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Label.h"

namespace Game {

// What a ball or a pin does, in a few words with an icon. Any of its parts may be missing.
class AttributeItem : public Component {
public:
    void setData(const std::string& label, const SpritePointer& sprite);  // without a sprite the icon stays
    void setData(const std::string& label, const std::string& imageUrl);
    Picture* getAttributeImage() const { return attributeImage.get(); }
    static void describe(Fields<AttributeItem>& f);

private:
    Ref<Label> attributeLabel;
    Ref<Picture> attributeImage;
    Ref<WebImage> attributeWebImage;
};

}
