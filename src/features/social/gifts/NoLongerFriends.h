#pragma once
#include "features/social/GiftServiceApi.h"

namespace Game {

// Says who got no gift because the friendship has ended meanwhile; nothing when all are friends.
void tellWhoIsNoFriend(const GiftResults& results);

}
