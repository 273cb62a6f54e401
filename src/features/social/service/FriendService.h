#pragma once
#include "features/social/FriendServiceApi.h"

namespace Game {

// Nobody can make friends yet.
class FriendService final : public FriendServiceApi {
public:
    const Map<std::string, Friend>& getFriends() const override { return friends; }
    std::vector<std::string> getFriendUserIds() const override {
        std::vector<std::string> ids;
        for (auto& [id, each] : friends) ids.push_back(id);
        return ids;
    }
    void registerProvider(std::shared_ptr<FriendsProvider> provider) override {
        if (!providers.emplace(provider->getSocialNetwork(), provider).second)
            throw std::logic_error("a social network has two providers of friends");
    }

private:
    Map<std::string, Friend> friends;
    std::map<SNID, std::shared_ptr<FriendsProvider>> providers;
};

}
