#pragma once

namespace engine {

// From now on, a fatal signal writes the calls that led to it to the standard error output, which may be a log file.
// Then it ends the program as it would have, with its core dump. `addr2line -f` finds the names that are missing. Of
// stacks that overflow, it can only tell that of the thread which calls this.
void logCrashes();

}
