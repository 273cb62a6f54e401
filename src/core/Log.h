#pragma once
#include "engine/log/Log.h"

// Diagnostic log lines. Release builds leave them out, together with the work of building their text. Lines that must
// always be written, such as the crash manager's breadcrumbs, use engine::log directly.
#ifdef NDEBUG
#define LOG_INFO(...) (true ? (void)0 : ::engine::logInfo(__VA_ARGS__))
#define LOG_WARNING(...) (true ? (void)0 : ::engine::logWarning(__VA_ARGS__))
#define LOG_ERROR(...) (true ? (void)0 : ::engine::logError(__VA_ARGS__))
#else
#define LOG_INFO(...) ::engine::logInfo(__VA_ARGS__)
#define LOG_WARNING(...) ::engine::logWarning(__VA_ARGS__)
#define LOG_ERROR(...) ::engine::logError(__VA_ARGS__)
#endif
