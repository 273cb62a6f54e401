#pragma once
#include "features/news/server/MessageList.h"

namespace Game {

// Serves the game's own few pages, for its window and for browsers: /pages/terms?language=de. Designers write them in
// content/pages, in one file for each language. The news page also lists the news of `messages`, which lives as long as
// the server.
void servePages(GameServer& server, const MessageList& messages);

}
