# One fuzzer for each file in tests/fuzz/. Each takes a folder of inputs: build/fuzz/fuzz_frames -max_total_time=300 FOLDER
file(GLOB fuzz_files CONFIGURE_DEPENDS tests/fuzz/*.cpp)
foreach(file IN LISTS fuzz_files)
  get_filename_component(name ${file} NAME_WE)
  golf_program(fuzz_${name} ${file})
  target_link_libraries(fuzz_${name} PRIVATE server)
  target_link_options(fuzz_${name} PRIVATE -fsanitize=fuzzer)
endforeach()
