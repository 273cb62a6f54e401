#pragma once
#include "engine/async/Promise.h"

namespace Game {

using namespace engine;

class UIView;

// A cup that has ended while the player was elsewhere, told when he is home.
namespace CrestalCupEnd {

std::vector<std::string> waiting();
// Resolves when nothing of it lies over home any more, whatever went wrong on the way.
Promise<> show(UIView& home, const std::string& grantId);

}

}
