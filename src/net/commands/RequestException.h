#pragma once
#include "core/Failures.h"

// How failures of the connection, of commands and of requests reach the rest of the game.
namespace Game {

// The popup that the player sees goes by this code.
enum class RequestErrorCode {
    UNKNOWN_ERROR = 0,
    BACKEND_UNAVAILABLE = 1,
    REQUEST_NOT_PROCESSED = 2,
    RESPONSE_NOT_RECEIVED = 3,
    INVALID_SESSION_ID = 4,
    USER_SUSPENDED = 5,
    SERVICE_ERROR = 6,
    RESPONSE_HANDLING_ERROR = 7,
    MAINTENANCE_MODE = 8,
    TOTAL_USER_LIMIT_EXCEEDED = 9,
    CONCURRENT_USER_LIMIT_EXCEEDED = 10,
    UPGRADE_REQUIRED = 11,
    VERSION_NOT_SUPPORTED = 12,
    SESSION_NOT_FOUND = 13,
    SESSION_EXPIRED = 14,
    UNABLE_TO_LOGIN = 15,
};

struct RequestException : RequestFailure {
    explicit RequestException(RequestErrorCode errorCode, Failure cause = {})
        : RequestFailure(std::string(enumText(errorCode))), errorCode(errorCode), cause(std::move(cause)) {}
    explicit RequestException(const std::string& message) : RequestFailure(message) {}
    virtual Failure asFailure() const { return Failure(*this); }  // to throw or to reject with, whatever its class

    RequestErrorCode errorCode = RequestErrorCode::UNKNOWN_ERROR;
    Failure cause;  // may be none
};
using RequestExceptionPointer = std::shared_ptr<const RequestException>;

struct UserSuspendedException final : RequestException {
    explicit UserSuspendedException(std::optional<Instant> until)
        : RequestException(RequestErrorCode::USER_SUSPENDED), suspendedUntilDT(until) {}
    Failure asFailure() const override { return Failure(*this); }
    std::optional<Instant> suspendedUntilDT;
};

}

namespace Game {

// What the server said, as the cause of a RequestException.
struct ServiceApiException : std::runtime_error {
    explicit ServiceApiException(const ServiceException& said)
        : runtime_error("ServiceApiException: code=" + said.errorCode + " message=" + said.message),
          errorCode(said.errorCode) {}
    std::string errorCode;
};

// The outcome that stands on every reply.
enum class OOSCode {
    NONE = 0,
    UNKNOWN = 1,
    INVALID_REQUEST = 2,
    SEQUENCE_OUT_OF_ORDER = 3,
    SEQUENCE_REPEAT = 4,
    WRONG_SESSION_SOURCE = 5,
    INVALID_DATA = 6,
    LOGIC_FAILURE = 7,
    ATOMIC_ACTION_INCOMPLETE = 8,
    FEATURE_LOCKED = 9,
    NOT_IMPLEMENTED = 10,
    NOT_READY = 11,
    EXTERNAL_SERVICE_FAILURE = 12,
    AUTH_FAILURE = 13,
    TOO_LATE = 14,
    SAVE_FAILED = 15,
    ACTION_FAILED = 16,
    REQUIREMENTS_NOT_MET = 17,
    GAME_DISABLED = 18,
    SERVICE_API_VERSION = 19,
    FEATURE_DISABLED = 20,
    USER_SUSPENDED = 21,
    FORCE_RELOAD = 22,
    SEASON_ROLLOVER = 23,
    CLIENT_FORCED = 1000,
};

// The code by which the player hears of a failure that the server described; none when it said nothing.
RequestExceptionPointer createRequestException(const std::optional<ServiceException>& said);

}

template <>
struct engine::EnumRange<Game::OOSCode> {
    static constexpr int first = 0, count = 1001;
};
