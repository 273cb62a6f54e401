#pragma once
#include "models/User.h"

namespace Game {

// How many days have begun since the player joined, 0 on his first one. Then he is left alone: messages of the day
// begin with the second, and offers when he has been there for a week.
inline int daysSinceJoining(const User& user, Instant now) {
    using std::chrono::floor, std::chrono::days;
    return user.dateJoined ? int((floor<days>(now) - floor<days>(*user.dateJoined)) / days(1)) : 1000;
}

}
