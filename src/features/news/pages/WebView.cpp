/*
 * Fetches a page over the network, has readPage split it into parts, and builds one node for each
 * part from a blueprint. The state goes from Loading to Shown or Failed, and each state has its
 * own node to show. A click on a link goes from the page's element to follow(), which loads the
 * target here or hands it to the device. The screen at the end takes the address from its view
 * data and passes it to load().
 */
#include "features/news/pages/WebView.h"

#include "assets/WebImage.h"
#include "core/text/Translation.h"
#include "engine/device/Device.h"
#include "engine/interface/PointerEvent.h"
#include "engine/interface/ScrollView.h"
#include "engine/net/Http.h"
#include "engine/net/Network.h"
#include "features/news/WebPages.h"
#include "ui/views/UIScreen.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {

constexpr Duration longestTransfer = 15s;

// Stands on each text of a page and opens its links. Pictures have a WebImage beside it.
struct PageElement final : Component, ClickHandler {
    Ref<Label> text, sign;

    void pointerClicked(PointerEvent& event) override {
        const auto link = text ? text->linkAt(event.point) : std::nullopt;
        // An element has to stand below a WebView, since the result is used without a check. A
        // click beside a link does nothing.
        if (link) node().findAbove<WebView>()->follow(*link);
    }
    static void describe(Fields<PageElement>& f) {
        f.optional("text", &PageElement::text), f.optional("sign", &PageElement::sign);
    }
};

const ComponentClass<WebView> webViewClass("WebView");
const ComponentClass<PageElement> pageElementClass("PageElement");

// Empty when the address cannot be read as a URL; follow() relies on that.
std::string rootOf(const std::string& address) {
    const auto url = readUrl(address);
    return url ? url->root() : "";
}

// The full address of a link. The page has it in full, or as a path on the page's own server.
std::string resolved(const std::string& link, const std::string& page) {
    return link.starts_with('/') ? rootOf(page) + link : link;
}

class WebViewModalController : public UIScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        // Null when the data is of another kind: then title and page stay as they are, but the
        // base class still gets its call.
        const auto* page = data.as<WebViewLoadData>();
        if (page && page->isPrivacy) title->setText(translate("settings", "privacy-policy"));
        if (page) webView->load(page->rulesURL);
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }
    static void describe(Fields<WebViewModalController>& f) {
        f.inherit<UIScreen>();
        f("webView", &WebViewModalController::webView), f("title", &WebViewModalController::title);
    }

private:
    Ref<WebView> webView;
    Ref<Label> title;
};
const ComponentClass<WebViewModalController> webViewModalClass("WebViewModalController");

const ViewExample webViewExample(webViewModal, [] { return ViewData(WebViewLoadData{.rulesURL = "/pages/terms"}); });

}

void WebView::describe(Fields<WebView>& f) {
    f("column", &WebView::column), f("waiting", &WebView::waiting), f("failed", &WebView::failed);
    f("pageTitle", &WebView::pageTitle), f("pageHeading", &WebView::pageHeading);
    f("pageParagraph", &WebView::pageParagraph), f("pageItem", &WebView::pageItem);
    f("pagePicture", &WebView::pagePicture);
    f.optional("showsTitle", &WebView::showsTitle);
    f.method("retry", &WebView::retry);
}

// After this at most one of the three nodes is active; Empty would hide them all.
void WebView::enter(State next) {
    state = next;
    waiting->setActive(state == State::Loading);
    failed->setActive(state == State::Failed);
    column->setActive(state == State::Shown);
}

// Gets full addresses too, from retry() and follow(), so pageAddress has to cope with these as
// well as with paths.
void WebView::load(const std::string& written) {
    request.request_stop();
    // A stop source that was stopped stays so; without a new one the next request would start out
    // cancelled.
    request = {};
    address = pageAddress(written);
    enter(State::Loading);
    world()
        .part<Network>()
        .send({.url = address, .timeout = longestTransfer, .cancel = request.get_token()})
        .then(this, [this, asked = address](const HttpResponse& page) {
            // The address is compared as well, in case an answer for an earlier page still
            // arrives. After an abort nothing may change, as a newer load() may own the state or
            // the view may be gone.
            if (page.end == HttpEnd::Aborted || asked != address) return;
            const auto parts = page.status == 200 ? readPage(page.body) : std::vector<PagePart>();
            // A page that was delivered but has no parts counts as failed too, so nobody is left
            // with an empty window.
            if (parts.empty()) return enter(State::Failed);
            show(parts);
            enter(State::Shown);
            // Comes last, so that listeners find the parts in place and isLoaded() true.
            onLoaded();
        });
}

void WebView::show(const std::vector<PagePart>& parts) {
    using Kind = PagePart::Kind;
    for (Node* old : column->children()) old->destroy();
    for (auto& part : parts) {
        if (part.kind == Kind::Title && !showsTitle) continue;
        const auto& piece = part.kind == Kind::Title     ? pageTitle
                            : part.kind == Kind::Heading ? pageHeading
                            : part.kind == Kind::Item    ? pageItem
                            : part.kind == Kind::Picture ? pagePicture
                                                         : pageParagraph;
        Node& made = piece.instantiate(column.get());
        if (part.kind == Kind::Picture) {
            // The image is looked for in inactive nodes as well. Its address may be a path, which
            // is completed with the root of the present page.
            made.findBelow<WebImage>(Inactive::Include)->setImageUrl(resolved(part.address, address)).ifPossible();
            continue;
        }
        // Each blueprint except the picture's needs a PageElement with a text; the sign may be
        // missing.
        auto& element = *made.get<PageElement>();
        element.text->setText(part.text, Marks::Read);
        if (element.sign) element.sign->setText(part.sign);
    }
    // Otherwise a page opened through a link would keep the position to which the last one was
    // scrolled.
    if (auto* scroll = node().findBelow<ScrollView>()) scroll->setNormalizedPosition({0, 1});
}

void WebView::follow(const std::string& link) {
    const std::string target = resolved(link, address);
    // Two addresses that cannot be read both have an empty root and would pass for the same
    // server, hence the first check.
    if (!rootOf(target).empty() && rootOf(target) == rootOf(address))
        load(target);
    else
        Device::current().openLink(target);
}

// The answer's handler uses this view, so the request must not outlast it.
void WebView::destroyed() { request.request_stop(); }

}
