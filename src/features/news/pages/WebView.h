#pragma once
#include <stop_token>

#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Label.h"
#include "features/news/pages/PageText.h"

namespace Game {

using namespace engine;

// Shows a page of the game's own server, set with the kit. No browser: it knows headings, paragraphs, lists, pictures
// and links. A link to another page of the server leads there, all others leave the game.
class WebView : public Component {
public:
    Event<> onLoaded;
    bool showsTitle = true;  // false where the window around has one

    // The page that is there stays until the next one has come. The last one asked for counts.
    void load(const std::string& address);  // or a path on the server: see pageAddress
    void retry() { load(address); }
    void follow(const std::string& link);  // one in the page's text
    bool isLoaded() const { return state == State::Shown; }
    bool hasFailed() const { return state == State::Failed; }

    void destroyed() override;
    static void describe(Fields<WebView>& f);

private:
    enum class State { Empty, Loading, Shown, Failed };
    void enter(State next);
    void show(const std::vector<PagePart>& parts);

    State state = State::Empty;
    std::string address;
    std::stop_source request;
    Ref<Node> column, waiting, failed;
    BlueprintRef pageTitle, pageHeading, pageParagraph, pageItem, pagePicture;
};

}
