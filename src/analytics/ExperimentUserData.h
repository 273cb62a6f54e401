#pragma once
#include "engine/describe/Fields.h"
#include "engine/describe/Json.h"
#include "engine/object/OrderedMap.h"
#include "engine/time/Time.h"

namespace Game {

// The groups into which the server has put the player, one for each experiment.
struct ExperimentUserData {
    struct CohortData {
        std::string cohortId;
        engine::Json data;
        engine::Instant lastUpdated{};
        static void describe(engine::Fields<CohortData>& f) {
            f("cohortId", &CohortData::cohortId), f("data", &CohortData::data);
            f("lastUpdated", &CohortData::lastUpdated);
        }
    };
    engine::OrderedMap<std::string, CohortData> cohorts;  // by the experiment's id
    static void describe(engine::Fields<ExperimentUserData>& f) { f("cohorts", &ExperimentUserData::cohorts); }
};

}
