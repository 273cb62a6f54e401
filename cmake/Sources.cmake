# All .cpp files below a folder.
function(golf_sources variable folder)
  file(GLOB_RECURSE files CONFIGURE_DEPENDS ${folder}/*.cpp)
  set(${variable} ${files} PARENT_SCOPE)
endfunction()

# Joins the files of a list to compilations of some 60 KB: each reads the same headers, which takes it longer than what
# stands in the files. A feature is joined with itself only, its server's side apart, and so is any other folder below
# src/ or tests/. So names local to a file are unique in these. A file that includes a heavy or macro-happy library
# (Beast, curl, RapidJSON, glTF, GL) ends in "Library.cpp" and stays alone, as do files with definitions of their own.
# What is joined is named by its way from here, not by its place on the disk: then all clones and work trees share the
# compiler's cache without even reading the headers.
set(CMAKE_UNITY_BUILD OFF)  # older build folders remember that it was on
option(GOLF_JOIN "Compile the files of a folder together" ON)
function(golf_join variable)
  if(NOT GOLF_JOIN)
    return()
  endif()
  set(joined "")
  foreach(file IN LISTS ${variable})
    get_source_file_property(definitions ${file} COMPILE_DEFINITIONS)
    if(definitions OR NOT file MATCHES "\\.cpp$" OR file MATCHES "Library\\.cpp$")
      list(APPEND joined ${file})
      continue()
    endif()
    file(RELATIVE_PATH path ${PROJECT_SOURCE_DIR} ${file})
    string(REGEX MATCH "^[^/]+/(features/[^/]+|engine/[^/]+|[^/]+)/" room ${path})
    string(REPLACE "/" "_" room "${room}")
    if(NOT room)
      set(room top_)
    endif()
    if(NOT DEFINED size_${room})
      set(size_${room} 0)
    endif()
    file(SIZE ${file} size)
    math(EXPR size_${room} "${size_${room}} + ${size}")
    math(EXPR group "${size_${room}} / 60000")
    set(group ${room}${group})
    set(output ${CMAKE_BINARY_DIR}/joined/${variable}/${group}.cpp)
    file(RELATIVE_PATH way ${CMAKE_BINARY_DIR}/joined/${variable} ${file})
    if(NOT output IN_LIST joined)
      list(APPEND joined ${output})
      list(APPEND groups ${group})
    endif()
    string(APPEND text_${group} "#include \"${way}\"\n")
    set(output_${group} ${output})
  endforeach()
  foreach(group IN LISTS groups)
    file(CONFIGURE OUTPUT ${output_${group}} CONTENT "${text_${group}}" @ONLY)  # touched only when it changes
  endforeach()
  set(${variable} ${joined} PARENT_SCOPE)
endfunction()
