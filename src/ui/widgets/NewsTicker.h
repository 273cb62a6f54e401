#pragma once
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Label.h"

namespace Game {

using namespace engine;

// Messages that cross a strip from right to left, each right behind the last one, again and again. The texts may
// contain marks.
class NewsTicker : public Component {
public:
    BlueprintRef tickerItemBlueprint;  // a NewsTickerItem
    float speed = 5;                   // seconds that a message takes to cross the strip
    std::string gapText;               // before each message
    std::vector<std::string> messages;
    Event<> onShow, onHide;

    void Show();
    void Hide() { onHide(); }               // new messages come until `OnHidden`
    void OnHidden() { isRunning = false; }  // messages on the strip still cross it
    void AddMultipleMessages(const std::vector<std::string>& requestedMessages, bool appendToExistingList);
    void AddSingleMessage(const std::string& requestedMessage) { messages.push_back(requestedMessage); }
    void InsertNextMessage(const std::string& requestedMessage);
    void RemoveMessage(int messageIndex);
    void ClearAllMessages();
    void OnSafeToStartNextItem() { mayStartNext = true; }

    void enabled() override { nextMessageIndex = 0; }
    void update() override;
    static void describe(Fields<NewsTicker>& f);

private:
    std::size_t nextMessageIndex = 0;
    bool mayStartNext = true, isRunning = false;
};

class NewsTickerItem : public Component {
public:
    Ref<Label> typeset;  // the one on its own node when none is named
    void ConfigureTickerItem(float requestedTickerWidth, float requestedPxPerSecond,
                             const std::string& requestedMessage);
    void created() override;
    void update() override;
    static void describe(auto& f) { f.optional("typeset", &NewsTickerItem::typeset); }

private:
    Ref<NewsTicker> newsTicker;
    float tickerWidth = 0, pxPerSecond = 0;
    bool isFullyDisplayed = false;
};

}
