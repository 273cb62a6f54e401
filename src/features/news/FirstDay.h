#pragma once
#include "models/User.h"

namespace Game {

// On his first day a player is left alone: messages of the day and offers begin with the next one.
inline bool isFirstDay(const User& user, Instant now) {
    using std::chrono::floor, std::chrono::days;
    return user.dateJoined && floor<days>(*user.dateJoined) == floor<days>(now);
}

}
