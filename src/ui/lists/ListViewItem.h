#pragma once
#include <memory>

#include "engine/interface/Element.h"

namespace Game {

using namespace engine;

class ListViewItemBase;

// The data of one row and its place in the list. Screens derive their own records from it. A record that is given to
// the list again keeps its size.
class ListViewItemData {
public:
    explicit ListViewItemData(std::string templateName = {}) : templateName(std::move(templateName)) {}
    virtual ~ListViewItemData() = default;

    std::string templateName;  // one of the list's templates; empty: the first
    float position = 0;        // where it starts, from the start of the list
    bool inView = false;
    bool isSizeDirty = true;

    // The row's size along the list. Until somebody sets it, the row takes the size of its template.
    float size() const { return extent; }
    void setSize(float size);
    bool isSizeSet() const;

    ListViewItemBase* item() const { return row.get(); }  // none while it is out of sight
    void setItem(ListViewItemBase* item);

private:
    static constexpr float unset = -1;
    float extent = unset;
    Ref<ListViewItemBase> row;
};

// The data of a list whose rows need no data of their own.
class ListViewItemInspectorData : public ListViewItemData {
public:
    using ListViewItemData::ListViewItemData;
};

// A record for rows that open into further rows; the list leaves those alone.
template <class ChildType>
class ListViewItemNestedData : public ListViewItemData {
public:
    using ListViewItemData::ListViewItemData;
    bool expanded = false;
    std::vector<ChildType> children;
};

// A row of the list. It is used again and again for other records.
class ListViewItemBase : public Component {
public:
    // Takes over a record. What must be seen at once is filled here, the rest in the next frame.
    virtual void Setup(std::shared_ptr<ListViewItemData> data);
    virtual void Cleanup() { record = nullptr; }
    virtual void UpdateImmediateData() = 0;
    virtual void UpdateDirtyData() = 0;
    // Every `UpdateDirtyData` must end with this call, perhaps later, when a picture has come. Without it the row is
    // never updated again.
    virtual void OnUpdateComplete() { isUpdating = false; }

    bool isDirty = false, isUpdating = false;
    const std::shared_ptr<ListViewItemData>& boundRecord() const { return record; }

    void created() override { Element::on(node()); }
    void update() override;

private:
    std::shared_ptr<ListViewItemData> record;
};

template <class DataType = ListViewItemInspectorData>
class ListViewItem : public ListViewItemBase {
public:
    DataType* data() const { return static_cast<DataType*>(boundRecord().get()); }
    std::shared_ptr<DataType> sharedData() const { return std::static_pointer_cast<DataType>(boundRecord()); }
};

}
