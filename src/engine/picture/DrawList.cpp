/*
 * Sorts the collected items by a 64-bit key and draws them in that order. When the program or the
 * values change, `draw` hands five layers of Properties to ShaderProgram::take, which looks up
 * each uniform in them. Properties keeps its entries sorted by name, as both of its binary
 * searches need.
 */
#include "engine/picture/DrawList.h"

#include <bit>

namespace engine {

using PropertyEntry = std::pair<ValueName, Properties::Value>;

Properties::Value& Properties::at(ValueName name) {
    auto place = std::ranges::lower_bound(values, name, {}, &PropertyEntry::first);
    // Inserting here keeps the order by name, but may move other values: references from earlier
    // calls don't outlast it.
    if (place == values.end() || place->first != name) place = values.emplace(place, name, 0.0f);
    return place->second;
}

const Properties::Value* Properties::find(ValueName name) const {
    auto place = std::ranges::lower_bound(values, name, {}, &PropertyEntry::first);
    return place != values.end() && place->first == name ? &place->second : nullptr;
}

void Properties::apply(ShaderProgram& program) const {
    for (const auto& [name, value] : values)
        std::visit([&, &name = name](const auto& plain) { program.set(name, plain); }, value);
}

void ShaderProgram::take(std::span<const Properties* const> sources) {
    for (Uniform& uniform : uniforms) {
        const Properties::Value* found = nullptr;
        // Goes from the last source to the first, so that the first hit wins; null sources are
        // skipped.
        for (std::size_t i = sources.size(); i > 0 && !found; --i)
            if (sources[i - 1]) found = sources[i - 1]->find(uniform.name);
        if (found)
            std::visit([&](const auto& plain) { set(uniform, plain); }, *found);
        else if (uniform.isTaken)
            forget(uniform);
        // Marks only what came from sources, so that a value set directly, like "place", is not
        // forgotten by the next call.
        uniform.isTaken = found;
    }
}

// Queue, order, then distance. Solid things come in bands of distance, in each band those of one program after another:
// the nearest hide most of the rest, and few changes are cheaper than a strict order.
static std::uint64_t drawKey(const DrawItem& item) {
    const auto far = std::bit_cast<std::uint32_t>(std::max(item.distance, 0.0f));  // ordered like the number itself
    std::uint64_t depth = ~far;
    if (item.queue <= Queue::lastSolid) {
        constexpr std::uint32_t finest = 22;  // bits of a float within half an octave
        // Bands begin at 2, 3, 4, 6, 8 and so on: distances 4 and 5 share one, where the low ten
        // bits of the program's number decide, then 12 finer bits of the distance.
        depth = std::uint64_t(far >> finest) << finest | std::uint64_t(item.program->number() & 0x3ff) << 12 |
                (far >> 10 & 0xfff);
    }
    // Order 0 becomes 32768, so that negative orders fit into 16 bits and sort first.
    const int order = std::clamp(item.order, -32768, 32767) + 32768;
    return std::uint64_t(std::clamp(item.queue, 0, 65535)) << 48 | std::uint64_t(order) << 32 | (depth & 0xffffffff);
}

void DrawList::draw(GraphicsDevice& device, View::Purpose purpose, std::array<const Properties*, 2> everywhere) {
    turns.clear();
    for (const DrawItem& item : items) turns.push_back({drawKey(item), std::uint32_t(turns.size())});
    // The index breaks ties: items with equal keys keep the order in which they were added.
    std::ranges::sort(turns, {}, [](const Turn& turn) { return std::pair(turn.key, turn.item); });
    const DrawItem* before = nullptr;  // its values still stand when the program is the same
    for (const Turn& turn : turns) {
        DrawItem& item = items[turn.item];
        if (purpose == View::Purpose::Mirror && item.state.cull != Cull::None)
            item.state.cull = item.state.cull == Cull::Back ? Cull::Front : Cull::Back;
        // This compares pointers, not contents, so the values must not change while the list is
        // drawn.
        if (!before || before->program != item.program || before->values != item.values)
            item.program->take(
                std::array{everywhere[0], everywhere[1], item.values[0], item.values[1], item.values[2]});
        if (item.place) item.program->set("place", *item.place);
        before = &item;
        // The shift is undone after the draw, because other items may use the same geometry from
        // its start.
        if (item.firstInstance) const_cast<Geometry*>(item.geometry)->beginInstancesAt(item.firstInstance);
        device.draw(*item.geometry, *item.program, item.state, item.first, item.count, item.instances, item.primitive);
        if (item.firstInstance) const_cast<Geometry*>(item.geometry)->beginInstancesAt(0);
    }
}

}
