/*
 * Checks the plain values of signing in, with no world or server: the history of logins and its
 * stored text, what a verification status asks for next, and which names a player may take. The
 * values are built by hand and compared as text or as yes and no.
 */
#include <gtest/gtest.h>

#include "account/AccountVerification.h"
#include "account/AuthCredentials.h"
#include "account/PlayerName.h"
#include "engine/describe/Json.h"

using namespace Game;

TEST(AuthState, KeepsTheLatestSignInOfEachAccountFirst) {
    auto login = [](SNID network, const std::string& user) {
        return LoginResult{.primaryCredentials = {network, user, "token"}, .networkUserId = user};
    };
    AuthState state;
    // Newest goes first, so after B, G and A the history reads A, G, B, and back() is the old
    // entry of B.
    for (auto& [network, user] : {std::pair{SNID::FACEBOOK, "B"}, {SNID::ANONYMOUS_DEVICE, "G"}, {SNID::FACEBOOK, "A"}})
        state.updateWithSuccessfulLogin(login(network, user));
    state.loginHistory.back().socialUserInfo = SocialUserInfo{.name = "Bea"};
    // The second sign-in of B replaces its entry and does not add one: AGB becomes BAG, and the
    // "Bea" set on the old entry is gone.
    state.updateWithSuccessfulLogin(login(SNID::FACEBOOK, "B"));
    std::string users;
    for (auto& each : state.loginHistory) users += each.networkUserId;
    EXPECT_EQ(users, "BAG");
    EXPECT_FALSE(state.loginHistory.front().socialUserInfo);
    EXPECT_EQ(state.selectedNetwork, SNID::FACEBOOK);
}

// Other versions of the game read it.
TEST(AuthState, IsStoredWithNumbersAndNulls) {
    EXPECT_EQ(AuthState().toText(), R"({"loginHistory":[],"selectedNetwork":null})");
    AuthState state;
    state.updateWithSuccessfulLogin({.primaryCredentials = {SNID::APPLE, "7", "t"}, .networkUserId = "7"});
    const std::string text = state.toText();
    // The token "t" must not show up in this text.
    EXPECT_EQ(text,
              R"({"loginHistory":[{"network":8,"networkUserId":"7","socialUserInfo":null,"secondaryToken":null}],)"
              R"("selectedNetwork":8})");
    EXPECT_EQ(AuthState::read(text).toText(), text);
}

TEST(AccountVerificationStatus, SaysWhatComesNext) {
    using enum AccountVerificationCode;
    using Mode = AccountVerificationStatus::Mode;
    const struct {
        AccountVerificationCode code;
        Mode mode;
        std::string next;
    } cases[] = {
        {VERIFIED, Mode::VERIFICATION, ""},
        {NOT_VERIFIED, Mode::VERIFICATION, "start"},
        {MAX_CODE_ATTEMPTS, Mode::RECOVERY, "start"},
        {IN_PROGRESS, Mode::RECOVERY, "code"},
        {ACCOUNT_RECOVERY_IN_PROGRESS, Mode::VERIFICATION, "recovery code"},
        {INCORRECT_CODE, Mode::VERIFICATION, "code"},
        {INCORRECT_CODE, Mode::RECOVERY, "recovery code"},
        {MAX_SMS_SEND_ATTEMPTS, Mode::RECOVERY, "recovery code"},
        {UNKNOWN, Mode::VERIFICATION, ""},
        {PHONE_NUMBER_ALREADY_IN_USE, Mode::RECOVERY, ""},
    };
    for (auto& [code, mode, next] : cases) {
        AccountVerificationStatus status;
        status.statusCode = code, status.mode = mode;
        // The answers are strung together, so two of them true at once give a text such as
        // "startcode" and fail the row.
        std::string said;
        if (status.requiresStartAccountVerification()) said += "start";
        if (status.requiresCompleteAccountVerification()) said += "code";
        if (status.requiresRecoveryCompleteAccountVerification()) said += "recovery code";
        EXPECT_EQ(said, next) << enumText(code) << " " << enumText(mode);
    }
}

TEST(PlayerName, TakesLettersOfEveryScript) {
    for (const char* name : {"Ann-Marie O'Neil 2", "Zoë_7", "太郎", "Дарья", "नीता", "أمل", "Nguye\u0302\u0303n"})
        EXPECT_TRUE(PlayerName::hasOnlyAllowedCharacters(name)) << name;
    // The escapes hold fillers that count as letters but look blank, eight marks piled on one
    // letter, a mark with no letter before it, and a sign that turns the writing direction.
    for (const char* name : {"Ann#", "a.b", "<b>", "😀", "a\nb", "٣", "\u3164\u3164\u3164", "Ann\u115F",
                             "A\u0301\u0302\u0303\u0304\u0305\u0306\u0307\u0308nn", "\u0301Ann", "An\u202En"})
        EXPECT_FALSE(PlayerName::hasOnlyAllowedCharacters(name)) << name;
}
