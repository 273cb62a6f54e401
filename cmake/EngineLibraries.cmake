# Libraries that the engine stands on. Each is seen by one or two .cpp files only; its headers reach no other.
find_package(Threads REQUIRED)
find_package(ZLIB REQUIRED)
target_link_libraries(engine PUBLIC Threads::Threads ZLIB::ZLIB)
pkg_check_modules(SOUND REQUIRED IMPORTED_TARGET openal vorbisfile vorbisenc vorbis ogg)
target_link_libraries(engine PUBLIC PkgConfig::SOUND)
pkg_check_modules(PICTURE REQUIRED IMPORTED_TARGET sdl2 glesv2)
target_link_libraries(engine PUBLIC PkgConfig::PICTURE)
