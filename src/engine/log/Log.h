#pragma once

// The console log of the engine and the game. From any thread.
namespace engine {

enum class LogLevel { Info, Warning, Error };

void log(LogLevel level, std::string_view text);
inline void logInfo(std::string_view text) { log(LogLevel::Info, text); }
inline void logWarning(std::string_view text) { log(LogLevel::Warning, text); }
inline void logError(std::string_view text) { log(LogLevel::Error, text); }

// Catches what this thread logs while it lives, instead of the console.
class LogCapture {
public:
    LogCapture();
    ~LogCapture();
    LogCapture& operator=(LogCapture&&) = delete;
    bool contains(std::string_view part) const;
    int count(std::string_view part) const;
    std::vector<std::pair<LogLevel, std::string>> lines;

private:
    LogCapture* outer;
};

}
