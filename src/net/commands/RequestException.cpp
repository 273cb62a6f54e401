#include "net/commands/RequestException.h"

namespace Game {

RequestException::RequestException(RequestErrorCode errorCode, Failure cause)
    : RequestFailure(std::string(enumText(errorCode))), errorCode(errorCode), cause(std::move(cause)) {}

// Reads when a suspension ends. Without a time zone it counts as UTC, without a time as midnight.
static std::optional<Instant> readSuspensionEnd(const std::string& text) {
    for (auto* ending : {"", "Z", "T00:00:00Z"})
        if (auto instant = readInstant(text + ending)) return instant;
    return std::nullopt;
}

RequestExceptionPointer createRequestException(const std::optional<ServiceException>& said) {
    if (!said) return std::make_shared<RequestException>(RequestErrorCode::SERVICE_ERROR);
    if (said->errorCode == "USER_SUSPENDED") {  // the message has its end, and on a second line its reason
        const std::size_t end = said->message.find('\n');
        const auto suspended =
            std::make_shared<UserSuspendedException>(readSuspensionEnd(said->message.substr(0, end)));
        if (end != said->message.npos) suspended->cause = std::runtime_error(said->message.substr(end + 1));
        return suspended;
    }
    auto code = RequestErrorCode::SERVICE_ERROR;
    for (auto known : {RequestErrorCode::INVALID_SESSION_ID, RequestErrorCode::UPGRADE_REQUIRED,
                       RequestErrorCode::VERSION_NOT_SUPPORTED, RequestErrorCode::MAINTENANCE_MODE})
        if (said->errorCode == enumText(known)) code = known;
    return std::make_shared<RequestException>(code, Failure(ServiceApiException(*said)));
}

}
