#pragma once
#include "engine/files/Folder.h"
#include "engine/net/Http.h"

namespace Game {

// Gives clients the content that the ContentPacker has made:
//     /released/android/<package>   the id of the release
//     /content/android/<name>       a manifest or a bundle
class PackedContent {
public:
    explicit PackedContent(engine::Folder folder) : folder(std::move(folder)) {}
    engine::HttpResponse answer(const engine::HttpRequest& request) const;

private:
    engine::Folder folder;
};

// Told for each player whose game runs while other content is released (GameServer::hear).
struct ContentReleased {};

}
