/*
 * Copies the described fields of one component to another of exactly the same class, each through
 * a temporary value.
 */
#include "assets/repertoire/AssetUtils.h"

#include "engine/describe/Type.h"

namespace Game::AssetUtils {

bool copyMembers(Component& comp, const Component& other, const std::set<std::string>& ignoreList) {
    if (typeid(comp) != typeid(other)) return false;
    const ComponentInfo* info = findComponentClass(typeid(comp));
    const RecordType* record = info ? info->record() : nullptr;
    if (!record) return true;
    // Casting to void gives the start of the whole object, even if Component is not its first
    // base.
    void* to = dynamic_cast<void*>(&comp);
    const void* from = dynamic_cast<const void*>(&other);
    for (const Field& field : record->get().fields) {
        const Type& type = field.type();
        // Types that cannot be copied or constructed are skipped silently.
        if (ignoreList.contains(std::string(field.name)) || !type.copy || !type.construct) continue;
        Scratch value(type);
        field.get(from, value.get());
        field.set(to, value.get());
    }
    return true;
}

}
