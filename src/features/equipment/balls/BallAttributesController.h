#pragma once
#include "features/equipment/collection/AttributeItem.h"
#include "models/Equipment.h"
#include "models/GearAttributes.h"
#include "play/ui/PanelApis.h"

namespace Game {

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
