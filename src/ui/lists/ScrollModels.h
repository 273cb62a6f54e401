#pragma once
#include <functional>
#include <memory>
#include <typeindex>

#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Group.h"
#include "ui/lists/ItemActions.h"

// Items of a scroll adapter. A model says what a row shows; a views holder keeps a row and binds it to one model after
// the other.
namespace Game {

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

}
