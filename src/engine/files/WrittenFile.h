#pragma once
#include "engine/describe/Written.h"
#include "engine/files/Content.h"
#include "engine/log/ContentMistake.h"

namespace engine {

// A file of the content in JSON. What is wrong in it is told, and costs nothing else. An empty T if there is no such
// file.
template <class T>
T readWrittenFile(const Content& content, const std::string& path, const WrittenReferences& references = {}) {
    const auto text = content.read(path);
    if (!text) return tellContentMistake(path + ": is missing"), T();
    WrittenMistakes mistakes;
    T read = readWritten<T>(*text, path, mistakes, references);
    for (auto& mistake : mistakes.all) tellContentMistake(mistake);
    return read;
}

}
