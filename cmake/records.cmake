# The schema compiler and the record classes that it makes of schema/**/*.proto.

set(SCHEMA_DIR ${CMAKE_SOURCE_DIR}/schema)
set(GENERATED_DIR ${CMAKE_BINARY_DIR}/generated)

# add_records(LIBRARY...): the layer `records`, on these layers.
function(add_records)
  # protoc's own classes of the options, for the plug-in.
  set(options ${GENERATED_DIR}/compiler/veskel/options.pb)
  add_custom_command(
    OUTPUT ${options}.cc ${options}.h
    COMMAND ${CMAKE_COMMAND} -E make_directory ${GENERATED_DIR}/compiler
    COMMAND protobuf::protoc -I${SCHEMA_DIR} --cpp_out=${GENERATED_DIR}/compiler veskel/options.proto
    DEPENDS ${SCHEMA_DIR}/veskel/options.proto VERBATIM)
  find_sources(tools/schema_compiler)
  add_executable(schema_compiler ${sources} ${options}.cc)
  target_include_directories(schema_compiler PRIVATE ${CMAKE_SOURCE_DIR}/tools)
  target_include_directories(schema_compiler SYSTEM PRIVATE ${GENERATED_DIR}/compiler)
  target_link_libraries(schema_compiler PRIVATE protobuf::libprotoc protobuf::libprotobuf fmt::fmt)
  compile_in_batches(schema_compiler ${sources})

  file(GLOB_RECURSE protos CONFIGURE_DEPENDS RELATIVE ${SCHEMA_DIR} ${SCHEMA_DIR}/*.proto)
  list(REMOVE_ITEM protos veskel/options.proto)
  set(sources ${GENERATED_DIR}/records/all_types.cpp)
  set(headers ${GENERATED_DIR}/records/forward.h ${GENERATED_DIR}/records/all_types.h)
  foreach(proto ${protos})
    string(REGEX REPLACE "\\.proto$" "" stem ${proto})
    list(APPEND sources ${GENERATED_DIR}/records/${stem}.cpp)
    list(APPEND headers ${GENERATED_DIR}/records/${stem}.h)
  endforeach()
  list(TRANSFORM protos PREPEND ${SCHEMA_DIR}/ OUTPUT_VARIABLE proto_files)
  # What comes out as it was keeps its time, so that a new comment compiles few files again.
  set(fresh ${GENERATED_DIR}/fresh)
  file(MAKE_DIRECTORY ${fresh})
  set(copies "")
  foreach(file ${sources} ${headers})
    string(REPLACE ${GENERATED_DIR} ${fresh} from ${file})
    list(APPEND copies COMMAND ${CMAKE_COMMAND} -E copy_if_different ${from} ${file})
  endforeach()
  add_custom_command(
    OUTPUT ${sources} ${headers}
    COMMAND protobuf::protoc -I${SCHEMA_DIR}
            --plugin=protoc-gen-veskel=$<TARGET_FILE:schema_compiler>
            --veskel_out=${fresh} ${protos}
    ${copies}
    DEPENDS schema_compiler ${proto_files}
    COMMENT "Compiling the schema" VERBATIM)
  add_custom_target(record_sources DEPENDS ${sources} ${headers})

  file(GLOB_RECURSE own CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/records/*.cpp)
  add_library(records STATIC ${own} ${sources} ${headers})
  target_link_libraries(records PUBLIC own_code ${ARGN})
  target_include_directories(records SYSTEM PUBLIC ${GENERATED_DIR})
  compile_in_batches(records ${own} ${sources})
  use_headers_ahead(records code)

  set(common ${headers})
  list(FILTER common INCLUDE REGEX "records/(config/.*|net/model.h)$")
  list(TRANSFORM common REPLACE "^${GENERATED_DIR}/(.*)" "<\\1>")
  add_headers_ahead(code_records_ahead HEADERS ${common} LIBRARIES records)
  add_headers_ahead(tests_records_ahead HEADERS ${common} <gtest/gtest.h> LIBRARIES test_base records)

  list(APPEND common <engine/scene/scene.h> <engine/templates/settings.h> <net/online_state.h>
       <config/access/config.h>)
  add_headers_ahead(code_session_ahead HEADERS ${common} LIBRARIES records)
  add_headers_ahead(tests_session_ahead HEADERS ${common} <gtest/gtest.h> LIBRARIES test_base records)

  # Offsets in classes with a base are what the tables are for. And the code here only makes and
  # destroys records, which takes a stronger optimiser longer and becomes no faster.
  get_target_property(generated records SOURCES)
  list(FILTER generated INCLUDE REGEX "/generated[_/]records")
  set(options -Wno-invalid-offsetof)
  if(NOT CMAKE_CXX_FLAGS MATCHES "-O0")  # headers compiled ahead that way serve no optimiser
    list(APPEND options -O1)
  endif()
  set_source_files_properties(${generated} PROPERTIES COMPILE_OPTIONS "${options}")
  add_protobuf_records()
endfunction()

# The classes that protoc itself makes of the config's records, behind bench/codec/protobuf_config.h.
function(add_protobuf_records)
  file(GLOB protos RELATIVE ${SCHEMA_DIR} ${SCHEMA_DIR}/config/*.proto ${SCHEMA_DIR}/veskel/*.proto)
  set(sources "")
  foreach(proto ${protos})
    string(REGEX REPLACE "\\.proto$" "" stem ${proto})
    list(APPEND sources ${GENERATED_DIR}/protobuf/${stem}.pb.cc)
  endforeach()
  list(TRANSFORM protos PREPEND ${SCHEMA_DIR}/ OUTPUT_VARIABLE proto_files)
  add_custom_command(
    OUTPUT ${sources}
    COMMAND ${CMAKE_COMMAND} -E make_directory ${GENERATED_DIR}/protobuf
    COMMAND protobuf::protoc -I${SCHEMA_DIR} --cpp_out=${GENERATED_DIR}/protobuf ${protos}
    DEPENDS ${proto_files} VERBATIM)
  add_library(protobuf_records OBJECT EXCLUDE_FROM_ALL
              ${CMAKE_SOURCE_DIR}/bench/codec/protobuf_config.cpp ${sources})
  target_include_directories(protobuf_records SYSTEM PRIVATE ${GENERATED_DIR}/protobuf)
  target_link_libraries(protobuf_records PUBLIC protobuf::libprotobuf)
  # Both have a name space veskel. And protobuf is at its best without its assertions.
  target_compile_definitions(protobuf_records PRIVATE veskel=protobuf_veskel NDEBUG)
endfunction()
