#include "engine/picture/DrawList.h"

namespace engine {

void Properties::apply(ShaderProgram& program) const {
    for (const auto& [name, value] : values)
        std::visit([&, name = std::string_view(name)](const auto& plain) {
            if constexpr (std::is_same_v<std::decay_t<decltype(plain)>, std::vector<Vec4>>)
                program.set(name, std::span<const Vec4>(plain));
            else
                program.set(name, plain);
        }, value);
}

void DrawList::draw(GraphicsDevice& device, View::Purpose purpose, const Properties& shared) {
    std::stable_sort(items.begin(), items.end(), [](const DrawItem& a, const DrawItem& b) {
        if (a.queue != b.queue) return a.queue < b.queue;
        if (a.order != b.order) return a.order < b.order;
        return a.queue <= Queue::lastSolid ? a.distance < b.distance : a.distance > b.distance;
    });
    const DrawItem* before = nullptr;  // its values still stand when the program is the same
    for (DrawItem& item : items) {
        if (purpose == View::Purpose::Mirror && item.state.cull != Cull::None)
            item.state.cull = item.state.cull == Cull::Back ? Cull::Front : Cull::Back;
        const bool isSame = before && before->program == item.program;
        if (!isSame) shared.apply(*item.program);
        if (item.place && !(isSame && before->place == item.place)) item.program->set("place", *item.place);
        if (!isSame || !std::equal(item.values, item.values + 2, before->values))
            for (const Properties* values : item.values)
                if (values) values->apply(*item.program);
        before = &item;
        if (item.firstInstance) const_cast<Geometry*>(item.geometry)->beginInstancesAt(item.firstInstance);
        device.draw(*item.geometry, *item.program, item.state, item.first, item.count, item.instances, item.primitive);
        if (item.firstInstance) const_cast<Geometry*>(item.geometry)->beginInstancesAt(0);
    }
}

}
