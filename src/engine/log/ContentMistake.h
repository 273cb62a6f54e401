#pragma once

namespace engine {

// Tells whoever edits the content what is wrong in it, by its file below content/: "fonts/fonts.json:4: a quote is
// missing". The game goes on without it. From any thread.
void tellContentMistake(std::string_view mistake);

// What `decode` gives. If it throws, the mistake in the file is told.
template <class F>
auto orTold(const std::string& file, F decode) {
    try {
        return decode();
    } catch (const std::exception& error) {
        tellContentMistake(file + ": " + error.what());
        throw;
    }
}

// From now on, each mistake also goes to the standard output, once: for a game whose log goes to a file.
void showContentMistakes();

}
