#pragma once
#include "engine/interface/Graphic.h"
#include "engine/interface/Pictures.h"

namespace engine {

enum class PictureFit { stretch, contain, cover };  // contain: whole; cover: fills, and loses what does not fit
enum class PictureFill { whole, right, left, up, down, clockwise, counterclockwise };

// Shows a picture; blueprints call it Image. One with a border is stretched in its middle only, one without a picture
// is a plain box of its colour.
class Picture : public Graphic {
public:
    const SpritePointer& sprite() const { return shown; }
    void setSprite(SpritePointer sprite);
    void setSprite(std::string_view path);  // as in a blueprint; "" for none
    PictureName spriteName() const { return {shown ? shown->path : name}; }
    void setSpriteName(PictureName path) { setSprite(path.path); }

    PictureFit fit = PictureFit::stretch;
    PictureFill fill = PictureFill::whole;
    float shade = 0;  // how dark the soft shadow is that it throws to the lower right

    // The part of the picture that fills the element: 0..1 is all of it; beyond that it repeats.
    const Rect& window() const { return part; }
    void setWindow(const Rect& window);

    float fillAmount() const { return amount; }  // 0 to 1, in the direction of `fill`
    void setFillAmount(float share);

    bool isEmpty() const override { return !shown && name.empty(); }
    LayoutSize layoutSize(Element::Axis axis) override;
    void build(QuadList& out) override;
    void created() override;
    static void describe(Fields<Picture>& f);

private:
    void buildTiles(QuadList& out, const Rect& box) const;
    void buildShade(QuadList& out) const;
    void buildIcon(QuadList& out, Rect box) const;
    void buildSlices(QuadList& out, const Rect& box) const;
    std::string name;  // until the node is awake
    SpritePointer shown;
    float amount = 1;
    Rect part{Vec2(0), Vec2(1)};
};

}
