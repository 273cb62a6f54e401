#pragma once
#include "engine/blueprint/Blueprint.h"
#include "features/clubs/ChatMessageItem.h"
#include "features/h2h/H2HServiceApi.h"
#include "ui/views/UIScreen.h"
#include "ui/views/Window.h"

namespace Game {

// What a player can say to the opponent, during a match and after it. One tap sends it and closes the window.
class H2HChatModalConroller final : public UIScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<H2HChatModalConroller>& f);

private:
    void onChatMessagePressed(const ChatMessageItem::Item& item);

    H2HServiceApi* h2hService = nullptr;
    Ref<Node> grid, emojis;
    BlueprintRef chatItemBlueprint, emojiBlueprint;
};
inline constexpr Window<> h2hChatModal{"Blueprints/Screens/Chat/H2HChatModal"};

// Opens that window for a chat button, in a match and on its results. Only one is open at a time.
class H2HChatOpener : public Object {
public:
    void open();

private:
    bool isOpen = false;
};

}
