#pragma once
#include "ui/lists/ListViewController.h"

namespace Game {

// One record of the list, with the value that its ListRow shows. The value can be of any type.
template <class Value>
class ListRecord : public ListViewItemData {
public:
    explicit ListRecord(Value value, std::string templateName = {})
        : ListViewItemData(std::move(templateName)), value(std::move(value)) {}
    Value value;
};

// A list row that needs only one class, for values that the game already has:
//
//     class StandingsRow : public ListRow<Standing> {
//         Ref<Label> player;
//         void show(const Standing& standing) override { player->setText(standing.name); }
//     public:
//         static void describe(Fields<StandingsRow>& f) { f("player", &StandingsRow::player); }
//     };
//     const ComponentClass<StandingsRow> standingsRow("StandingsRow");
//     const ComponentClass<ListOf<StandingsRow>> standingsList("StandingsList");
//
// The screen has a Ref<ListOf<StandingsRow>> and calls `standings->showAll(season.standings)`.
template <class Value>
class ListRow : public ListViewItem<ListRecord<Value>> {
public:
    using Record = ListRecord<Value>;
    const Value& value() const { return this->data()->value; }  // only while the row shows one

protected:
    virtual void show(const Value& value) = 0;

private:
    void UpdateImmediateData() override { show(value()); }
    void UpdateDirtyData() override { this->OnUpdateComplete(); }
};

template <class Row>
using ListOf = ListViewController<typename Row::Record, Row>;

}
