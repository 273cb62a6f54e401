#pragma once
#include "engine/interface/ScrollView.h"

namespace engine {

// A list of any length in a scroll view that keeps only the rows near the window alive, and uses them again.
// It stands on the scroll view's content and knows places and sizes; what a row is and shows is up to its source.
// Lists of screens are built on it: those that size their rows themselves, and those that open and close them.
class RowList : public Component {
public:
    // It may resize rows while it binds one, but not add or remove any.
    class Source {
    public:
        virtual ~Source() = default;
        virtual std::size_t count() = 0;
        virtual float sizeOf(std::size_t row) = 0;              // along the list, when it is first needed
        virtual std::string_view kindOf(std::size_t row) = 0;   // rows of one kind can stand in for each other
        virtual Node& make(std::size_t row, Node& parent) = 0;  // called when none of that kind is free
        virtual void bind(std::size_t row, Node& node) = 0;     // shows this row now
        virtual void release(Node& node) { (void)node; }        // shows nothing until it is bound again
    };

    Element::Axis axis = Element::Y;
    float gap = 0, padStart = 0, padEnd = 0;
    float reach = 200;         // units beyond the window in which rows are alive
    bool reusesNewest = true;  // false: the row that has been free the longest
    // Of an upright list, as of a chat: the first row stands lowest, and each other one above the row before it. What
    // comes in below the rows that are being read leaves those where they are.
    bool growsUpwards = false;

    void setSource(Source* source);  // stays the caller's; none empties the list
    Source* source() const { return rows; }

    // --- changes of the source; everything is in its place again before the next drawing, or after `refresh`
    void reset();  // all rows are others now
    // The source has the new rows already.
    void inserted(std::size_t first, std::size_t count);
    void removed(std::size_t first, std::size_t count);
    enum class Edge { Seen, Start, End };  // which one stays where it is; Seen: so that the window shows the same
    void resized(std::size_t row, float size, Edge keep = Edge::Seen);
    void changed(std::size_t row);  // binds it again if it is alive
    void refresh();

    std::size_t count() const { return sizes.size(); }
    float positionOf(std::size_t row);  // from the start of the list, with its padding
    float sizeOf(std::size_t row) const;
    float sizeOfKind(std::size_t row);  // that of a new row of its kind; the first one is built for it, and used later
    float length();
    Node* nodeOf(std::size_t row) const;  // none while it is out of sight
    std::optional<std::size_t> rowOf(const Node& node) const;
    struct Alive {
        std::size_t row;
        Ref<Node> node;
        std::string kind;
    };
    const std::vector<Alive>& alive() const { return shown; }  // in order
    std::optional<std::size_t> rowAt(float position);          // the one that covers it or begins after it

    // Moves the list so that `rowFraction` of the row (0 its start, 1 its end) comes to `windowFraction` of the window,
    // also when rows take other sizes on the way.
    Promise<> scrollTo(std::size_t row, Seconds duration, float windowFraction = 0, float rowFraction = 0);
    float offset() const;  // how far the list has moved from its start; below 0 while it is pulled beyond that
    float offsetAt(std::size_t row, float windowFraction, float rowFraction);  // after such a `scrollTo`
    void placeAsRow(Element& element, float position, float size) const;

    ScrollView* scroll() const { return view.get(); }
    Event<> shownChanged;

    void created() override;
    void lateUpdate() override { refresh(); }
    void destroyed() override;

private:
    void changedFrom(std::size_t row);
    void place();
    void put(const Alive& row);
    void free(const Alive& row);
    Node& take(std::size_t row, const std::string& kind);
    bool bindRows(float from, float to);  // whether others are alive now
    void arrangeContent();
    void orderNodes();
    struct Aim {
        std::size_t row;
        float windowFraction, rowFraction;
    };
    Vec2 placeFor(const Aim& aim);

    Source* rows = nullptr;
    std::optional<Aim> aim;  // of `scrollTo`
    Promise<> arrival;
    Ref<ScrollView> view;
    std::vector<float> sizes, positions;  // positions up to `placed` are known
    std::size_t placed = 0;
    std::vector<Alive> shown;
    std::map<std::string, std::deque<Ref<Node>>, std::less<>> spare;
    std::map<std::string, float, std::less<>> kindSizes;
    bool isOld = true, hasNewSpare = false;
    float lastOffset = 1e30f, lastWindow = -1;
};

}
