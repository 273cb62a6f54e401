/*
 * Gives the rest of the game one fixed object to call while the service behind it is chosen later.
 * Calls are handed to impl through chosen(), which throws as long as impl is empty, and the
 * promises and values come back unchanged. Only isOffered() can be asked at any time.
 */
#pragma once
#include "account/BootServiceApi.h"
#include "account/FacebookServiceApi.h"

namespace Game {

// Passes everything on to one of the two other services. The server says which one, before anybody signs in.
class FacebookService final : public Object, public FacebookServiceApi {
public:
    FacebookService();

    // Checks impl itself instead of using chosen(), so an interface drawn early gets false and not
    // an exception.
    bool isOffered() const override { return impl && impl->isOffered(); }
    Promise<> init() override { return chosen().init(); }
    Promise<FBAuthInfo> login() override { return chosen().login(); }
    Promise<> logout() override { return chosen().logout(); }
    bool isLoggedIn(const std::optional<std::string>& id) const override { return chosen().isLoggedIn(id); }
    std::optional<FBAuthInfo> getLoggedInUser() override { return chosen().getLoggedInUser(); }
    Promise<FacebookSocialUser> getSocialUser(const std::string& id) override { return chosen().getSocialUser(id); }
    Promise<std::string> getImageUrl(const std::string& id) override { return chosen().getImageUrl(id); }
    Promise<std::vector<FacebookSocialUser>> getUserFriends() override { return chosen().getUserFriends(); }
    Promise<std::vector<std::string>> inviteFriends(
        const std::optional<std::vector<FacebookSocialUser>>& users) override {
        return chosen().inviteFriends(users);
    }
    void logAppEvent(const std::string& name, std::optional<float> value, const Json::Object& parameters) override {
        chosen().logAppEvent(name, value, parameters);
    }
    void logPurchase(float amount, const std::string& currency, const Json::Object& parameters) override {
        chosen().logPurchase(amount, currency, parameters);
    }

private:
    FacebookServiceApi& chosen() const;  // throws if the server has not answered yet
    // Empty until the constructor's subscription has run, then kept for the life of this object.
    std::unique_ptr<FacebookServiceApi> impl;
};

}
