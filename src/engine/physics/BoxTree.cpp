#include "engine/physics/BoxTree.h"

#include <algorithm>
#include <numeric>

namespace engine {

// Splits where the surface of both halves, each times what it holds, is smallest: a walk then meets the fewest boxes.
class BoxTree::Builder {
public:
    Builder(BoxTree& tree, const std::vector<Box>& boxes, const std::vector<std::uint32_t>& layers)
        : tree(tree), boxes(boxes), layers(layers), order(boxes.size()) {
        std::iota(order.begin(), order.end(), 0);
        for (auto& box : boxes) centres.push_back((box.min + box.max) * 0.5f);
        tree.nodes.reserve(boxes.size() / 5 + 1);
        tree.allLeaves.reserve(boxes.size() / 2 + 1);
        addNode({0, int(boxes.size())}, 0);
    }

private:
    struct Range { int begin, end; int count() const { return end - begin; } };
    static constexpr int slots = 16;  // places where a split may lie, along each axis
    static constexpr int leafSize = 4;
    static constexpr int cleverLevels = 24;  // below, parts are halved: no set of boxes makes a tree too deep to walk

    int addNode(Range all, int level) {
        int index = int(tree.nodes.size());
        tree.nodes.emplace_back();
        std::array<Range, 4> parts{all};
        int count = 1;
        while (count < 4) {  // the fullest part is split next
            auto fullest = std::max_element(parts.begin(), parts.begin() + count,
                                            [](Range a, Range b) { return a.count() < b.count(); });
            if (fullest->count() <= leafSize) break;
            int middle = level < cleverLevels ? split(*fullest) : (fullest->begin + fullest->end) / 2;
            parts[count++] = {middle, fullest->end};
            fullest->end = middle;
        }
        for (int i = 0; i < 4; ++i) {
            Box box;
            std::uint32_t mask = 0;
            std::int32_t child = 0;
            if (i < count) {
                for (int at = parts[i].begin; at < parts[i].end; ++at) {
                    box.add(boxes[order[at]]);
                    mask |= layers.empty() ? ~0u : layers[order[at]];
                }
                child = parts[i].count() <= leafSize ? addLeaf(parts[i]) : addNode(parts[i], level + 1);
            }
            Node& node = tree.nodes[index];
            for (int axis = 0; axis < 3; ++axis) node.min[axis][i] = box.min[axis], node.max[axis][i] = box.max[axis];
            node.layers[i] = std::int32_t(mask);
            node.child[i] = child;
        }
        return index;
    }

    int addLeaf(Range range) {
        Leaf leaf;
        leaf.fill(noItem);
        std::copy(order.begin() + range.begin, order.begin() + range.end, leaf.begin());
        tree.allLeaves.push_back(leaf);
        return ~int(tree.allLeaves.size() - 1);
    }

    int split(Range range) {
        Box around;
        for (int i = range.begin; i < range.end; ++i) around.add(centres[order[i]]);
        float best = std::numeric_limits<float>::infinity();
        int bestAxis = -1, bestSlot = 0;
        for (int axis = 0; axis < 3; ++axis) {
            float size = around.max[axis] - around.min[axis];
            if (!(size > 0)) continue;
            std::array<Box, slots> box;
            std::array<int, slots> count{};
            for (int i = range.begin; i < range.end; ++i) {
                int slot = slotOf(order[i], axis, around);
                box[slot].add(boxes[order[i]]);
                ++count[slot];
            }
            std::array<float, slots> after;  // what everything from this slot on costs
            Box rest;
            for (int slot = slots - 1, held = 0; slot > 0; --slot) {
                rest.add(box[slot]);
                after[slot] = cost(rest, held += count[slot]);
            }
            Box before;
            for (int slot = 1, held = 0; slot < slots; ++slot) {
                before.add(box[slot - 1]);
                held += count[slot - 1];
                float sum = cost(before, held) + after[slot];
                if (held && held < range.count() && sum < best) best = sum, bestAxis = axis, bestSlot = slot;
            }
        }
        if (bestAxis < 0) return range.begin + range.count() / 2;  // all in one place
        auto middle = std::stable_partition(order.begin() + range.begin, order.begin() + range.end, [&](int item) {
            return slotOf(item, bestAxis, around) < bestSlot;
        });
        return int(middle - order.begin());
    }

    int slotOf(int item, int axis, const Box& around) const {
        float part = (centres[item][axis] - around.min[axis]) / (around.max[axis] - around.min[axis]);
        return std::clamp(int(part * slots), 0, slots - 1);
    }
    static float cost(const Box& box, int count) {
        if (!count) return 0;
        Vec3 size = box.max - box.min;
        return (size.x * size.y + size.y * size.z + size.z * size.x) * float((count + leafSize - 1) / leafSize);
    }

    BoxTree& tree;
    const std::vector<Box>& boxes;
    const std::vector<std::uint32_t>& layers;
    std::vector<int> order;
    std::vector<Vec3> centres;
};

BoxTree::BoxTree(const std::vector<Box>& boxes, const std::vector<std::uint32_t>& layers) {
    if (!boxes.empty()) Builder(*this, boxes, layers);
}

}
