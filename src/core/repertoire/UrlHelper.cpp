/*
 * Turns the query of an address into an ordered map by cutting views of the text, first into
 * pieces and then into parts.
 */
#include "core/repertoire/UrlHelper.h"

namespace Game::UrlHelper {

engine::OrderedMap<std::string, std::string> decodeQueryParameters(std::string_view uri) {
    engine::OrderedMap<std::string, std::string> parameters;
    // Done before the search for "?", so that one inside the fragment does not begin a query.
    uri = uri.substr(0, uri.find('#'));
    std::size_t mark = uri.find('?');
    std::string_view query = mark == uri.npos ? "" : uri.substr(mark + 1);
    while (!query.empty()) {
        std::size_t end = std::min(query.find_first_of("&;"), query.size());
        std::string_view piece = query.substr(0, end);
        query.remove_prefix(std::min(end + 1, query.size()));

        // Splits at each "=". Empty parts don't count, so "a==b" is the same as "a=b".
        std::string key, value;
        int parts = 0;
        while (!piece.empty()) {
            std::size_t sign = std::min(piece.find('='), piece.size());
            std::string_view part = piece.substr(0, sign);
            piece.remove_prefix(std::min(sign + 1, piece.size()));
            if (part.empty()) continue;
            // "a=b=c" gives the key a and the value "b=c". In "=x" the empty part is skipped, so x
            // becomes the key.
            if (parts++ == 0)
                key = part;
            else
                value += (parts > 2 ? "=" : "") + std::string(part);
        }
        if (parts == 0) continue;
        if (std::string* earlier = parameters.get(key))
            *earlier += "," + value;
        else
            parameters[key] = value;
    }
    return parameters;
}

}
