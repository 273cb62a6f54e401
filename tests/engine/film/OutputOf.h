/*
 * Runs a shell command and collects what it prints until the end, then returns it as one string.
 */
#pragma once
#include <cstdio>
#include <string>

// What another program prints, errors too.
inline std::string outputOf(const std::string& command) {
    std::string output;
    FILE* pipe = popen((command + " 2>&1").c_str(), "r");
    // An int, so that the byte 255 is not taken for EOF.
    for (int letter; (letter = std::fgetc(pipe)) != EOF;) output += char(letter);
    pclose(pipe);
    return output;
}
