#pragma once
#include "engine/interface/Graphic.h"
#include "engine/math/Palette.h"
#include "engine/text/TextBlock.h"

namespace engine {

struct Sprite;

// What texts inside an element are painted with, unless they say a colour of their own.
class Ground final : public Component {
public:
    Color text = Palette::ink, quiet = Palette::moss;
    static void describe(Fields<Ground>& f);
};

// A text. Blueprints and language files may use marks (see RichText): links, inline pictures, colours.
class Label : public Graphic {
public:
    const std::string& text() const { return content; }
    // Shows the text letter by letter, since it may hold a player's words. Say so when it has marks, and put a player's
    // words into such a text through escapeMarks.
    void setText(std::string text, Marks marks = Marks::AsText);

    const std::string& font() const { return fontName; }
    void setFont(std::string name);
    float textSize() const { return setting.size; }
    void setTextSize(float size);
    TextAlign textAlign() const { return setting.align; }
    void setTextAlign(TextAlign align);
    const Color& color() const { return tint; }
    void setColor(Color color) { hasOwnColor = true, Graphic::setColor(color); }
    bool isQuiet = false;  // takes the ground's quiet colour

    // Plain settings; `restyle` after changing them in code.
    TextSetting setting{.size = 44, .lineHeight = 56, .wraps = false, .leastScale = 0.8f};
    Place textPlace = Place::center;  // up and down within the element
    bool hasEvenFigures = true;       // all as wide, so that a counting number does not tremble
    float outline = 0;                // around the letters, in units
    Color outlineColor{0, 0, 0, 1};
    Color shadowColor{0, 0, 0, 0};
    Vec2 shadowOffset{0, -4};
    float shadowBlur = 0;
    void restyle();

    float preferredWidth();   // on one line
    float preferredHeight();  // at the width that it has
    int lineCount();
    bool isCut();  // an ellipsis stands at its end
    float shrunkTo() { return set().scale; }
    Rect textRect();  // what the letters take up, in the element's space
    // The id of the link below a point of the canvas, or none.
    std::optional<std::string> linkAt(Vec2 point);
    // For writing, from the element's upper left corner, down: where a character begins, which one begins nearest to a
    // place, and what a stretch of the text covers on each of its lines.
    struct Stretch {
        float x, width, top, height;
        float middle() const { return top + height / 2; }
    };
    Stretch caretAt(std::size_t character);
    std::size_t characterAt(Vec2 place);
    std::vector<Stretch> stretchesOf(std::size_t first, std::size_t end);

    bool isEmpty() const override { return content.empty(); }
    LayoutSize layoutSize(Element::Axis axis) override;
    void build(QuadList& out) override;
    void enabled() override;
    void fieldsChanged() override { restyle(); }
    static void describe(Fields<Label>& f);

private:
    struct Letter {
        std::size_t first, end;  // characters
        float from, to;
        bool runsLeft;
    };
    std::vector<Letter> letters();
    float edgeOf(const std::vector<Letter>& letters, const SetLine& line, std::size_t character);
    void setMarkedText(std::string text) { setText(std::move(text), Marks::Read); }
    void nameIfCut();
    const TextBlock& shaped();
    const SetText& set();
    Vec2 topLeft();
    void buildPicture(QuadList& out, const SetGlyph& glyph, Vec2 pen, const RichText::Style& style, const Color& color);
    template <class T>
    void setSetting(T TextSetting::*member, T value) {
        setting.*member = value, restyle();
    }
    float lineHeight() const { return setting.lineHeight; }
    void setLineHeight(float height) { setSetting(&TextSetting::lineHeight, height); }
    int lines() const { return setting.mostLines; }
    void setLines(int lines) { setSetting(&TextSetting::mostLines, lines); }
    bool wraps() const { return setting.wraps; }
    void setWraps(bool wraps) { setSetting(&TextSetting::wraps, wraps); }
    float shrinksTo() const { return setting.leastScale; }
    void setShrinksTo(float scale) { setSetting(&TextSetting::leastScale, scale); }
    bool endsInEllipsis() const { return setting.endsInEllipsis; }
    void setEndsInEllipsis(bool ends) { setSetting(&TextSetting::endsInEllipsis, ends); }

    std::string content, fontName = "bold";
    Marks marks = Marks::Read;
    TextBlock block;
    SetText lastSet;
    std::vector<std::shared_ptr<const Sprite>> pictures;  // shown between the letters
    float setWidth = -1;
    bool isShaped = false, hasOwnColor = false, isNamed = false;
};

}
