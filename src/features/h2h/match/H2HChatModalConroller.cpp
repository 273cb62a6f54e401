/*
 * Fills a window with the phrases and emojis that can be sent to the opponent, and opens it for a
 * button. During loading each allowed item becomes a cell in one of two containers, and the window
 * waits until every cell is settled. A tap hands the item to the H2H service and dismisses the
 * window. H2HChatOpener hears of that from the popup layer, and only then can open it again.
 */
#include "features/h2h/match/H2HChatModalConroller.h"

#include "core/services/ServiceLocator.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<H2HChatModalConroller> h2hChatModalClass("H2HChatModalConroller");

void H2HChatModalConroller::describe(Fields<H2HChatModalConroller>& f) {
    f.inherit<UIScreen>();
    f("grid", &H2HChatModalConroller::grid);
    f("emojis", &H2HChatModalConroller::emojis);
    f("chatItemBlueprint", &H2HChatModalConroller::chatItemBlueprint);
    f("emojiBlueprint", &H2HChatModalConroller::emojiBlueprint);
}

void H2HChatModalConroller::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                      const ViewData& restoreState) {
    h2hService = &getService<H2HServiceApi>();
    for (auto& item : h2hService->getInGameChatData().filteredAllowableChatItems) {
        const bool isPhrase = item->isPreCannedText();
        auto& cell = *(isPhrase ? chatItemBlueprint : emojiBlueprint)
                          .instantiate(isPhrase ? grid.get() : emojis.get())
                          .get<ChatMessageItem>();
        // Resolved on success and on failure alike, so one missing picture hides its own cell
        // without failing the whole window.
        const Promise<> isThere("something to say");
        cell.setData(item, [this](const ChatMessageItem::Item& chosen) { onChatMessagePressed(chosen); })
            .then(this, [isThere] { isThere.resolve(); })
            .catchError(this, [&node = cell.node(), isThere](const Failure&) {  // what has no picture is not offered
                node.setActive(false);
                isThere.resolve();
            });
        addLoadDependency(isThere);
    }
    // Called last, when the dependencies of all cells have been added.
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void H2HChatModalConroller::onChatMessagePressed(const ChatMessageItem::Item& item) {
    h2hService->sendInGameChatMessage(item);
    dismiss();
}

// --- to it

void H2HChatOpener::open() {
    // The flag is set in the same step that tests it, so a second tap is ignored even while the
    // window is still loading.
    if (std::exchange(isOpen, true)) return;
    auto* popups = UIManager::instance()->getUILayer(LayerType::Popups);
    // Removes the subscription of an earlier opening; otherwise each opening would add one more.
    popups->onViewDidHide.unsubscribe(this);
    popups->onViewDidHide.subscribe(this, [this](UIView* view) {
        if (dynamic_cast<H2HChatModalConroller*>(view)) isOpen = false;
    });
    loadWindow(h2hChatModal).catchError(this, [this](const Failure& failure) {
        // A window that failed to load won't be reported as hidden, so the flag is cleared here.
        // Otherwise the button would do nothing from then on.
        isOpen = false;
        tellFailure(failure);
    });
}

}
