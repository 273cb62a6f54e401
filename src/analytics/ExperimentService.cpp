/*
 * Looks up the current player's group in an experiment. A missing user and an experiment without
 * an entry give the same empty result, so callers cannot tell the two apart.
 */
#include "analytics/ExperimentService.h"

#include "analytics/ExperimentUserData.h"
#include "core/services/ServiceLocator.h"

namespace Game {

ExperimentService::ExperimentService() : userService(getService<UserServiceApi>()) {}

std::optional<std::string> ExperimentService::getCohortId(const std::string& experimentId) const {
    const auto user = userService.getUser();
    const auto* cohort = user ? user->experimentUserData->cohorts.get(experimentId) : nullptr;
    return cohort ? std::optional(cohort->cohortId) : std::nullopt;
}

}
