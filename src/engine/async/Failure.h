#pragma once

namespace engine {

// Why a promise was rejected: an exception that is carried instead of thrown.
class Failure {
public:
    Failure() = default;
    Failure(std::exception_ptr error) : error(std::move(error)) {}
    template <class E>
    requires std::is_base_of_v<std::exception, E> Failure(E exception)
        : error(std::make_exception_ptr(std::move(exception))) {}
    static Failure current() { return Failure(std::current_exception()); }  // inside a catch block

    explicit operator bool() const { return error != nullptr; }
    std::string message() const;
    [[noreturn]] void rethrow() const { std::rethrow_exception(error); }
    const std::exception_ptr& exception() const { return error; }

    // The exception if it is an E or derives from it, else none.
    template <class E>
    const E* as() const {
        if (!error) return nullptr;
        try {
            std::rethrow_exception(error);
        } catch (const E& found) {
            return &found;  // lives as long as this Failure does
        } catch (...) {
            return nullptr;
        }
    }

private:
    std::exception_ptr error;
};

}
