#include "server/GameDataDocument.h"

#include "engine/math/ContentHash.h"

namespace Game {

using namespace engine;

namespace {

Json rowToObject(const Json::List& cells, const Json::List& columns, const Json::Object& shared) {
    if (cells.size() != columns.size())
        throw std::runtime_error("a row has " + std::to_string(cells.size()) + " values for " +
                                 std::to_string(columns.size()) + " columns: " + writeJson(Json(cells)));
    Json::Object object = shared;
    for (std::size_t i = 0; i < cells.size(); ++i) object[columns[i].asText()] = withTablesWrittenOut(cells[i]);
    return object;
}

Json rowsToObjects(const Json& rows, const Json::List& columns) {
    if (auto* named = rows.as<Json::Object>()) {
        Json::Object objects;
        for (auto& [name, row] : *named) objects[name] = rowsToObjects(row, columns);
        return objects;
    }
    auto* list = rows.as<Json::List>();
    if (!list) throw std::runtime_error("rows are lists: " + writeJson(rows));
    bool isOneRow = !list->empty() && !list->front().as<Json::List>() && !list->front().as<Json::Object>();
    if (isOneRow) return rowToObject(*list, columns, {});
    Json::List objects;
    Json::Object shared;
    for (const Json& row : *list) {
        if (row.as<Json::Object>())
            shared = *withTablesWrittenOut(row).as<Json::Object>();
        else if (auto* cells = row.as<Json::List>())
            objects.push_back(rowToObject(*cells, columns, shared));
        else
            throw std::runtime_error("rows are lists: " + writeJson(row));
    }
    return objects;
}

}

Json withTablesWrittenOut(const Json& json) {
    if (auto* list = json.as<Json::List>()) {
        Json::List copy;
        for (const Json& element : *list) copy.push_back(withTablesWrittenOut(element));
        return copy;
    }
    auto* object = json.as<Json::Object>();
    if (!object) return json;
    if (auto* columns = json["columns"].as<Json::List>(); columns && object->size() == 2)
        return rowsToObjects(json["rows"], *columns);
    Json::Object copy;
    for (auto& [name, member] : *object) copy[name] = withTablesWrittenOut(member);
    return copy;
}

namespace {

void add(Json::Object& document, const std::string& name, Json member) {
    Json* present = document.get(name);
    if (!present) return void(document[name] = std::move(member));
    auto *entries = present->as<Json::Object>(), *added = member.as<Json::Object>();
    if (!entries || !added) throw std::runtime_error("\"" + name + "\" stands in another file too");
    for (auto& [key, value] : *added) {
        if (entries->contains(key))
            throw std::runtime_error("\"" + name + "\" has \"" + key + "\" in another file too");
        (*entries)[key] = std::move(value);
    }
}

}

Json assembleGameData(const Folder& folder) {
    Json::Object document;
    for (const std::string& file : folder.files()) {
        if (!file.ends_with(".json")) continue;
        try {
            Json members = withTablesWrittenOut(readJson(folder.read(file).value_or("")));
            if (!members.as<Json::Object>()) throw std::runtime_error("expected an object");
            for (auto& [name, member] : *members.as<Json::Object>()) add(document, name, std::move(member));
        } catch (const std::exception& error) {
            throw std::runtime_error("game data, " + file + ": " + error.what());
        }
    }
    if (Json* found = document.get("settings"))
        if (auto* settings = found->as<Json::Object>())
            for (auto& [key, value] : *settings)
                if (!value.as<std::string>()) value = writeJson(value);
    document["shaHash"] = ContentHash().add(writeJson(Json(document))).text();
    return document;
}

}
