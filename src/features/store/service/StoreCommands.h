#pragma once
#include "features/store/PromoCodeServiceApi.h"
#include "features/store/StoreServiceApi.h"
#include "models/RewardGrants.h"

// The messages between the store's services and the server's pages, apart from PurchaseItemCommand.
namespace Game {

struct StoreTopic {
    static constexpr std::string_view id = "store";
};
struct StoreItemsUpdatedMessage : ApplicationMessage {
    StoreItems storeItems;  // the whole list
    static void describe(Fields<StoreItemsUpdatedMessage>& f) {
        f.inherit<ApplicationMessage>();
        f("storeItems", &StoreItemsUpdatedMessage::storeItems);
    }
};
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

struct RedeemPromoCodeCommand : ClientCommand {
    struct Params {
        std::string code;
        static void describe(auto& f) { f("code", &Params::code); }
    };
    using Result = RedeemPromoCodeResponse;
};

}
