#pragma once
#include "engine/interface/Label.h"
#include "ui/scrolling/MarqueeMotion.h"

namespace Game {

struct MarqueTextData {
    MarqueTextData(std::string body) : body(std::move(body)) {}
    MarqueTextData(std::string header, std::string body) : header(std::move(header)), body(std::move(body)) {}
    std::string header, body;
};

// Short messages that cross a window one after the other. Stands on the window's scroll view, whose content is
// `at=left`.
class MarqueText : public MarqueeMotion {
public:
    MarqueText() : MarqueeMotion(6) {}

    Event<const MarqueTextData&> onMessageInView;  // when a message begins to cross
    Ref<ScrollView> messageScrollRect;
    Ref<Label> marqueHeaderField, marqueTextField;

    // A marquee that is running goes on to the new messages after the one on show. With none it stops.
    void setMessages(std::optional<std::vector<MarqueTextData>> newMessages);
    void play(bool restart = false);
    int getCurrentMessageIndex() const { return currentMessage; }
    const MarqueTextData* getCurrentMessageData() const;

    void created() override;
    void started() override;
    void update() override;
    static void describe(Fields<MarqueText>& f);

protected:
    void resetContent() override;
    void endOfScroll() override;

private:
    void start();
    std::vector<MarqueTextData> messages;
    int currentMessage = 0;
};

}
