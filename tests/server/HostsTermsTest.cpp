#include "../Phone.h"
#include "OwnServer.h"
#include "account/UserServiceApi.h"
#include "app/UnattendedStart.h"
#include "engine/device/Device.h"
#include "models/User.h"

using namespace Game;

namespace {

// With it a phone does not hurry to the menu. The server lies on the same machine, and can be reached all the same.
struct WithoutNetwork final : Device {
    Network network() const override { return Network::None; }
};

OwnServer::Files withTerms(const std::string& name) {
    const std::string file = "gamedata/settings.json", begin = "\"settings\": {";
    std::string text = *Folder("content").read(file);
    text.insert(text.find(begin) + begin.size(), "\"termsToAccept\": \"" + name + "\",");
    return {{file, text}};
}

}

TEST(HostsTerms, AreAcceptedOnceBeforeAnybodyPlays) {
    OwnServer server(withTerms("2026-03"));
    Phone phone({.server = &*server, .device = std::make_shared<WithoutNetwork>()});
    phone.rest(5);
    EXPECT_TRUE(phone.shows("PrivacyPolicyModal")) << phone.whatIsThere();
    UnattendedStart nobody;  // presses the back key
    EXPECT_TRUE(phone.runUntil([&] { return nobody.look() == UnattendedStart::State::Waiting; }, 5));
    EXPECT_TRUE(phone.shows("PrivacyPolicyModal")) << "it wants an answer";
    phone.tapText("auth", "privacy.accept");
    phone.reachMenu();
    EXPECT_EQ(phone.onServer().get<User>().targetedAdsConsentState->allow, true);
    phone.killAndStart();
    phone.reachMenu();  // without a question
}

// Whoever has refused chosen advertising has not agreed to it by accepting something else.
TEST(HostsTerms, LeaveTheDecisionAboutAdvertising) {
    World shelf;
    const Folder state = shelf.part<DataFolder>().inside("state");
    std::optional<OwnServer> server(std::in_place, OwnServer::Files(), state);
    Phone phone({.server = &**server, .device = std::make_shared<WithoutNetwork>()});
    phone.reachMenu();
    const auto allows = [&] { return (*server)->player(phone.user()->id).get<User>().targetedAdsConsentState->allow; };
    phone.runUntil([&, asked = false]() mutable {
        if (!std::exchange(asked, true))
            getService<UserServiceApi>().updateTargetedAdsConsentState(false, SeenConsentQuestion::Yes).ifPossible();
        return allows() == false;
    });
    (*server)->cutSockets();
    server.reset();
    server.emplace(withTerms("2026-04"), state);
    phone.killAndStart();
    phone.rest(5);
    phone.tapText("auth", "privacy.accept");
    phone.reachMenu();
    EXPECT_EQ(allows(), false);
}
