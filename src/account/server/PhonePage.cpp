/*
 * Lets a player bind a phone number to an account, free it again, or get back into the account
 * that owns it. Both phone flows have two steps: start checks the request, stores a PhoneCode with
 * the asking player and reports a TextMessage, then the complete command passes the code through
 * check before it acts. The owner of a number is kept in the shared state under the number, and
 * the owner's Account holds the same number, so the two must change together. SentCodes, also
 * shared, limits how many messages may be sent within a day.
 */
#include <random>

#include "account/server/AccountPage.h"
#include "account/server/Newcomers.h"
#include "account/service/AuthCommands.h"
#include "account/service/PhoneNumbers.h"
#include "core/text/Guid.h"
#include "engine/random/Random.h"
#include "engine/text/PlainText.h"
#include "server/WrittenContent.h"
#include "ui/localization/server/PlayerLanguage.h"

namespace Game {

void PhoneNumber::describe(Fields<PhoneNumber>& f) { f("playerId", &PhoneNumber::playerId); }
void PhoneCode::describe(Fields<PhoneCode>& f) {
    f("purpose", &PhoneCode::purpose), f("number", &PhoneCode::number), f("code", &PhoneCode::code);
    f("expireTime", &PhoneCode::expireTime), f("wrongTries", &PhoneCode::wrongTries);
}

namespace {

using enum AccountVerificationCode;
using Purpose = PhoneCode::Purpose;
using MaybeRefused = std::optional<AccountVerificationCode>;

// Guests can be made without end: so newcomers have a limit together, and so have all who want the same account back.
constexpr int mostTogetherADay = 20;

// The messages that players have asked for within a day.
struct SentCodes {
    struct Message {
        std::string playerId;
        std::string together;  // with which others it is counted, if with any
        Instant time{};
        static void describe(Fields<Message>& f) {
            f("playerId", &Message::playerId), f("together", &Message::together), f("time", &Message::time);
        }
    };
    // Newest last. Messages older than a day stay here until the next one is sent, so whoever
    // counts has to skip them.
    std::vector<Message> messages;
    static void describe(Fields<SentCodes>& f) { f("messages", &SentCodes::messages); }
};

// True for "+" and 7 to 15 digits, as telephone numbers have.
bool isPhoneNumber(const std::string& number) {
    // The length comes first, so that an empty text never reaches number[0] or begin() + 1. The
    // shortest that passes is like "+1234567", with 8 characters.
    return number.size() >= 8 && number.size() <= 16 && number[0] == '+' &&
           std::all_of(number.begin() + 1, number.end(), [](char c) { return c >= '0' && c <= '9'; });
}

std::string newCode() {
    SystemRandom source;  // so that nobody else can guess it
    // Padded with zeros to six digits: 42 becomes "000042". The code stays a text from here on,
    // because check compares it as one and the zeros count.
    return formatted("%06d", std::uniform_int_distribution(0, 999'999)(source));
}

template <class Result>
Result refusedWith(AccountVerificationCode code) {
    // Only the exception is filled in. A result that also has a success flag or a token keeps the
    // defaults for them, which mean failure.
    Result result;
    result.exception = ServiceException{"", std::string(enumText(code)), "account"};
    return result;
}

// Lets players secure their accounts with a phone number, and recover them from another device.
class PhonePage : public ServerPage {
public:
    explicit PhonePage(GameServer& gameServer) : server(gameServer) {
        // Handed to the server for later instead of being done while the page is still being
        // constructed.
        server.later({}, [this] { mendStoredNumbers(); });
        server.on<StartAccountVerificationCommand>([this](ServerCall& call, const PhoneNumberCommand::Params& params) {
            return start(call, Purpose::Verification, params.phoneNumber);
        });
        server.on<StartAccountRecoveryCommand>([this](ServerCall& call, const PhoneNumberCommand::Params& params) {
            return start(call, Purpose::Recovery, params.phoneNumber);
        });
        server.on<CompleteAccountVerificationCommand>(
            [this](ServerCall& call, const CompleteAccountVerificationCommand::Params& params) {
                using Result = CompleteAccountVerificationCommand::Result;
                // Copied before check, which removes the PhoneCode as soon as the code is right.
                const std::string number = call.player.get<PhoneCode>().number;
                if (const auto refused = check(call.player, Purpose::Verification, params.code))
                    return refusedWith<Result>(*refused);
                if (!ownerOf(number).empty())
                    return refusedWith<Result>(PHONE_NUMBER_ALREADY_IN_USE);  // taken meanwhile
                // From here on ownerOf finds this player for the number. The next line writes the
                // same into the account, where UnverifyAccountCommand looks for it.
                server.shared().change<PhoneNumber>(number).playerId = call.player.id;
                call.player.change<Account>().phoneNumber = number;
                Newcomers::remove(server, call.player.id);
                return Result();
            });
        server.on<CompleteAccountRecoveryCommand>(
            [this](ServerCall& call, const CompleteAccountVerificationCommand::Params& params) {
                using Result = CompleteAccountRecoveryCommand::Result;
                // Looked up before check, which removes the PhoneCode with the number in it. The
                // owner may be empty by now if the number was given up after the message was sent,
                // and that is reported only to someone who has the right code.
                const std::string owner = ownerOf(call.player.get<PhoneCode>().number);
                if (const auto refused = check(call.player, Purpose::Recovery, params.code))
                    return refusedWith<Result>(*refused);
                if (owner.empty()) return refusedWith<Result>(PHONE_NUMBER_NOT_FOUND);
                const std::string token = newSecret();  // the lost device keeps its own token
                // The login is added to the owner's account, not to that of the calling player.
                // The client gets the token and can sign in to the recovered account with it.
                addLogin(server, server.player(owner), guestLoginName(token));
                return Result{.recoveredGuestToken = token};
            });
        server.on<UnverifyAccountCommand>([this](ServerCall& call, const Empty&) {
            const std::string number = call.player.get<Account>().phoneNumber;
            if (number.empty()) return refusedWith<UnverifyAccountCommand::Result>(USER_NOT_VERIFIED);
            // The entry stays with an empty playerId, which ownerOf reports like a number without
            // an owner. So the number can be verified again by anyone.
            server.shared().change<PhoneNumber>(number).playerId.clear();
            call.player.change<Account>().phoneNumber.clear();
            return UnverifyAccountCommand::Result{.success = true};
        });
    }

private:
    std::string ownerOf(const std::string& number) {
        // An empty result means that nobody owns the number. An empty number is answered without a
        // look into the shared state.
        return number.empty() ? number : server.shared().get<PhoneNumber>(number).playerId;
    }

    // Older states have numbers as they were typed, with the 0 of their country. They are found without it, too.
    void mendStoredNumbers() {
        auto& state = server.shared();
        for (auto& stored : state.names<PhoneNumber>()) {
            const std::string whole = wholePhoneNumber(stored), owner = ownerOf(stored);
            // Left alone are numbers that are whole already, those without an owner, and those
            // whose whole form belongs to somebody: moving the last kind would take the number
            // from its present owner.
            if (whole == stored || owner.empty() || !ownerOf(whole).empty()) continue;
            state.change<PhoneNumber>(whole).playerId = owner;
            state.remove<PhoneNumber>(stored);
            server.player(owner).change<Account>().phoneNumber = whole;
        }
    }

    // A client that was restarted during a recovery no longer knows the number. To ask for another code it sends an
    // empty one.
    PhoneNumberCommand::Result start(ServerCall& call, Purpose purpose, std::string number) {
        ServerPlayer& player = call.player;
        // A copy, because the player's PhoneCode is overwritten further down.
        const PhoneCode sent = player.get<PhoneCode>();
        // The same condition as in check: a code counts until just before its expireTime, and only
        // for the purpose it was sent for.
        const bool isUnderWay = sent.purpose == purpose && sent.expireTime > server.now();
        if (number.empty() && isUnderWay) number = sent.number;
        // Without a request under way the number is compared with itself, so that the rule about a
        // different number cannot refuse it.
        if (const auto refused = refusalOf(player, purpose, number, isUnderWay ? sent.number : number))
            return refusedWith<PhoneNumberCommand::Result>(*refused);
        // Another request for the same number makes a new code, and the one before stops working
        // because a player has only one PhoneCode.
        const PhoneCode next{purpose, number, newCode(), server.now() + PhoneCode::lifetime};
        player.change<PhoneCode>() = next;
        auto& messages = server.shared().change<SentCodes>().messages;
        // Dropped here, where one is added, so the list never grows beyond the messages of one
        // day.
        std::erase_if(messages, [this](auto& message) { return message.time + std::chrono::days(1) <= server.now(); });
        // Recorded with the same countedWith that refusalOf has just used, so that the next
        // request counts this message under the same name.
        messages.push_back({player.id, countedWith(player, ownerOf(number)), server.now()});
        server.tell(call, TextMessage{number, messageWith(next.code, player.get<PlayerLanguage>().language)});
        return {.success = true, .expireTime = next.expireTime};
    }

    std::string messageWith(const std::string& code, const std::string& language) {
        const std::string file = "Data/Localization/" + (language.empty() ? "en" : language) + ".lang";
        const auto texts = readContent<Map<std::string, std::string>>(server, file);
        std::string text = texts.valueOr("auth.text-message");
        const std::string mark = "{code}";
        // Without the mark, find gives npos and the place becomes the end of the text, so the code
        // is appended. With "Code: {code}" the place is 6, and the six characters of the mark give
        // way to the code.
        const std::size_t place = std::min(text.find(mark), text.size());
        return text.replace(place, mark.size(), code);
    }

    MaybeRefused refusalOf(ServerPlayer& player, Purpose purpose, const std::string& number,
                           const std::string& numberUnderWay) {
        // Also catches an empty number when no request is under way, since start has then nothing
        // to put in its place.
        if (!isPhoneNumber(number)) return INVALID_PHONE_NUMBER;
        if (number != numberUnderWay) return VERIFICATION_IN_PROGRESS_ON_DIFFERENT_NUMBER;
        const std::string owner = ownerOf(number);
        if (purpose == Purpose::Verification && !player.get<Account>().phoneNumber.empty())
            return USER_ALREADY_VERIFIED;
        if (purpose == Purpose::Verification && !owner.empty()) return PHONE_NUMBER_ALREADY_IN_USE;
        if (purpose == Purpose::Recovery && owner.empty()) return PHONE_NUMBER_NOT_FOUND;
        // The player is in the account already, so there is nothing to recover.
        if (purpose == Purpose::Recovery && owner == player.id) return USER_ALREADY_VERIFIED;
        // The limits come last, so a player hears of them only if nothing else stands in the way.
        return mayAsk(player, countedWith(player, owner)) ? std::nullopt : MaybeRefused(MAX_SMS_SEND_ATTEMPTS);
    }

    // With all who want the same account back, or with all newcomers. Others secure their account by their own limit.
    std::string countedWith(const ServerPlayer& player, const std::string& ownerOfNumber) {
        // In a recovery this is the id of the account that is wanted back, so requests from many
        // guests for it add up. In a verification the number has no owner when a message is sent.
        if (!ownerOfNumber.empty()) return ownerOfNumber;
        return Newcomers::contain(server, player.id) ? "newcomers" : "";
    }
    bool mayAsk(const ServerPlayer& player, const std::string& together) {
        int own = 0, ofAll = 0;
        for (auto& message : server.shared().get<SentCodes>().messages) {
            if (message.time + std::chrono::days(1) <= server.now()) continue;
            own += message.playerId == player.id;
            // An empty name stands for no group. Without this test all players outside a group
            // would be counted as one.
            ofAll += !together.empty() && message.together == together;
        }
        // Asked before the new message is recorded: with 19 in the group another one may go out,
        // with 20 it is refused.
        return own < PhoneCode::mostMessagesADay && ofAll < mostTogetherADay;
    }

    MaybeRefused check(ServerPlayer& player, Purpose purpose, const std::string& code) {
        const PhoneCode& sent = player.get<PhoneCode>();
        if (sent.purpose != purpose || sent.expireTime <= server.now()) return VERIFICATION_NOT_STARTED_OR_EXPIRED;
        // Kept in a variable of its own, because sent refers to the PhoneCode that is removed
        // below.
        const bool isRight = sent.code == code;
        // This try is counted before it is stored. If mostTries were 3, the first two wrong codes
        // would give INCORRECT_CODE, and the third would remove the code and give
        // MAX_CODE_ATTEMPTS.
        if (!isRight && sent.wrongTries + 1 < PhoneCode::mostTries) {
            ++player.change<PhoneCode>().wrongTries;
            return INCORRECT_CODE;
        }
        // Reached with the right code as well as with the last wrong one. Either way the code
        // cannot be used a second time.
        player.remove<PhoneCode>();
        return isRight ? std::nullopt : MaybeRefused(MAX_CODE_ATTEMPTS);
    }

    GameServer& server;
};
const ServerPageClass<PhonePage> phonePage;

}

}
