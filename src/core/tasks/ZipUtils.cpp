#include "core/tasks/ZipUtils.h"

#include "core/Failures.h"
#include "core/tasks/TaskManager.h"
#include "engine/files/Deflate.h"

namespace Game::ZipUtils {

namespace {

Promise<std::string> onWorker(std::string input, std::string (*convert)(std::string_view), std::string failure) {
    return TaskManager::instance()
        ->submitTask([input = std::move(input), convert] { return convert(input); })
        .catchError(detached([failure = std::move(failure)](const Failure& cause) {
            return Promise<std::string>::rejected(NonFatalException(failure + cause.message(), cause));
        }));
}

}

std::string zipStringToBytes(std::string_view text) { return deflated(text, Wrapping::Gzip); }
std::string unzipBytesToString(std::string_view bytes, std::size_t limit) {
    return inflated(bytes, Wrapping::Gzip, limit);
}

constexpr std::string_view letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

std::string encodeBytesToString(std::string_view bytes) {
    std::string out;
    out.reserve((bytes.size() + 2) / 3 * 4);
    for (std::size_t i = 0; i < bytes.size(); i += 3) {
        std::uint32_t part = 0;
        for (std::size_t j = 0; j < 3; ++j)
            part = part << 8 | (i + j < bytes.size() ? static_cast<unsigned char>(bytes[i + j]) : 0);
        for (std::size_t j = 0; j < 4; ++j) out += i + j <= bytes.size() ? letters[part >> (18 - 6 * j) & 63] : '=';
    }
    return out;
}

std::string decodeStringToBytes(std::string_view text) {
    static const auto values = [] {
        std::array<std::int8_t, 256> table;
        table.fill(-1);
        for (std::size_t i = 0; i < letters.size(); ++i) table[static_cast<unsigned char>(letters[i])] = std::int8_t(i);
        return table;
    }();
    std::size_t padding = text.ends_with("==") ? 2 : text.ends_with("=") ? 1 : 0;
    if (text.size() % 4) throw std::runtime_error("no base64: its length is no multiple of 4");
    std::string out;
    out.reserve(text.size() / 4 * 3);
    std::uint32_t part = 0;
    for (std::size_t i = 0; i < text.size(); ++i) {
        int value = i < text.size() - padding ? values[static_cast<unsigned char>(text[i])] : 0;
        if (value < 0) throw std::runtime_error("no base64: an unknown letter");
        part = part << 6 | std::uint32_t(value);
        if (i % 4 == 3) out += {char(part >> 16), char(part >> 8), char(part)};
    }
    out.erase(out.size() - std::min(padding, out.size()));
    return out;
}

Promise<std::string> zipStringToBytesAsync(std::string text) {
    return onWorker(std::move(text), &zipStringToBytes, "Failed to zip inputString: ");
}
Promise<std::string> unzipBytesToStringAsync(std::string bytes) {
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
