/*
 * Keeps shader values in a vector sorted by name, so that at() and find() can search by halves.
 * ShaderProgram::take() fills a program's uniforms from several such sets, of which the last that
 * knows a name wins.
 */
#include "engine/picture/Properties.h"

#include <algorithm>

namespace engine {

using PropertyEntry = std::pair<ValueName, Properties::Value>;

Properties::Value& Properties::at(ValueName name) {
    auto place = std::ranges::lower_bound(values, name, {}, &PropertyEntry::first);
    // Inserting at the lower bound keeps the order; the iterator is taken anew because emplace may
    // move the entries.
    if (place == values.end() || place->first != name) place = values.emplace(place, name, 0.0f);
    return place->second;
}

const Properties::Value* Properties::find(ValueName name) const {
    auto place = std::ranges::lower_bound(values, name, {}, &PropertyEntry::first);
    return place != values.end() && place->first == name ? &place->second : nullptr;
}

static void setValue(ShaderProgram& program, ValueName name, const Properties::Value& value) {
    std::visit([&](const auto& plain) { program.set(name, plain); }, value);
}

void Properties::apply(ShaderProgram& program) const {
    for (const auto& [name, value] : values) setValue(program, name, value);
}

void ShaderProgram::take(std::span<const Properties* const> sources) {
    for (Uniform& uniform : uniforms) {
        const Properties::Value* found = nullptr;
        for (std::size_t i = sources.size(); i > 0 && !found; --i)
            if (sources[i - 1]) found = sources[i - 1]->find(uniform.name);
        if (found)
            setValue(*this, uniform.name, *found);
        else if (uniform.isTaken)
            forget(uniform);
        // Remembered for the next call: a uniform that no source names any more is then forgotten,
        // and does not keep the value of what was drawn before.
        uniform.isTaken = found;
    }
}

}
