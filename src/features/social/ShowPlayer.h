#pragma once
#include "engine/interface/Label.h"
#include "features/social/ProfilePicController.h"

namespace Game {

// Finds out who this is, and then shows the picture and the name together, as a list's row does. An answer that comes
// when the picture has gone on to somebody else is ignored. An empty id leaves both empty.
void showPlayer(ProfilePicController& picture, const Ref<Label>& name, const std::string& userId, int longestName = 0);

}
