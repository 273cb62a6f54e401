#pragma once
#include <cstdlib>
#include <optional>
#include <string>

// Changes a variable of the environment as long as this lives. The machine may have it or not.
class SetVariable {
public:
    SetVariable(const char* name, const std::string& value) : name(name) {
        if (const char* now = std::getenv(name)) before = now;
        setenv(name, value.c_str(), 1);
    }
    ~SetVariable() { before ? setenv(name, before->c_str(), 1) : unsetenv(name); }
    SetVariable& operator=(SetVariable&&) = delete;

private:
    const char* name;
    std::optional<std::string> before;
};
