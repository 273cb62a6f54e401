#pragma once
#include <functional>
#include <memory>
#include <typeindex>

#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Button.h"
#include "engine/interface/Group.h"

// Items of a scroll adapter. A model says what a row shows; a views holder keeps a row and binds it to one model after
// the other.
namespace Game {

using namespace engine;

// --- events that a row may have, as components on its root node. The adapter and the row's views holder fire them.

struct QorGeneralExpandableEvents {
    Event<> onStartExpand, onCompleteExpand, onStartCollapse, onCompleteCollapse;
    static void describe(Fields<QorGeneralExpandableEvents>& f);
};
class QorGeneralExpandableItemAction : public Component {
public:
    Ref<Button> expandCollapseButton;
    Ref<Node> expandContent;      // receives the content that is shown while the row is open
    float expandDuration = 0.2f;  // seconds
    bool scrollToAfterExpand = true;
    QorGeneralExpandableEvents qorGeneralExpandableEvents;
    static void describe(Fields<QorGeneralExpandableItemAction>& f);
};

struct QorGeneralGoToEvents {
    Event<> onGoToSelectedStart, onGoToSelectedEnd, onClickWhileSelected;
    static void describe(Fields<QorGeneralGoToEvents>& f);
};
class QorGeneralGoToItemAction : public Component {
public:
    Ref<Button> goToButton;
    QorGeneralGoToEvents qorGeneralGoToEvents;
    static void describe(auto& f) {
        f.optional("goToButton", &QorGeneralGoToItemAction::goToButton);
        f.optional("qorGeneralGoToEvents", &QorGeneralGoToItemAction::qorGeneralGoToEvents);
    }
};

struct QorGeneralEquipEvents {
    Event<> OnEquipped, OnEquip, OnUnequipped, OnUnequip;
    static void describe(Fields<QorGeneralEquipEvents>& f);
};
class QorGeneralEquipItemAction : public Component {
public:
    QorGeneralEquipEvents qorGeneralEquipEvents;
    static void describe(auto& f) {
        f.optional("qorGeneralEquipEvents", &QorGeneralEquipItemAction::qorGeneralEquipEvents);
    }
};

struct QorGeneralSelectionEvents {
    Event<> onSelected, onDeselected;
    static void describe(auto& f) {
        f.event("onSelected", &QorGeneralSelectionEvents::onSelected);
        f.event("onDeselected", &QorGeneralSelectionEvents::onDeselected);
    }
};
class QorGeneralSelectionAction : public Component {
public:
    QorGeneralSelectionEvents qorGeneralSelectionEvents;
    static void describe(auto& f) {
        f.optional("qorGeneralSelectionEvents", &QorGeneralSelectionAction::qorGeneralSelectionEvents);
    }
};

// --- models and views holders

class SimpleBaseVH;

class SimpleBaseModel {
public:
    using Factory = std::function<std::unique_ptr<SimpleBaseVH>()>;

    explicit SimpleBaseModel(std::string templateName = {}) : templateName(std::move(templateName)) {}
    virtual ~SimpleBaseModel() = default;
    std::type_index CachedType() const { return typeid(*this); }
    virtual const Factory& GetNewModelViewHolder() const = 0;  // one factory for all models of a class

    std::string templateName;
    bool HasPendingSizeChange = true;
    bool isEquipped = false, isNewlyEquippedOrUnEquipped = false;
    float expandedAmount = 0;  // 0 closed, 1 open
    bool hide = false;
};

class BasicModel : public SimpleBaseModel {
public:
    using SimpleBaseModel::SimpleBaseModel;
    const Factory& GetNewModelViewHolder() const override;
};

class ExpandableBaseModel : public SimpleBaseModel {
public:
    using SimpleBaseModel::SimpleBaseModel;
    const Factory& GetNewModelViewHolder() const override;
    virtual float ExpandHeight() const = 0;  // by how much it grows when it opens
    bool isExpanded = false;
};

class BasicExpandableModel : public ExpandableBaseModel {
public:
    BasicExpandableModel(float expandHeight, std::string templateName)
        : ExpandableBaseModel(std::move(templateName)), expandHeight(expandHeight) {}
    float ExpandHeight() const override { return expandHeight; }
    virtual void setExpandHeight(float height) { expandHeight = height; }
    std::vector<BlueprintRef> contentItems;  // built when it opens

private:
    float expandHeight;
};

// A live row. The adapter makes it, binds it to models and ends it.
class SimpleBaseVH : public Object {
public:
    // Called once, with the row that it keeps from now on.
    void Init(Node& root, std::string templateName);
    Node* root() const { return node.get(); }
    int ItemIndex = -1;

    virtual void CollectViews();
    virtual void MarkForRebuild();    // the row takes the size of its content
    virtual void UnmarkForRebuild();  // the row keeps its size
    virtual void OnBeforeDestroy() {}
    virtual bool CanPresentModelType(const SimpleBaseModel& model) const = 0;
    virtual void UpdateViews(SimpleBaseModel& model);
    virtual void clearExpandContent() {}  // the row is closed now, or out of sight
    bool CanPresentModelTemplate(std::string_view modelTemplate) const { return modelTemplate == templateName; }
    bool isVisible() const { return node && node->isActive(); }

    std::string templateName;
    Ref<QorGeneralExpandableItemAction> qorGeneralExpandableItemAction;
    Ref<QorGeneralGoToItemAction> qorGeneralGoToItemAction;
    Ref<QorGeneralEquipItemAction> qorGeneralEquipItemAction;
    Ref<QorGeneralSelectionAction> qorGeneralSelectionAction;
    Ref<CanvasGroup> canvasGroup;

private:
    Ref<Node> node;
};

class BasicVH : public SimpleBaseVH {
public:
    bool CanPresentModelType(const SimpleBaseModel& model) const override {
        return model.CachedType() == typeid(BasicModel);
    }
};

class BasicExpandableVH : public SimpleBaseVH {
public:
    void CollectViews() override;
    void OnBeforeDestroy() override;
    bool CanPresentModelType(const SimpleBaseModel& model) const override {
        return model.CachedType() == typeid(BasicExpandableModel);
    }
    void UpdateViews(SimpleBaseModel& model) override;
    void setupExpandContent();
    void clearExpandContent() override;

protected:
    virtual void onStartExpandAnim() { setupExpandContent(); }
    virtual void onCompleteExpandAnim() {}
    virtual void onStartCollapseAnim() {}
    virtual void onCompleteCollapseAnim() { clearExpandContent(); }
    std::vector<BlueprintRef> contentItems;
};

// --- rows that are components of their own. A screen derives its data from a model and its row from an item; the
// adapter brings each model to its row.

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
