/*
 * Ties the members of configuration entries and of the radio's records to their names in JSON.
 */
#include "models/DivoConfig.h"

#include "engine/describe/Fields.h"

namespace Game {

void DivoConfig::describe(Fields<DivoConfig>& f) {
    using D = DivoConfig;
    f("key", &D::key), f("boolVal", &D::boolVal), f("stringVal", &D::stringVal), f("floatVal", &D::floatVal),
        f("intVal", &D::intVal);
    // The entries in `subConfigs` are of this same type, so this description serves for them too,
    // and variants can have variants of their own.
    f("channels", &D::channels), f("subConfigs", &D::subConfigs);
}
void RadioStationData::describe(Fields<RadioStationData>& f) {
    f("radioChannel", &RadioStationData::radioChannel), f("duckSfx", &RadioStationData::duckSfx),
        f("duckLoopSfx", &RadioStationData::duckLoopSfx);
}
void RadioAnnouncerData::describe(Fields<RadioAnnouncerData>& f) {
    f("name", &RadioAnnouncerData::name), f("imageUrl", &RadioAnnouncerData::imageUrl),
        f("flavorText", &RadioAnnouncerData::flavorText);
}

}
