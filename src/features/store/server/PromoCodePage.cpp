#include "engine/text/PlainText.h"
#include "features/social/server/FriendCodes.h"
#include "features/store/server/Rewards.h"
#include "features/store/service/StoreCommands.h"
#include "models/User.h"
#include "server/Calendar.h"
#include "server/WrittenContent.h"

namespace Game {

namespace {

// A code. It is valid as long as its series runs. Players use it once, so with a mistake in it, it waits.
struct PromoCode {
    std::string code;
    PromoCodeConfig config;
    std::vector<RewardName> rewards;  // one for each tier of the config; the first tier that is left is given
    NameOf<PromoCode> locId;          // a text of the file "common", shown before the reward
    bool isForNewcomers = false;      // only for players who have joined since its series began
    static void describe(Fields<PromoCode>& f) {
        f("code", &PromoCode::code), f("config", &PromoCode::config), f("rewards", &PromoCode::rewards);
        f("locId", &PromoCode::locId), f("isForNewcomers", &PromoCode::isForNewcomers);
    }
};

// How often each tier of a code was given. Kept in the shared state, by the code's id.
struct PromoCodeUse {
    std::vector<int> given;
    static void describe(Fields<PromoCodeUse>& f) { f("given", &PromoCodeUse::given); }
};

class PromoCodePage : public ServerPage {
public:
    explicit PromoCodePage(GameServer& server) : server(server), codes(server, file, allSeries) {
        const WrittenReferences names{{typeid(decltype(PromoCode::locId)), [&server](auto& key, auto&) {
                                           return key.empty() ? "" : missingText(server, "common." + key);
                                       }}};
        codes.tryAll([&server, names](const auto& run) {
            (void)readWithoutMistake<PromoCode>(server, std::string("events/") + file, *run.entry, names);
        });
        server.on<RedeemPromoCodeCommand>([this](ServerCall& call, const RedeemPromoCodeCommand::Params& params) {
            return redeem(call, params.code);
        });
    }

private:
    static constexpr const char* file = "codes.json";

    // The code that is valid now, else the last one that ended. Codes are not secret, so capitals do not matter.
    struct Known {
        std::shared_ptr<const PromoCode> code;
        Instant start{};
        bool isRunning = false;
    };
    Known find(const std::string& typed) const {
        Known known;
        for (auto& run : codes.between(Instant(), server.now())) {
            const bool isRunning = server.now() < run.end();
            if (known.isRunning && !isRunning) continue;
            if (auto code = fromJson<PromoCode>(*run.entry); isSameWord(code.code, typed))
                known = {std::make_shared<PromoCode>(std::move(code)), run.start(), isRunning};
        }
        return known;
    }

    static std::string platformOf(const ServerCall& call) {
        const std::string* platform = call.client.find("client-os");
        return platform ? *platform : "";
    }
    // In each category, a player can use only one code.
    bool hasAnotherOf(const PromoCodeConfig& config, const Map<std::string, PromoCodeEntry>& claimed) const {
        return !config.categoryId.empty() &&
               std::ranges::any_of(codes.between(Instant(), server.now()), [&](auto& run) {
                   const auto other = fromJson<PromoCode>(*run.entry).config;
                   return other.categoryId == config.categoryId && other.id != config.id && claimed.contains(other.id);
               });
    }

    // Why the player cannot use the code; empty if it can be used.
    const char* refusal(const ServerCall& call, const PromoCodeConfig& config) const {
        const User& user = call.player.get<User>();
        const RedemptionRules rules = config.redemptionRules.value_or(RedemptionRules());
        if (rules.maxAccountAge && user.dateJoined && server.now() > *user.dateJoined + rules.maxAccountAge->duration())
            return "MAX_ACCOUNT_AGE_EXCEEDED";
        if (config.channelConfig && !config.channelConfig->platforms.empty() &&
            !std::ranges::count(config.channelConfig->platforms, platformOf(call)))
            return "INVALID_PLATFORM";
        if (user.promoCodes && hasAnotherOf(config, user.promoCodes->claimHistory)) return "CATEGORY_CONFLICT";
        const PromoCodeEntry* entry = user.promoCodes ? user.promoCodes->claimHistory.get(config.id) : nullptr;
        if (!entry) return "";
        // A pause between two uses says that there may be more than one.
        const auto mostUses = rules.maxUses || rules.cooldownTime ? rules.maxUses : 1;
        if (mostUses && entry->totalClaims >= *mostUses) return "MAX_USER_CLAIMS_REACHED";
        if (rules.cooldownTime && server.now() < entry->lastClaimed + rules.cooldownTime->duration())
            return "COOLDOWN_TIMER_NOT_EXPIRED";
        return "";
    }

    static RedeemPromoCodeResponse refused(const std::string& why, const PromoCodeConfig* config = nullptr) {
        PromoCodeServiceException error;
        error.errorCode = why;
        if (config) error.promoCodeConfig = *config;
        RedeemPromoCodeResponse response;
        response.promoCodeError = std::move(error);
        return response;
    }

    // The first tier of which something is left; none if all is given away. A code without rewards has tier 0.
    std::optional<std::size_t> takeTier(const PromoCode& code) const {
        auto& given = server.shared().change<PromoCodeUse>(code.config.id).given;
        given.resize(code.rewards.size());
        if (given.empty()) return 0;
        const auto& tiers = code.config.rewardTiers;
        for (std::size_t tier = 0; tier < given.size(); ++tier) {
            const auto most = tier < tiers.size() ? tiers[tier].numAvailable : std::nullopt;
            if (most && given[tier] >= *most) continue;
            ++given[tier];
            return tier;
        }
        return std::nullopt;
    }

    RedeemPromoCodeResponse redeem(ServerCall& call, const std::string& typed) {
        const Known known = find(typed);
        if (!known.code) return redeemFriendCode(call, typed);
        const PromoCode& code = *known.code;
        const PromoCodeConfig& config = code.config;
        if (!known.isRunning) return refused("CODE_NOT_ACTIVE_FOR_DATE", &config);
        const auto& joined = call.player.get<User>().dateJoined;
        if (code.isForNewcomers && joined && *joined < known.start)
            return refused("JOINED_BEFORE_PROMO_START", &config);
        if (const std::string why = refusal(call, config); !why.empty()) return refused(why, &config);
        const auto tier = takeTier(code);
        if (!tier) return refused("MAX_TOTAL_CLAIMS_REACHED", &config);

        PromoCodeRedeemResult result;
        if (!code.rewards.empty()) result.rewardedItems = {giveReward(call, rewardCalled(server, code.rewards[*tier]))};
        result.rewardTierIndex = int(*tier);
        result.rewardTiers = config.rewardTiers;
        result.locId = code.locId;
        noteUse(call, config);
        RedeemPromoCodeResponse response;
        response.promoCodeResult = std::move(result);
        return response;
    }

    RedeemPromoCodeResponse redeemFriendCode(ServerCall& call, const std::string& typed) const {
        const std::string owner = playerWithCode(server, typed);
        if (owner.empty()) return refused("UNKNOWN_PROMO_CODE");
        RedeemPromoCodeResponse response;
        response.referralCodeError = useFriendCode(call, typed);
        if (!response.referralCodeError) response.referralCodeResult = ReferralCodeResult{owner, std::nullopt};
        return response;
    }

    void noteUse(ServerCall& call, const PromoCodeConfig& config) const {
        auto& history = call.player.change<User>().promoCodes;
        if (!history) history = std::make_shared<PromoCodeUserData>();
        PromoCodeEntry& entry = history->claimHistory[config.id];
        entry = {config.id, server.now(), entry.totalClaims + 1};
        call.sideband().updatedPromoCodeEntries = {entry};
    }

    GameServer& server;
    Calendar<Json> codes;
};
const ServerPageClass<PromoCodePage> promoCodePage;

}

}
