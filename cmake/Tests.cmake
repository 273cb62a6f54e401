# What stands in the game and is never set off.
add_test(NAME threads COMMAND tools/threads WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})

# Two test programs; tests/ mirrors src/. They run in the source folder, so that they find content/.
golf_sources(engine_test_sources tests/engine)
list(APPEND engine_test_sources ${PROJECT_SOURCE_DIR}/tests/DriverLeaks.cpp)
golf_sources(game_test_sources tests)
list(FILTER game_test_sources EXCLUDE REGEX "/tests/(engine|fuzz)/")
list(REMOVE_ITEM game_test_sources ${player_sources})
list(APPEND game_test_sources ${PROJECT_SOURCE_DIR}/tools/shotmaker/HoleWorld.cpp)
set(engine_tested engine)
set(game_tested players)
# Each program starts this often, with a share of its tests. One start a test took two thirds of the whole time.
set(engine_shares 8)
set(game_shares 64)
foreach(name engine game)
  golf_join(${name}_test_sources)
  add_executable(${name}_tests ${${name}_test_sources})
  target_include_directories(${name}_tests PRIVATE tests)
  target_compile_options(${name}_tests PRIVATE -Wno-dangling-else)  # an EXPECT under an if
  target_link_libraries(${name}_tests PRIVATE ${${name}_tested} GTest::gmock GTest::gtest_main)
  target_precompile_headers(${name}_tests REUSE_FROM ${${name}_tested})
  math(EXPR last "${${name}_shares} - 1")
  foreach(share RANGE ${last})
    add_test(NAME ${name}_tests_${share} COMMAND ${name}_tests --gtest_brief=1 WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})
    # With memory checked, a share can take a quarter of an hour on a busy machine.
    set_tests_properties(${name}_tests_${share} PROPERTIES TIMEOUT 3600
      ENVIRONMENT "GTEST_TOTAL_SHARDS=${${name}_shares};GTEST_SHARD_INDEX=${share}")
  endforeach()
endforeach()
