# How the layers of src/, the programs, the tests and the benchmarks become targets. Sources are
# found by their folder, so a new file needs no line here.

# Our own code: strict warnings, and float arithmetic with one rounding for each operation, so that
# a battle gives the same bits with every compiler and optimisation level.
add_library(own_code INTERFACE)
target_compile_options(own_code INTERFACE
  -Wall -Wextra -Wshadow -Wnon-virtual-dtor -Woverloaded-virtual -Werror
  -ffp-contract=off -fno-fast-math)
target_include_directories(own_code INTERFACE ${CMAKE_SOURCE_DIR}/src)

set_property(GLOBAL PROPERTY layers "")

# add_layer(NAME [LIBRARY...]): the library of src/NAME, linked with every layer added before it.
function(add_layer name)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/${name}/*.cpp)
  get_property(below GLOBAL PROPERTY layers)
  if(sources)
    add_library(${name} STATIC ${sources})
    target_link_libraries(${name} PUBLIC own_code ${below} ${ARGN})
    set_property(GLOBAL APPEND PROPERTY layers ${name})
  endif()
endfunction()

# One program for each folder below apps/.
function(add_programs)
  get_property(layers GLOBAL PROPERTY layers)
  file(GLOB folders CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/apps/*)
  foreach(folder ${folders})
    get_filename_component(name ${folder} NAME)
    file(GLOB sources CONFIGURE_DEPENDS ${folder}/*.cpp)
    if(sources)
      add_executable(${name} ${sources})
      target_link_libraries(${name} PRIVATE ${layers} CLI11::CLI11)
    endif()
  endforeach()
endfunction()

# bench/NAME.cpp becomes bench_NAME, which `./run bench NAME` starts.
function(add_benchmarks)
  get_property(layers GLOBAL PROPERTY layers)
  file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/bench/*.cpp)
  foreach(source ${sources})
    get_filename_component(name ${source} NAME_WE)
    add_executable(bench_${name} ${source})
    target_link_libraries(bench_${name} PRIVATE ${layers})
  endforeach()
endfunction()

# tests/LAYER/**_test.cpp becomes LAYER_tests; tests/*_test.cpp becomes general_tests.
function(add_layer_tests)
  get_property(layers GLOBAL PROPERTY layers)
  file(GLOB general CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/*_test.cpp)
  add_test_program(general "" ${general})
  foreach(layer ${layers})
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/${layer}/*.cpp)
    add_test_program(${layer} ${layer} ${sources})
  endforeach()
endfunction()

function(add_test_program name layer)
  if(ARGN)
    add_executable(${name}_tests ${ARGN})
    target_link_libraries(${name}_tests PRIVATE own_code ${layer} GTest::gtest GTest::gtest_main)
    target_include_directories(${name}_tests PRIVATE ${CMAKE_SOURCE_DIR}/tests)
    target_compile_definitions(${name}_tests PRIVATE SOURCE_DIR="${CMAKE_SOURCE_DIR}")
    add_test(NAME ${name} COMMAND ${name}_tests)
  endif()
endfunction()

# tests/fuzz/NAME.cpp becomes the program NAME, in a build that is made for fuzzing.
function(add_fuzzers)
  if(NOT CMAKE_CXX_FLAGS MATCHES "fuzzer")
    return()
  endif()
  get_property(layers GLOBAL PROPERTY layers)
  file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/fuzz/*.cpp)
  foreach(source ${sources})
    get_filename_component(name ${source} NAME_WE)
    add_executable(${name} EXCLUDE_FROM_ALL ${source})
    target_link_libraries(${name} PRIVATE ${layers} protobuf::libprotobuf)
    target_link_options(${name} PRIVATE -fsanitize=fuzzer)
  endforeach()
endfunction()
