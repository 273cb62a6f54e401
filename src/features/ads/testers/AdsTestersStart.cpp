/*
 * Gives testers five entries under "Films" that steer the world's one pretending provider, each
 * answering with a line of text. They change what the game plays only where that provider was
 * registered with the film service, which happens at start when the debug buttons are on. The
 * lengths in the answers, 3 s and 20 s, are written out by hand and have to follow pretendedFilm
 * and eachState.
 */
#include "app/FeatureStart.h"
#include "engine/text/PlainText.h"
#include "features/ads/service/AdvertisingServiceDummyProvider.h"

namespace Game {

namespace {

AdvertisingServiceDummyProvider& pretended() { return World::current().part<AdvertisingServiceDummyProvider>(); }
Promise<std::string> said(std::string text) { return Promise<std::string>::resolved(std::move(text)); }

// Sets the ending for pretended films from now on, including one that is running. Unknown words
// change nothing and are answered with the list of valid ones.
std::string endNamed(const std::string& text) {
    using enum AdResult::ResultCode;
    static constexpr std::pair<const char*, AdResult::ResultCode> ends[] = {
        {"seen", USER_SEEN}, {"cancelled", USER_CANCELLED}, {"clicked", USER_CLICKED_THROUGH}, {"error", AD_ERROR}};
    for (const auto& [name, code] : ends)
        if (isSameWord(text, name)) return pretended().setReturn(code), std::string("From now on: ") + name;
    return "Write seen, cancelled, clicked or error.";
}

}

// Lets testers put pretended films in place of real ones.
const Feature adsTesters("ads for testers", [](FeatureStart& game) {
    const std::string films = "Films";
    game.testers.add(films, {"Pretend them, or play them again", [](const std::string&) {
                                 // supportsRewardAds returns just what setUsed stored, so this
                                 // flips the switch, and the answer below already tells the new
                                 // state.
                                 pretended().setUsed(!pretended().supportsRewardAds());
                                 return said(pretended().supportsRewardAds() ? "None is played; 3 s later it has ended."
                                                                             : "Real films are played.");
                             }});
    game.testers.add(films, {"How pretended ones end: seen, cancelled, clicked, error",
                             [](const std::string& text) { return said(endNamed(text)); }});
    game.testers.add(films, {"Have no pretended ones, or some again", [](const std::string&) {
                                 // Switches off first to learn the former value, then on again if
                                 // there were none: true becomes false, while false stays false
                                 // and then becomes true. Subscribers hear statusChanged once in
                                 // the first case and twice in the second.
                                 const bool wereThere = pretended().setAdsAvailable(false);
                                 if (!wereThere) pretended().setAdsAvailable(true);
                                 return said(wereThere ? "There are none now." : "There are some now.");
                             }});
    game.testers.add(films, {"Let pretended ones come and go, or stay", [](const std::string&) {
                                 // Read before switching, because it chooses both the action and
                                 // the answer. Stopping leaves the films present or absent, as
                                 // they were at that moment.
                                 const bool came = pretended().isToggling();
                                 came ? pretended().stopCallbacks() : pretended().makeCallbacks();
                                 return said(came ? "They stay as they are." : "They change every 20 s.");
                             }});
    // A button pressed there decides one film; the ending set by word still holds for the others.
    game.testers.add(films, {"End pretended ones in a browser",
                             [](const std::string&) { return said("Open " + pretended().openPage()); }});
});

}
