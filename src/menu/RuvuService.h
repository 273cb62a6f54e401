#pragma once
#include "menu/RuvuServiceApi.h"

namespace Game {

class RuvuService final : public RuvuServiceApi {
public:
    bool hasAddress() const override;
    void sendHelpRequest() override;
    void sendAccountDeletionRequest(const std::string& emailAddress) override;
};

}
