#pragma once
#include "core/Failures.h"

// How failures of the connection, of commands and of requests are reported to the rest of the game.
namespace Game {

// Decides which popup the player sees.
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
    explicit RequestException(RequestErrorCode errorCode, Failure cause = {});
    explicit RequestException(const std::string& message) : RequestFailure(message) {}

    RequestErrorCode errorCode = RequestErrorCode::UNKNOWN_ERROR;
    Failure cause;  // may be empty
};
using RequestExceptionPointer = std::shared_ptr<const RequestException>;

struct UserSuspendedException final : RequestException {
    explicit UserSuspendedException(std::optional<Instant> until)
        : RequestException(RequestErrorCode::USER_SUSPENDED), suspendedUntilDT(until) {}
    std::optional<Instant> suspendedUntilDT;
};

// The server's description of a failure. It is the cause of a RequestException.
struct ServiceApiException : std::runtime_error {
    explicit ServiceApiException(const ServiceException& said)
        : runtime_error("ServiceApiException: code=" + said.errorCode + " message=" + said.message),
          errorCode(said.errorCode) {}
    std::string errorCode;
};

// The outcome that every reply contains.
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

// Creates the exception whose code decides what the player is told. None if the server reported no failure.
RequestExceptionPointer createRequestException(const std::optional<ServiceException>& said);

}

template <>
struct engine::EnumRange<Game::OOSCode> {
    static constexpr int first = 0, count = 1001;
};
