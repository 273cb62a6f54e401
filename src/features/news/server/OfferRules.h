#pragma once
#include "server/GameServer.h"

namespace Game {

// Whom an offer is for, as hosts write it: "tour > 2, gems < 50". All of it has to hold. The README in content/events
// lists what can be asked. Throws a runtime_error that names a mistake.
bool areMetBy(const std::string& eligibilityRules, const ServerCall& call);
void expectRules(const std::string& eligibilityRules);

}
