# One fuzzer for each file in tests/fuzz/. Each takes a folder of inputs: build/fuzz/fuzz_frames -max_total_time=300 FOLDER
file(GLOB fuzz_files CONFIGURE_DEPENDS tests/fuzz/*.cpp)
foreach(file IN LISTS fuzz_files)
  get_filename_component(name ${file} NAME_WE)
  golf_program(fuzz_${name} ${file})
  target_link_libraries(fuzz_${name} PRIVATE server)
  target_link_options(fuzz_${name} PRIVATE -fsanitize=fuzzer)
endforeach()
# Debian 12 has a rapidjson with a template that nobody uses and newer compilers refuse.
set_source_files_properties(src/engine/picture/MeshLibrary.cpp PROPERTIES SKIP_PRECOMPILE_HEADERS ON
  COMPILE_OPTIONS "-fdelayed-template-parsing;-include;${PROJECT_SOURCE_DIR}/src/engine/Precompiled.h")
set_target_properties(bench PROPERTIES EXCLUDE_FROM_ALL ON)
