#pragma once
#include "engine/async/Failure.h"
#include "engine/describe/Fields.h"

namespace Game {

using namespace engine;

// An expected failure that is dealt with quietly. If nobody handles it, it is neither reported nor shown.
struct NonFatalException : std::runtime_error {
    using runtime_error::runtime_error;
    NonFatalException(const std::string& message, const Failure& cause) : runtime_error(message), cause(cause) {}
    Failure cause;
};

bool isOutOfSpaceException(const Failure& failure);

// A download of content that was cancelled. The player need not be told.
struct DownloadAbortedException : std::runtime_error {
    DownloadAbortedException() : std::runtime_error("The download was aborted") {}
    using std::runtime_error::runtime_error;
};

// A failed request. The player gets a message for its code. It is no fault of the program and is not reported as one.
struct RequestFailure : std::runtime_error {
    using runtime_error::runtime_error;
};

// Takes failures that were caught so that the rest of the game could go on. The crash manager puts its function here.
struct FailureReports {
    std::function<void(const Failure&)> fatalException;
};

void reportFailure(const Failure& failure);

// The server's answer about a request that failed. This is a record, not an exception.
struct ServiceException {
    std::string message, errorCode, serviceApi;
    static void describe(Fields<ServiceException>& f);
};

}
