/*
 * Supplies the factories that create views holders for lazy rows, each built once and shared by
 * all models of its class, and the log message for rows that throw.
 */
#include "ui/lists/LazyGeneralItem.h"

#include "core/Log.h"

namespace Game {

const SimpleBaseModel::Factory& LazyGeneralItemModel::GetNewModelViewHolder() const {
    static const Factory factory = [] { return std::make_unique<LazyGeneralVH>(); };
    return factory;
}
const SimpleBaseModel::Factory& LazyGeneralExpandableItemModel::GetNewModelViewHolder() const {
    static const Factory factory = [] { return std::make_unique<LazyGeneralExpandableVH>(); };
    return factory;
}

// Call it only inside a catch block.
void logFailedRow([[maybe_unused]] const Component& row) {
    LOG_WARNING("the row " + row.node().path() + " could not show its data: " + Failure::current().message());
}

}
