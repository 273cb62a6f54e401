/*
 * Turns a map with just the members "columns" and "rows" into the objects that its rows describe.
 * The walk replaces such maps in place, innermost first, so a table inside a cell is written out
 * before the one around it. What doesn't fit is told as a mistake, and values that can't be placed
 * are left as missing.
 */
#include "engine/describe/WrittenMend.h"

namespace engine::detail {

namespace {

using Kind = Written::Kind;

// The object starts as a copy of the row and so keeps its file and line. The row's cells then
// replace shared members of the same name. With columns a, b, c and the row [1, 2], one mistake is
// told, a is 1, and b and c are missing.
Written rowToObject(const Written& row, const Written& columns, const Written* shared, WrittenMistakes& mistakes) {
    Written object = row;
    object.kind = Kind::Object;
    object.elements.clear();
    if (shared) object.members = shared->members;
    const bool isWhole = row.elements.size() == columns.elements.size();
    if (!isWhole)
        mistakes.add(row, "",
                     "a row has " + std::to_string(row.elements.size()) + " values for " +
                         std::to_string(columns.elements.size()) + " columns");
    for (std::size_t i = 0; i < columns.elements.size(); ++i) {
        // Which value is missing can't be told: only the first one says whose row it is.
        Written cell = isWhole || (i == 0 && !row.elements.empty()) ? row.elements[i] : Written();
        if (cell.kind == Kind::Missing) cell.file = row.file, cell.line = row.line;
        const std::string name = columns.elements[i].plain.asText();
        if (Written* known = object.member(name))
            *known = std::move(cell);
        else
            object.members.emplace_back(name, std::move(cell));
    }
    return object;
}

Written rowsToObjects(const Written& rows, const Written& columns, WrittenMistakes& mistakes) {
    Written objects = rows;
    if (rows.kind == Kind::Object) {
        for (auto& [name, row] : objects.members) row = rowsToObjects(row, columns, mistakes);
        return objects;
    }
    if (rows.kind != Kind::List) {
        mistakes.add(rows, "", "expected a row, which is a list");
        objects.kind = Kind::Missing;
        return objects;
    }
    const auto isWhole = [&](const Written& row) { return row.elements.size() == columns.elements.size(); };
    // A row may have lists among its values, and a table something else in place of its first row.
    const auto whole = std::size_t(std::ranges::count_if(rows.elements, isWhole));
    // With three columns, [5, [1, 2, 3], [4, 5, 6]] is a table, as two elements are whole and 2 +
    // 1 < 3 fails. [1, [1, 2, 3], 5] is one row, as 1 + 1 < 3 holds.
    const bool isOneRow = !rows.elements.empty() && rows.elements.front().kind == Kind::Plain &&
                          (whole == 0 || (isWhole(rows) && whole + 1 < rows.elements.size()));
    if (isOneRow) return rowToObject(rows, columns, nullptr, mistakes);
    if (!rows.elements.empty() && std::ranges::none_of(rows.elements, isWhole)) {
        mistakes.add(columns, "columns", "no row has as many values");
        objects.kind = Kind::Missing;
        return objects;
    }
    objects.elements.clear();
    const Written* shared = nullptr;
    // Shared members count for the rows after them, until another object takes their place: the
    // two are not merged.
    for (const Written& row : rows.elements) {
        if (row.kind == Kind::Object)
            shared = &row;
        else if (row.kind == Kind::List)
            objects.elements.push_back(rowToObject(row, columns, shared, mistakes));
        else
            mistakes.add(row, "", "expected a row, which is a list");
    }
    return objects;
}

}

void writeTablesOut(Written& written, WrittenMistakes& mistakes) {
    for (auto& element : written.elements) writeTablesOut(element, mistakes);
    for (auto& [name, member] : written.members) writeTablesOut(member, mistakes);
    const Written *columns = written.member("columns"), *rows = written.member("rows");
    if (written.members.size() != 2 || !columns || !rows || columns->kind != Kind::List) return;
    // Built apart first, since columns and rows point into the map that is then replaced.
    Written objects = rowsToObjects(*rows, *columns, mistakes);
    written = std::move(objects);
}

}
