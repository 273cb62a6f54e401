#pragma once
#include "account/UserServiceApi.h"

namespace Game {

class ExperimentServiceApi {
public:
    virtual ~ExperimentServiceApi() = default;
    // The group of the present player, or none when he is not in that experiment.
    virtual std::optional<std::string> getCohortId(const std::string& experimentId) const = 0;
};

class ExperimentService final : public ExperimentServiceApi {
public:
    ExperimentService();
    std::optional<std::string> getCohortId(const std::string& experimentId) const override;

private:
    UserServiceApi& userService;
};

}
