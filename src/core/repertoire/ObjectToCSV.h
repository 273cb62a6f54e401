#pragma once
#include "engine/describe/Json.h"

namespace Game::ObjectToCSV {

// Writes a line for each described object, with the separator between its members. Only for looking at data while
// debugging, because nothing is quoted.
template <class T>
std::vector<std::string> ToCsv(const std::vector<T>& objects, const std::string& separator = ",", bool header = true) {
    auto& fields = static_cast<const engine::RecordType&>(engine::typeOf<T>()).get().fields;
    auto joined = [&](auto textOf) {
        std::string line;
        for (auto& field : fields) line += (&field == fields.data() ? "" : separator) + textOf(std::string(field.name));
        return line;
    };
    std::vector<std::string> lines;
    if (header) lines.push_back(joined([](std::string name) { return name; }));
    for (const T& object : objects) {
        engine::Json members = engine::toJson(object);
        lines.push_back(joined([&members](const std::string& name) {
            const engine::Json& member = std::as_const(members)[name];
            return member.isNull() ? "" : member.asText(engine::writeJson(member));
        }));
    }
    return lines;
}

}
