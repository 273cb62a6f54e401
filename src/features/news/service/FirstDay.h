#pragma once
#include "models/User.h"

namespace Game {

// How many days have begun since the player joined; 0 on the first day. New players are left alone at first: tips
// begin on the second day, and offers after a week. What the host has to say is for everybody.
inline int daysSinceJoining(const User& user, Instant now) {
    using std::chrono::floor, std::chrono::days;
    return user.dateJoined ? int((floor<days>(now) - floor<days>(*user.dateJoined)) / days(1)) : 1000;
}

}
