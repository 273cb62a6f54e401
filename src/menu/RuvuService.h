#pragma once
#include "menu/RuvuServiceApi.h"

namespace Game {

class RuvuService final : public RuvuServiceApi {
public:
    void sendHelpRequest() override;
    void sendAccountDeletionRequest(const std::string& emailAddress) override;
};

}
