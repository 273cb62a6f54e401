#pragma once
#include "net/services/RequestServiceApi.h"

namespace Game {

class RequestService final : public RequestServiceApi {
public:
    static constexpr Duration timeout = 30s, connectTimeout = 5s;

protected:
    Promise<std::string> exchange(HttpMethod method, std::string_view path, std::string body) override;
};

}
