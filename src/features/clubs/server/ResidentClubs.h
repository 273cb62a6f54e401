#pragma once
#include "features/clubs/server/Club.h"
#include "features/social/server/Residents.h"

namespace Game {

// The clubs that residents have formed among themselves (content/clubs/names.json). They are the same on every machine.
// Without that file there are none.
const std::vector<StoredClub>& residentClubs(GameServer& server);
const StoredClub* findResidentClub(GameServer& server, const std::string& clubId);
const StoredClub* findClub(GameServer& server, const std::string& clubId);  // of anybody; valid for the present call
// What the club says of itself: in this language, if it still has the words that its residents gave it.
const std::string& descriptionFor(GameServer& server, const StoredClub& club, const std::string& language);
const std::string& firstClubOf(GameServer& server, const Resident& resident);  // the id of their club, or empty

}
