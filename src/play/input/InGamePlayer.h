#pragma once
#include "physics/finders/GolferBase.h"

namespace Game {

enum class InGamePlayerType { LOCAL, REMOTE, CPU, CPU_SIM };

// Somebody in a match: a person at this device or elsewhere, or the computer.
class InGamePlayer : public GolferBase {
public:
    int playerIndex = 0;
    InGamePlayerType ingamePlayerType = InGamePlayerType::LOCAL;

    bool isLocal() const { return ingamePlayerType == InGamePlayerType::LOCAL; }
    bool isRemote() const { return ingamePlayerType == InGamePlayerType::REMOTE; }
    bool isCPU() const { return ingamePlayerType == InGamePlayerType::CPU; }
    virtual void cleanup() { node().destroy(); }
};

}
