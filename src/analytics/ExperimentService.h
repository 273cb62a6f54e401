#pragma once
#include "account/UserServiceApi.h"
#include "analytics/ExperimentUserData.h"

namespace Game {

class ExperimentServiceApi {
public:
    virtual ~ExperimentServiceApi() = default;
    // The current player's group in an experiment, or none if they are not part of it.
    virtual std::optional<std::string> getCohortId(const std::string& experimentId) const = 0;
};

class ExperimentService final : public ExperimentServiceApi {
public:
    std::optional<std::string> getCohortId(const std::string& experimentId) const override {
        const auto user = getService<UserServiceApi>().getUser();
        const auto* cohort = user ? user->experimentUserData->cohorts.get(experimentId) : nullptr;
        return cohort ? std::optional(cohort->cohortId) : std::nullopt;
    }
};

}
