#pragma once
#include <string>

#include "core/Failures.h"

namespace Game {

// Why a friend's code did not work, in the player's language.
std::string whyFriendCodeFailed(const ServiceException& refusal, const std::string& code);

}
