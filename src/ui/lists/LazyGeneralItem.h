#pragma once
#include "ui/lists/ScrollModels.h"

// Rows of the scroll adapter that are components of their own. A screen derives its data from a model and its row from
// an item; the adapter brings each model to its row.
namespace Game {

class LazyGeneralItemModel : public SimpleBaseModel {
public:
    using SimpleBaseModel::SimpleBaseModel;
    const Factory& GetNewModelViewHolder() const override;
};

class LazyGeneralExpandableItemModel : public BasicExpandableModel {
public:
    using BasicExpandableModel::BasicExpandableModel;
    const Factory& GetNewModelViewHolder() const override;
};

class LazyGeneralItem : public Component {
public:
    virtual void setData(LazyGeneralItemModel& model) = 0;
};
class LazyGeneralExpandableItem : public Component {
public:
    virtual void setData(LazyGeneralExpandableItemModel& model) = 0;
};

// A row for models of one class:
//     class MissionItem : public LazyItemOf<MissionItemDataModel> {
//         void show(MissionItemDataModel& mission) override { title->setText(mission.title); }
template <class Model>
class LazyItemOf : public std::conditional_t<std::derived_from<Model, LazyGeneralExpandableItemModel>,
                                             LazyGeneralExpandableItem, LazyGeneralItem> {
    using Any = std::conditional_t<std::derived_from<Model, LazyGeneralExpandableItemModel>,
                                   LazyGeneralExpandableItemModel, LazyGeneralItemModel>;
    void setData(Any& model) final { show(dynamic_cast<Model&>(model)); }
    virtual void show(Model& model) = 0;
};

void logFailedRow(const Component& row);  // logs the exception that is being handled

// Binds a row to models of one class and of all classes derived from it. A row that throws keeps what it showed before.
template <class Base, class Model, class Item>
class LazyVH : public Base {
public:
    void CollectViews() override {
        Base::CollectViews();
        row = this->root()->template get<Item>();
    }
    bool CanPresentModelType(const SimpleBaseModel& model) const override {
        return dynamic_cast<const Model*>(&model) != nullptr;
    }
    void UpdateViews(SimpleBaseModel& model) override {
        Base::UpdateViews(model);
        auto* own = dynamic_cast<Model*>(&model);
        if (!own || !row) return;
        try {
            row->setData(*own);
        } catch (...) {
            logFailedRow(*row);
        }
    }
    Ref<Item> row;
};
using LazyGeneralVH = LazyVH<SimpleBaseVH, LazyGeneralItemModel, LazyGeneralItem>;
using LazyGeneralExpandableVH = LazyVH<BasicExpandableVH, LazyGeneralExpandableItemModel, LazyGeneralExpandableItem>;

}
