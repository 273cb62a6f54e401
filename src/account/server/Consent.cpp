#include "account/UserCommands.h"
#include "account/server/AccountPage.h"
#include "engine/text/PlainText.h"
#include "server/GameDataPage.h"

namespace Game {

namespace {

// What the host wants accepted before anybody plays, as the game data's `termsToAccept` names it: another name asks
// everybody again.
struct AcceptedTerms {
    std::string name;
    std::string asked;  // at the last sign-in; empty when they were accepted before
    static void describe(Fields<AcceptedTerms>& f) {
        f("name", &AcceptedTerms::name), f("asked", &AcceptedTerms::asked);
    }
};

TargetedAdsConsentState& consentOf(ServerPlayer& player) {
    auto& consent = player.change<User>().targetedAdsConsentState;
    if (!consent) consent = std::make_shared<TargetedAdsConsentState>();
    return *consent;
}

// The host says which law holds for advertising that is chosen for a player. By the usual one they are asked before;
// by the CCPA they can refuse it in the settings.
void followLaw(ServerCall& call) {
    const bool isCcpa = isSameWord(gameDataOf(call.server).getSetting("advertisingLaw").value_or(""), "CCPA");
    const auto& known = call.player.get<User>().targetedAdsConsentState;
    if (known && (isCcpa ? known->requiresCCPAPolicy : known->requiresGDPRPolicy)) return;
    auto& consent = consentOf(call.player);
    consent.requiresCCPAPolicy = isCcpa, consent.requiresGDPRPolicy = !isCcpa;
    consent.requiresGDPRModal = !isCcpa && !consent.allow;
}

// Takes the player's consent to the host's terms, and to advertising that is chosen for them.
class ConsentPage : public ServerPage {
public:
    explicit ConsentPage(GameServer& server) {
        server.hear<DocumentAsked>([](ServerCall& call, const DocumentAsked&) { followLaw(call); });
        server.on<UpdateTargetedAdsConsentStateCommand>(
            [](ServerCall& call, const UpdateTargetedAdsConsentStateCommand::Params& params) {
                if (!call.player.get<AcceptedTerms>().asked.empty()) {  // before that the player can do nothing else
                    auto& terms = call.player.change<AcceptedTerms>();
                    terms.name = std::exchange(terms.asked, "");
                }
                auto& consent = consentOf(call.player);
                consent.allow = params.allow;
                if (params.hasSeenGDPRModal) consent.requiresGDPRModal = false;
                call.sideband().targetedAdsConsentState = std::make_shared<TargetedAdsConsentState>(consent);
                return Empty();
            });
    }
};
const ServerPageClass<ConsentPage> consentPage;

}

// Notes what the player is asked, so that they accept nothing that the host has withdrawn since.
bool askForTerms(ServerCall& call) {
    std::string terms = gameDataOf(call.server).getSetting("termsToAccept").value_or("");
    const AcceptedTerms& known = call.player.get<AcceptedTerms>();
    if (terms == known.name) terms.clear();
    if (terms != known.asked) call.player.change<AcceptedTerms>().asked = terms;
    return !terms.empty();
}

}
