#pragma once
#include "features/ads/film/FilmService.h"

// One model for every film that can be shown. A placement is asked to load, then to show, and tells its listener what
// happens. Each step is also reported to telemetry.
namespace Kx::Ads {

using Game::FilmService;

enum class AdFormat { Interstitials, RewardedVideos };
enum class PlacementState { None, Loading, Ready, RequestingShow, Showing };
using ImpressionData = FilmService::Impression;

class Placement;

// A network that has not said its name is called "UNKNOWN".
struct IRewardedVideosListener {
    virtual ~IRewardedVideosListener() = default;
    virtual void OnRewardedVideoLoaded(Placement&, const std::string& /*network*/, bool /*success*/) {}
    virtual void OnRewardedVideoShown(Placement&, const std::string&, bool /*success*/) {}
    virtual void OnRewardedVideoDismissed(Placement&, const std::string&) {}
    virtual void OnRewardedVideoClicked(Placement&, const std::string&) {}
    virtual void OnRewardedVideoRewarded(Placement&, const std::string&, const std::string& /*currency*/, int) {}
    virtual void OnAvailabilityChangedEvent(Placement&, const std::string&) {}
    virtual void OnRewardedVideoImpressionRegistered(Placement&, const std::string&, const ImpressionData&) {}
};
struct IInterstitialsListener {
    virtual ~IInterstitialsListener() = default;
    virtual void OnInterstitialLoaded(Placement&, const std::string& /*network*/, bool /*success*/) {}
    virtual void OnInterstitialShown(Placement&, const std::string&, bool /*success*/) {}
    virtual void OnInterstitialDismissed(Placement&, const std::string&) {}
    virtual void OnInterstitialClicked(Placement&, const std::string&) {}
    virtual void OnInterstitialImpressionRegistered(Placement&, const std::string&, const ImpressionData&) {}
};

// One film of ours, from the request for it to its end. The code that made it disposes of it only when the next one
// begins, because a reward may still arrive until then.
class Placement final : public engine::Object {
public:
    Placement(AdFormat format, std::string name);
    ~Placement() override { Dispose(); }

    std::string EventReportingName;  // in reports
    const AdFormat Format;
    const std::string MediatorName, MediatorKey;  // the second one is the placement's name
    PlacementState State() const { return state; }
    bool IsReady() const { return state == PlacementState::Ready; }

    bool Preload();  // its listener is answered before this returns
    bool Show();     // false when another one runs, or it was not loaded; then nothing has changed
    // Shows the film as soon as it is ready, if the predicate still wants it then.
    void ShowAsync(std::function<bool()> predicate = nullptr);
    void Dispose();  // hears nothing more

private:
    struct Rows;  // of all placements: which is loaded, shown, or was shown last
    Rows& rows() const;
    void onLoaded(bool success, const std::string& message);
    void onShown(bool success, const std::string& message);
    void onDismissed();
    void hear();

    PlacementState state = PlacementState::None;
    std::function<bool()> playOnSuccessPredicate;
    bool isDisposed = false;
};

// What the law of a player's country says about their data. Each law is told to the film service in its own way.
struct DataProtection {
    enum class Law { None, GDPR, CCPA } law = Law::None;
    bool consent = false;
    friend bool operator==(const DataProtection&, const DataProtection&) = default;
};
inline DataProtection NoDataProtection() { return {}; }
inline DataProtection GDPRDataProtection(bool consent) { return {DataProtection::Law::GDPR, consent}; }
inline DataProtection CCPADataProtection(bool consent) { return {DataProtection::Law::CCPA, consent}; }

// The state of the whole library; a part of the world.
struct Configurator {
    IRewardedVideosListener* rewardedVideos = nullptr;  // or nobody
    IInterstitialsListener* interstitials = nullptr;
    std::string userId;
    bool reportsEvents = false;
    DataProtection policy;
    bool isInitialized = false;

    bool SetupIronSource(const std::string& appKey, const DataProtection& dataProtection);
    void SetDataProtectionPolicy(const DataProtection& dataProtection);
    void SetUserId(const std::string& id);
    static Configurator& current();
};

// Reports the steps of a film to telemetry. All steps of one film have the same request id.
namespace EventReport {
void RewardedVideosButtonPress(const Placement& placement);
void StartLoad(const Placement& placement);
void LoadSuccess(const Placement& placement);
void LoadFailure(const Placement& placement, const std::string& message);
void Show(const Placement& placement);
void ShowFailure(const Placement& placement, const std::string& message);
void Click(const Placement& placement);
void Dismiss(const Placement& placement);
void Reward(const Placement& placement);
void RewardedVideosRewardAttribution(const Placement& placement, const std::string& product, int amount);
}

}
