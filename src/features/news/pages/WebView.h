#pragma once
#include <stop_token>

#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Label.h"
#include "features/news/pages/PageText.h"

namespace Game {

using namespace engine;

// Shows a page of the game's own server with the interface kit. It is no browser: it knows headings, paragraphs, lists,
// pictures and links. A link to another page of the server opens that page here; all others open outside the game.
class WebView : public Component {
public:
    Event<> onLoaded;
    bool showsTitle = true;  // false where the window around it has one

    // The present page is hidden while the next one loads. When several are asked for, only the last one counts.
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
