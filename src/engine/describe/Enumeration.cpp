#include "engine/describe/Enumeration.h"

namespace engine::detail {

// The signature holds a list such as "values = {Game::SwingType::Full, (Game::SwingType)2};", with <> from clang.
EnumTable parseEnumNames(std::string_view signature, int first) {
    constexpr std::string_view before = "values = ";
    EnumTable table;
    std::size_t start = signature.find(before) + before.size();
    std::size_t end = std::min({signature.find("};", start), signature.find("}]", start), signature.find(">]", start)});
    std::int64_t value = first;
    for (std::string_view rest = signature.substr(start + 1, end - start - 1); !rest.empty(); ++value) {
        std::size_t comma = std::min(rest.find(','), rest.size());
        std::string_view name = rest.substr(0, comma);
        rest.remove_prefix(std::min(comma + 2, rest.size()));
        if (name.find('(') != name.npos) continue;  // a number cast to the enumeration: no name stands for it
        table.push_back({name.substr(name.rfind(':') + 1), value});
    }
    // One such place would empty the table for the whole program.
    assert(!table.empty() && "whoever asks for its names sees a declaration without values: include its header");
    return table;
}

const EnumEntry* findEnumName(const EnumTable& table, std::string_view name) {
    auto found = std::ranges::find(table, name, &EnumEntry::name);
    return found == table.end() ? nullptr : &*found;
}

const EnumEntry* findEnumValue(const EnumTable& table, std::int64_t value) {
    auto found = std::ranges::lower_bound(table, value, {}, &EnumEntry::value);
    return found == table.end() || found->value != value ? nullptr : &*found;
}

}
