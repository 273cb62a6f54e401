#pragma once
#include "engine/interface/Placement.h"
#include "engine/world/Node.h"

namespace engine {

class Canvas;
class CanvasGroup;
class Graphic;
class LayoutElement;
class LayoutGroup;
class Mask;

// What an element asks of a layout along one axis.
struct LayoutSize {
    float least = 0, preferred = 0, flexible = 0;
    bool sharesRest = false;  // takes its part of the room that is left, whatever it holds
};

// The rectangle of a node in the interface. Every node there has one, as its first component.
//
// Blueprints say `at`, `size`, `margin` and `offset`. Code may also work with anchors: two points of the parent (0..1)
// from which the edges hang; equal anchors make a rectangle of its own size. The anchored position is where the pivot
// stands from there; with `at` it is the offset, so that 0,0 is always the element's own place.
// Sizes and places set by code count at once. What hangs on them (layouts, texts, children) follows before the next
// drawing, or with Canvas::layOutNow.
class Element final : public Component, NodeWatcher {
public:
    enum Axis { X, Y };

    ~Element() override;
    static Element* of(const Node& node) { return static_cast<Element*>(node.watcher); }
    static Element* of(const Node* node) { return node ? of(*node) : nullptr; }
    static Element& on(Node& node);  // adds one if there is none
    Element* parent() const { return of(node().parent()); }
    Canvas* canvas() const;
    void layOutNow() const;  // its whole canvas: sizes and places are known from here on

    // --- as blueprints place it
    Place at() const { return place; }
    Extents size() const { return extents; }
    Edges margin() const { return edges; }
    void setAt(Place at);
    void setSize(Extents size);
    void setMargin(Edges margin);
    void setOffset(Vec2 offset) { setAnchoredPosition(offset); }

    // --- the rectangle as it is now
    float width() const { return actual.x; }
    float height() const { return actual.y; }
    Vec2 extent() const { return actual; }
    Rect rect() const { return {-pivotPoint * actual, (Vec2(1) - pivotPoint) * actual}; }  // the pivot is 0,0
    Rect worldRect() const;  // around the corners, in the canvas' units

    // --- as code places it
    Vec2 anchorMin() const { return anchors.min; }
    Vec2 anchorMax() const { return anchors.max; }
    Vec2 pivot() const { return pivotPoint; }
    Vec2 anchoredPosition() const { return anchored; }
    Vec2 sizeDelta() const { return delta; }
    // Of the lower left corner from its anchor.
    Vec2 offsetMin() const { return anchored + Vec2(shift(X), shift(Y)) - delta * pivotPoint; }
    Vec2 offsetMax() const { return offsetMin() + delta; }
    void setAnchors(Vec2 min, Vec2 max);
    void setPivot(Vec2 pivot);
    void setAnchoredPosition(Vec2 position);
    void setSizeDelta(Vec2 delta);
    void setOffsets(Vec2 min, Vec2 max);
    void setNudge(Vec2 nudge);  // shows it elsewhere without giving up its place, also one that a layout gave it
    void setSizeAlong(Axis axis, float size);  // with the anchors that it has
    enum class Edge { Left, Right, Top, Bottom };
    void setInset(Edge edge, float inset, float size);

    // --- in a layout
    bool ignoresLayout = false;  // stands outside the row or column; so does what has an `at`
    bool takesPartInLayout() const;
    LayoutSize layoutSize(Axis axis) const { return wanted[axis]; }  // without its margin
    // Whether it takes the size of its content where `size` says fit.
    void setFitting(bool isFitting);
    bool isFitting() const { return fits; }
    bool outgrowsParent = false;  // `fit` may be wider than the parent, as what scrolls sideways
    Edges outerRoom() const;      // its margin, and what else it keeps free around it
    // For layout groups: from the parent's left or top edge.
    void placeInLayout(Axis axis, float position, float size);
    void contentChanged();  // what it asks of a layout may be another now

    static void describe(Fields<Element>& f);

    void created() override;
    void enabled() override;
    void disabled() override;
    void fieldsChanged() override { contentChanged(); }

private:
    friend class Canvas;
    friend class Graphic;
    friend class LayoutGroup;
    friend class CanvasGroup;
    friend class LayoutElement;
    friend class Mask;
    friend class PointerInput;

    void nodeMoved() override;
    void childrenChanged() override;
    void applyPlace();
    Vec2 parentSize() const;
    float shift(Axis axis) const;  // by its place and its margin
    void followParent(Axis axis);  // size and position from the parent's size
    void followParent() { followParent(X), followParent(Y); }
    void putNode();
    void resizeTo(Axis axis, float size);
    void needLayout(Axis axis);
    void measure(Axis axis);
    void arrange(Axis axis);
    void placeFreely(Axis axis);
    void leaveLayout();
    template <class F>
    void eachChild(F call) const;

    Place place = Place::fill;
    Extents extents;
    Edges edges;
    Rect anchors{Vec2(0.5f), Vec2(0.5f)};
    Vec2 pivotPoint{0.5f}, anchored{0}, delta{100, 100}, actual{0};
    Vec2 nudged{0};
    Vec2 origin{0};         // of the pivot from the parent's, as last given to the node
    bool isPlaced = true;   // by `at`, `size` and `margin`; otherwise by anchors
    bool hasPlace = false;  // an `at` was given
    bool fits = true, isPuttingNode = false, inLayout = false;
    std::uint8_t unmeasured = 3, unarranged = 3;  // a bit for each axis: it, or something inside
    LayoutSize wanted[2];

    // Kept by the canvas for drawing and touching.
    std::vector<Graphic*> graphics;  // of this node, in order
    LayoutGroup* group = nullptr;
    LayoutElement* sizes = nullptr;
    CanvasGroup* opacity = nullptr;
    Mask* mask = nullptr;
    float shownAlpha = 1;           // with all groups above
    int clip = -1, innerClip = -1;  // for itself, for what is inside; -1: none
    bool isDrawn = false;
};

// Active ones, in order.
template <class F>
void Element::eachChild(F call) const {
    for (Node* child : node().children())
        if (Element* element = of(*child); element && element->isActive()) call(*element);
}

}
