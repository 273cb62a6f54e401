#pragma once
#include <functional>

// The system may end a game at any moment. What it finds at its next start differs only by the changes to the disk that
// were made before, so a process ends itself at each of them in turn:
//     for (int change = 1, status = killed; status == killed; ++change) {
//         status = runUntilChange(change, [&] { return playForAWhile(); });
//         ... what the next start finds
//     }
inline constexpr int killed = 9;

// Runs the call in a process of its own, whose memory is a copy of this one's. Returns what the call returned, or
// `killed` if the process got as far as that change.
int runUntilChange(int change, const std::function<int()>& call);

// While a FullDisk lives, no file with content finds room on the disk.
struct FullDisk {
    FullDisk();
    ~FullDisk();
};
