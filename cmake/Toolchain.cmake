# ccache serves every clone and work tree of the project: paths below the source folder count as relative. It remembers
# what files hold that it has read, as the precompiled headers have 300 MB each. It asks the compiler which files were
# read (DEPEND): from preprocessed text it would take the old precompiled header for the source of the new one, and hand
# out a wrong one after a change.
find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_BASEDIR=${PROJECT_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_DEPEND=1
      CCACHE_INODECACHE=1 CCACHE_MAXSIZE=20G CCACHE_SLOPPINESS=pch_defines,time_macros ${CCACHE})
  # ccache 4.7 leaves paths with a space as they are in the list of files that the compiler has read. Another clone would
  # get that list, and never notice its own changes. So the compiler is given relative paths in the first place.
  if(PROJECT_SOURCE_DIR MATCHES " ")
    list(INSERT CMAKE_CXX_COMPILER_LAUNCHER -1 ${PROJECT_SOURCE_DIR}/cmake/relative)
  endif()
  # A debugger shows the sources of the clone that was compiled, so there each has results of its own.
  if(CMAKE_BUILD_TYPE OR CMAKE_CXX_FLAGS MATCHES "-g( |$)")
    list(REMOVE_ITEM CMAKE_CXX_COMPILER_LAUNCHER CCACHE_NOHASHDIR=1)
  endif()
endif()

# Each compiler has warnings of its own, so they end a build only where tools/prepare is told so.
add_compile_options(-Wall -Wextra -Wno-missing-field-initializers -ffp-contract=off -fpch-preprocess -fdiagnostics-color=auto)
if(CMAKE_CXX_COMPILER_ID STREQUAL "Clang")
  add_compile_options(-Wno-unknown-warning-option)  # only for the fuzzers
endif()
if(CMAKE_CXX_COMPILER_ID STREQUAL "GNU")
  # GCC's memory collector runs every 128 MB and takes a tenth of a build. Most files need less than this limit, in kB.
  add_compile_options(--param=ggc-min-heapsize=600000)
endif()
# The same for libraries and programs, since they share one precompiled header. Calls within a library stay direct.
add_compile_options(-fPIC -fno-semantic-interposition)
set(CMAKE_PCH_INSTANTIATE_TEMPLATES OFF)
find_program(MOLD mold)
if(MOLD)
  add_link_options(-fuse-ld=mold)
endif()
# A library calls its own functions directly. Otherwise each call between two files goes through a table that is filled
# at the first call, which costs a screen's first frame a tenth of its time.
add_link_options(-Wl,--gc-sections -Wl,-Bsymbolic-functions)
set(CMAKE_BUILD_RPATH_USE_ORIGIN ON)  # a path from the disk's root may hold a comma, at which the linker would cut it
option(GOLF_TESTS "Build the tests" ON)
