#pragma once
#include "engine/async/Promise.h"

namespace Game {

using namespace engine;

class UIView;

// Tells the player, back at home, how a cup has ended meanwhile.
namespace CrestalCupEnd {

std::vector<std::string> waiting();
// Resolves when nothing of this lies over home any more, whatever went wrong on the way.
Promise<> show(UIView& home, const std::string& grantId);

}

}
