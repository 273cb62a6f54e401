#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Label.h"
#include "models/Equipment.h"
#include "models/GearAttributes.h"
#include "play/ui/PanelApis.h"
#include "ui/modals/SmallInfoPopup.h"
#include "ui/views/Window.h"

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

// What a ball does better than a plain one: a row for each attribute that the blueprint lists. A tap on a row may ask
// what it means: `onClick=onGetMoreInfo(0)`, with the number of the BallAttributes.
class BallAttributesController : public Component, public BallAttributesApi {
public:
    struct BallAttributeItem {
        Ref<AttributeItem> attributeItem;
        BallAttributes ballAttribute{};
        static void describe(Fields<BallAttributeItem>& f);
    };
    struct Shown {
        float value = 0;
        SpritePointer icon;  // of its level; none when there is no such picture
    };
    AttributeDescriptionFormat descriptionFormat = AttributeDescriptionFormat::LONG;
    Ref<Node> attributesContainer;  // hidden for a plain ball
    std::vector<BallAttributeItem> ballAttributeItems;

    bool setBallProgressionItem(const std::shared_ptr<const BallProgressionItem>& ball) override;
    bool refreshUI();  // whether there is anything to show
    const std::shared_ptr<const BallProgressionItem>& ballProgressionItem() const { return ball; }
    int getNumberOfStats() const;  // of the three that players look for: power, wind and spin
    Picture* getAttributeImage(BallAttributes attribute) const;  // none when the ball lacks it

    // None for an attribute in which the ball is no better than a plain one.
    static std::optional<Shown> getAttribute(BallAttributes attribute, const BallProgressionItem& ball);
    static std::string iconPath(BallAttributes attribute, int level);

    void onGetMoreInfo(int attributeIndex);
    static void onGetMoreInfoWithBall(int attributeIndex, const BallProgressionItem& ball);

    static void describe(Fields<BallAttributesController>& f);

private:
    std::shared_ptr<const BallProgressionItem> ball;
};

}
