# The demo game: what demo/ has as readable text becomes the resources that come with the program.

set(RESOURCES_DIR ${CMAKE_BINARY_DIR}/resources)
file(GLOB_RECURSE schema_files CONFIGURE_DEPENDS ${SCHEMA_DIR}/*.proto)

add_custom_target(demo ALL)

# add_resource(NAME MESSAGE PROTO TEXT): the text file, or a folder of them, each with a part of the
# message.
function(add_resource name message proto text)
  file(GLOB texts CONFIGURE_DEPENDS ${text} ${text}/*.txtpb)
  set(encode ${CMAKE_SOURCE_DIR}/demo/encode.sh)
  add_custom_command(
    OUTPUT ${RESOURCES_DIR}/${name}
    COMMAND bash ${encode} $<TARGET_FILE:protobuf::protoc> ${SCHEMA_DIR} com.tavrin.vorn.${message}
            ${proto} ${RESOURCES_DIR}/${name} ${text}
    DEPENDS ${encode} ${schema_files} ${texts}
    COMMENT "Encoding ${name}" VERBATIM)
  add_custom_target(demo_${name} DEPENDS ${RESOURCES_DIR}/${name})
  add_dependencies(demo demo_${name})
endfunction()

set(demo ${CMAKE_SOURCE_DIR}/demo)
add_resource(gameconfig config.GameConfig config/game.proto ${demo}/config)
add_resource(langconfig langconfig.LangConfig config/lang.proto ${demo}/language)
add_resource(NewsConfig newsconfig.NewsConfig config/news.proto ${demo}/news.txtpb)
add_resource(liveconfig liveconfig.LiveConfig config/live.proto ${demo}/live.txtpb)
add_resource(appConfig appconfig.AppConfigProto config/app.proto ${demo}/app.txtpb)
add_resource(gatewaydata gateway.GatewayData gateway/game.proto ${demo}/gateway)
configure_file(${demo}/tunables.json ${RESOURCES_DIR}/tunables COPYONLY)
file(GLOB battles CONFIGURE_DEPENDS ${demo}/battles/*.txtpb)
foreach(battle ${battles})
  get_filename_component(name ${battle} NAME_WE)
  add_resource(${name}.battle validator.ReqValidateBattle net/validator.proto ${battle})
endforeach()

# The pictures of the news, for the content server.
file(GLOB pictures CONFIGURE_DEPENDS ${demo}/news/*.png)
foreach(picture ${pictures})
  get_filename_component(name ${picture} NAME)
  configure_file(${picture} ${CMAKE_BINARY_DIR}/content/news/${name} COPYONLY)
endforeach()

include(cmake/assets.cmake)

# Programs, tests and benchmarks find the resources beside their own folder. Only those that show
# or serve assets wait for them, and only before they are linked: packing needs nearly all libraries.
get_property(targets DIRECTORY PROPERTY BUILDSYSTEM_TARGETS)
foreach(target ${targets})
  get_target_property(type ${target} TYPE)
  if(NOT type STREQUAL EXECUTABLE OR target MATCHES "^(schema_compiler|make_assets|pack_assets)$")
    continue()
  endif()
  add_dependencies(${target} demo)
  find_libraries(${target})
  if(content IN_LIST libraries OR gateway IN_LIST libraries)
    set_property(TARGET ${target} APPEND PROPERTY LINK_DEPENDS ${packer}/packed.stamp)
  elseif(engine IN_LIST libraries)
    add_dependencies(${target} made_assets)
  endif()
endforeach()
