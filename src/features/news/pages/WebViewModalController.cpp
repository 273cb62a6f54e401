/*
 * The screen around a WebView: it takes the address from its view data, starts loading the page,
 * and puts a translated title above a privacy policy.
 */
#include "core/text/Translation.h"
#include "features/news/WebPages.h"
#include "features/news/pages/WebView.h"
#include "ui/views/UIScreen.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {

class WebViewModalController : public UIScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        // Null for data of another kind; then neither title nor page is touched. For other pages
        // than the privacy policy the title stays as the screen has it.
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

}
