#include "net/commands/RequestException.h"

namespace Game {

RequestException::RequestException(RequestErrorCode errorCode, Failure cause)
    : RequestFailure(std::string(enumText(errorCode))), errorCode(errorCode), cause(std::move(cause)) {}

// Reads when a suspension ends; the server sends this as the message. Without a time zone it counts as UTC, without a
// time as midnight.
static std::optional<Instant> readSuspensionEnd(const std::string& text) {
    for (auto* ending : {"", "Z", "T00:00:00Z"})
        if (auto instant = readInstant(text + ending)) return instant;
    return std::nullopt;
}

RequestExceptionPointer createRequestException(const std::optional<ServiceException>& said) {
    if (!said) return std::make_shared<RequestException>(RequestErrorCode::SERVICE_ERROR);
    if (said->errorCode == "USER_SUSPENDED")
        return std::make_shared<UserSuspendedException>(readSuspensionEnd(said->message));
    auto code = RequestErrorCode::SERVICE_ERROR;
    for (auto known : {RequestErrorCode::INVALID_SESSION_ID, RequestErrorCode::UPGRADE_REQUIRED,
                       RequestErrorCode::VERSION_NOT_SUPPORTED, RequestErrorCode::MAINTENANCE_MODE})
        if (said->errorCode == enumText(known)) code = known;
    return std::make_shared<RequestException>(code, Failure(ServiceApiException(*said)));
}

}
