#pragma once
#include "engine/interface/Element.h"
#include "engine/picture/GraphicsDevice.h"
#include "engine/text/GlyphAtlas.h"
#include "engine/tween/Tween.h"

namespace engine {

// A rectangle of one kind, in the space of its element. The one shader of the interface draws them all.
struct Quad {
    enum Kind : std::uint8_t {
        Picture,     // uv: the texture
        Glyph,       // uv: the glyphs. shape: change of the stored value a point, growth, softness
        Box,         // uv: from the middle. shape: half width, half height, corners. extra: stripe width and shift
        Ring,        // shape: ..., line width. extra: dash length, gap
        Shadow,      // shape: ..., blur
        Silhouette,  // uv: the texture, of which only the shape counts
        Radial,  // uv: the texture. shape: place from -1 to 1, share that is seen, start (quarter turns from the top)
    };
    // Where the second colour shows: in stripes, at the bottom, in rays, around.
    enum Style : std::uint8_t { Plain, Stripes, Fade, Rays, Glow };
    static constexpr std::uint8_t greyed = 128;  // added to the style
    Rect place;
    Rect uv;  // min belongs to the lower left corner
    Vec4 shape{0};
    Vec2 extra{0};
    std::uint32_t color = 0, secondColor = 0;
    Kind kind = Picture;
    Style style = Plain;
};

std::uint32_t packed(const Color& color);  // four bytes, red lowest; not multiplied

// What a graphic is made of. Textures are few: a change of texture is a new call to the graphics system.
struct QuadList {
    struct Part {
        TexturePointer texture;
        int count;
    };
    std::vector<Quad> quads;
    std::vector<Part> parts;  // none for the texture of quads that need none

    Quad& add(Quad::Kind kind, const Rect& place, const Color& color, const TexturePointer& texture = nullptr);
    Quad& addBox(Quad::Kind kind, const Rect& box, float corners, const Color& color, float beyond = 0);
    Quad& addGlyph(const GlyphAtlas::Place& glyph, Vec2 pen, float size, const Color& color);
    void clear() { quads.clear(), parts.clear(); }
};

// Something that an element shows. Colour and opacity may change at any time at little cost.
class Graphic : public Component {
public:
    ~Graphic() override;

    const Color& color() const { return tint; }
    void setColor(Color color);
    float alpha() const { return tint.a; }
    void setAlpha(float alpha) { setColor(tint.withAlpha(alpha)); }
    void fadeTo(float alpha, Seconds duration);  // on real time; ends the fade before

    bool isGreyed() const { return greyed; }  // without colour, as what cannot be used now
    void setGreyed(bool isGreyed);
    bool catchesTouches = true;  // false: what lies behind gets them
    bool hidesEmpty = false;     // takes no place in a layout while it has nothing to show
    virtual bool isEmpty() const { return false; }

    void changed();  // shows something else now
    virtual LayoutSize layoutSize(Element::Axis) { return {}; }
    // Of the element's own space; a graphic may show less than its rectangle.
    virtual void build(QuadList& out) = 0;

    Element& element() const { return Element::on(node()); }

    void created() override;
    void enabled() override;
    void disabled() override;
    void fieldsChanged() override { changed(); }

protected:
    Color tint;

private:
    friend class Canvas;
    friend class Element;
    QuadList content;
    bool isOld = true, isListed = false, greyed = false;
    int firstQuad = -1, room = 0;          // its place among the canvas' quads
    Rect seen{Vec2(1e30f), Vec2(-1e30f)};  // where it was drawn last, in the canvas' units
    Tween fade;
};

}
