#pragma once
#include "account/UserServiceApi.h"

namespace Game {

class ExperimentServiceApi {
public:
    virtual ~ExperimentServiceApi() = default;
    // The current player's group in an experiment, or none if they are not part of it.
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
