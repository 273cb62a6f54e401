#pragma once
#include "engine/interface/CanvasPainter.h"
#include "engine/interface/Graphic.h"

namespace engine {

// The root of an interface: as large as the screen in its own units, 1080 wide in portrait. Screens wider than 9:16 see
// 1920 units of height instead and up to 1440 of width; what is wider still sees its middle.
// Lays out, builds and draws only what has changed. Several canvases are drawn by `order`, then in the order made.
class Canvas final : public Component {
public:
    static constexpr float width = 1080, leastHeight = 1920, mostWidth = 1440;
    static Vec2 sizeFor(float pixelWidth, float pixelHeight);

    static Canvas* on(const Node& node);
    int order = 0;

    Element& element() const { return Element::on(node()); }
    Vec2 size() const { return element().extent(); }

    // Places everything that is not in its place yet, instead of before the next drawing.
    void layOutNow();
    bool isLayingOut() const { return layingOut; }

    // Pixels count from the top left, units from the middle, up.
    Vec2 fromPixels(Vec2 pixels) const;
    Vec2 toPixels(Vec2 units) const;
    float pixelsPerUnit() const;

    // For graphics and elements.
    void graphicChanged(Graphic& graphic);
    void elementMoved(Element& element);
    void structureChanged() { isStructureOld = true; }

    struct Counts {
        int quads = 0, calls = 0, rebuilt = 0;
        bool wasStructure = false;
    };
    const Counts& counts() const { return drawn; }  // of the last drawing
    bool isResting() const;                         // the next drawing shows the same again

    static void describe(Fields<Canvas>& f);
    void created() override;
    void destroyed() override;

    void draw(GraphicsDevice& device, Vec2 pixels);  // onto what is there

private:
    void fit(Vec2 pixels);
    bool isArranged() const;
    void prepare();
    void refillChanged();
    void placeMoved();
    void buildAll();
    enum class Quads { GetPlaces, StayInPlace };
    void walk(Element& element, float alpha, int clip, Quads quads);
    CanvasClip clipInside(const Element& element, int around) const;
    void append(Graphic& graphic, int clip);
    void rebuild(Graphic& graphic);
    bool refill(Graphic& graphic);
    void place(Graphic& graphic);
    void write(const Element& element, const Quad& quad, int at, std::uint8_t extraStyle, Rect& seen);
    void startBatches(const Graphic& graphic, int clipGroup);
    std::vector<CanvasPainter::Run> quadsWithin(const Rect& area) const;

    std::vector<CanvasVertex> vertices;
    std::vector<CanvasBatch> batches;
    std::vector<CanvasClip> clips;
    std::vector<Graphic*> shown;  // as drawn; good until the structure changes
    std::vector<Ref<Graphic>> changedGraphics;
    std::vector<Ref<Element>> movedElements;
    int quadCount = 0, changedFrom = 0, changedTo = 0;  // quads that the graphics system does not know yet
    int glyphGeneration = -1;
    bool isStructureOld = true, layingOut = false, isAllNew = true, isKept = false;
    int framesStill = 0;
    Rect damage;
    Vec2 pixelSize{0};
    Counts drawn;
    std::unique_ptr<CanvasPainter> painter;
};

}
