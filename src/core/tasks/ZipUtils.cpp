/*
 * Offers gzip and base64 conversions, each as a direct call and as a promise. The direct ones hand
 * over to the engine's functions. The async ones pass a direct one to onWorker, which runs it
 * through TaskManager and puts a text of its own before the message of a failure.
 */
#include "core/tasks/ZipUtils.h"

#include "core/Failures.h"
#include "core/tasks/TaskManager.h"
#include "engine/files/Deflate.h"
#include "engine/text/PlainText.h"

namespace Game::ZipUtils {

static Promise<std::string> onWorker(std::string input, std::string (*convert)(std::string_view), std::string failure) {
    // The task owns the input, so the view that convert gets stays valid on the other thread after
    // the caller has returned.
    return TaskManager::instance()
        ->submitTask([input = std::move(input), convert] { return convert(input); })
        .catchError(detached([failure = std::move(failure)](const Failure& cause) {
            return Promise<std::string>::rejected(NonFatalException(failure + cause.message(), cause));
        }));
}

std::string zipStringToBytes(std::string_view text) { return deflated(text, Wrapping::Gzip); }
std::string unzipBytesToString(std::string_view bytes, std::size_t limit) {
    return inflated(bytes, Wrapping::Gzip, limit);
}

std::string encodeBytesToString(std::string_view bytes) { return toBase64(bytes); }
std::string decodeStringToBytes(std::string_view text) { return fromBase64(text); }

Promise<std::string> zipStringToBytesAsync(std::string text) {
    return onWorker(std::move(text), &zipStringToBytes, "Failed to zip inputString: ");
}
Promise<std::string> unzipBytesToStringAsync(std::string bytes) {
    // A lambda, since a pointer to unzipBytesToString would need the limit as well; this way the
    // default of 256 << 20 = 268,435,456 bytes applies.
    return onWorker(
        std::move(bytes), [](std::string_view input) { return unzipBytesToString(input); },
        "Failed to unzip inputBytes: ");
}
Promise<std::string> encodeBytesToStringAsync(std::string bytes) {
    return onWorker(std::move(bytes), &encodeBytesToString, "Failed to encode inputBytes: ");
}
Promise<std::string> decodeStringToBytesAsync(std::string text) {
    return onWorker(std::move(text), &decodeStringToBytes, "Failed to decode inputString: ");
}

}
