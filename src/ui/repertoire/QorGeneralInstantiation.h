#pragma once
#include "ui/lists/QorGeneralScrollAdapter.h"

namespace Game {

// Fills the list beside it with rows that are named in the blueprint:
//     + QorGeneralInstantiation
//       instantiationItems  blueprint=Hint duplicate=2
//       instantiationItems  blueprint=Question expandableSettings.forceHeight=200
class QorGeneralInstantiation : public Component {
public:
    struct Content {
        BlueprintRef blueprint;
        static void describe(auto& f) { f("blueprint", &Content::blueprint); }
    };
    struct ExpandItemSettings {
        float forceHeight = 0;                   // height of the open part; 0: as high as its content
        std::vector<Content> contentBlueprints;  // the content of the open part
        static void describe(auto& f) {
            f("forceHeight", &ExpandItemSettings::forceHeight);
            f("contentBlueprints", &ExpandItemSettings::contentBlueprints);
        }
    };
    struct InstantiationItem {
        BlueprintRef blueprint;
        int duplicate = 0;  // how many more of the same
        ExpandItemSettings expandableSettings;
        static void describe(Fields<InstantiationItem>& f);
    };
    std::vector<InstantiationItem> instantiationItems;

    void AddItems() { UpdateList(); }
    void UpdateList();
    void started() override { UpdateList(); }
    static void describe(auto& f) {
        f("instantiationItems", &QorGeneralInstantiation::instantiationItems);
        f.method("UpdateList", &QorGeneralInstantiation::UpdateList);
    }
};

// Keeps elements under keys, for code that has no field for each of them.
class QorGeneralReferences : public Component {
public:
    struct Item {
        std::string key;
        Ref<Node> transform;
        static void describe(auto& f) {
            f("key", &Item::key);
            f.optional("transform", &Item::transform);
        }
    };
    std::vector<Item> references;

    template <class T>
    T* GetComponentWithKey(std::string_view key) const {  // none, with a log message, when nothing has the key
        const Node* found = find(key);
        return found ? found->get<T>() : nullptr;
    }
    static void describe(auto& f) { f("references", &QorGeneralReferences::references); }

private:
    const Node* find(std::string_view key) const;
};

}
