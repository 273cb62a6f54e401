#pragma once
#include "models/User.h"

namespace Game {

struct UserLoginData {
    std::shared_ptr<User> user;
};

class UserServiceApi {
public:
    virtual ~UserServiceApi() = default;
    virtual std::shared_ptr<User> getUser() const = 0;                                  // none before the first login
    virtual std::optional<std::string> getUserId() const = 0;                           // likewise
    virtual std::optional<Promise<UserLoginData>> getUserLoginDataPromise() const = 0;  // none before the first attempt
};

}
