/*
 * Describes the fields of a scorecard row and fills its cells. Scores, plain texts and clearing
 * all go through write, which sets text and mark together, so no mark outlives the score it
 * belonged to.
 */
#include "features/tournaments/standings/ScorecardRow.h"

#include "engine/blueprint/States.h"

namespace Game {

static const ComponentClass<ScorecardRow> scorecardRowClass("ScorecardRow");

void ScorecardRow::Column::describe(Fields<Column>& f) {
    f("text", &Column::text);
    f("mark", &Column::mark);
}
void ScorecardRow::describe(Fields<ScorecardRow>& f) {
    f("columns", &ScorecardRow::columns);
    f.optional("isHead", &ScorecardRow::isHead);
}

void ScorecardRow::setData(const std::vector<std::string>& values) {
    for (std::size_t i = 0; i < holeColumns(); ++i) write(int(i), i < values.size() ? values[i] : "", "");
}

// Needs at least one column, because the last one holds the total.
void ScorecardRow::setFinalColumn(const std::string& text) { columns.back().text->setText(text); }

void ScorecardRow::setColumnCount(int newColumnCount) {
    for (std::size_t i = 0; i < holeColumns(); ++i)
        columns[i].text->node().parent()->setActive(int(i) < newColumnCount);
}

void ScorecardRow::markColumn(int index) {
    const char *marked = isHead ? "presentHead" : "present", *plain = isHead ? "head" : "";
    // Goes through all hole cells, so that the one marked before loses its mark. An index such as
    // -1 marks none.
    for (std::size_t i = 0; i < holeColumns(); ++i) setState(cell(i), int(i) == index ? marked : plain);
}

void ScorecardRow::setColumnScore(int index, int score, int par, bool holeComplete) {
    const int overPar = holeComplete ? score - par : 0;
    const std::string_view marks[] = {"twoRings", "ring", "", "box", "twoBoxes"};
    write(index, std::to_string(score), marks[std::clamp(overPar, -2, 2) + 2]);
}
void ScorecardRow::setColumnScoreParRelative(int index, const std::string& score) { write(index, score, ""); }

void ScorecardRow::write(int index, const std::string& text, std::string_view mark) {
    // A column that the row lacks is skipped, which also keeps the total from being overwritten by
    // a hole.
    if (index < 0 || index >= int(holeColumns())) return;
    const Column& column = columns[std::size_t(index)];
    column.text->setText(text);
    setState(*column.mark, mark);
}

}
