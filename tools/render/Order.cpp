/*
 * Reads the words of a command line into an Order, in one pass from left to right. The first word
 * is the blueprint, and an option stays in force for the words behind it until another one comes.
 * A word that fits nowhere makes the whole order void.
 */
#include "Order.h"

#include <cstdio>

std::optional<Order> readOrder(const std::vector<std::string>& words) {
    if (words.size() < 2) return {};
    Order order{.blueprint = words[0]};
    std::string option;
    for (std::size_t i = 1; i < words.size(); ++i) {
        const std::string& word = words[i];
        if (word.starts_with("--"))
            option = word;
        else if (word == "window" || word.ends_with(".png"))
            order.picture = word;
        else if (option == "--tap")
            order.taps.push_back(word);
        else if (option == "--language")
            order.language = word;
        else if (option == "--state")
            order.state = word;
        else if (option == "--film")
            order.every = std::strtod(word.c_str(), nullptr);
        else if (option == "--seconds")
            order.seconds = std::strtof(word.c_str(), nullptr);
        else if (option == "--size" && std::sscanf(word.c_str(), "%dx%d", &order.width, &order.height) == 2)
            order.hasSize = true;
        else
            return {};
    }
    // A picture has to be named, and "0x500" is no size.
    return !order.picture.empty() && order.width > 0 && order.height > 0 ? std::optional(order) : std::nullopt;
}
