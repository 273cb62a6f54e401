#include "engine/log/CrashLog.h"

#include <execinfo.h>
#include <unistd.h>

#include <csignal>

namespace engine {

// When this runs, memory may be damaged, and any lock taken: only calls that are allowed in a signal handler.
static void logCrash(int signal) {
    alarm(5);  // what names the calls may wait for a lock that nobody gives back
    const auto write = [](const char* text) { (void)!::write(STDERR_FILENO, text, std::strlen(text)); };
    write("crash: ");
    write(sigdescr_np(signal));
    write(". c++filt makes these calls readable:\n");
    void* calls[64];
    backtrace_symbols_fd(calls, backtrace(calls, int(std::size(calls))), STDERR_FILENO);
    raise(signal);  // comes when this handler returns, and finds the system's own way
}

void logCrashes() {
    void* call = nullptr;
    backtrace(&call, 1);  // the first one loads a library, which a handler must not do
    alignas(16) static char ownStack[1 << 16];
    const stack_t stack{.ss_sp = ownStack, .ss_flags = 0, .ss_size = sizeof ownStack};
    sigaltstack(&stack, nullptr);
    struct sigaction action {};
    action.sa_handler = logCrash;
    action.sa_flags = SA_ONSTACK | int(SA_RESETHAND);
    for (int fatal : {SIGSEGV, SIGABRT, SIGBUS, SIGFPE, SIGILL}) sigaction(fatal, &action, nullptr);
}

}
