/*
 * Finds fields, methods and subtypes by walking their vectors; the pointer returned leads into the
 * vector, and is null when nothing fits.
 */
#include "engine/describe/Type.h"

namespace engine {

namespace {

template <class M>
const M* named(const std::vector<M>& list, std::string_view name) {
    auto found = std::ranges::find(list, name, &M::name);
    return found == list.end() ? nullptr : &*found;
}

}

const Field* RecordType::Members::field(std::string_view name) const { return named(fields, name); }
const Method* RecordType::Members::method(std::string_view name) const { return named(methods, name); }
// Without `engine::`, the name would mean this member function and not the template above.
const Subtype* Family::named(std::string_view name) const { return engine::named(subtypes, name); }

const Subtype* Family::of(const std::type_info& info) const {
    // Names of types are compared letter by letter only where two libraries have one each.
    for (const Subtype& each : subtypes)
        if (each.info.name() == info.name()) return &each;
    auto found = std::ranges::find(subtypes, std::type_index(info), &Subtype::info);
    return found == subtypes.end() ? nullptr : &*found;
}

}
