#pragma once
#include "features/news/MessagingServiceApi.h"
#include "ui/views/UIView.h"
#include "ui/views/Window.h"

namespace Game {

// Shows what the server wants to say at this moment, one window after the other: messages of the day, then offers. The
// server knows what the player has seen. This only remembers whether it has opened a window, since a screen gets one.
// Its promises end with it.
//
// The promises resolve when all is done, even if there was nothing to show. They are rejected with a NonFatalException
// when the player is on the way to another place: then nothing more should open.
class MessagingProcessor : public Object {
public:
    // Windows open over this screen, once nothing else lies on it, and never over another one. Without a screen they
    // open at once.
    explicit MessagingProcessor(UIView* over = nullptr);
    ~MessagingProcessor() override;

    // A channel names the place where a message belongs (see MessageItem). None stands for all places.
    using Channel = std::optional<std::string>;
    // Whether a message that the player has seen waits until it is due again, or shows because the player asked for it.
    enum class Due { OnlyNow, Always };

    // Over a screen this opens one window: the messages of the day, or else an offer on a day that has had none.
    Promise<> processAllMessages(const std::string& channel);
    Promise<> processMOTDs(const Channel& channel, Due due);
    Promise<> processContextualOffers(const Channel& channel, Due due);
    // Shows the message of the lucky shot once for each of its events, on a day that has no message of its own.
    Promise<> processLuckyShotMOTD();

    bool canShowMotd(const MOTDMessageItem& motd, const Channel& channel, Due due) const;

private:
    using Motds = MessagingServiceApi::MotdMessages;
    Motds offersFor(const Channel& channel, Due due) const;
    bool hasOffered() const;
    bool isLuckyShotNews() const;
    Promise<> showOffer(std::shared_ptr<MOTDMessageItem> motd, const Channel& channel);
    Promise<> openOffer(const MOTDMessageItem& motd, const Channel& channel);
    Promise<Motds> withPictures(const Motds& motds);
    template <class Data>
    Promise<> open(const Window<Data>& window, Data data, const Promise<>& closed);

    Ref<UIView> over;
    const bool hasScreen;
    std::optional<int> offersLeft;  // none: as many as there are
    bool hasOpened = false;         // a window
};

}
