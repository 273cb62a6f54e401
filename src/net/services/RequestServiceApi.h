#pragma once
#include "engine/async/Background.h"
#include "engine/describe/Json.h"
#include "engine/net/Http.h"
#include "models/SidebandData.h"
#include "net/commands/ClientCommand.h"

namespace Game {

// The base of plain requests that are sent outside the session. It has the values that most requests share.
//     struct UpgradeTokenRequest : ServiceRequest {
//         static constexpr std::string_view path = "/api/auth/upgradeToken";
//         struct Params { ... };
//         struct Result { ... };
//     };
struct ServiceRequest {
    static constexpr HttpMethod method = HttpMethod::POST;
    using Params = Empty;  // the body of a POST
    using Result = Empty;
};

template <class T>
struct ServiceResponse {
    OOSCode oosCode{};
    T result{};
    std::shared_ptr<SidebandData> sideband;
    std::optional<ServiceException> exception;
    std::optional<Instant> serverTime;

    Json writtenCode() const { return enumText(oosCode); }
    void readCode(const Json& code) {  // a code that this build does not know counts as a failure
        auto* name = code.as<std::string>();
        oosCode = name ? enumValue<OOSCode>(*name).value_or(OOSCode::UNKNOWN) : OOSCode(code.asInt());
    }
    static void describe(auto& f) {
        f.property("OOSCode", &ServiceResponse::writtenCode, &ServiceResponse::readCode);
        f("result", &ServiceResponse::result);
        f("sideband", &ServiceResponse::sideband);
        f("exception", &ServiceResponse::exception);
        f("serverTime", &ServiceResponse::serverTime);
    }
};

class RequestServiceApi {
public:
    virtual ~RequestServiceApi() = default;

    // Sends the request once, and again if the player was away meanwhile. Only the caller is told of a failure. Errors
    // of the server and unreadable answers reject with a RequestException.
    template <class R>
    Promise<typename R::Result> sendRequest(const typename R::Params& parameters = {}) {
        std::string body;
        if constexpr (R::method == HttpMethod::POST) body = writeJson(parameters);
        return exchange(R::method, R::path, std::move(body))
            .then(detached([](const std::string& text) {
                return inBackground(World::current(), [text] { return parseResponse<typename R::Result>(text); });
            }))
            .then(detached([](const ServiceResponse<typename R::Result>& response) {
                if (response.serverTime) setFirstClock(*response.serverTime);
                return response.result;
            }));
    }

protected:
    virtual Promise<std::string> exchange(HttpMethod method, std::string_view path, std::string body) = 0;

private:
    // Before the session measures the server's clock, an answer's time is the best that there is.
    static void setFirstClock(Instant serverTime);

    template <class T>
    static ServiceResponse<T> parseResponse(const std::string& text) {
        try {
            auto response = readJson<ServiceResponse<T>>(text);
            if (response.oosCode != OOSCode::NONE)
                throw RequestException("Invalid oosCode " + std::string(enumText(response.oosCode)));
            return response;
        } catch (...) {
            throw RequestException(RequestErrorCode::UNKNOWN_ERROR, Failure::current());
        }
    }
};

}
