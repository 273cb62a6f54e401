/*
 * Defines what the store's services and the server say to each other: pushed messages, and
 * commands with their parameters and results. Each `describe` passes the names and members to a
 * visitor, so a new field must be added there as well or the visitor will not see it. StoreService
 * listens for StoreItemsUpdatedMessage under StoreTopic.
 */
#pragma once
#include "features/store/PromoCodeServiceApi.h"
#include "features/store/StoreServiceApi.h"
#include "models/RewardGrants.h"

// The messages between the store's services and the server's pages, apart from PurchaseItemCommand.
namespace Game {

struct StoreTopic {
    static constexpr std::string_view id = "store";
};
// StoreService replaces its own list with this one, so an item that is left out here disappears
// from the store.
struct StoreItemsUpdatedMessage : ApplicationMessage {
    StoreItems storeItems;  // the whole list
    static void describe(Fields<StoreItemsUpdatedMessage>& f) {
        // The fields of the base have to be passed on explicitly; listing the own fields does not
        // include them.
        f.inherit<ApplicationMessage>();
        f("storeItems", &StoreItemsUpdatedMessage::storeItems);
    }
};
// A prize had more tickets than the player has room for.
struct TicketsLeftOutMessage : ApplicationMessage {
    CurrencyType ticket{};
    std::int64_t added = 0, won = 0, most = 0;  // `most` of this kind can be kept
    static void describe(Fields<TicketsLeftOutMessage>& f) {
        f.inherit<ApplicationMessage>();
        f("ticket", &TicketsLeftOutMessage::ticket), f("added", &TicketsLeftOutMessage::added);
        f("won", &TicketsLeftOutMessage::won), f("most", &TicketsLeftOutMessage::most);
    }
};
// Takes no parameters of its own.
struct UpdateAndGetItemsCommand : ClientCommand {
    static constexpr Kind kind = Question;
    struct Result {
        StoreItems storeItems;
        static void describe(auto& f) { f("storeItems", &Result::storeItems); }
    };
};

struct ClaimGlobalRewardGrantsCommand : ClientCommand {
    struct Params {
        std::vector<std::int64_t> grantIds;
        GrantReason grantReason{};
        static void describe(auto& f) { f("grantIds", &Params::grantIds), f("grantReason", &Params::grantReason); }
    };
    struct Result {
        // RewardService removes just these from the player's list. A grant that was asked for but
        // is not named here stays there.
        std::vector<ClaimedRewardGrant> claimedRewardGrants;
        static void describe(auto& f) { f("claimedRewardGrants", &Result::claimedRewardGrants); }
    };
};
struct GrantPassivePCBonusDebugCommand : ClientCommand {
    struct Params {
        int passiveBonusPercent = 0;
        std::optional<Instant> expiresAt;
        static void describe(auto& f) {
            f("passiveBonusPercent", &Params::passiveBonusPercent), f("expiresAt", &Params::expiresAt);
        }
    };
    struct Result {
        std::optional<ServiceException> exception;
        static void describe(auto& f) { f("exception", &Result::exception); }
    };
};

// Its result is the type from the public interface, so PromoCodeService can return the answer
// without converting it.
struct RedeemPromoCodeCommand : ClientCommand {
    struct Params {
        std::string code;
        static void describe(auto& f) { f("code", &Params::code); }
    };
    using Result = RedeemPromoCodeResponse;
};

}
