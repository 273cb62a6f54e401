#pragma once
#include <set>

#include "core/services/SceneBehaviourSingleton.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Renderer.h"
#include "models/User.h"

namespace Game {

using namespace engine;

// The face of a wooden board: a node inside the board. Where no boards are allowed, the whole board is removed.
class BannerAd : public Component {
public:
    Color adColorTint{1, 1, 1, 1};

    void show(const std::string& picture);  // "boards/heron"
    const std::string& picture() const { return shown; }
    bool isSeenBy(const Camera& camera) const;  // large enough, from the front, and nothing is in the way

    void created() override;
    void destroyed() override;
    static void describe(auto& f) { f("adColorTint", &BannerAd::adColorTint); }

private:
    std::string shown;
};

// The boards beside a hole. They show what the server chooses. There are none when the player, the server's list or the
// mode does not want them. The server hears how long each picture was really seen.
class BannerAdsManager : public SceneBehaviourSingleton<BannerAdsManager> {
public:
    bool isCurrentAdChannelEnabled() const;
    bool hasAds() const;  // there are boards, and they are not paused
    void addAd(BannerAd& board);
    void removeAd(BannerAd& board);
    void registerCamera(Camera* camera);

    void created() override;
    void update() override;
    void destroyed() override;

private:
    bool isDisabledForUser() const;
    void readSwitches(const std::string& disabledChannels);
    void follow();  // the channel, or the list, has changed
    void bringBoards();
    void choosePictures();
    void tellSeen();

    std::vector<Ref<BannerAd>> boards;
    Map<std::string, double> seen;  // seconds, by picture; also those of earlier holes
    Ref<Camera> registeredCamera;
    std::shared_ptr<User> user;
    std::optional<std::set<std::string>> disabledChannels;  // none until the server has sent them
    bool isPaused = true;
};

}
