// Makes the sounds of the game: soundmaker [folder]. A file in content/sounds takes the place of one made here.
// Runs in the source folder, and does nothing while its own sources have not changed.
#include <cstdio>

#include "Sounds.h"
#include "engine/files/Folder.h"
#include "engine/math/ContentHash.h"

using namespace Game::soundmaker;

int main(int count, char** arguments) {
    engine::Folder to(count > 1 ? arguments[1] : "build/content/sounds");
    engine::Folder sources("tools/soundmaker");
    engine::ContentHash hash;
    for (const engine::Folder& folder : {sources, sources.inside("instruments")})
        for (auto& file : folder.files()) hash.add(*folder.read(file));
    const std::string state = hash.text();
    if (to.read("made") == state) return 0;
    for (const char* folder : {"ball", "crowd", "interface", "music", "nature", "play", "result"})
        to.remove(folder);  // what was once made
    for (const SoundList* list : {&sounds(), &cues()})
        for (auto& [name, make] : *list) to.write(name + ".ogg", encodeOgg(make()));
    for (auto& [name, make] : ball())
        for (int number = 1; number <= takes; ++number) {
            Take take(number);
            to.write(name + (number > 1 ? "-" + std::to_string(number) : "") + ".ogg", encodeOgg(make(take), 0.6f));
        }
    to.write("made", state);
    std::printf("Made %zu sounds\n", sounds().size() + cues().size() + ball().size());
}
