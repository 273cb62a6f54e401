/*
 * Builds, from the top down, the tree that along and within walk. The constructor hands the boxes
 * to a temporary Builder, whose own constructor does all the work. addNode cuts a range of `order`
 * into up to four parts, mostly where split finds it cheapest, and makes each a leaf or a node of
 * its own. Only `order` is rearranged, never the boxes, so leaves name items by their place in the
 * given list.
 */
#include "engine/physics/BoxTree.h"

#include <numeric>

namespace engine {

namespace {

// A box whose three axes are handled at once; the fourth lane means nothing.
struct WideBox {
    Float4 min, max;

    void add(const WideBox& other) { min = smaller(other.min, min), max = larger(other.max, max); }
};

WideBox nothing() {
    const Float4 far = all(std::numeric_limits<float>::infinity());
    return {far, -far};
}

Float4 wide(const Vec3& point) { return Float4{point.x, point.y, point.z, 0}; }

}

// Splits where the surface of both halves, each times what it holds, is smallest: a walk then meets the fewest boxes.
class BoxTree::Builder {
public:
    Builder(BoxTree& tree, const std::vector<Box>& given, const std::vector<std::uint32_t>& layers)
        : tree(tree), layers(layers), order(given.size()), later(given.size()) {
        std::iota(order.begin(), order.end(), 0);
        boxes.reserve(given.size());
        for (auto& box : given) boxes.push_back({wide(box.min), wide(box.max)});
        tree.nodes.reserve(boxes.size() / 5 + 1);
        tree.allLeaves.reserve(boxes.size() / 2 + 1);
        addNode({0, int(boxes.size())}, 0);
    }

private:
    struct Range {
        int begin, end;
        int count() const { return end - begin; }
    };
    static constexpr int slots = 16;  // places where a split may lie, along each axis
    static constexpr int leafSize = 4;
    static constexpr int cleverLevels = 24;  // below, parts are halved: no set of boxes makes a tree too deep to walk

    // The node is appended before its children, so the root gets index 0, where both walks start.
    int addNode(Range all, int level) {
        int index = int(tree.nodes.size());
        tree.nodes.emplace_back();
        std::array<Range, 4> parts{all};
        int count = 1;
        // Ten items that are simply halved go 10, then 5 and 5, then 2, 5 and 3, then 2, 2, 3 and
        // 3: four leaves.
        while (count < 4) {  // the fullest part is split next
            auto fullest = std::max_element(parts.begin(), parts.begin() + count,
                                            [](Range a, Range b) { return a.count() < b.count(); });
            if (fullest->count() <= leafSize) break;
            int middle = level < cleverLevels ? split(*fullest) : (fullest->begin + fullest->end) / 2;
            parts[count++] = {middle, fullest->end};
            fullest->end = middle;
        }
        for (int i = 0; i < 4; ++i) {
            WideBox box = nothing();
            // An unused lane keeps mask 0, so no walk follows it; its child 0 would lead back to
            // the root. The inverted box alone would not stop `along`, which sorts the two planes
            // of each axis.
            std::uint32_t mask = 0;
            std::int32_t child = 0;
            if (i < count) {
                for (int at = parts[i].begin; at < parts[i].end; ++at) {
                    box.add(boxes[order[at]]);
                    mask |= layers.empty() ? ~0u : layers[order[at]];
                }
                child = parts[i].count() <= leafSize ? addLeaf(parts[i]) : addNode(parts[i], level + 1);
            }
            // Taken only now: addNode appends to the nodes, which may move them.
            Node& node = tree.nodes[index];
            for (int axis = 0; axis < 3; ++axis) node.min[axis][i] = box.min[axis], node.max[axis][i] = box.max[axis];
            node.layers[i] = std::int32_t(mask);
            node.child[i] = child;
        }
        return index;
    }

    int addLeaf(Range range) {
        Leaf leaf;
        // Places that stay empty hold noItem, which a visitor has to skip.
        leaf.fill(noItem);
        std::copy(order.begin() + range.begin, order.begin() + range.end, leaf.begin());
        tree.allLeaves.push_back(leaf);
        // The complement is negative, which tells a leaf from an inner node: leaf 0 becomes -1,
        // leaf 2 becomes -3.
        return ~int(tree.allLeaves.size() - 1);
    }

    // Where the centres lie, and how far they reach.
    struct Spread {
        Float4 from, size;
        explicit Spread(const WideBox& around) : from(around.min), size(around.max - around.min) {
            size = size > 0 ? size : all(1.0f);  // all are in the first slot there
        }
        Int4 slotOf(Float4 centre) const {
            const Int4 slot = __builtin_convertvector((centre - from) / size * float(slots), Int4);
            // With centres from 0 to 8, a centre at 3 falls into slot 6; the one at 8 would give
            // 16 and is held at 15.
            return slot < 0 ? all(0) : slot < slots - 1 ? slot : all(slots - 1);
        }
    };
    Float4 centreOf(int item) const { return (boxes[item].min + boxes[item].max) * 0.5f; }

    // Sorts the range into two parts, neither of them empty, and returns where the second begins.
    // Needs at least two items.
    int split(Range range) {
        WideBox around = nothing();
        for (int i = range.begin; i < range.end; ++i) {
            const Float4 centre = centreOf(order[i]);
            around.add({centre, centre});
        }
        const Spread spread(around);
        WideBox held[3][slots];
        std::fill_n(&held[0][0], 3 * slots, nothing());
        int count[3][slots] = {};
        for (int i = range.begin; i < range.end; ++i) {
            const WideBox& box = boxes[order[i]];
            const Int4 slot = spread.slotOf(centreOf(order[i]));
            for (int axis = 0; axis < 3; ++axis) held[axis][slot[axis]].add(box), ++count[axis][slot[axis]];
        }
        float best = std::numeric_limits<float>::infinity();
        int bestAxis = -1, bestSlot = 0;
        for (int axis = 0; axis < 3; ++axis) {
            unsigned used = 0;  // a bit for each slot
            for (int slot = 0; slot < slots; ++slot) used |= unsigned(count[axis][slot] > 0) << slot;
            float after[slots];  // what everything from this slot on costs
            WideBox rest = nothing();
            int sum = 0;
            // From the last used slot down. Empty slots are passed over, so `after` is set for
            // used ones only, and only those are read below.
            for (unsigned left = used; left;) {
                const int slot = std::bit_width(left) - 1;
                left ^= 1u << slot;
                rest.add(held[axis][slot]);
                after[slot] = cost(rest, sum += count[axis][slot]);
            }
            WideBox before = nothing();
            sum = 0;
            // With slots 0 and 3 in use, the one split tried is slot 0 against after[3], which
            // gives bestSlot 1. Stopping before the last used slot keeps the second part from
            // being empty.
            for (unsigned left = used; left & (left - 1);) {  // while another one follows
                const int slot = std::countr_zero(left);
                left &= left - 1;
                before.add(held[axis][slot]);
                const float both = cost(before, sum += count[axis][slot]) + after[std::countr_zero(left)];
                if (both < best) best = both, bestAxis = axis, bestSlot = slot + 1;
            }
        }
        if (bestAxis < 0) return range.begin + range.count() / 2;  // all in one place
        int middle = range.begin, others = 0;
        for (int i = range.begin; i < range.end; ++i) {
            const int item = order[i];
            // Must use the same spread as the counting above, or the parts would differ from those
            // whose cost was compared.
            if (spread.slotOf(centreOf(item))[bestAxis] < bestSlot)
                order[middle++] = item;
            else
                later[others++] = item;
        }
        // Both parts keep their order; `middle` never overtakes i, so the first could be written
        // in place.
        std::copy_n(later.begin(), others, order.begin() + middle);
        return middle;
    }

    static float cost(const WideBox& box, int count) {
        const Float4 size = box.max - box.min;
        // Half the surface is enough, since costs are only compared. Items count as the leaves
        // they fill: 4 make 1, 5 make 2.
        return (size[0] * size[1] + size[1] * size[2] + size[2] * size[0]) * float((count + leafSize - 1) / leafSize);
    }

    BoxTree& tree;
    const std::vector<std::uint32_t>& layers;
    std::vector<WideBox> boxes;
    std::vector<int> order, later;  // `later` is room for a split
};

BoxTree::BoxTree(const std::vector<Box>& boxes, const std::vector<std::uint32_t>& layers) {
    // Without boxes there is no root, and both walks return at once.
    if (!boxes.empty()) Builder(*this, boxes, layers);
}

}
