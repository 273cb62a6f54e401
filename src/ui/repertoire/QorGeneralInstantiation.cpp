/*
 * Turns the rows named in a blueprint into models and hands them to the scroll adapter on the same
 * node, as plain or expandable rows. A second component looks up nodes by key.
 */
#include "ui/repertoire/QorGeneralInstantiation.h"

#include "core/Log.h"

namespace Game {

const ComponentClass<QorGeneralInstantiation> generalInstantiationClass("QorGeneralInstantiation");
const ComponentClass<QorGeneralReferences> generalReferencesClass("QorGeneralReferences");

void QorGeneralInstantiation::InstantiationItem::describe(Fields<InstantiationItem>& f) {
    f.optional("blueprint", &InstantiationItem::blueprint);
    f("duplicate", &InstantiationItem::duplicate);
    f("expandableSettings", &InstantiationItem::expandableSettings);
}

void QorGeneralInstantiation::UpdateList() {
    auto* list = node().get<QorGeneralScrollAdapter>();
    if (!list || instantiationItems.empty()) return;
    std::vector<QorGeneralData::Model> models;
    for (auto& item : instantiationItems) {
        if (!item.blueprint) continue;
        const std::string name = item.blueprint->name();
        const ExpandItemSettings& settings = item.expandableSettings;
        std::vector<BlueprintRef> content;
        // A positive forceHeight is taken as it is; otherwise the heights of the content add up,
        // so parts of 80 and 120 give 200.
        float height = std::max(settings.forceHeight, 0.0f);
        for (auto& each : settings.contentBlueprints) {
            if (!each.blueprint) continue;
            content.push_back(each.blueprint);
            if (settings.forceHeight <= 0) height += list->sizeOfBuilt(each.blueprint);
        }
        // The row itself comes on top of its duplicates: duplicate=2 makes three rows, and a
        // negative number makes none.
        for (int i = 0; i <= item.duplicate; ++i) {
            // A forced height alone is enough to make the row expandable, even without content.
            if (height == 0 && content.empty()) {
                models.push_back(std::make_shared<BasicModel>(name));
                continue;
            }
            auto model = std::make_shared<BasicExpandableModel>(height, name);
            model->contentItems = content;
            models.push_back(std::move(model));
        }
    }
    list->data.ResetItems(std::move(models));
}

const Node* QorGeneralReferences::find(std::string_view key) const {
    auto found = std::ranges::find(references, key, &Item::key);
    // The first item with the key decides. If its transform is empty, the search fails as for an
    // unknown key, and a later item with the same key isn't tried.
    if (found != references.end() && found->transform) return found->transform.get();
    LOG_ERROR("Key '" + std::string(key) + "' cannot be found in QorGeneralReferences.");
    return nullptr;
}

}
