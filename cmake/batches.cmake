# Most of a compiler's time goes into the headers. So those that nearly every file needs are compiled
# ahead, and up to twenty sources are compiled together: those of one subject (src/sim/combat or
# src/screens/army/troops, with the folders below it), and of its neighbours if it is small. They must
# therefore agree on the names in their unnamed name spaces.

set(SINGLY "" CACHE STRING
    "Sources whose path matches this expression are compiled one by one, as when working on them")
option(PRECOMPILE "Compile the common headers ahead" ON)
set(BATCH_SIZE 20)

# compile_in_batches(TARGET SOURCE...): a subject with few sources shares its batch with the next,
# and one with many has several. The batches name their sources by relative paths, and so are the
# same in every checkout.
function(compile_in_batches target)
  set(subjects "")
  foreach(source ${ARGN})
    if(NOT SINGLY OR NOT source MATCHES "${SINGLY}")
      get_filename_component(folder ${source} DIRECTORY)
      string(REPLACE ${CMAKE_BINARY_DIR} ${CMAKE_SOURCE_DIR} folder ${folder})
      file(RELATIVE_PATH folder ${CMAKE_SOURCE_DIR} ${folder})
      string(REGEX MATCH "^[^/]+/screens/[^/]+/[^/]+|^[^/]+(/[^/]+)?(/[^/]+)?" subject ${folder})
      string(MAKE_C_IDENTIFIER ${subject} subject)
      list(APPEND subjects ${subject})
      list(APPEND in_${subject} ${source})
    else()
      set_property(GLOBAL PROPERTY SINGLE_SOURCES ON)
    endif()
  endforeach()
  list(REMOVE_DUPLICATES subjects)
  set(name "")
  set(batch "")
  foreach(subject ${subjects})
    list(LENGTH batch before)
    list(LENGTH in_${subject} count)
    math(EXPR together "${before} + ${count}")
    if(before AND together GREATER BATCH_SIZE)
      add_batches(${target} ${name} ${batch})
      set(batch "")
    endif()
    if(NOT batch)
      set(name ${subject})
    endif()
    list(APPEND batch ${in_${subject}})
  endforeach()
  if(batch)
    add_batches(${target} ${name} ${batch})
  endif()
endfunction()

# One batch of the sources, or several of the same size.
function(add_batches target name)
  list(LENGTH ARGN count)
  math(EXPR last "(${count} - 1) / ${BATCH_SIZE}")
  foreach(batch RANGE ${last})
    math(EXPR first "${batch} * ${count} / (${last} + 1)")
    math(EXPR length "(${batch} + 1) * ${count} / (${last} + 1) - ${first}")
    list(SUBLIST ARGN ${first} ${length} sources)
    add_batch(${target} ${name}_${batch} ${sources})
  endforeach()
endfunction()

function(add_batch target name)
  set(folder ${CMAKE_BINARY_DIR}/batches)
  set(text "")
  foreach(source ${ARGN})
    file(RELATIVE_PATH source ${folder} ${source})
    string(APPEND text "#include \"${source}\"\n")
  endforeach()
  file(CONFIGURE OUTPUT ${folder}/${name}.cpp CONTENT "${text}")
  target_sources(${target} PRIVATE ${folder}/${name}.cpp)
  set_source_files_properties(${ARGN} PROPERTIES HEADER_FILE_ONLY ON)
endfunction()

set(STANDARD_HEADERS
  <algorithm> <array> <chrono> <cmath> <coroutine> <deque> <filesystem> <functional> <map> <memory>
  <optional> <set> <span> <string> <unordered_map> <variant> <vector> <fmt/format.h>)

# add_headers_ahead(NAME HEADERS HEADER... LIBRARIES LIBRARY...): a set of headers to compile ahead,
# with the options that these libraries bring.
function(add_headers_ahead name)
  cmake_parse_arguments(PARSE_ARGV 1 set "" "" "HEADERS;LIBRARIES")
  file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/batches/nothing.cpp CONTENT "")
  add_library(${name} OBJECT EXCLUDE_FROM_ALL ${CMAKE_BINARY_DIR}/batches/nothing.cpp)
  target_link_libraries(${name} PRIVATE fmt::fmt ${set_LIBRARIES})
  target_precompile_headers(${name} PRIVATE ${STANDARD_HEADERS} ${set_HEADERS})
endfunction()

# Sets `libraries` to all that the target stands on, directly or not.
function(find_libraries target)
  get_target_property(waiting ${target} LINK_LIBRARIES)
  set(found "")
  while(waiting)
    list(POP_FRONT waiting library)
    if(TARGET ${library} AND NOT library IN_LIST found)
      list(APPEND found ${library})
      get_target_property(below ${library} INTERFACE_LINK_LIBRARIES)
      if(below)
        list(APPEND waiting ${below})
      endif()
    endif()
  endwhile()
  set(libraries ${found} PARENT_SCOPE)
endfunction()

# use_headers_ahead(TARGET PREFIX): PREFIX_session_ahead or PREFIX_records_ahead if the target stands
# on that layer, else PREFIX_ahead.
function(use_headers_ahead target prefix)
  if(NOT PRECOMPILE)
    return()
  endif()
  find_libraries(${target})
  set(headers ${prefix}_ahead)
  if(session IN_LIST libraries)
    set(headers ${prefix}_session_ahead)
  elseif(records IN_LIST libraries)
    set(headers ${prefix}_records_ahead)
  endif()
  target_precompile_headers(${target} REUSE_FROM ${headers})
endfunction()
